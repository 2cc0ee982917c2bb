/*
 * Finds who stands near a place, from two sources: the battle's ready list of targets, and the
 * colliders that Contacts reports for a circle and a layer. A walk over the ready list keeps its
 * order, nearest to the hero first, and can stop as soon as the answer is known. What the
 * colliders give is filtered by tag or unit, and sorted afterwards where an order is promised. The
 * rest is geometry on the view, the map and plain shapes. battleField is only read here, so the
 * answers are as fresh as the battle keeps it.
 */
#include "core/Targets.h"
#include "core/Layers.h"
#include "core/pure/ArrayHelper.h"
#include "core/pure/Global.h"
#include "engine/ui/Area.h"

namespace {

constexpr int kBurning = 2;            // BUFF::ZHUOSHAO, which belongs to a higher layer

// Leaves out targets that died since the list was made: they are back in their pool, or handed out again. When `visit` returns
// true the walk ends.
template <class Visit>
void eachTarget(const Visit& visit) {
    for (const Ref<Object>& target : battleField.targets)
        if (target.sameUse() && target->active() && visit(target)) return;
}

template <class Visit>
void eachTargetWithin(Vec2 centre, float distance, const Visit& visit) {
    // Squares are compared, which spares a root for each target.
    const float limit = distance * distance;
    eachTarget([&](const Ref<Object>& target) {
        const float squared = (target->position() - centre).squared();
        // One out of reach gives false, so the walk goes on; only `visit` can end it.
        return squared <= limit && visit(target, squared);
    });
}

// The offset is added as it is; it doesn't turn or flip with the centre.
const List<Collider*>& around(const Object& centre, Vec2 offset, float distance, Layer layer) {
    return Contacts::inCircle(centre.position() + offset, distance, Layers::of({layer}));
}

// Null for another tag as well as for a missing FieldUnit, so callers need one test.
const FieldUnit* summonOf(const Collider& collider) {
    return collider.object().tag == "zhaoHuanNpc" ? collider.object().get<FieldUnit>() : nullptr;
}

constexpr Vec2 kMiddle{0, 1};          // of the searching unit, above its feet: most lists are sorted by the distance from there

void sortFrom(Vec2 from, List<Ref<Object>>& found) {
    ArrayHelper::OrderBy(found, [&](const Ref<Object>& one) { return (one->position() - from).squared(); });
}

// Without what stands for somebody unseen (the template monster_unseen): it has the layer of monsters, but no tag.
// Searches that ask for the layer alone find that too.
List<Ref<Object>> enemiesAround(const Object& centre, float distance) {
    List<Ref<Object>> found;
    for (const Collider* collider : around(centre, {}, distance, On::Monster))
        if (collider->object().tag == "Enemy") found.add(collider->object());
    return found;
}

}  // namespace

// ---- Among the battle's targets ---------------------------------------------------------------------------------

void Targets::add(const Ref<Object>& target) {
    // The 16th target moves the first 15 over before it is pushed itself, so begin() always has
    // one unbroken array: `found` up to 15, `many` from 16 on. The size must grow last, as both
    // tests need the old one.
    if (size == kMost) many.assign(found, found + kMost);
    if (size < kMost) found[size] = target;
    else many.push_back(target);
    ++size;
}

// The count is tested after adding, so `max` should be at least 1.
Targets Helper::findTargetCircle(const Object& centerObj, float distance, int max) {
    Targets found;
    eachTargetWithin(centerObj.position(), distance, [&](const Ref<Object>& target, float) {
        found.add(target);
        return found.count() >= max;
    });
    return found;
}

// The whole list is walked: its order tells who is near the hero, which says nothing about this
// centre. Of two equally near, the earlier one stays.
Object* Helper::findTargetCircleJustOne(const Object& centerObj, float distance) {
    Object* nearest = nullptr;
    float least = 0;
    eachTargetWithin(centerObj.position(), distance, [&](const Ref<Object>& target, float squared) {
        if (!nearest || squared < least) nearest = target.get(), least = squared;
        return false;
    });
    return nearest;
}

