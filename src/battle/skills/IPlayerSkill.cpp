/*
 * Gives the skill scripts of the hero's side their cast, bullets and aims. The public DeploySkill
 * notes the row, the talisman and the caster, then starts the script's own DeploySkill, whose
 * helpers read them. Bullets come from the factory and pass through ready, which puts the row's
 * values on them before the script adds its own. Aims are searched about the skill's object, not
 * about the hero.
 */
#include "battle/skills/IPlayerSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Permutation.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/FactroyManager.h"
#include "engine/object/Time.h"

void IPlayerSkill::DeploySkill(const skillConfig& skconfig, const Shared<::fufaSkill>& given, const Ref<Object>& castBy) {
    // All three are replaced at each cast, the empty ones too: otherwise a reused object would
    // keep the talisman or the caster of its last cast.
    ownRow = &skconfig;
    ownTalisman = given;
    owner = castBy;
    DeploySkill();
}

const skillConfig& IPlayerSkill::row() const {
    if (!ownRow) throw Failure("a skill that was not cast");
    return *ownRow;
}
charStatus& IPlayerSkill::hero() const { return *game.fightCtrl->chinfo; }
// An owner that was destroyed counts as none, so the hero steps in. Only the place comes from
// here: numbers and perks are still read from hero().
Object& IPlayerSkill::caster() const { return owner ? *owner : hero().object(); }
int IPlayerSkill::count() const { return row().buttleNum + hero().getBallisticNum() + hero().getSkillBallisticNum(row().id); }
// The row counts in milliseconds: 250 gives 0.25 s. A row with 0 still waits one step between
// bullets.
Wait IPlayerSkill::interval() const { return seconds(std::max(float(row().buttleInterval) / 1000, Time::kStep)); }
int IPlayerSkill::level2() const { return hero().getPoSkillFabaoLv2Entries(row().id); }

// ---- Bullets -----------------------------------------------------------------------------------------------------

std::string_view IPlayerSkill::bulletName(int place) const {
    std::string_view names = row().buttlePre;
    // For a|b|c and place 1 this cuts off a| and the return below takes b. A place past the end
    // gives the last name.
    for (size_t cut; place > 0 && (cut = names.find('|')) != names.npos; --place) names.remove_prefix(cut + 1);
    return names.substr(0, names.find('|'));
}

Object& IPlayerSkill::ready(Object* bullet) const {
    if (!bullet) throw Failure("skill " + std::to_string(row().id) + " has no bullet");
    BulletSetting::setBullet(*bullet, row());
    return *bullet;
}

Object& IPlayerSkill::shoot(float degrees, std::string_view bullet) {
    return ready(FactroyManager::CreactSkillBullet(nameOf(bullet), &object(), object().position(), degrees, true));
}
Object& IPlayerSkill::shootTo(Vec2 direction, std::string_view bullet) {
    Object& shot = shoot(0, bullet);
    shot.setRight(direction);
    return shot;
}
Object& IPlayerSkill::shootAt(const Object& target, std::string_view bullet) { return shootTo(target.position() - object().position(), bullet); }
Object& IPlayerSkill::place(Vec2 at, std::string_view bullet) { return ready(FactroyManager::CreactSkillBullet(nameOf(bullet), at, 0, true)); }

List<float> IPlayerSkill::ring(int number) { return Permutation::BulletPermutation360Data(number, 360, false); }
List<float> IPlayerSkill::fan(int number, float width) { return Permutation::BulletPermutation360Data(number, width, true); }
simpleButtleControll& IPlayerSkill::hits(Object& bullet) { return bullet.need<simpleButtleControll>(); }

void IPlayerSkill::burn(Object& bullet, int skillid) const {
    const int stacks = hero().getSkillAddAttr(skillid, AttrType::ATTR_NEWFABAO_ADDZHUOSHAO);
    // Without the perk the bullet keeps the buff that it already has.
    if (stacks <= 0) return;
    hits(bullet).buff = BUFF::ZHUOSHAO;
    hits(bullet).addbuffLay = stacks;
}

void IPlayerSkill::giveBack(const Ref<Object>& thing, float seconds) {
    if (seconds > 0) FactroyManager::Despawn(thing, seconds);
    else FactroyManager::Despawn(thing);
}

// ---- Aims --------------------------------------------------------------------------------------------------------

Targets IPlayerSkill::enemiesWithin(float radius) const { return Helper::findTargetCircle(object(), radius); }

Object* IPlayerSkill::nearest(float radius) const {
    Object* best = nullptr;
    float least = 0;
    for (const Ref<Object>& target : enemiesWithin(radius)) {
        const float apart = (target->position() - object().position()).squared();
        // Squares are enough to compare. Of two equally near the earlier in the list stays.
        if (best && apart >= least) continue;
        best = target.get();
        least = apart;
    }
    const monsterStatus* monster = best ? best->get<monsterStatus>() : nullptr;
    // The distance was measured to the monster itself, but the result may be its HitFxPos: use it
    // as a point to aim at, and don't expect the monster's components on it.
    return monster && monster->HitFxPos ? monster->HitFxPos.get() : best;
}

Vec2 IPlayerSkill::aim(float radius) const {
    const Object* target = nearest(radius);
    // Not of unit length: towards an enemy it is as long as the distance.
    return target ? target->position() - object().position() : game.fightCtrl->getPlayerMoveDir();
}

void IPlayerSkill::replaces(int skillid) const { hero().sksys->removeSkill(skillid); }
