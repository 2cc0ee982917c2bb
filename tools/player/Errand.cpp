#include "player/Errand.h"
#include "core/widgets/Talk.h"
#include "modes/herbs/CollectCopyManager.h"
#include "modes/rooms/RoomRules.h"

// How `auto` finds its way through the dungeons. It goes by what a player sees.

using namespace dungeon;

namespace {

Ref<Button> inSight(const Ref<Button>& button) { return button && button->object().shown() ? button : nullptr; }

void keepNearer(std::optional<Vec2>& best, Vec2 at) {
    if (!best || (at - heroPlace()).length() < (*best - heroPlace()).length()) best = at;
}

// The nearest thing of the map that passes the test.
std::optional<Vec2> nearest(const std::function<bool(Object&)>& wanted) {
    std::optional<Vec2> best;
    fight().object().eachBelow<Collider>([&](Collider& one) {
        if (one.object().shown() && wanted(one.object())) keepNearer(best, one.object().position());
    });
    return best;
}

std::optional<Vec2> nearestDrop(bool (*wanted)(dropType)) {
    std::optional<Vec2> best;
    for (const Object* drop : GameObjectPool::instance->FindActiveObject("itemDrop"))
        if (wanted(drop->need<ItemDrop>().thistype)) keepNearer(best, drop->position());
    return best;
}

// Reads on, or gives the first answer. Here the answers decide what follows; any other talk `auto` skips.
Errand inTalk(const Talk& talk) {
    for (const Ref<Button>& option : talk.listSelectBtns)
        if (inSight(option)) return {.tap = option};
    return {.tap = talk.btnNext};
}

// ---- Rooms and the endless map -------------------------------------------------------------------------------------

// The room that `auto` entered last. It leaves no other: one that the script entered is the script's to leave.
struct {
    Ref<FightCtrl> run;                // the battle it belongs to
    int number = 0;                    // it is that battle's first, second... room; from 1
    float lastBusy = 0;                // when the room was last not done yet, s of the battle clock
} ownRoom;

Errand enterBy(Ref<Button> button) {
    ownRoom = {fight(), fight().curZLDGBuShu + 1, fight().flyTimes};
    return {.tap = button};
}

// The first door that the hero can open.
Errand atDoors(const Object& doors) {
    for (int i = 0; i < doors.childCount(); ++i)
        if (Object& door = *doors.child(i); !nodeBelow(door, "key").active() || fight().getZldgItemCount(rooms::kKey) > 0)
            return enterBy(partOf<Button>(door, "btnEnter"));
    return {};
}

// The first point that is open; the boss when no other is.
Errand atPoints(Object& map) {
    if (Object& question = nodeBelow(map, "zlsEnterPanel"); question.shown()) return enterBy(partOf<Button>(question, "btnEnter"));
    Object& points = nodeBelow(map, "points");
    Object& boss = nodeBelow(points, "point" + std::to_string(rooms::kBossPoint));
    for (int i = 0; i < points.childCount(); ++i)
        if (Object& point = *points.child(i); &point != &boss && nodeBelow(point, "select").shown()) return {.tap = partOf<Button>(point, "btnEnter")};
    return {.tap = partOf<Button>(boss, "btnEnter")};
}

// The nearest enemy, while it is out of reach: some never come by themselves.
std::optional<Vec2> distantEnemy() {
    constexpr float kReach = 4;        // units
    std::optional<Vec2> best;
    for (const Ref<Object>& enemy : battleField.targets)
        if (enemy) keepNearer(best, enemy->position());
    return best && (*best - heroPlace()).length() > kReach ? best : std::nullopt;
}

// A gathering point that is spent turns dark.
bool stillYields(Object& thing) { return thing.layer == On::zl_caiji && thing.need<Sprite>().paint.tint == kWhite; }

Errand inRooms() {
    constexpr float kLongestStay = 40;                 // s, in a room that is done
    FightCtrl& run = fight();
    if (const Object* doors = Object::findInScene("Canvas/topUI/selectZldgArea/doors"); doors && doors->shown()) return atDoors(*doors);
    if (Object* map = Object::findInScene("Canvas/topUI/zlsMapSelectUI"); map && map->shown()) return atPoints(*map);
    if (ownRoom.run.get() != &run || ownRoom.number != run.curZLDGBuShu) return {.place = distantEnemy()};
    if (inSight(hud().btnLeaveZLDG)) return {.tap = hud().btnLeaveZLDG};
    if (!run.getIsZLDGAllMosterBeenKilled() || !inSight(hud().btnOtherArea)) {
        ownRoom.lastBusy = run.flyTimes;               // without enemies a statue may wait for his touch
        return {.place = run.getEnemyLeftCount() > 0 ? distantEnemy() : nearest([](Object& thing) { return thing.name() == "statue"; }), .haste = Errand::Urgent};
    }
    if (run.curZldgStage->type == rooms::kExit) return {.place = nearest([](Object& thing) { return thing.name() == "gate"; }), .haste = Errand::Urgent};
    const std::optional<Vec2> find = run.zldg_getrange ? nearest(stillYields) : std::nullopt;
    if ((find || dropNearby()) && run.flyTimes - ownRoom.lastBusy < kLongestStay) return {.place = find};
    return {.tap = hud().btnOtherArea};
}

// ---- The tower -----------------------------------------------------------------------------------------------------

// The hero seeks out elites and bosses; after them the equipment. He leaves when none of it lies there, but not before the last
// boss has had the time to drop his.
Errand inTower() {
    constexpr float kReach = 4.5f, kLastStep = 1.8f;   // units: near enough to fight; what lies so near is picked up first
    constexpr int kBossHasDropped = 54;                // s still left of the minute in which he may leave
    if (TowerBonus::current->hasAllBossIsDie()) {
        if (const std::optional<Vec2> piece = nearestDrop([](dropType type) { return type == dropType::zhuangbei; })) return {.place = piece, .haste = Errand::Straight};
        return {.tap = hud().leftTimerToLeaveCopy <= kBossHasDropped ? inSight(partOf<Button>(*hud().equipCopyLeaveTime, "skip")) : nullptr};
    }
    if (const std::optional<Vec2> drop = nearestDrop([](dropType type) { return type != dropType::exp; }); drop && (*drop - heroPlace()).length() < kLastStep)
        return {.place = drop, .haste = Errand::Straight};
    for (const Ref<Object>& enemy : fight().findScreenRangMonter(0))
        if (const monsterStatus* unit = enemy->get<monsterStatus>(); unit && unit->HP > 0 && (unit->isJingYing() || unit->isBoss()))
            return (enemy->position() - heroPlace()).length() > kReach ? Errand{.place = enemy->position()} : Errand{};
    return {};
}

// Some bosses never come by themselves.
Errand toBoss() {
    const Object* boss = nearestBoss();
    return boss && EnemyPointer::leadsTo(*boss) ? Errand{.place = boss->position()} : Errand{};
}

}  // namespace

Ref<Button> buttonAt(std::string_view path) {
    const Object* found = Object::findInScene(path);
    return found ? inSight(found->get<Button>()) : nullptr;
}

std::optional<Vec2> dropNearby() {
    constexpr float kNear = 6;         // units
    const std::optional<Vec2> drop = nearestDrop([](dropType) { return true; });
    return drop && (*drop - heroPlace()).length() < kNear ? drop : std::nullopt;
}

Errand dungeonErrand() {
    if (fight().benmingCopyScene) return defenceErrand();
    if (TowerBonus::current) return inTower();
    if (!fight().isZLDG() && !HerbField::current) return toBoss();
    if (const Object* panel = Object::findInScene("TalkPanel")) return inTalk(panel->need<Talk>());
    return fight().isZLDG() ? inRooms() : valleyErrand();
}
