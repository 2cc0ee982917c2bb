#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/ParabolaCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/DamageDone.h"
#include "config/C.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/effects/Voices.h"
#include "core/widgets/MeshText.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "state/GameClock.h"

// ---- Numbers and sparks --------------------------------------------------------------------------------------------

// It pops up, shrinks a little and fades.
static void popNumber(const NpcStatus& npc, double value, Colour colour, float peak) {
    const Vec2 head = npc.topPos ? npc.topPos->position() : npc.object().position();
    Object* number = FactroyManager::CreactUIPrefab("FightNum", head - Vec2{0, 0.5f});
    if (!number) return;
    MeshText& text = number->need<MeshText>();
    text.HAlignType = MeshText::Center;
    text.color1 = text.color2 = colour;
    text.paint.tint = kWhite;
    text.set(std::to_string(toLong(value)));
    number->setLocalScale(0.2f);
    scaleTo(*number, {peak, peak}, 0.15f);
    scaleTo(*number, {0.3f, 0.3f}, 0.3f).delay(0.45f);
    fadeTo(*number, 0, 0.3f).delay(0.75f).then([shown = Ref(*number)] { FactroyManager::Despawn(shown); });
}

static void spark(const NpcStatus& npc) {
    if (!npc.HitFxPos || !GameObjectPool::instance->haveUsable("tx_fight_hit")) return;
    FactroyManager::Despawn(FactroyManager::CreactSkillHit("tx_fight_hit", npc.HitFxPos->position()), 0.2f);
}

static bool isDue(double& last, double period) {
    if (Time::now() - last < period) return false;
    last = Time::now();
    return true;
}

void NpcStatus::PiaoXue(const skillConfig*, double damage, bool isDoubleDamage) {
    if (!canShowHP()) return;
    if (GameObjectPool::instance->haveUsable("FightNum") && isDue(lastShowHpTick, 0.2))
        popNumber(*this, damage, isDoubleDamage ? C::COLOR_DOUBLE : C::COLOR_NOMAL, isDoubleDamage ? 0.5f : 0.4f);
    if (isDue(lastShowHitTick, 0.3)) spark(*this);
}

// ---- Hits ----------------------------------------------------------------------------------------------------------

// What the hero adds to damage of an element, percent.
static float elementBonus(const charStatus& hero, XI xi) {
    const AttrGraph& graph = hero.coreAttGraph;
    switch (xi) {
        case XI::JIAN: return float(graph.PlayerSwordElement);
        case XI::SHUI: return float(graph.PlayerWaterElement);
        case XI::HUO: return float(graph.PlayerFireElement);
        case XI::MU: return float(graph.PlayerWoodElement);
        case XI::LEI: return float(graph.PlayerThunderElement);
        case XI::NONE:
        case XI::QI: return float(graph.PlayerQiElement);
        default: return 0;
    }
}

void NpcStatus::OnDamage(double damage, bool isDoubleDamage, const skillConfig* skillcfg, const shenbing_skillInfo* ssssbcfg, const npcSkill*, skillAtton skAtton) {
    if (isPet() || HP <= 0) return;
    if (skillcfg) {  // then only the hero's own strength counts
        if (!isBinDong && characteAnimation) characteAnimation->Flash();
        freshBar(true);
        if (!isEnemy()) return;
        const charStatus& hero = *game.fightCtrl->chinfo;
        const XI xi = ShenTongCtrl::GetShenTongXi(skillcfg);
        float more = elementBonus(hero, xi), factor = 1;
        if (skAtton.atton > 0) {
            if (skAtton.xi == (xi == XI::NONE ? XI(XI::QI) : xi)) more += skAtton.atton;
            else if (skAtton.xi == XI::BUFF) factor = 1 + skAtton.atton / 100;
        }
        damage = std::trunc(double(hero.coreAttGraph.DingZhiMultiplier) * factor * (1 + more / 100) * skillcfg->getHate() * hero.getAttackAttonNew());
    }
    if (isDoubleDamage && (skillcfg || ssssbcfg)) damage = calDoubleDamage(damage, skillcfg);
    PiaoXue(skillcfg, damage, isDoubleDamage);
    ReduceHP(skillcfg, damage);
}