// Others gather until a boss turns up; he replaces them and ends the walk. With three others in
// reach before him, the result is he alone. Only targets within the distance count towards the 15.
Targets Helper::findTargetCircleJustBoss(const Object& centerObj, float distance) {
    Targets found;
    eachTargetWithin(centerObj.position(), distance, [&](const Ref<Object>& target, float) {
        const bool boss = isBoss(*target);
        if (boss) found.clear();
        found.add(target);
        return boss || found.count() == Targets::kMost;
    });
    return found;
}

// The list's order makes the first one that isn't blocked the answer. When all 15 are blocked the
// result is null, even if a 16th is in reach.
Object* Helper::getClosestTarget(float radius, const Object& researchCenter, const List<Ref<Object>>& blockedList) {
    for (const Ref<Object>& target : findTargetCircle(researchCenter, radius))  // the first 15 alone
        if (!blockedList.contains(target)) return target.get();
    return nullptr;
}

int Helper::getTargetCountHasZhuoShaoBuff() { return getAllMapEnemyHasSpecBuffCount(kBurning); }

// Counts units, not stacks: one with three stacks adds 1. A target without a FieldUnit adds
// nothing.
int Helper::getAllMapEnemyHasSpecBuffCount(int id) {
    int count = 0;
    eachTarget([&](const Ref<Object>& target) {
        const FieldUnit* unit = target->get<FieldUnit>();
        count += unit && unit->buffStacks(id) > 0;
        return false;
    });
    return count;
}

// ---- By colliders -----------------------------------------------------------------------------------------------

const List<Object*>& Helper::getZhwNpcsInMyCircle(const Object& centerObj, Vec2 offset, float distance, std::string_view pre) {
    // One list serves all calls. A loop over the result must not lead to this search again, which
    // would empty the list under it.
    static List<Object*> lstZhwNpcList;
    lstZhwNpcList.clear();
    for (const Collider* collider : around(centerObj, offset, distance, On::Player))
        if (const FieldUnit* unit = summonOf(*collider); unit && (pre.empty() || unit->summonedAs() == pre)) lstZhwNpcList.add(&collider->object());
    return lstZhwNpcList;
}

const List<Object*>& Helper::getMonsterInMyCircle(const Object& centerObj, Vec2 offset, float distance) {
    static List<Object*> listMonsterStas;
    listMonsterStas.clear();
    for (const Collider* collider : around(centerObj, offset, distance, On::Monster)) listMonsterStas.add(&collider->object());
    return listMonsterStas;
}

// Looks for the same object by its address; one that has no collider on the monsters' layer is
// never found.
bool Helper::isTargetInMyCircle(const Object& centerObj, float distance, const Object& target) {
    const List<Collider*>& near = around(centerObj, {}, distance, On::Monster);
    return std::any_of(near.begin(), near.end(), [&](const Collider* collider) { return &collider->object() == &target; });
}

List<Ref<Object>> Helper::findNPCTargetCircle(const Object& centerObj, float distance) {
    List<Ref<Object>> found;
    for (const Collider* collider : around(centerObj, {}, distance, On::Player))
        if (const FieldUnit* unit = summonOf(*collider); unit && unit->livingSummon()) found.add(collider->object());
    sortFrom(centerObj.position() + kMiddle, found);
    return found;
}

List<Ref<Object>> Helper::findTargetCircle_Real(const Object& centerObj, float distance) {
    List<Ref<Object>> found = enemiesAround(centerObj, distance);
    sortFrom(centerObj.position() + kMiddle, found);
    return found;
}

List<Ref<Object>> Helper::findTargetCircle_Real2(const Object& centerObj) {
    constexpr int kEnough = 15;
    List<Ref<Object>> found;
    // Tries 4, 6, 8 and 10 units. Each wider circle holds the one before, so its list replaces the
    // old one instead of being added, which would double the targets. With 9 enemies at 4 units
    // and 17 at 6 it stops there and cuts to 15.
    for (float radius = 4; radius <= 10 && found.count() < kEnough; radius += 2) found = enemiesAround(centerObj, radius);
    if (found.count() > kEnough) found.resize(kEnough);  // any of them: they are not in order yet
    sortFrom(centerObj.position() + kMiddle, found);
    return found;
}

