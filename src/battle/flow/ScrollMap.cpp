#include "battle/flow/ScrollMap.h"
#include "battle/flow/FightCtrl.h"
#include "core/FactroyManager.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"

const Registered<ScrollMap> entry("ScrollMap");

constexpr int kAhead = 3;              // units that the map reaches beyond the view

void ScrollMap::setCurMap(const sonMap& startMap) {
    curMap = startMap;
    dicSonMap.set(startMap.getKey(), startMap);
}

void ScrollMap::resetCurMap() {
    dicSonMap.clear();
    curMap.reset();
}

void ScrollMap::step() {
    constexpr float kMissing = 0.02f, kFar = 3;        // s; more must have passed, so every second step looks for missing pieces
    if (game.isFightStop) return;
    lastCheck += Time::delta();
    lastCheckRemoveMap += Time::delta();
    if (lastCheck > kMissing) {
        lastCheck = 0;
        checkScrollMap();
    }
    if (lastCheckRemoveMap > kFar) {
        lastCheckRemoveMap = 0;
        removeFar();
    }
}

void ScrollMap::checkScrollMap() {
    const Camera* camera = Camera::main();
    if (!curMap || !camera) return;
    const Vec2 hero = game.fightCtrl->player->position();
    if (!curMap->contains(hero))
        for (const auto& [key, map] : dicSonMap)
            if (map.contains(hero)) {
                curMap = map;
                break;
            }

    const Rect view = camera->view();
    const auto [x, y, w, h, piece] = *curMap;
    const bool right = view.high().x + kAhead >= float(x + w), up = view.high().y + kAhead >= float(y + h);
    const bool down = view.y <= float(y + kAhead), left = view.x <= float(x + kAhead);
    if (right && up) createMap(x + w, y + h);
    if (right && down) createMap(x + w, y - h);
    if (left && down) createMap(x - w, y - h);
    if (left && up) createMap(x - w, y + h);
    if (up) createMap(x, y + h);
    if (right) createMap(x + w, y);
    if (down) createMap(x, y - h);
    if (left) createMap(x - w, y);
}

void ScrollMap::createMap(int x, int y) {
    sonMap map{x, y, curMap->width, curMap->height, {}};
    if (dicSonMap.has(map.getKey())) return;
    const Vec2 start{float(x), float(y)};
    Object* piece = FactroyManager::CreactBattleRoomPrefab(game.fightCtrl->lstMapName, start, true);
    if (!piece) return;
    piece->moveTo(&object());
    piece->setPosition(start);
    map.mapPre = piece;
    dicSonMap.set(map.getKey(), map);
}

bool ScrollMap::isOutCamera(const sonMap& map, Vec2 low, Vec2 high) {
    const int top = toInt(high.y) + kAhead, bottom = toInt(low.y) - kAhead, right = toInt(high.x) + kAhead, left = toInt(low.x) - kAhead;
    return std::min(map.y + map.height, top) < std::max(bottom, map.y) || std::min(map.x + map.width, right) < std::max(left, map.x);
}

// The first piece goes like any other. It stays FightCtrl::curtilescent, also in its pool: what the battle asks of a map without end is
// the same wherever its piece lies.
void ScrollMap::removeFar() {
    const Camera* camera = Camera::main();
    if (!camera) return;
    const Rect view = camera->view();
    for (const auto& [key, map] : dicSonMap) {
        if (!isOutCamera(map, view.low(), view.high())) continue;
        FactroyManager::Despawn(map.mapPre);
        dicSonMap.remove(std::string(key));  // a copy: the key itself goes with its entry
    }
}
