/*
 * Computes the hero's current values on request from the base numbers of his level, the attribute
 * tables, gifts, buffs, weapon effects and arts of companions. Nothing is stored, so a change in a
 * table or buff shows at the next call. Percentages from the same kind of source are mostly added
 * together first, then multiplied with the base, and flat amounts follow. The order of these steps
 * decides the result, so a new bonus has to be put in with care.
 */
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/FightState.h"
#include "battle/hero/Growth.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Skills.h"
#include "engine/object/Time.h"
#include "state/Player.h"

// The hero's values. Outside a battle there are no buffs, weapons or companions, and the tables alone answer.

using shenBinCtrl::jue;  // by divine weapon: value of its special effect while that runs, else 0

enum : int { kReturningEdge = 7105001, kSingleMind = 7105002, kThunderPool = 7101001, kCallThunder = 7001001 };  // arts of companions

// Without a buff manager the answer is 0, which lets the methods below ask for buffs outside a
// battle too.
int HeroAttributes::buffs(int id) const { return buffManager ? buffManager->getBuffNum(id) : 0; }

static float strengthOf(int buff) { return float(SD::skillbuff_dic.at(buff).effectVal); }

// A value of an art of the companion that fights beside the hero, while its sword formation stands; none without it.
// `index` counts an art's values from 0.
static std::optional<int> swordFormationArt(const HeroAttributes& hero, int id, int index) {
    // The battle is checked before its companion is read. An empty answer means that the art
    // doesn't apply, which differs from an art with the value 0.
    if (!game.fightCtrl || !game.fightCtrl->curFightNpc || hero.buffs(BUFF::NPC_JIANZHENG) < 1) return {};
    const Shared<npcInfo>& npc = game.fightCtrl->curFightNpc->thisNpc;
    if (!npc) return {};
    return toInt(getShenTongEffect(*npc, id, index));
}

// A value of an art of the companion whose thunder light the hero carries; none without it.
static std::optional<float> thunderLightArt(const HeroAttributes& hero, int id, int index) {
    // At least one stack also proves that buffManager is there, so the next line may use it.
    if (hero.buffs(BUFF::NPC_LEIGUANG) < 1) return {};
    const buff* light = hero.buffManager->getBuff(BUFF::NPC_LEIGUANG);
    if (!light || !light->npc) return {};
    // The companion is taken from the buff itself, not from the one who fights beside him now.
    return float(getShenTongEffect(*light->npc, id, index));
}

static int secondsStill(const HeroAttributes& hero) { return toInt(float(Time::now()) - hero.lastMoveTick); }

// ---- Hit points --------------------------------------------------------------------------------------------------

int HeroAttributes::getMaxHp() const {
    const int base = SD::break_Dic.at(game.lv).hp + game.curHero->addHp;
    constexpr int kCostsHitPoints = 21;    // equipment effect; among attributes 21 is something else
    // The percentage raises only the base; the hit points of the equipment are added unraised. A
    // base of 1000 with 20 percent and 300 from equipment gives 1500.
    int hp = getZhuangBeiAttr(AttrType::baseHP) + toInt((1 + (float(sumWithEquipment(AttrType::MaxHP)) + fractionOf(*this, AttrType::MaxHP)) / 100) * float(base));
    // Going on from 1500: doubled to 3000, with a gift of 100 it is 3100, and the pet halves that
    // to 1550. The flat addMaxHP at the end is touched by none of these.
    if (gift(Gift::DoubleHitPoints)) hp *= 2;
    hp += gift(Gift::HitPoints);
    if (isLongPet(game)) hp /= 2;
    if (zhuangbeiBuff.has(kCostsHitPoints)) hp = toInt(float(hp) * 0.7f);
    return hp + getAddAttr(AttrType::addMaxHP);
}

float HeroAttributes::getHPRecove() const {
    // A recovery of 10 with 5 more, 20 percent and a flat 3 gives 15 * 1.2 + 3 = 21.
    const float base = HPRecove + float(getAddAttr(AttrType::HPRecove));
    return base * (1 + float(sum(AttrType::HPheals)) / 100) + float(getAddAttr(AttrType::HPhealsVal));
}

// The part that doesn't hang on the moment; getDefense() adds weapon effect, standing still, low
// hit points, companion and shields.
float HeroAttributes::lastingDefense() const {
    return Defense + float(sum(AttrType::defense) + gift(Gift::Defense)) + fractionOf(*this, AttrType::defense);
}