List<Ref<Object>> Helper::findTargetCircleByBossFirst(const Object& centerObj, float distance) {
    List<Ref<Object>> found = enemiesAround(centerObj, distance);
    const Vec2 from = centerObj.position() + kMiddle;
    // The distance leads the pair, so being a boss decides only between exact equals: another
    // enemy at 25 squared units comes before a boss at 16.
    return ArrayHelper::OrderByDescending(found, [&](const Ref<Object>& one) { return std::pair((one->position() - from).squared(), isBoss(*one)); });
}

List<Ref<Object>> Helper::findTargetByDir(const Object& playerUnit, float distance, Vec2 dir, float sectorAngle) {
    List<Ref<Object>> found;
    const Vec2 from = playerUnit.position();
    for (const Collider* collider : around(playerUnit, {}, distance, On::Monster)) {
        const Vec2 way = collider->object().position() - from;
        // The dot product over both lengths is the cosine, so `dir` needn't have length 1. For dir
        // (1, 0) and way (3, 3) that is 3 / 4.24, or 45 degrees: kept for a sectorAngle of 60,
        // left out for 30. Without the clamp, rounding could push it past 1, acos would give NaN,
        // and a monster straight ahead would be lost.
        const float lengths = std::sqrt(dir.squared() * way.squared());
        // A monster on the very spot of `playerUnit` is in every direction.
        const float angle = lengths < 1e-15f ? 0 : std::acos(clamp(dir.dot(way) / lengths, -1.f, 1.f)) * 57.29577951f;
        if (angle < sectorAngle) found.add(collider->object());
    }
    sortFrom(from, found);
    return found;
}

// ---- The field --------------------------------------------------------------------------------------------------

bool Helper::isBoss(const Object& target) {
    const FieldUnit* unit = target.get<FieldUnit>();
    return unit && unit->countsAsBoss();
}

bool Helper::isInScreen(Vec2 postion) { return battleField.view.contains(postion); }
Vec2 Helper::getScreenCenter() { return battleField.view.centre(); }
// Keeps the sign, on which MoveInObj relies; equals give `a`.
float Helper::calMin(float a, float b) { return std::fabs(b) < std::fabs(a) ? b : a; }

Vec2 Helper::randInScreen() {
    const auto between = [](float low, float high) {
        // From 0 to 3, `least` is 2 and `most` 1: too narrow to draw from, so `most` is taken.
        const int least = toInt(low) + 2, most = toInt(high) - 2;
        return float(least < most ? Global::RDInt(least, most) : most);
    };
    const Vec2 low = battleField.view.low(), high = battleField.view.high();
    return {between(low.x, high.x), between(low.y, high.y)};
}

Vec2 Helper::MoveInObj(Vec2 oldPos) {
    if (!battleField.map || battleField.map->contains(oldPos)) return oldPos;
    const Vec2 fromLow = oldPos - battleField.map->low(), fromHigh = oldPos - battleField.map->high();
    // Signed ways from the nearer edge on each axis; the shorter one is taken back. On a map of 20
    // by 10 from (0, 0), the point (23, 6) has dx 3 and dy -4, and becomes (20, 6).
    const float dx = calMin(fromLow.x, fromHigh.x), dy = calMin(fromHigh.y, fromLow.y);
    return std::fabs(dx) > std::fabs(dy) ? oldPos - Vec2{0, dy} : oldPos - Vec2{dx, 0};
}

bool Helper::IsRectangleIntersecting(const Object& rect1, const Object& rect2) {
    // Both are taken as upright boxes around their positions. Widths of 2 and 4 reach 3, so
    // centres 3 apart still touch.
    const Vec2 apart = rect1.position() - rect2.position(), reach = (sizeOf(rect1) + sizeOf(rect2)) / 2;
    return std::fabs(apart.x) <= reach.x && std::fabs(apart.y) <= reach.y;
}

bool Helper::IsPointInEllipse(Vec2 pos, Vec2 center, float a, float b) {
    // Scaling by `a` and `b` turns the ellipse into a circle of radius 1, so neither may be 0. The
    // edge counts as inside.
    const Vec2 off{(pos.x - center.x) / a, (pos.y - center.y) / b};
    return off.squared() <= 1;
}