double NpcStatus::calDoubleDamage(double damage, const skillConfig*) const {
    return damage * (1.5 + std::max(game.fightCtrl->chinfo->getAddAttr(AttrType::ATTR_3201), 0) / 100.0);
}

void NpcStatus::OnDamageBuff(int buffId, int overLayer) {
    if (isPet() || HP <= 0) return;
    const charStatus& hero = *game.fightCtrl->chinfo;
    const skillbuff& row = SD::skillbuff_dic.at(buffId);
    const double each = std::trunc(double(hero.coreAttGraph.DingZhiMultiplier) * (1 + elementBonus(hero, row.xi) / 100) * row.getHate());
    ZhuangBeiBuffInfo::addBuffHateRecode(buffId, each * overLayer);
    PiaoXue(nullptr, each * overLayer, false);
    loseHP(nullptr, each * overLayer);
}

// A hit goes through cover and shield; what is left comes off the hit points.
void NpcStatus::ReduceHP(const skillConfig* skillcfg, double damage) {
    if (HP <= 0) return;
    const double covered = std::min(damage, fangHuZhaoHP);
    fangHuZhaoHP -= covered;
    damage -= covered;
    const double shielded = std::min(damage, huDunHP);
    huDunHP -= shielded;
    damage -= shielded;
    if (damage <= 0) return;
    if (skillcfg) ZhuangBeiBuffInfo::addSkillHateRecode(skillcfg->id, damage);
    loseHP(skillcfg, damage);
    if (HP > 0 && !isBoss()) repel(skillcfg);
}

void NpcStatus::loseHP(const skillConfig* skillcfg, double damage) {
    HP -= damage;
    damageDone += damage;
    freshBar(false);
    if (isBoss()) game.reduceBossHP += damage;
    if (HP <= 0) die(skillcfg);
}

void NpcStatus::repel(const skillConfig* skillcfg) {
    if (gameClock.serverTime - lastJiTuiTick < 2000 || !playerUnit) return;
    lastJiTuiTick = gameClock.serverTime;
    float distance = C::MonsterRepelDistance;
    if (skillcfg) distance = (distance + float(skillcfg->addRepel) / 10) * float(game.fightCtrl->chinfo->getBeatBack(skillcfg) + 100) / 100;
    const Vec2 from = object().position();
    ParabolaCtrl::Jump(object(), from, from + (from - playerUnit->position()).unit() * distance, false, 3, 2, 0.2f);
}

bool NpcStatus::onZhaoHuanDamage(int64_t damage) {
    if ((isPet() && !isZhaoHuanWu) || HP <= 0) return false;
    if (characteAnimation) characteAnimation->Flash();
    if (damage > 0) {
        freshBar(true);
        popNumber(*this, double(damage), kWhite, 0.45f);
        spark(*this);
    }
    HP -= double(damage);
    freshBar(false);
    if (HP > 0) return false;
    maxSpeed = 0;
    dropBar();
    stopFigure();
    return true;
}

// ---- Death ---------------------------------------------------------------------------------------------------------

void NpcStatus::stopFigure() {
    if (characteAnimation && characteAnimation->armatureComponent) characteAnimation->armatureComponent->timeScale = 0;
}

// It dies once, whatever else hits it.
void NpcStatus::die(const skillConfig* skillcfg) {
    if (std::exchange(isDead, true)) return;
    OnDie(skillcfg);
    closeDamgeBox();
    maxSpeed = 0;
    dropBar();
    stopFigure();
    fallBack();
}

// It is thrown back, then it is gone.
Task NpcStatus::fallBack() {
    if (!isSpeedMode() && playerUnit) {
        const Vec2 from = object().position();
        co_await ParabolaCtrl::Jump(object(), from, from + (from - playerUnit->position()).unit() * C::MonsterRepelDistance, false, 5, 3, 0.3f);
    }
    dieEnd();
}

void NpcStatus::OnDie(const skillConfig*) {
    Voices::play("monsterDie", 0.8f, 0.07f);
    if (sksys) sksys->removeAllSkills();
}

void NpcStatus::dieEnd() {
    buffManager->clearAll();
    game.fightCtrl->addKill();
    FactroyManager::Despawn(object());
}