float HeroAttributes::getDefense() const {
    float defense = lastingDefense() + float(jue(203));
    // Three seconds give 0, four give 5, and from nine on it stays at 30.
    if (gift(Gift::DefenseWhenStill)) defense += float(clamp(5 * secondsStill(*this) - 15, 0, 30));  // from the fourth second on
    if (const int more = gift(Gift::DefenseWhenWeak); more && HP / float(getMaxHp()) < 0.2f) defense += float(more);
    if (const auto art = swordFormationArt(*this, kReturningEdge, 0)) defense += float(*art + getAddAttr(AttrType::ATTR_169));
    // A shield counts once, however many stacks of it there are.
    for (const int shield : {BUFF::SHUIMUHUTI, BUFF::TianhePingzhang})
        if (buffs(shield) >= 1) defense += strengthOf(shield);
    return defense;
}

// ---- Attack ------------------------------------------------------------------------------------------------------

float HeroAttributes::getBuffAttackAttr() const {
    float percent = 0;
    if (const int stacks = buffs(BUFF::FIREZENGYI); stacks >= 1) percent = float(stacks) * strengthOf(BUFF::FIREZENGYI);
    // Each full 500 of the field MaxHP counts, 20 at most, so more than 10000 brings nothing
    // further.
    return percent + float(getZhuangBeiAttr(AttrType::E_500HpToDamage) * clamp(toInt(MaxHP / 500), 0, 20));
}

// The percentage alone, as a whole number and without the fractions that getAttackAttonNew() adds.
int HeroAttributes::getAttackAtton() const {
    return toInt(float(sumWithEquipment(AttrType::attack)) + getBuffAttackAttr());
}

float HeroAttributes::getAttackAttonNew() const {
    auto attack = float(SD::break_Dic.at(game.lv).damage);
    if (const auto art = thunderLightArt(*this, kThunderPool, 1)) attack *= 1 + *art / 100;
    const float percent = float(sumWithEquipment(AttrType::attack)) + fractionOf(*this, AttrType::attack) + getBuffAttackAttr();
    // A level damage of 200 raised by an art of 10 percent is 220; with 50 percent and a base
    // attack of 80 that makes 220 * 1.5 + 80 = 410. The base attack isn't raised and counts as at
    // least 1.
    return attack * (1 + percent / 100) + float(std::max(coreAttGraph.baseAttack, 1)) + fractionOf(*this, AttrType::baseAttack);
}

int HeroAttributes::getCritical(Chance which) const {
    const int lasting = toInt(Critical + float(sum(AttrType::critical))) + (isDiaoYuShePet(game) ? 15 : 0);
    const int byConstellation = gift(Gift::AlwaysCritical) + gift(Gift::TreasureCriticals);
    // Lasting leaves out whatever depends on the moment: the companion's art, the weapon's effect
    // and standing still.
    if (which == Chance::Lasting) return lasting + byConstellation;
    const int art = swordFormationArt(*this, kSingleMind, 2).value_or(0), still = gift(Gift::CriticalsWhenStill);
    // With 20 lasting, 5 from the art, 30 by constellation and 40 from the weapon he has 65,
    // because the 30 don't count while it runs.
    if (fightState.dicJueDoing.has(204)) return lasting + art + jue(204);  // a weapon's effect in place of the constellation
    return lasting + art + byConstellation + (still && secondsStill(*this) >= 4 ? still : 0);
}

// ---- Moving ------------------------------------------------------------------------------------------------------

