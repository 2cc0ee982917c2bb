/*
 * Sets up a thrown object and makes its numbered pieces, whose names and sizes come from the row
 * and radius stored by setOut.
 */
#include "battle/monster_skills/Thrown.h"
#include "battle/monster_skills/DangerMark.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"

void Thrown::setOut(const monsterSkill& row, Object& thrower, float reach) {
    skconfig = &row;
    owner = thrower;
    radius = reach;
    hate = row.hate + thrower.need<monsterStatus>().monsterConfig->hate;
}

Ref<Object> Thrown::piece(int number, Vec2 at) const {
    return MonsterSkill::makeLoose(skconfig->buttlePre + "_" + std::to_string(number), at);
}

Ref<Object> Thrown::warn(int number, Vec2 at, float seconds) const {
    const Ref<Object> mark = piece(number, at);
    if (DangerMark* danger = mark->get<DangerMark>()) danger->fill(radius, seconds);
    return mark;
}

// Reaches only pooled children. Loose pieces from piece() or warn() have to be given back by
// whoever made them.
void Thrown::hidden() {
    object().eachChild([](Object& child) {
        if (child.pooled) FactroyManager::Despawn(child);
    });
}
