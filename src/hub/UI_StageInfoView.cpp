/*
 * Fills the stage map's card for one stage and fades it in and out. ShowStageInfo() stores the id
 * first, as showMonsters() looks the stage up by it, then sets the texts and passes the goods of
 * the chest and of a win through SetRewardInfo(), which reuses its tiles. What a win brings is
 * also kept in `brings`, from which the warning about a full bag is worked out afresh when it is
 * asked for. A chest on the map only sends its tap on to the root it was given.
 */
#include "hub/UI_StageInfoView.h"
#include "battle/flow/LandscapeView.h"
#include "battle/hud/fuWenCtrl.h"
#include "config/C.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/draw/Figure.h"
#include "engine/object/Templates.h"
#include "engine/object/Tween.h"
#include "state/Counters.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/StageRules.h"

const Registered<UI_StageRewardItem> rewardItem("UI_StageRewardItem");
const Registered<stageAwardRander> chestCell("stageAwardRander");
const Registered<UI_StageInfoView> infoView("UI_StageInfoView");

// ---- Reward tile -------------------------------------------------------------------------------------------------------

void UI_StageRewardItem::made() {
    onTap([this] { showItmTips(info.itemId, info.itemCount); });
}

void UI_StageRewardItem::init(const ItemInfo& info, int chance, bool hasGet, bool isFirst) {
    this->info = info;
    const Item& row = itemRow(info.itemId);
    // Goods whose row has a colour level below 1 count as quality 1.
    quality = std::max(1, row.colorlevel);
    ItemIcon->setPicture(row.icon);
    itemCount->set(std::to_string(info.itemCount));
    text_chance->set(std::to_string(chance) + "%");
    changeTip->activate(!isFirst);
    getTip->activate(hasGet);
}

// ---- Chest ---------------------------------------------------------------------------------------------------------------

void stageAwardRander::Init(int stageId, Object& root) {
    stageid = stageId;
    myroot = Ref<Object>(root);
    btn->onTap([this] {
        // The root may be gone by the time of the tap; then nothing is sent.
        if (myroot) myroot->send("onGetStageAward", Ref<Object>(object()));
    });
}

// ---- Monsters ------------------------------------------------------------------------------------------------------------

// A monster as it looks in battle: by the first of the templates that a wave may take. Null when there is none.
static Object* makeMonster(int monster) {
    const std::string& look = SD::monster_Dic.at(monster).monsterPre;
    // “a,b” gives “a”; without a comma find() returns npos, and substr() keeps the whole name.
    Object* made = Templates::make(look.substr(0, look.find(',')));
    if (made && made->getBelow<Figure>()) return made;
    // A template without a Figure can't be shown, so it isn't left behind.
    if (made) made->destroy();
    return nullptr;
}

void UI_StageInfoView::showMonsters() {
    constexpr float kBossHeight = 104;                 // canvas units
    constexpr int kMost = 4;
    // Emptied before the checks below, so that a stage that can't be shown doesn't keep the
    // monsters of the last one.
    for (const Ref<Object>& place : {boss, monsters}) place->eachChild([](Object& old) { old.destroy(); });
    const stage* row = SD::stage_Dic.find(stageid);
    if (!row || !game.monsterAB) return;
    if (game.fightMapAB) object().find("place")->need<LandscapeView>().show(row->mapPre);
    if (Object* lord = SD::monster_Dic.has(row->bossid) ? makeMonster(row->bossid) : nullptr) {
        Object& figure = lord->getBelow<Figure>()->object();  // taken out of the monster, which goes
        // A figure 208 high is scaled by 0.5, one 52 high by 2. Heights below 1 count as 1, so
        // there is no division by 0.
        figure.setLocalScale(kBossHeight / std::max(1.f, figure.need<Figure>().height));
        figure.moveTo(boss.get(), Object::Keep::Local);
        figure.setLocalPosition({});
        // Has to follow moveTo(), or the figure would go with the monster.
        lord->destroy();
    }
    for (const int kind : monstersOf(*row)) {
        // Cells are counted, not kinds, so a kind without a usable template takes up no place.
        if (monsters->childCount() == kMost) break;
        Object* monster = makeMonster(kind);
        if (!monster) continue;
        const Figure& figure = *monster->getBelow<Figure>();
        Object* cell = Templates::make("stageMonster");
        cell->find("face")->need<Image>().picture = Figure::face(figure.figure, figure.skin);
        cell->moveTo(monsters.get(), Object::Keep::Local);
        // The face is read from its figure above, so it goes last.
        monster->destroy();
    }
}

