#include "cave/map/MapBuilder.h"
#include "cave/helper2.h"
#include "cave/map/Things.h"
#include "cave/map/script_npc.h"
#include "engine/draw/WorldLight.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

// Ground of a site on which nobody walks or builds, such as a pond or a pavilion.
struct obstacleArea : Component {
    Vec2 size;
    bool pond = false;                                 // one can fish from its bank
    FIELDS(size, pond)
};

// The cave's calendar, in which a minute passes each second. It colours the light. Each new hour it calls the residents and saves.
struct TimeSystem : Component {
    static constexpr int rank = Rank::Clocks;
    int steps = 0;                                     // since the minute began

    void step() override {
        if (!RunningCave::open) return;
        List<int>& time = model().data.Time;
        constexpr float kSecond = 0.999f;              // less than 1, as the steps may not add up to it exactly
        if (float(++steps) * Time::kStep >= kSecond) steps = 0, ++time[cave::kMinute];
        const bool newHour = time[cave::kMinute] > 59;
        if (newHour) time[cave::kMinute] = 0, model().OnHourChange.raise(++time[cave::kHour]);
        cave::foldOneDay(time);
        object().need<WorldLight>().colour = cave::GetInterpolatedColor(time[cave::kHour], time[cave::kMinute]);
        if (!newHour) return;
        for (const Ref<script_npc>& npc : model().NpcTempList) npc->onHour(time[cave::kHour]);
        model().SavePlayerData();
    }
};

const Registered<obstacleArea> obstacleEntry("obstacleArea");
const Registered<TimeSystem> clockEntry("TimeSystem");

// fresh: seen for the first time. The ground of a saved site ("_empty") has no trees and rocks, which come from its record.
void layGround(bool fresh) {
    ModelDongFu& cave = model();
    const auto nameOf = [fresh](int site) { return "InsideMapType" + std::to_string(site) + (fresh ? "" : "_empty"); };
    Object& map = makeOnMap(nameOf(Templates::has(nameOf(cave.SelectedMapId)) ? cave.SelectedMapId : 1), *cave.mapParent, {});
    map.eachBelow<script_resource>([&](script_resource& node) { cave.ResourceTempList.add(node); });
    map.eachBelow<obstacleArea>([&](obstacleArea& area) {
        const Vec2 low = area.object().position() - area.size / 2;
        cave.obstacles.add({low.x, low.y, area.size.x, area.size.y});
        if (area.pond) cave.ponds.add(cave.obstacles.back());
    });
}

// Each site may have one hall and one bounty board. The store is shared, so their permits are set for the site that is entered.
void settlePermits() {
    for (const int row : {cave::kHall, cave::kBoard}) {
        const BuiltDongFu& kind = SD::BuiltDic.at(row);
        const bool unlocked = model().stock(kind.NeedTechRank) > 0;  // by the item of that id
        const int due = unlocked && !model().buildingKinds().contains(row) ? 1 : 0;
        const int lacking = due - model().stock(kind.NeedItemToBuild);  // permits; below 0: too many
        if (lacking != 0) model().ResourceChange({{kind.NeedItemToBuild, std::abs(lacking)}}, lacking > 0);
    }
}

// Without a warehouse anywhere nothing can be gathered, and no building gives its materials back: the player could never build
// again once he has spent what a hall costs. What he lacks of that is then given.
void saveFromRuin() {
    for (const auto& site : model().data.MapDatas)
        for (const auto& building : site->BuildDataList)
            if (cave::isStore(SD::BuiltDic.at(building->Id))) return;
    model().ResourceChange(model().GetLackMat(SD::BuiltDic.at(cave::kHall).MaterialDic), true);
}

void restore(const MapData& site) {
    for (const auto& building : site.BuildDataList) script_build::make(building);
    for (const auto& node : site.ResourceDataList) script_resource::make(node);
    for (const auto& pile : site.ItemDroppedDataList) script_item::make(pile);
}

Shared<NpcAttribute> recordOf(const npcInfo& disciple, const List<Shared<NpcAttribute>>& records) {
    const auto known = std::ranges::find(records, disciple.id, [](const auto& one) { return one->onlyId; });
    return known != records.end() ? *known : nullptr;
}

// A disciple who comes along from another site has a home and a post of her own here; the rest is as she left it there.
void bringAlong(NpcAttribute& here, const NpcAttribute& before) {
    here.exp = before.exp;
    here.San = before.San, here.eatSan = before.eatSan, here.sleepSan = before.sleepSan;
    here.OfferId = before.OfferId, here.SetOutTime = before.SetOutTime;
    here.isSleeping = false;
}

// The disciples' list says who lives here: the records of those who left are dropped, newcomers get one.
void settleResidents(const List<Shared<NpcAttribute>>& saved, const List<Shared<NpcAttribute>>& travellers) {
    for (const Shared<npcInfo>& disciple : game.NPCData.listNpcDongFu) {
        Shared<NpcAttribute> record = recordOf(*disciple, saved);
        if (!record) {
            const Vec2 at = helper2::GetSpace({}, 3, 6);
            record = residentOf(*disciple);
            record->Pos = MyVector3{at.x, at.y};
        }
        if (const Shared<NpcAttribute> before = recordOf(*disciple, travellers)) bringAlong(*record, *before);
        script_npc& npc = script_npc::make(record);
        // Not leaveHome(): who has a room at another site goes on practising, which is credited when she is back there.
        if (!npc.home()) record->HotelSignId = 0;
        if (record->owerBuildId && !model().GetBuildById(record->owerBuildId)) npc.leavePost();
    }
    // A disciple who left and came back has a new record, which names no building: the buildings forget her, too.
    for (const auto& building : model().BuildTempList) {
        BuildAttribute& record = *building->buildAttribute;
        const auto forgotten = [&record](int id) {
            const script_npc* npc = model().getInsideNpc(id);
            return !npc || (npc->npcAttribute->HotelSignId != record.SignatureCode && npc->npcAttribute->owerBuildId != record.SignatureCode);
        };
        std::erase_if(record.HotelOwners, forgotten);
        if (forgotten(record.npcOnlyid)) record.npcOnlyid = 0;
    }
}

}  // namespace

void controllerInsideMap(const List<Shared<NpcAttribute>>& travellers) {
    constexpr int kFirstResidents = 4;                 // at least so many, whenever a site is entered for the first time
    ModelDongFu& cave = model();
    const Shared<MapData> site = cave.site();
    Log::debug(site ? "当前选择洞府位置有游玩记录，载入中..." : "当前选择洞府位置无游玩记录，新建场景");
    layGround(!site);
    if (site) restore(*site);
    if (!cave.data.MapDatas.empty()) settlePermits(), saveFromRuin();  // a new cave has all it needs in its ItemStart
    while (!site && game.NPCData.listNpcDongFu.count() < kFirstResidents) game.NPCData.listNpcDongFu.add(npcCtrl::createFanRen());
    cave.mapChanged();
    script_npc::make(cave.data.Player);
    settleResidents(site ? site->NpcDataList : List<Shared<NpcAttribute>>{}, travellers);
    for (const Ref<script_build>& building : cave.BuildTempList) {
        building->InitAction();
        cave.Player->makeWay(building->ground());      // he comes to a site in its middle, where one may stand
    }
    for (const Ref<script_npc>& npc : cave.NpcTempList) npc->resume();
    cave.mapBuilt();
}
