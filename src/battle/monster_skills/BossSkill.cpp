/*
 * Marked blows and lane dashes run as coroutines that fix their place, show it, wait, and only
 * then hurt or move. Both kinds of dash first shorten their way to the map. A rush also swaps the
 * damage of the monster's touch, which ended() puts back.
 */
#include "battle/monster_skills/BossSkill.h"

void BossSkill::afflicts(simpleButtleControll& bullet, int buff, int stacks) {
    bullet.buff = buff;
    bullet.addbuffLay = stacks;
}

Task BossSkill::markedBlow(Vec2 at, float radius, float warns, float hurts, std::string effect) {
    const Ref<Object> mark = warn(at, radius, warns);
    co_await seconds(warns);
    if (effect.empty()) {
        strike(mark);
    } else {
        show(effect, at, 1, radius);
        giveBack(mark, hurts);
    }
    blow(at, radius, hurts);
}

Vec2 BossSkill::withinMap(Vec2 to) const {
    if (!battleField.map) return to;
    const Vec2 from = owner().position(), way = to - from, low = battleField.map->low() - from, high = battleField.map->high() - from;
    float share = 1;                   // of the way that lies within the map
    // The nearest edge on either axis sets the share; an axis without movement would divide by
    // zero. With an edge 6 away on a way of 10, both axes shrink to 0.6, which keeps the
    // direction.
    for (const float Vec2::*axis : {&Vec2::x, &Vec2::y})
        if (const float by = way.*axis; by != 0) share = std::min(share, (by > 0 ? high : low).*axis / by);
    // A negative share means he is already outside and heading further out, so he stays put.
    return from + way * std::max(share, 0.f);
}

Ref<Object> BossSkill::warnDash(std::string_view mark, Vec2 way, float seconds) {
    const Rect body = unit().boxcollider2D->bounds();
    const Vec2 ahead = way.unit();
    // A body 2 wide and 1 high that dashes right gets a lane 1 across, reaching 1 past the end.
    const float along = std::abs(ahead.x) * body.width + std::abs(ahead.y) * body.height;
    const float across = std::abs(ahead.x) * body.height + std::abs(ahead.y) * body.width;
    return warnLane(mark, body.centre() - heroBody(), way, {way.length() + along / 2, across}, seconds);
}

Task BossSkill::dashAlongLane(Vec2 to, float warns, float lasts) {
    to = withinMap(to);
    constexpr float kFills = 0.2f;     // s at least, also when the boss starts at once
    const Ref<Object> lane = warnDash("monsterDangerLane", to - owner().position(), std::max(warns, kFills));
    co_await seconds(warns);
    co_await dash(to, lasts);
    giveBack(lane);
    face(heroPlace());
}

Task BossSkill::rush(Vec2 to, float lasts, int hate) {
    rushing = true;
    unit().dashHate = hate;
    if (!unit().mustCloseBox) unit().boxcollider2D->enable(true);  // it is off out of view, where a rush may begin
    co_await dash(withinMap(to), lasts);
    // Named with its class, so that a derived skill's own ended() doesn't run in mid-cast.
    BossSkill::ended();                // the touch hurts as usual again
}

void BossSkill::ended() {
    if (!std::exchange(rushing, false)) return;
    unit().dashHate.reset();
    unit().hate = unit().monsterConfig->hate;
}