// ---- The view --------------------------------------------------------------------------------------------------------------

void UI_StageInfoView::made() {
    btnCloseInfo->onTap([this] { HideStageInfo(); });
    // The bag may grow or empty on a screen that lies over the map.
    tip_equip->visibleIf([] { return getTodayDoNum(game, DayCounter::EquipmentDrops) >= C::getZhuangBeiMaxGetNumberByLV(); });
    tip_cailiao->shows([this] { return wordsOfFullBag(); }).visibleIf([this] { return !wordsOfFullBag().empty(); });
}

void UI_StageInfoView::ShowStageInfo(const stage& info) {
    stageid = info.id;
    img_stageBg->setPicture("img_ui_chuangguan_stagebg_" + std::to_string(pageOf(info.id)));
    text_stageName->set(info.stageName);
    text_stageNum->set("第" + info.name + "关" + (pageOf(info.id) > 1 ? "（总第" + std::to_string(info.id) + "关）" : ""));
    const monsterInfo* lord = SD::monster_Dic.find(info.bossid);
    text_boss->set(lord ? lord->name : "");
    showMonsters();
    const std::string treasure = isCleared(game, info.id) ? "" : treasureAfter(info.id);
    text_treasure->set(treasure.empty() ? "" : "新法宝 " + treasure);

    SetRewardInfo(info.id, firstIcons, Helper::AnalyzeRewardAndChance(info.reward), *firstRewardRoot, true);
    // The dropItems come first, then the randDropItems; the list must be complete before tiles are
    // made of it.
    brings = Helper::AnalyzeRewardAndChance(info.dropItems);
    for (const auto& drop : Helper::AnalyzeRewardAndChance(info.randDropItems)) brings.add(drop);
    SetRewardInfo(info.id, normalIcons, brings, *normalRewardRoot, false);
    drops->set(info.id < fuWenCtrl::kFirstStage ? "通关掉落" : "通关掉落，或有制符材料");
    ChangeFade(true);
}

// Tells only of goods that this stage brings; the fullest is named.
std::string UI_StageInfoView::wordsOfFullBag() const {
    constexpr int kWins = 5;           // that the bag should have room for
    List<std::pair<int, int>> tight;   // room, item
    // An item that comes 3 at a time needs room for 15: with room for 14 it is told, with 15 it
    // isn't.
    for (const auto& [item, percent] : brings)
        if (const int room = CaiLiaoCtrl::roomFor(item.itemId); room < kWins * item.itemCount) tight.add({room, item.itemId});
    if (tight.empty()) return {};
    // Pairs compare by room first, so this is the item with the least room; among equals, the one
    // with the lowest id.
    const auto [room, item] = *std::ranges::min_element(tight);
    return itemRow(item).name + (tight.count() > 1 ? "等" : "") + (room > 0 ? "还装得下" + std::to_string(room) : "已装满");
}

void UI_StageInfoView::SetRewardInfo(int stageid, List<Ref<UI_StageRewardItem>>& itemIcons, const Rewards& items, Object& root, bool isFirstReward) {
    const bool got = isFirstReward && game.dicGetStageAward.has(stageid);
    // Tiles are added but not removed: after 5 goods, a stage with 3 uses the first three, and the
    // loop below hides the other two.
    while (itemIcons.count() < items.count()) {
        Object* tile = Templates::make("UI_StageRewardItem");
        tile->moveTo(&root, Object::Keep::Local);
        itemIcons.add(tile->need<UI_StageRewardItem>());
    }
    for (int k = 0; k < itemIcons.count(); ++k) {
        const bool used = k < items.count();
        itemIcons[k]->object().activate(used);
        if (used) itemIcons[k]->init(items[k].first, items[k].second, got, isFirstReward);
    }
}

void UI_StageInfoView::ChangeFade(bool isShow) {
    constexpr float kSeconds = 0.5f;
    // One fade runs at a time, and its end alone clears the flag.
    if (isInteracting) return;
    isInteracting = true;
    closeGroup->takesTouches = false;
    closeGroup->blocksTouches = true;
    fadeTo(object(), isShow ? 1 : 0, kSeconds).then([this, isShow] {
        isInteracting = false;
        // Touches are settled only when the fade is over: a shown card takes and blocks them, a
        // hidden one does neither.
        closeGroup->takesTouches = closeGroup->blocksTouches = isShow;
    });
}
