#pragma once
#include "engine/object/Object.h"
#include <optional>

// Who is where on the battle field: asked by every skill, many times a step. Only searches that return a List by value
// allocate. Distances and angles: units and degrees.

// What the searches ask of monsters, NPCs and companions.
class FieldUnit {
public:
    virtual ~FieldUnit() = default;
    virtual bool countsAsBoss() const { return false; }
    virtual int buffStacks(int id) const = 0;                     // of the buff with that id; 0: has none
    virtual bool livingSummon() const { return false; }           // a summoned companion with hit points left
    virtual std::string_view summonedAs() const { return {}; }    // the template prefix of a summon
};

// What the battle lets the searches know.
struct BattleField {
    List<Ref<Object>> targets;         // the enemies, nearest to the hero first; renewed every half second
    Rect view;                         // part of the world that the camera shows
    std::optional<Rect> map;           // between the map's corner markers; none: a map without them
};
inline BattleField battleField;

// The first targets that a search found. They may be kept; one that is gone tests false.
class Targets {
public:
    static constexpr int kMost = 15;   // unless the search asks for more; only then it allocates
    void add(const Ref<Object>& target);
    void clear() { size = 0, many.clear(); }
    int count() const { return size; }
    bool empty() const { return size == 0; }
    const Ref<Object>* begin() const { return size > kMost ? many.data() : found; }
    const Ref<Object>* end() const { return begin() + size; }
    const Ref<Object>& operator[](int i) const {
        if (i < 0 || i >= size) throw Failure("target " + std::to_string(i) + " of " + std::to_string(size));
        return begin()[i];
    }

private:
    Ref<Object> found[kMost];
    std::vector<Ref<Object>> many;     // all of them, once they are more
    int size = 0;
};

namespace Helper {

// ---- Among battleField.targets, in their order. Exactly at the distance counts as within it. -----------------------

Targets findTargetCircle(const Object& centerObj, float distance, int max = Targets::kMost);
Object* findTargetCircleJustOne(const Object& centerObj, float distance);    // the nearest; null when there is none
Targets findTargetCircleJustBoss(const Object& centerObj, float distance);   // a boss alone, if one is among the first 15; else these
// The one closest to the hero, not to the centre, that is not in the blockedList; null when there is none.
Object* getClosestTarget(float radius, const Object& researchCenter, const List<Ref<Object>>& blockedList = {});
int getTargetCountHasZhuoShaoBuff();                                         // how many burn
int getAllMapEnemyHasSpecBuffCount(int id);                                  // how many have the buff with that id

// ---- By colliders: who touches the circle. A list that comes by reference is good until the next call of the same search.

// Summons made with the template prefix `pre`; empty: all summons.
const List<Object*>& getZhwNpcsInMyCircle(const Object& centerObj, Vec2 offset, float distance, std::string_view pre);
const List<Object*>& getMonsterInMyCircle(const Object& centerObj, Vec2 offset, float distance);
bool isTargetInMyCircle(const Object& centerObj, float distance, const Object& target);
List<Ref<Object>> findNPCTargetCircle(const Object& centerObj, float distance);  // living summons, nearest first
List<Ref<Object>> findTargetCircle_Real(const Object& centerObj, float distance);        // enemies, nearest first
List<Ref<Object>> findTargetCircle_Real2(const Object& centerObj);                       // at most 15, from a circle of 4 to 10 units
List<Ref<Object>> findTargetCircleByBossFirst(const Object& centerObj, float distance);  // farthest first, a boss only before his equals
// Monsters less than sectorAngle degrees to either side of a direction, nearest first.
List<Ref<Object>> findTargetByDir(const Object& playerUnit, float distance, Vec2 dir, float sectorAngle);

// ---- The field -----------------------------------------------------------------------------------------------------

bool isBoss(const Object& target);
bool isInScreen(Vec2 postion);
Vec2 getScreenCenter();
Vec2 randInScreen();                                   // a random place in whole units, about 2 inside the view's edges
// A point off the map, moved along one axis to the edge line that is nearer. Near a corner it may stay outside.
Vec2 MoveInObj(Vec2 oldPos);
float calMin(float a, float b);                        // the one nearer to 0
bool IsRectangleIntersecting(const Object& rect1, const Object& rect2);  // touching counts
bool IsPointInEllipse(Vec2 pos, Vec2 center, float a, float b);  // a, b: half its width and height

}  // namespace Helper
