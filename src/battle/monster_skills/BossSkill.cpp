#include "battle/monster_skills/BossSkill.h"
#include "core/Layers.h"

void BossSkill::afflicts(simpleButtleControll& bullet, int buff, int stacks) {
    bullet.buff = buff;
    bullet.buffHate = SD::skillbuff_dic.at(buff).effectTime;
    bullet.addbuffLay = stacks;
}

Task BossSkill::markedBlow(Vec2 at, float radius, float warns, float hurts, std::string effect) {
    const Ref<Object> mark = warn(at, radius, warns);
    co_await seconds(warns);
    strike(mark);
    if (!effect.empty()) show(effect, at, 1, radius);
    blow(at, radius, hurts);
}

Vec2 BossSkill::withinMap(Vec2 to) const {
    if (!battleField.map) return to;
    const Vec2 from = owner().position(), way = to - from, low = battleField.map->low() - from, high = battleField.map->high() - from;
    float share = 1;
    for (const float Vec2::*axis : {&Vec2::x, &Vec2::y})
        if (const float by = way.*axis; by != 0) share = std::min(share, (by > 0 ? high : low).*axis / by);
    return from + way * std::max(share, 0.f);
}

Task BossSkill::dashAlongLane(Vec2 to, float warns, float lasts) {
    to = withinMap(to);
    const Vec2 way = to - owner().position(), ahead = way.unit();
    // Red is where his feet would be when the two bodies meet, and both bodies are above their feet.
    const Rect body = unit().boxcollider2D->bounds(), his = game.fightCtrl->player->need<Collider>().bounds();
    const float width = std::abs(ahead.x) * (body.height + his.height) + std::abs(ahead.y) * (body.width + his.width);
    const Ref<Object> lane = warnLane("monsterDangerLane", body.centre() - heroBody(), way, {way.length(), width}, std::max(warns, 0.2f));
    co_await seconds(warns);
    co_await dash(to, lasts);
    giveBack(lane);
    face(heroPlace());
}

Task BossSkill::rush(Vec2 to, float lasts, int hate) {
    rushing = true;
    unit().hate = hate;
    if (!unit().mustCloseBox) unit().boxcollider2D->enable(true);  // it went off beyond the view
    co_await dash(withinMap(to), lasts);
    BossSkill::ended();
}

void BossSkill::ended() {
    if (std::exchange(rushing, false)) unit().hate = unit().monsterConfig->hate;
}

bool isHeroWithin(float radius, Vec2 centre) {
    return std::ranges::any_of(Contacts::inCircle(centre, radius, Layers::of({On::Player})), [](const Collider* one) { return one->object().name() == "Player"; });
}
