#include "battle/flow/ParabolaCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/MingZuo.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterScripts.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/Hit.h"
#include "config/C.h"
#include "engine/object/Time.h"

// What is left of a hit goes through covers, shields and armour, and then off the hit points.

using Info = ZhuangBeiBuffInfo;

// ---- Covers and shields ------------------------------------------------------------------------------------------------

bool Foe::passShields(double& damage) const {
    if (fangHuZhaoHP > damage) return fangHuZhaoHP -= damage, false;
    damage -= std::exchange(fangHuZhaoHP, 0);
    if (huDunHP <= 0) return true;
    const bool holds = huDunHP > damage;
    if (holds) huDunHP -= damage;
    else damage -= whole(std::exchange(huDunHP, 0));   // a broken one counts without its fraction
    if (game.fightCtrl->topUI) game.fightCtrl->topUI->freshBossHuDunSlider(huDunHP, MAXHP);
    if (!holds && game.fightCtrl->getBossBuff(11)) addStacks(buffs, BUFF::HUDUNYISHANG);  // affix 11 had made it
    return !holds;
}

bool isLocked(const monsterStatus& monster, double damage) {
    constexpr int kLockingSkill = 1001;
    const Ref<Object> cast = monster.skillSystem ? monster.skillSystem->getRuningSkill(kLockingSkill) : nullptr;
    HitPointLock* lock = cast ? cast->get<HitPointLock>() : nullptr;
    return lock && lock->isLockHP() && lock->addXiShouHate(damage);
}

// Affix 7: the fewer kinds of debuffs a boss carries, the less it takes.
double Foe::lessByAffix(double damage) const {
    const bossBuff* affix = isBoss() ? game.fightCtrl->getBossBuff(7) : nullptr;
    if (!affix) return damage;
    const float percent = (1 - float(buffs.getDebuffCount() * affix->valueY) / 100) * float(affix->valueX);
    if (percent <= 0) return damage;
    damage *= double(1 - percent / 100);
    return isNpc() ? whole(damage) : damage;
}

// Affix 12: a boss that is fought for damage loses a multiple of it.
double moreBySeal(const monsterStatus& monster, double damage) {
    const bossBuff* affix = monster.isBoss() ? game.fightCtrl->getBossBuff(12) : nullptr;
    return affix ? damage * affix->valueX : damage;
}

// Armour, which dead summoners weaken for bosses.
static double lessByArmour(const monsterStatus& monster, double damage) {
    const int armour = monster.monsterConfig->reduceHateBeenAttack;
    if (armour <= 0) return damage;
    return std::max(0.0, damage - (monster.isBoss() ? toInt(float(100 - fightState.XUErhba) / 100 * float(armour)) : armour));
}

// ---- What answers the hit ------------------------------------------------------------------------------------------------

void Foe::tellBossBar(double damage) const {
    game.fightCtrl->freshBossHPSlider(float(HP / MAXHP), HP, MAXHP, &buffs, false);
    game.reduceBossHP = std::min(game.reduceBossHP + damage, std::numeric_limits<double>::max());
}

void tellBoss(monsterStatus& monster, double damage) {
    if (!game.isInfiModel && game.fightCtrl->curStage().bossid == monster.monsterConfig->id) Foe(monster).tellBossBar(damage);
}

static void answer(monsterStatus& monster, bool area) {  // by the affixes that the unit itself carries; area: the hit was no bullet
    const int minutes = toInt(monster.liveFlytimes / 60);
    BuffManager& buffs = *monster.buffManager;
    if (area) {
        if (monster.getBossBuff(BOSSBUFF::QIANGJIAN)) addStacks(buffs, BUFF::BOSS_QIANGJIAN, minutes + 1);
        if (monster.getBossBuff(BOSSBUFF::ZAISHENG) && Time::now() - monster.lastZaiShengTick >= 2) {
            monster.lastZaiShengTick = Time::now();
            monster.HP = std::min(monster.MAXHP, monster.HP + minutes * 200 + 200);
        }
    } else {
        if (monster.getBossBuff(BOSSBUFF::WUXUE)) buffs.removeBuffForBoss(1);  // one stack of each
        if (monster.getBossBuff(BOSSBUFF::YINGPI)) addStacks(buffs, BUFF::BOSS_YINPI);
    }
}

// Fire sets off fire seeds, wood turns fire poison into poison.
void Foe::detonate(const skillConfig& skill) const {
    const XI xi = ShenTongCtrl::GetShenTongXi(&skill);
    const int from = xi == XI::HUO ? BUFF::HUOZHONG : xi == XI::MU ? BUFF::HUODU : BUFF::NONE;
    const int stacks = from ? buffs.getBuffNum(from) : 0;
    if (stacks < 1) return;
    buffs.removeBuff(from, stacks);
    if (xi == XI::MU) return addStacks(buffs, BUFF::ZHONGDU, 2 * stacks);
    addStacks(buffs, BUFF::ZHUOSHAO, stacks);
    burstInFire(object.position());
}

void Foe::throwBack(const skillConfig* skill) const {
    float distance = C::MonsterRepelDistance;
    if (skill) {
        distance = (distance + float(skill->addRepel) / 10) * float(game.fightCtrl->chinfo->getBeatBack(skill) + 100) / 100;
        if (gift(Gift::SwordsThrowFar) && ShenTongCtrl::GetShenTongXi(skill) == XI::JIAN) distance += 4;
    }
    const Vec2 from = object.position(), way = (from - playerUnit->position()).unit();
    ParabolaCtrl::Jump(object, from, from + way * distance, false, 3, 2, 0.2f);  // takes 0.13 s
}

static void throwBack(monsterStatus& monster, const skillConfig* skill) {
    const FightCtrl& fight = *game.fightCtrl;
    constexpr int kSundial = 50001;    // skill
    const bool always = skill && skill->id == kSundial;
    if (monster.monsterConfig->canmove != 1 || monster.isBoss() || !monster.playerUnit || (fight.topUI && !fight.topUI->togJiTuiMonster->on)) return;
    if (!always && gameClock.serverTime - monster.lastJiTuiTick < 2000) return;    // ms
    monster.lastJiTuiTick = gameClock.serverTime;
    Foe(monster).throwBack(skill);
}

// ---- A hit ---------------------------------------------------------------------------------------------------------------

void monsterStatus::ReduceHP(const skillConfig* skillcfg, double damageVal, bool isAreaDamge, const shenbing_skillInfo* weapon) {
    if (isDead) return;
    const Foe foe(*this);
    double damage = foe.lessByAffix(damageVal);
    if (!foe.passShields(damage) || isLocked(*this, damage)) return;
    damage = moreBySeal(*this, lessByArmour(*this, damage));

    HP -= damage;
    fightState.damageDone += damage;
    if (isBack && !beenSkillControll) isBack = bLimitMove = false;  // a guard that is home again sets out
    if (isBoss()) game.fightCtrl->accrualReduceBOSSHPperSeconde(damage);
    if (dicBossBuff) answer(*this, isAreaDamge);
    if (skillcfg) {
        foe.detonate(*skillcfg);
        Info::addSkillHateRecode(skillcfg->id, damage);
    }
    if (weapon) Info::addWeaponHateRecode(weapon->id, damage);
    if (isBoss()) tellBoss(*this, damage);

    if (HP <= 0) return startDie(skillcfg, damage, Blow::Hit);
    OnDamageEvent.raise(std::max(0.0, std::min(HP, damage)));  // never more than what is left after the hit
    throwBack(*this, skillcfg);
}
