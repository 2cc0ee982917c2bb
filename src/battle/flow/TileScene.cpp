/*
 * Binds a battle map's marker nodes, works out its bounds and keeps each spawn area on only while
 * it lies just off screen. made() has to run before Init(), which reads the corners and the
 * outline that it binds. Init() also fills spawn_x and spawn_y, which run parallel to the area
 * lists: the timed check and both position queries index the two together, so before Init() they
 * find no area at all.
 */
#include "battle/flow/TileScene.h"
#include "battle/flow/FightCtrl.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"

const Registered<TileScene> entry("TileScene");

static List<Rect> boxesOf(const List<Ref<Object>>& areas) {
    List<Rect> boxes;
    for (const Ref<Object>& area : areas) {
        const Collider& box = area->need<Collider>();
        const Vec2 size = box.size();
        // A Rect starts at its lower left corner, so half the size comes off the centre: centre
        // (5, 3) with size (4, 2) gives a box at (3, 2).
        boxes.add({box.centre().x - size.x / 2, box.centre().y - size.y / 2, size.x, size.y});
    }
    return boxes;
}

void TileScene::made() {
    struct Node { const char* name; Ref<Object>* kept; };
    for (const Node& node : {Node{"tilemap", &tilemap}, {"downright", &downright}, {"topleft", &topleft}, {"spawnPoint", &spawnPoint},
                             {"bossPoint", &bossPoint}, {"leftFreshMonsterBOX1", &leftFreshMonsterBOX1},
                             {"leftFreshMonsterBOX2", &leftFreshMonsterBOX2}, {"bossTarget", &bossTarget},
                             {"bossTarget2", &bossTarget2}, {"Light", &Light}})
        *node.kept = object().findBelow(node.name);
    if (const Object* outline = object().findBelow("polygonCollider")) polygonCollider = outline->get<Collider>();
}

void TileScene::Init() {
    // The boxes are measured once, here. If an area moves later, switchAreas() sees its new
    // position, but monsters still come in the old box.
    spawn_x = boxesOf(listSpawn_X);
    spawn_y = boxesOf(listSpawn_Y);
    for (const Ref<Object>& point : listSpawnPoint) point->send("Init");
    mapBounds.reset();
    if (topleft && downright) {
        const Vec2 left = topleft->position(), right = downright->position();
        // `topleft` gives the left and top edges, `downright` the right and bottom ones: (-10, 8)
        // and (10, -8) make a box at (-10, -8), 20 wide and 16 high.
        mapBounds = Rect{left.x, right.y, right.x - left.x, left.y - right.y};
        Log::debug("已创建地图边界盒");
    } else if (polygonCollider) {
        mapBounds = polygonCollider->bounds();
        Log::debug("获取地图边界盒");
    }
    battleField.map = topleft && downright ? mapBounds : std::nullopt;  // an outline alone holds no skill back
}

// ---- Spawn areas -------------------------------------------------------------------------------------------------

void TileScene::step() {
    // The step that passes the limit only adds its time, and the next one looks: with 0.3 s and
    // steps of 0.125 s that is the fourth.
    if (CheckTimer <= CheckTime) {
        CheckTimer += Time::delta();
        return;
    }
    CheckTimer = 0;
    CheckSpawn();
}

// Areas are on while they lie in a ring just outside the view, which reaches `half` from its centre.
static void switchAreas(const List<Ref<Object>>& areas, const List<Rect>& boxes, Vec2 centre, float half) {
    for (int i = 0; i < boxes.count(); ++i) {
        const float side = std::min(boxes[i].width, boxes[i].height), distance = (areas[i]->position() - centre).length();
        // The shorter side sets the ring's width. With `half` 5 and a box of 10 by 4 the area is
        // on between 6.6 and 11.4 units from the centre, measured straight and not along one axis.
        areas[i]->activate(distance > half + 0.4f * side && distance < half + 1.6f * side);
    }
}

void TileScene::CheckSpawn() {
    const Camera* camera = Camera::main();
    if (!camera) return;
    const Rect view = camera->view();
    switchAreas(listSpawn_Y, spawn_y, view.centre(), view.height / 2);
    switchAreas(listSpawn_X, spawn_x, view.centre(), view.width / 2);
}

static Vec2 anywhereIn(const Rect& box) {
    return {Random::shared().real(box.x, box.x + box.width), Random::shared().real(box.y, box.y + box.height)};
}

Vec2 TileScene::GetActiveSpawnPos() const {
    List<Rect> open;
    const auto collect = [&](const List<Ref<Object>>& areas, const List<Rect>& boxes) {
        for (int i = 0; i < boxes.count(); ++i)
            if (areas[i]->shown()) open.add(boxes[i]);
    };
    collect(listSpawn_Y, spawn_y);
    collect(listSpawn_X, spawn_x);
    // The test for an empty list must come first, or the draw would get the range 0 to -1.
    return open.empty() ? Vec2{} : anywhereIn(open[Random::shared().whole(0, open.count() - 1)]);
}

Vec2 TileScene::GetMoveDirSpawnPos(Vec2 moveDir) const {
    const Camera* camera = Camera::main();
    if (!camera) return {};
    const Vec2 centre = camera->view().centre();
    // A hero who doesn't move along this axis (`way` 0) fits both sides, while an area level with
    // the centre (`side` 0) fits neither.
    const auto ahead = [](float side, float way) { return (side > 0 && way >= 0) || (side < 0 && way <= 0); };
    const bool upright = !listSpawn_Y.empty();         // then only those count
    const List<Ref<Object>>& areas = upright ? listSpawn_Y : listSpawn_X;
    const List<Rect>& boxes = upright ? spawn_y : spawn_x;
    for (int i = 0; i < boxes.count(); ++i) {
        const Vec2 side = areas[i]->position() - centre;
        // The first area in list order that fits is taken; there is no draw between several as in
        // GetActiveSpawnPos().
        if (areas[i]->shown() && (upright ? ahead(side.y, moveDir.y) : ahead(side.x, moveDir.x))) return anywhereIn(boxes[i]);
    }
    return {};
}

// ---- The rest ----------------------------------------------------------------------------------------------------

Object* TileScene::getRandomTarget() const {
    if (!isSpecTarget || listRandomTargets.empty()) return game.fightCtrl->player.get();
    return listRandomTargets[Global::RDInt(0, listRandomTargets.count() - 1)].get();
}

void TileScene::CloseGloabLight(bool close) {
    if (Light) Light->activate(!close);
}