float HeroAttributes::getSpeed() const {
    const auto factor = [](float percent) { return 1 + percent / 100; };
    // Percentages inside one factor add up, while separate factors multiply: two of 20 percent
    // each make 1.44 and not 1.4.
    float speed = baseSpeed * factor(float(sum(AttrType::speed) + getZhuangBeiAttr(AttrType::speed)) + fractionOf(*this, AttrType::speed));
    if (const jueShenBinDoing* rush = fightState.dicJueDoing.find(205)) speed *= factor(rush->attr.effect1);
    float arts = 0;
    // The three arts are summed first and so form one factor.
    for (const int art : {41908, 41909, 41910}) arts += ShenTongCtrl::getEquipXinFaAtton(art);
    speed *= factor(arts);
    if (gift(Gift::TwoStances)) speed *= hero11StatusIsA ? 1.25f : 0.25f;
    constexpr int kWindBoots = 91016;      // found in the dungeons
    if (game.fightCtrl) speed *= factor(float(10 * std::max(game.fightCtrl->getZldgItemCount(kWindBoots), 0)));
    // Each stack takes 20 percent, so five bring him to a stop; the next line stops at 80 percent
    // and leaves him a fifth.
    speed *= factor(float(-std::min(20 * buffs(BUFF::BUFFREDUCESPEED), 100)));  // never backwards
    speed *= factor(float(-std::min(20 * buffs(BUFF::TONGGUANG), 80)));
    if (buffs(BUFF::XUANYUN2) >= 1 || buffs(BUFF::JIYUN) >= 1) speed = 0;
    if (const auto art = thunderLightArt(*this, kCallThunder, 0)) speed *= factor(*art + float(getAddAttr(AttrType::ATTR_173)));
    if (buffs(BUFF::Behit_SpeedUp) >= 1) speed *= factor(strengthOf(BUFF::Behit_SpeedUp));
    // At full hit points the equipment's bonus is added flat, after all factors, so none of them
    // raises it.
    return MaxHP == HP ? speed + float(getZhuangBeiAttr(AttrType::E_MaxHP_AddMoveSpeed)) : speed;
}

float HeroAttributes::getPickRange() const {
    const int more = fightState.dicJueDoing.has(208) ? jue(208) : sum(AttrType::getrange);  // a weapon's effect counts alone
    float range = PickRange * (1 + float(more) / 100);
    if (game.fightCtrl && game.fightCtrl->isZLDG()) {
        constexpr int kLongHoe = 91003;
        const int hoes = game.fightCtrl->getZldgItemCount(kLongHoe);
        // Two hoes give 140 percent before the weapons' share is added. A range of 2 would be 2.8,
        // which the next line lifts to 4.
        range *= (float(100 + 20 * hoes) + shenBinCtrl::effect1(333) + shenBinCtrl::effect1(334)) / 100;
        range = std::max(range, 4.0f);
    }
    return range;
}

int HeroAttributes::getRefreshEntriesNumber() const {
    // The comparison adds exactly 1, however large the value in the table is.
    return 3 + gift(Gift::MorePerks) + (getGongFaBuffAdd(AttrType::refreshEntriesNumber) > 0);
}

// ---- Bullets -----------------------------------------------------------------------------------------------------

int HeroAttributes::ofBoard(int skillid, int id) {
    return NatalBoard::current ? NatalBoard::current->getFuZhuFaBaoAttr(skillid, id) : 0;
}

int HeroAttributes::getBallisticNum() const { return sum(AttrType::ammonumber) + jue(206); }

int HeroAttributes::getBallisticRange() const {
    int range = sum(AttrType::ammorange);
    if (shenBinCtrl::hasEquipShenBin(327)) range += 50;
    if (shenBinCtrl::hasEquipShenBin(331)) range += 100;
    // The gift's number counts once for each thunder art worn: 10 with three arts adds 30.
    if (const int more = gift(Gift::ThunderArtsWiden)) range += more * ShenTongCtrl::getEquipXinFaNumber(XI::LEI);
    return range;
}

int HeroAttributes::getBallisticTime() const {
    // Whole minutes of the battle: 3:40 gives 3 and so 30 more, and from the fifth minute on it
    // stays at 50.
    const int minutes = game.fightCtrl && gift(Gift::MoreByMinutes) ? toInt(game.fightCtrl->flyTimes / 60) : 0;
    return 10 * clamp(minutes, 0, 5) + sum(AttrType::ammotime);
}

int HeroAttributes::getSpecBeatBack(const skillConfig* skcfg) { return skcfg ? ofBoard(skcfg->id, AttrType::beatback) : 0; }

// Needs a running battle, unlike most values here. A talisman found in the skill system answers
// with its own value alone; otherwise the hero's, the skill's, the companion's and the board's
// pushes are added. Without a skill the parts that need its id are left out.
int HeroAttributes::getBeatBack(const skillConfig* skcfg) const {
    if (ShenTongCtrl::GetShenTongXi(skcfg) == XI::FUFA)
        if (const auto* talisman = game.fightCtrl->chinfo->sksys->fufaSkillDic.find(skcfg->id)) return toInt((*talisman)->getAttr(AttrType::beatback));
    int push = sum(AttrType::beatback) + (skcfg ? getSkillAddAttr(skcfg->id, AttrType::beatback) : 0);
    if (game.fightCtrl->curFightNpc) push += game.fightCtrl->curFightNpc->getAddAttr(AttrType::beatback);
    return push + getSpecBeatBack(skcfg);
}
