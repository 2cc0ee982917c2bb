#include "battle/monster_skills/Thrown.h"
#include "battle/monster_skills/DangerMark.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"

static Object& take(const std::string& name, Vec2 at) {
    Object* made = FactroyManager::CreactSkillBullet(name, at, 0, false);  // not the hero's
    if (!made) throw Failure("there is no " + name);
    return *made;
}

Object& Thrown::makeOf(const monsterSkill& row, Object& owner) { return take(row.buttlePre, owner.position()); }
Ref<Object> Thrown::piece(int number, Vec2 at) const { return take(skconfig->buttlePre + "_" + std::to_string(number), at); }

Ref<Object> Thrown::warn(int number, Vec2 at, float seconds) const {
    const Ref<Object> mark = piece(number, at);
    if (DangerMark* danger = mark->get<DangerMark>()) danger->fill(radius, seconds);
    return mark;
}

int Thrown::damage() const {
    const monsterStatus* unit = owner ? owner->get<monsterStatus>() : nullptr;
    return skconfig->hate + (unit && unit->monsterConfig ? unit->monsterConfig->hate : 0);
}

void Thrown::hidden() {
    object().eachChild([](Object& child) {
        if (child.pooled) FactroyManager::Despawn(child);
    });
}
