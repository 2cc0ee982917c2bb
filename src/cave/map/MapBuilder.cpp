#include "cave/map/MapBuilder.h"
#include "cave/map/Things.h"
#include "cave/map/script_npc.h"
#include "engine/draw/WorldLight.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

// Ground of a site on which nobody walks or builds.
struct obstacleArea : Component {
    Vec2 size;
    bool pond = false;                                 // one can fish from its bank
    FIELDS(size, pond)
};

// Windows and lamps: they come on as the daylight goes.
struct NightGlow : Sprite {
    void draw(Batch& batch) override {
        const float dark = WorldLight::current ? clamp((0.7f - WorldLight::current->colour.g) / 0.2f, 0.f, 1.f) : 0;
        setAlpha(std::max(dark, 0.001f));              // at 0 it would not be asked again
        if (dark > 0) Sprite::draw(batch);
    }
};

// The lines on the ground while one builds.
struct MapGrid : Drawable {
    Rect extent() const override { return ModelDongFu::kGround; }
    void draw(Batch& batch) override {
        if (!model().EditMode) return;
        const Vec2 low = extent().low(), high = extent().high();
        const auto line = [&](Vec2 from, Vec2 to) { batch.line(std::array{from, to}.data(), 2, 0.05f, 0.05f, paint); };
        for (float x = low.x; x <= high.x; x += 2) line({x, low.y}, {x, high.y});
        for (float y = low.y; y <= high.y; y += 2) line({low.x, y}, {high.x, y});
    }
    static void fields(auto& self, auto&& field) { drawableFields(self, field); }
};

// The cave's calendar: a minute of it for each second. It colours the light, and each hour tells the residents and saves.
struct TimeSystem : Component {
    static constexpr int rank = Rank::Clocks;
    int steps = 0;                                     // of this minute

    void step() override {
        if (!RunningCave::open) return;
        List<int>& time = model().data.Time;
        if (float(++steps) * Time::kStep >= 0.999f) steps = 0, ++time[cave::kMinute];
        const bool newHour = time[cave::kMinute] > 59;
        if (newHour) time[cave::kMinute] = 0, model().OnHourChange.raise(++time[cave::kHour]);
        cave::foldOneDay(time);
        object().need<WorldLight>().colour = cave::GetInterpolatedColor(time[cave::kHour], time[cave::kMinute]);
        if (!newHour) return;
        time[cave::kHour] %= 24;
        for (const Ref<script_npc>& npc : model().NpcTempList) npc->onHour(time[cave::kHour]);
        model().SavePlayerData();
    }
};

const Registered<obstacleArea> obstacleEntry("obstacleArea");
const Registered<NightGlow> glowEntry("NightGlow");
const Registered<MapGrid> gridEntry("MapGrid");
const Registered<TimeSystem> clockEntry("TimeSystem");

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

// Who has lost the hall or the board, and its permit too, can build it again.
void replaceLostPermits() {
    for (const int row : {cave::kHall, cave::kBoard}) {
        const int permit = SD::BuiltDic.at(row).NeedItemToBuild;
        if (!model().buildingKinds().contains(row) && model().stock(permit) < 1) model().ResourceChange({{permit, 1}}, true);
    }
}

void restore(const MapData& site) {
    for (const auto& building : site.BuildDataList) script_build::make(building);
    for (const auto& node : site.ResourceDataList) script_resource::make(node);
    for (const auto& pile : site.ItemDroppedDataList) script_item::make(pile);
    replaceLostPermits();
}

// The disciples' list says who lives here: the records of those who left are dropped, newcomers get one.
void settleResidents(const List<Shared<NpcAttribute>>& saved) {
    for (const Shared<npcInfo>& disciple : game.NPCData.listNpcDongFu) {
        const auto known = std::ranges::find(saved, disciple->id, [](const auto& one) { return one->onlyId; });
        const Shared<NpcAttribute> record = known != saved.end() ? *known : residentOf(*disciple);
        if (known == saved.end()) {
            const Vec2 at = model().GetSpace({}, 3, 6);
            record->Pos = MyVector3{at.x, at.y};
        }
        script_npc& npc = script_npc::make(record);
        if (!npc.home()) record->HotelSignId = 0;
        if (record->owerBuildId && !model().GetBuildById(record->owerBuildId)) npc.leavePost();
    }
    for (const auto& building : model().BuildTempList) {
        BuildAttribute& record = *building->buildAttribute;
        std::erase_if(record.HotelOwners, [](int id) { return !model().getInsideNpc(id); });
        if (!model().getInsideNpc(record.npcOnlyid)) record.npcOnlyid = 0;
    }
}

}  // namespace

void buildInsideMap() {
    constexpr int kFirstResidents = 4;
    ModelDongFu& cave = model();
    const Shared<MapData> site = cave.site();
    layGround(!site);
    if (site) restore(*site);
    while (!site && game.NPCData.listNpcDongFu.count() < kFirstResidents) game.NPCData.listNpcDongFu.add(npcCtrl::createFanRen());
    cave.mapChanged();
    script_npc::make(cave.data.Player);
    settleResidents(site ? site->NpcDataList : List<Shared<NpcAttribute>>{});
    for (const Ref<script_build>& building : cave.BuildTempList) building->InitAction();
    for (const Ref<script_npc>& npc : cave.NpcTempList) npc->resume();
    cave.mapBuilt();
}
