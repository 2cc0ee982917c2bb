#include "battle/companions/NpcStatus.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/FightState.h"
#include "battle/monsters/Hit.h"
#include "core/FactroyManager.h"
#include "core/widgets/MeshText.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"

// What hurts an NPC. How much a hit or a buff is worth stands in the rules that it shares with monsters: monsters/Hit.h.

// ---- Numbers and sparks --------------------------------------------------------------------------------------------

static Vec2 headOf(const NpcStatus& npc) { return (npc.topPos ? *npc.topPos : npc.object()).position(); }

// Damage numbers stand as high as over a monster.
static Vec2 numberPlace(const NpcStatus& npc) { return headOf(npc) - Vec2{0, 0.5f}; }
static void popNumber(const NpcStatus& npc, double value, bool critical) {
    const float scale = critical ? 0.6f : 0.5f, seconds = critical ? 0.4f : 0.8f;
    popNumber(numberPlace(npc), value, critical, scale, seconds);
}

static void spark(const NpcStatus& npc) {
    if (!npc.HitFxPos || !GameObjectPool::instance->haveUsable("tx_fight_hit")) return;
    FactroyManager::Despawn(FactroyManager::CreactSkillBullet("tx_fight_hit", npc.HitFxPos->position(), 0, true), 0.2f);
}

// True at most once in `period` seconds. `last`, when that was, is a float in the records of buffs, else a double.
static bool isDue(auto& last, double period) {
    if (Time::now() - last < period) return false;
    last = std::remove_cvref_t<decltype(last)>(Time::now());
    return true;
}

// Skill 40207 strikes without end: one label adds its hits up and grows. It is there even when no other numbers are shown.
void NpcStatus::countUp(double damage) {
    constexpr float kLargest = 1.2f;   // scale of the label
    last40207HateTick = Time::now();
    if (!HDUText40207) {
        HDUText40207 = FactroyManager::CreactUIPrefab("FightNum", headOf(*this));
        total40207 = damage;
        if (!HDUText40207) return;
        HDUText40207->setLocalScale(0.6f);
        dressNumber(HDUText40207->need<MeshText>(), damage, true);
        return;
    }
    HDUText40207->need<MeshText>().set(text::format(total40207 += damage, "0"));
    HDUText40207->setLocalScale(std::min(HDUText40207->localScale().x * 1.01f, kLargest));
}

void NpcStatus::dropTotal() { FactroyManager::Despawn(std::exchange(HDUText40207, nullptr)); }

void NpcStatus::PiaoXue(const skillConfig* skillcfg, double damage, bool isDoubleDamage) {
    if (skillcfg && skillcfg->id == 40207) countUp(damage);    // this one alone; over monsters also 4010140
    else if (canShowHP() && GameObjectPool::instance->haveUsable("FightNum") && isDue(lastShowHpTick, 0.2))
        popNumber(*this, damage, isDoubleDamage);
    if (canShowHP() && isDue(lastShowHitTick, 0.3)) spark(*this);
}

void NpcStatus::showBuffDamage(int buffId, double damage) {
    if (!canShowHP()) return;
    spark(*this);
    if (!isDue(buffHateTongJi[buffId].lastShowTick, 1)) return;
    popBuffNumber(numberPlace(*this), buffId, damage, 0.5f, 0.8f);
}

// ---- Hits ----------------------------------------------------------------------------------------------------------

void NpcStatus::OnDamage(double damage, bool isDoubleDamage, const skillConfig* skillcfg, const shenbing_skillInfo* ssssbcfg,
                         const npcSkill* npcskillcfg, skillAtton skAtton) {
    if (isPet() || HP <= 0) return;
    if (skillcfg) {                    // the row and the hero's strength make the damage
        if (!isBinDong && characteAnimation) characteAnimation->Flash();
        freshBar(true);
        if (!isEnemy()) return;        // a HELPER would only show its bar
        const std::optional<double> worth = damageOfSkill(*this, skillcfg, damage, isDoubleDamage, skAtton);
        if (!worth) return;
        damage = *worth;
    } else if (ssssbcfg && isDoubleDamage) {
        damage = calDoubleDamage(damage, nullptr);
    }
    PiaoXue(skillcfg, damage, isDoubleDamage);
    ReduceHP(skillcfg, damage, ssssbcfg);
    const IceMist mist = npcskillcfg && !skillcfg ? iceMistOn(*this, *npcskillcfg) : IceMist::Nothing;
    if (mist == IceMist::Freezes) setBinDong();
    if (mist != IceMist::Shatters) return;
    HP = 0;
    die(nullptr, Blow::Hit);
}

double NpcStatus::calDoubleDamage(double damage, const skillConfig* skillcfg) { return Foe(*this).calDoubleDamage(damage, skillcfg); }

// A hit goes through cover and shield; what is left comes off the hit points. An instant kill has taken
// those already, so what counts is HP, not whether this hit got through.
void NpcStatus::ReduceHP(const skillConfig* skillcfg, double damage, const shenbing_skillInfo* weapon) {
    if (isDead) return;
    const Foe foe(*this);
    damage = foe.lessByAffix(damage);
    const bool reaches = foe.passShields(damage);
    if (reaches) {
        loseHP(damage);
        if (skillcfg) foe.detonate(*skillcfg), ZhuangBeiBuffInfo::addSkillHateRecode(skillcfg->id, damage);
        if (weapon) ZhuangBeiBuffInfo::addWeaponHateRecode(weapon->id, damage);
    }
    if (HP <= 0) return die(skillcfg, Blow::Hit);
    if (!reaches || isBoss() || !playerUnit || gameClock.serverTime - lastJiTuiTick < 2000) return;  // ms
    lastJiTuiTick = gameClock.serverTime;
    foe.throwBack(skillcfg);
}

// Damage of buffs, which passes cover and shield.
void NpcStatus::OnDamageBuff(int buffId, int overLayer) {
    if (isPet() || HP <= 0) return;
    if (isBoss()) freshBar(true);      // others get their bar by a hit alone
    const double damage = damageOfBuff(*this, buffId, overLayer);
    ZhuangBeiBuffInfo::addBuffHateRecode(buffId, damage);
    showBuffDamage(buffId, damage);
    loseHP(damage);
    if (HP <= 0) die(nullptr, Blow::Buff);
}

void NpcStatus::loseHP(double damage) {
    HP -= damage;
    fightState.damageDone += damage;
    freshBar(false);
    if (isBoss()) Foe(*this).tellBossBar(damage);
}

bool NpcStatus::onZhaoHuanDamage(int64_t damage) {
    if ((isPet() && !isZhaoHuanWu) || HP <= 0) return false;
    if (characteAnimation) characteAnimation->Flash();
    if (damage > 0) {
        freshBar(true);
        popNumber(*this, double(damage), false);
        spark(*this);
    }
    HP -= double(damage);
    freshBar(false);
    if (HP > 0) return false;
    maxSpeed = 0;
    dropBar();
    setFigureSpeed(0);
    return true;
}
