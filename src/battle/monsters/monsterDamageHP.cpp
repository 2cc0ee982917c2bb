#include "battle/flow/ParabolaCtrl.h"
#include "battle/hero/MingZuo.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterScripts.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/DamageDone.h"
#include "battle/monsters/Hit.h"
#include "config/C.h"
#include "engine/object/Time.h"

// What is left of a hit goes through covers, shields and armour, and then off the hit points.

using Info = ZhuangBeiBuffInfo;

// ---- Covers and shields ------------------------------------------------------------------------------------------------

static void showShield(const monsterStatus& monster) {
    if (game.fightCtrl->topUI) game.fightCtrl->topUI->freshBossHuDunSlider(monster.huDunHP, monster.MAXHP);
}

bool passShields(monsterStatus& monster, double& damage) {
    if (monster.fangHuZhaoHP > damage) return monster.fangHuZhaoHP -= damage, false;
    damage -= std::exchange(monster.fangHuZhaoHP, 0);
    if (monster.huDunHP <= 0) return true;
    if (monster.huDunHP > damage) {
        monster.huDunHP -= damage;
        showShield(monster);
        return false;
    }
    damage -= whole(std::exchange(monster.huDunHP, 0));
    showShield(monster);
    if (game.fightCtrl->getBossBuff(11)) addStacks(*monster.buffManager, BUFF::HUDUNYISHANG);
    return true;
}

bool isLocked(const monsterStatus& monster, double damage) {
    const Ref<Object> cast = monster.skillSystem ? monster.skillSystem->getRuningSkill(1001) : nullptr;
    HitPointLock* lock = cast ? cast->get<HitPointLock>() : nullptr;
    return lock && lock->isLockHP() && lock->addXiShouHate(damage);
}

// Affix 7: the fewer kinds of debuffs a boss carries, the less it takes.
static double lessByAffix(const monsterStatus& monster, double damage) {
    const bossBuff* affix = monster.isBoss() ? game.fightCtrl->getBossBuff(7) : nullptr;
    if (!affix) return damage;
    const float percent = (1 - float(monster.buffManager->getDebuffCount() * affix->valueY) / 100) * float(affix->valueX);
    return percent > 0 ? damage * double(1 - percent / 100) : damage;
}

// Armour, which dead summoners weaken for bosses.
static double lessByArmour(const monsterStatus& monster, double damage) {
    const int armour = monster.monsterConfig->reduceHateBeenAttack;
    if (armour <= 0) return damage;
    return std::max(0.0, damage - (monster.isBoss() ? toInt(float(100 - Info::XUErhba) / 100 * float(armour)) : armour));
}

// ---- What answers the hit ------------------------------------------------------------------------------------------------

void tellBoss(monsterStatus& monster, double damage) {
    FightCtrl& fight = *game.fightCtrl;
    if (game.isInfiModel || fight.curStage().bossid != monster.monsterConfig->id) return;
    fight.freshBossHPSlider(float(monster.HP / monster.MAXHP), monster.HP, monster.MAXHP, &*monster.buffManager, false);
    game.reduceBossHP = std::min(game.reduceBossHP + damage, std::numeric_limits<double>::max());
}

static void answer(monsterStatus& monster, bool area) {  // by the affixes that it carries
    const int minutes = toInt(monster.liveFlytimes / 60);
    BuffManager& buffs = *monster.buffManager;
    if (area) {
        if (monster.getBossBuff(BOSSBUFF::QIANGJIAN)) addTimedStacks(buffs, BUFF::BOSS_QIANGJIAN, minutes + 1);
        if (monster.getBossBuff(BOSSBUFF::ZAISHENG) && Time::now() - monster.lastZaiShengTick >= 2) {
            monster.lastZaiShengTick = Time::now();
            monster.HP = std::min(monster.MAXHP, monster.HP + minutes * 200 + 200);
        }
    } else {
        if (monster.getBossBuff(BOSSBUFF::WUXUE)) buffs.removeBuffForBoss(1);
        if (monster.getBossBuff(BOSSBUFF::YINGPI)) addTimedStacks(buffs, BUFF::BOSS_YINPI);
    }
}

// Fire sets off fire seeds, wood turns fire poison into poison.
static void chain(monsterStatus& monster, const skillConfig& skill) {
    const XI xi = ShenTongCtrl::GetShenTongXi(&skill);
    BuffManager& buffs = *monster.buffManager;
    const int from = xi == XI::HUO ? BUFF::HUOZHONG : xi == XI::MU ? BUFF::HUODU : BUFF::NONE;
    const int stacks = from ? buffs.getBuffNum(from) : 0;
    if (stacks < 1) return;
    buffs.removeBuff(from, stacks);
    if (xi == XI::MU) return addStacks(buffs, BUFF::ZHONGDU, 2 * stacks);
    addStacks(buffs, BUFF::ZHUOSHAO, stacks);
    burstInFire(monster.object().position());
}

static void throwBack(monsterStatus& monster, const skillConfig* skill) {
    const FightCtrl& fight = *game.fightCtrl;
    const bool always = skill && skill->id == 50001;
    if (monster.monsterConfig->canmove != 1 || monster.isBoss() || !monster.playerUnit || (fight.topUI && !fight.topUI->togJiTuiMonster->on)) return;
    if (!always && gameClock.serverTime - monster.lastJiTuiTick < 2000) return;
    monster.lastJiTuiTick = gameClock.serverTime;
    float distance = C::MonsterRepelDistance;
    if (skill) {
        distance = (distance + float(skill->addRepel) / 10) * float(fight.chinfo->getBeatBack(skill) + 100) / 100;
        if (getMingZuoLv(8785) > 3 && ShenTongCtrl::GetShenTongXi(skill) == XI::JIAN) distance += 4;
    }
    const Vec2 from = monster.object().position(), way = (from - monster.playerUnit->position()).unit();
    ParabolaCtrl::Jump(monster.object(), from, from + way * distance, false, 3, 2, 0.2f);
}

// ---- A hit ---------------------------------------------------------------------------------------------------------------

void monsterStatus::ReduceHP(const skillConfig* skillcfg, double damageVal, bool isAreaDamge) {
    if (isDead) return;
    double damage = lessByAffix(*this, damageVal);
    if (!passShields(*this, damage) || isLocked(*this, damage)) return;
    damage = lessByArmour(*this, damage);

    HP -= damage;
    damageDone += damage;
    if (isBack && !beenSkillControll) isBack = bLimitMove = false;
    FightCtrl& fight = *game.fightCtrl;
    if (isBoss()) fight.accrualReduceBOSSHPperSeconde(damage);
    if (dicBossBuff) answer(*this, isAreaDamge);
    if (skillcfg) {
        chain(*this, *skillcfg);
        Info::addSkillHateRecode(skillcfg->id, damage);
    }
    if (isBoss()) tellBoss(*this, damage);

    const double taken = std::max(0.0, std::min(HP, damage));
    if (HP > 0) {
        OnDamageEvent.raise(taken);
        return throwBack(*this, skillcfg);
    }
    constexpr int kTraining = 3000;    // a stage whose monsters never fall
    if (fight.curStage().id != kTraining || fight.curStage().type != 2) return startDie(skillcfg, damage, Blow::Hit);
    HP = MAXHP;
    fight.chinfo->showDamgeBox();
    OnDamageEvent.raise(taken);
}
