#include "cave/rules/CaveRules.h"
#include "config/Items.h"
#include "state/SaveRules.h"

// What makes a damaged cave fit the tables. bound() mends a number and is always true, so it takes nothing out.

namespace {

// Wider than the map, so that nothing honest is moved.
bool fitPlace(std::optional<MyVector3>& at) { return !at || (bound(at->x, -70, 70) && bound(at->y, -40, 40)); }

bool fitAgent(const Shared<NpcAttribute>& npc) {
    npc->Abilitys.resize(8, 1);
    for (int& ability : npc->Abilitys) bound(ability, 0, 20);  // script_npc::power() doubles with each level
    if (int(npc->workType) < 0 || npc->workType > WORKTYPE::SHENCHAN) npc->workType = WORKTYPE::KONGXIAN;
    return bound(npc->eatSan, 0, 60) && bound(npc->sleepSan, 0, 60) && bound(npc->exp, 0) && bound(npc->sleepHours, 0, 24) && fitPlace(npc->Pos);
}

bool fitGoods(const Shared<ItemAttribute>& goods) { return SD::Item_Dic.has(goods->Id) && goods->Num >= 0 && fitPlace(goods->Pos); }

bool fitSite(const Shared<MapData>& site) {
    constexpr int kMostDamage = 300;                   // script_resource::hurtPerDrop; more would have thrown out a pile
    keepIf(site->BuildDataList, [](const auto& one) {
        keepIf(one->dicItemCanGot, hasRowIn(SD::Item_Dic));
        return SD::BuiltDic.has(one->Id) && fitPlace(one->Pos);
    });
    keepIf(site->ResourceDataList, [](const auto& one) {
        return SD::ResourceDic.has(one->Id) && bound(one->_progressNum, 0, kMostDamage) && fitPlace(one->Pos);
    });
    keepIf(site->ItemDroppedDataList, fitGoods);
    keepIf(site->NpcDataList, [](const auto& one) { return fitAgent(one) && bound(one->NpcType, cave::kCultivator, cave::kMortal); });
    return true;
}

const SaveRule<PlayerData> rule([](PlayerData& cave) {
    if (SD::BuiltDic.empty()) return;                  // no tables to fit
    keepIf(cave.MapDatas, fitSite);
    keepIf(cave.ItemInStoreList, fitGoods);
    keepIf(cave.listLights, hasRowIn(SD::Item_Dic));
    keepIf(cave.techTreeStudyDic, hasRowIn(SD::techTreeDic));
    keepIf(cave.OfferIdToday, hasRowIn(SD::OfferDic));
    keepIf(cave.fishGetDic, hasRowIn(SD::fisheDic));
    if (cave.Player) fitAgent(cave.Player), cave.Player->NpcType = cave::kPlayer;
    bound(cave.PlayerTechRank, 1, SD::TechDic.count());
    bound(cave.nutritiveValue, 0), bound(cave.guideOrder, 0);
    cave.Time.resize(5, 1);
    bound(cave.Time[0], 1, 1'000'000), bound(cave.Time[1], 1, 12), bound(cave.Time[2], 1, 31);
    bound(cave.Time[cave::kHour], 0), bound(cave.Time[cave::kMinute], 0, 59);
});

}  // namespace
