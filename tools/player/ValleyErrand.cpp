#include "core/pure/ArrayHelper.h"
#include "engine/path/PathGrid.h"
#include "modes/herbs/CollectCopyManager.h"
#include "player/Errand.h"

// How `auto` plays the herb valley: shelter first, then the boss, the herbs, and the way out.

using namespace dungeon;

namespace {

using Test = std::function<bool(Object&)>;

float distanceTo(Vec2 place) { return (place - heroPlace()).length(); }

// The valley's things are told apart by the names of their parts: see fightmap/valley.txt.
bool shows(const Object& thing, std::string_view part) {
    const Object* found = thing.find(part);
    return found && found->shown();
}

// ---- The way -------------------------------------------------------------------------------------------------------

// The valley's ground without its walls; scanned anew when one of them comes or goes.
const PathGrid& ground() {
    constexpr float kBerth = 0.7f, kCell = 0.5f;       // units: that he keeps off walls; side of a cell
    static PathGrid grid;
    static List<Rect> scanned;
    List<Rect> walls;
    valley().object().eachBelow<Collider>([&](Collider& one) {
        if (!one.wall || !one.enabled() || !one.object().shown()) return;
        const Rect wall = one.bounds();
        walls.add({wall.x - kBerth, wall.y - kBerth, wall.width + 2 * kBerth, wall.height + 2 * kBerth});
    });
    if (walls == scanned) return grid;
    grid = PathGrid({0, 0, float(fight().curStage().mapW), float(fight().curStage().mapH)}, kCell);
    grid.scan(scanned = walls);
    return grid;
}

// A way ends as near to the place as one can get.
bool canReach(const PathGrid& grid, Vec2 place) { return (grid.plan(heroPlace(), place).back() - place).length() < 1; }

// Towards the next corner of the way there, and a stride beyond it: he takes no step that leads past his aim.
Errand goTo(Vec2 place, Errand::Haste haste) {
    constexpr float kPassed = 0.4f, kStride = 2;       // units
    const List<Vec2> way = ground().plan(heroPlace(), place);
    const auto corner = std::find_if(way.begin(), way.end() - 1, [](Vec2 one) { return distanceTo(one) > kPassed; });
    return {.place = corner == way.end() - 1 ? *corner : *corner + (*corner - heroPlace()).unit() * kStride, .haste = haste};
}

// The things of the map that pass the test, the nearest first.
List<Object*> things(const Test& wanted) {
    List<Object*> found;
    valley().object().eachChild([&](Object& thing) {
        if (thing.shown() && wanted(thing)) found.add(&thing);
    });
    ArrayHelper::OrderBy(found, [](const Object* thing) { return distanceTo(thing->position()); });
    return found;
}
Object* nearestInReach(const Test& wanted) {
    const PathGrid& grid = ground();
    for (Object* thing : things(wanted))
        if (canReach(grid, thing->position())) return thing;
    return nullptr;
}

monsterStatus* enemyWithin(float reach) {
    for (const Ref<Object>& enemy : fight().findScreenRangMonter(0))
        if (monsterStatus* unit = enemy->get<monsterStatus>(); unit && unit->HP > 0 && distanceTo(enemy->position()) < reach) return unit;
    return nullptr;
}

// ---- Shelter -------------------------------------------------------------------------------------------------------

// In a wind's own coordinates it blows along x, from 0 to MaxLength.
bool liesInLane(const Poison& wind, Vec2 place) {
    const Vec2 local = wind.object().toLocal(place);
    return local.x > 0 && local.x < wind.MaxLength && std::abs(local.y - wind.OffsetY) <= wind.Width / 2;
}

// The hero shelters behind the nearest grass, which he raises; or out of the wind at its far end, when that is nearer.
Errand shelterFrom(const Poison& wind) {
    constexpr float kBehind = 1.4f, kClear = 2, kThere = 0.5f;  // units: behind the grass; beyond the wind's end; counts as there
    const Vec2 down = wind.object().right(), local = wind.object().toLocal(heroPlace());
    const Vec2 outside = wind.object().toWorld({wind.MaxLength + kClear, local.y});
    const Object* grass = nearestInReach([](Object& thing) { return thing.name().starts_with("grass"); });
    if (!grass || (distanceTo(outside) < distanceTo(grass->position()) && canReach(ground(), outside))) return goTo(outside, Errand::Straight);
    const Vec2 lee = grass->position() + down * kBehind;
    Errand errand = goTo(lee, Errand::Straight);
    if (distanceTo(lee) < kThere) errand.tap = buttonAt("Canvas/topUI/InteractBtn/btn");
    return errand;
}

// From a wind that is announced (warmWind) or blows (cloud).
std::optional<Errand> inWind() {
    constexpr float kEdge = 3;         // units beyond the wind's end within which he waits for it to pass
    for (const Object* thing : things([](Object& one) { return shows(one, "warmWind") || shows(one, "cloud"); })) {
        const Poison& wind = thing->need<Poison>();
        if (liesInLane(wind, heroPlace())) return shelterFrom(wind);
        if (liesInLane(wind, heroPlace() - thing->right() * kEdge)) return Errand{.place = heroPlace(), .haste = Errand::Straight};
    }
    return {};
}

// ---- Turrets and bosses --------------------------------------------------------------------------------------------

// "aim" is the part that turns.
bool isTurret(Object& thing) { return thing.find("aim"); }

// The hero goes to the turret, turns it towards the target and fires.
Errand work(const Object& turret, Vec2 target) {
    constexpr float kNear = 1.2f, kTrue = 1.5f;        // units; degrees
    if (distanceTo(turret.position()) > kNear) return goTo(turret.position(), Errand::Straight);
    const float off = std::remainder((target - turret.position()).degrees() - 90 - turret.find("aim")->angle(), 360.0f);
    const std::string panel = "Canvas/topUI/CollectShooterBtn/";
    if (std::abs(off) > kTrue) return {.hold = buttonAt(panel + (off > 0 ? "LeftBtn" : "RightBtn"))};
    return {.place = heroPlace(), .haste = Errand::Straight, .tap = shows(turret, "aim/line") ? buttonAt(panel + "FireBtn") : nullptr};
}

// The sleeping flower: from the turret that its gap faces, once the gap has stopped turning.
Errand openFlower(const Object& flower) {
    const Vec2 facing = upOf(*flower.find("hudunRoot"));
    for (const Object* turret : things(isTurret))
        if (facing.dot((turret->position() - flower.position()).unit()) > 0.9995f) return work(*turret, flower.position());
    return {};
}

// The woken one: a bolt closes its shell, which then stands still, and he fights from the nearer corner of its open side; while a
// patch covers that side, from beside the shell. For some time after it has opened again no bolt closes it: he waits at the turret.
Errand fightFlower(const Object& shell) {
    constexpr float kAway = 5;         // units
    if (shows(shell, "crustacean_bihe")) {
        const Vec2 side = shell.right() * (shell.right().dot(heroPlace() - shell.position()) > 0 ? 1.0f : -1.0f);
        return goTo(shell.position() + (shell.find("monster_TempGap") ? side : (side + upOf(shell)).unit()) * kAway, Errand::Urgent);
    }
    const Object& turret = *things(isTurret)[0];
    return shows(shell, "crustacean_notBihe") ? goTo(turret.position(), Errand::Urgent) : work(turret, shell.position());
}

Errand fightWith(const monsterStatus& unit) {
    constexpr float kAway = 5.5f;      // units; from nearer he fights
    const Vec2 at = unit.object().position();
    return distanceTo(at) > kAway ? goTo(at, Errand::Urgent) : Errand{};
}

// ---- Herbs ---------------------------------------------------------------------------------------------------------

bool isHerb(Object& thing) { return shows(thing, "fx_light") && thing.find("freshPos"); }

Errand gather(const Object& herb) {
    constexpr float kNear = 3;         // units
    if (distanceTo(herb.position()) > kNear) return goTo(herb.position(), Errand::Urgent);
    return {.place = herb.position(), .haste = Errand::Straight, .hold = buttonAt("Canvas/topUI/InteractBtn/btn")};
}

Errand goOn() {
    if (const std::optional<Vec2> drop = dropNearby(); drop && canReach(ground(), *drop)) return goTo(*drop, Errand::Straight);
    if (const Object* herb = nearestInReach(isHerb)) return gather(*herb);
    if (const List<Object*> brambles = things([](Object& one) { return shows(one, "go_life") || shows(one, "go_mid"); }); !brambles.empty())
        if (const Object* turret = nearestInReach(isTurret)) return work(*turret, brambles[0]->position());
    if (const List<Object*> flowers = things([](Object& one) { return shows(one, "hudunRoot"); }); !flowers.empty()) return openFlower(*flowers[0]);
    if (valley().isComplete && valley().herbsHere() == 0) return {.tap = hud().btnExitCollect};
    const monsterStatus* left = enemyWithin(1e6f);     // a herb that ran away
    return left ? fightWith(*left) : Errand{};
}

}  // namespace

Errand valleyErrand() {
    constexpr float kThreat = 7;       // units
    if (const std::optional<Errand> shelter = inWind()) return *shelter;
    for (const Ref<Object>& enemy : fight().findScreenRangMonter(0))
        if (const Object* shell = enemy->find("shell"); shell && !valley().isComplete) return fightFlower(*shell);
    if (valley().HasBoss()) return fightWith(*valley().bossStatus);
    if (const monsterStatus* enemy = enemyWithin(kThreat)) return fightWith(*enemy);
    return goOn();
}
