/*
 * Takes hits and lasting damage from the hero's hit points. onDamage first asks the checks that
 * can drop a hit whole, then ends what lasted until the next hit, lets the equipment answer,
 * lowers the damage in whatGetsThrough, takes the rest from HP, heals and strikes back, and at
 * last looks whether the hero falls. OnDamagePerSecond goes a shorter way through the same
 * helpers. Flags and times in fightState carry over from hit to hit. They come from several
 * clocks, in seconds or milliseconds, so a time may be compared only with the clock that wrote it.
 */
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/Dodge.h"
#include "battle/hero/FightState.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/ShieldData.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hero_skills/SwordRing.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/C.h"
#include "config/Skills.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "state/Player.h"

// What a hit does to the hero. The order of the steps is the game's balance: what stops a hit early leaves everything
// behind it untouched.

namespace {

// True once in so many seconds: that counts as a use.
bool useEvery(const std::string& coolDown, double seconds) {
    // Because asking starts the cooldown, callers put this last in their conditions: an effect
    // that the hero lacks then doesn't use up its time.
    if (!getCanCoolDown(game, coolDown, seconds)) return false;
    setCoolDown(game, coolDown);
    return true;
}

// Attributes for some seconds.
void lend(charStatus& hero, std::initializer_list<std::pair<AttrType, int>> values, float seconds, std::function<void()> atEnd = {}) {
    // The copy is needed: the array behind an initializer_list is gone by the time the timer
    // fires. It also makes sure that exactly the lent values are taken back, even if the equipment
    // has changed since. atEnd runs after that, so a flag that it clears can't let a second loan
    // overlap the first.
    const List<std::pair<AttrType, int>> lent(values);
    for (const auto& [attribute, value] : lent) hero.addAttr(attribute, value);
    hero.after(seconds, [&hero, lent, atEnd] {
        for (const auto& [attribute, value] : lent) hero.reduceAttr(attribute, value);
        if (atEnd) atEnd();
    });
}

// Chance of an effect of equipment, in percent. It is drawn from 0 to 100: 22 are 23 in 101.
bool succeeds(int percent) { return Global::RDInt(0, 100) <= percent; }

// ---- Before a hit counts -----------------------------------------------------------------------------------------

bool isSheltered(const charStatus& hero) {
    return NatalBoard::current || isAtRest(hero);
}

bool throwsBack(const charStatus& hero, int64_t hate, const Ref<Object>& attacker) {
    constexpr int kMirror = 117;           // divine weapon
    // A hit without an attacker can't be thrown back and goes on as usual. What is thrown back is
    // the full hit, before defence or anything else has lowered it.
    if (!attacker || !hero.deplayerShenBinSkilling || shenBinCtrl::getEquipedMianSkillInfo().id != kMirror) return false;
    strike(attacker, hate);
    return true;
}

void healByMarks(charStatus& hero) {
    // This runs before comesTooSoon, so even a hit that won't count can heal. The 30 s begin only
    // when there were marks: with 5 marks he gets 5 % of the maximum, with none the next hit may
    // try again.
    if (!gift(Gift::HealsByMarks) || flySince(fightState.lastMingZuo33Tick) <= 30) return;
    const int marks = hero.buffs(BUFF::ZHIMING);
    if (marks < 1) return;
    hero.heal(float(marks) * 0.01f * float(hero.getMaxHp()));
    hero.freshHPSlider();
    showOn(hero, "bullet_40911_1", 0.9f);
    fightState.lastMingZuo33Tick = float(gameClock.flyTimes);
}

bool comesTooSoon(const charStatus& hero) {
    // The last hit's time is in milliseconds of the server clock, the smallest gap between hits in
    // seconds, hence the factor.
    return game.isFightStop || flySince(game.fightCtrl->lastSelectEntriesTick) < 2.5 ||  // a perk was just chosen
           gameClock.serverTime - hero.lastDamageTick < C::hero_damage_min_cd * 1000;
}

bool spendsCharge(charStatus& hero) {
    if (hero.MianShangBuffNum < 1) return false;
    // Spending the last charge also starts an immunity with this gift. isImmune ends it after 2 s,
    // counted from the time stored here, so a running one isn't begun again.
    if (--hero.MianShangBuffNum == 0 && gift(Gift::HealsAndWardsOff) && !fightState.bWudi) {
        fightState.bWudi = true;
        fightState.lastStartWuDi = float(gameClock.flyTimes);
    }
    return true;
}

bool dodges(charStatus& hero) {
    const int chance = dodgeChance(hero);
    if (chance < 1 || !Global::byChance(chance)) return false;
    // The attack gained by a dodge isn't lent but stays, so it adds up over the fight.
    if (const int more = gift(Gift::AttackByDodging)) gainForGood(hero, AttrType::attack, more);
    return true;
}

bool breaksShield40604() {
    if (!fightState.obj40604FangHuZhao) return false;
    FactroyManager::Despawn(fightState.obj40604FangHuZhao);
    // Clearing the reference is what makes the shield stop a single hit: the check above would
    // find it again otherwise.
    fightState.obj40604FangHuZhao = nullptr;
    return true;
}

// ---- On being hit ------------------------------------------------------------------------------------------------

// Takes back what onKillSmallBossMonter gave until the next hit.
void loseStrengthOfUnhurt(charStatus& hero) {
    // exchange clears the flag while reading it, so the bonus is taken back once, however many
    // hits follow. The numbers must equal those that were given, or the attributes drift with each
    // round.
    if (std::exchange(fightState.isBuff67Got, false)) {
        hero.reduceAttr(AttrType::speed, 30);
        if (hero.zhuangbeiBuff.has(AttrType::E_KillMinBoss_addReduceCD)) hero.reduceAttr(AttrType::cooldown, 85);
    }
    if (std::exchange(fightState.buff54IsGot, false)) {
        hero.reduceAttr(AttrType::attack, 20);
        if (hero.zhuangbeiBuff.has(AttrType::E_killMinBoss_AddHate_endHate2)) hero.reduceAttr(AttrType::attack, 50);
    }
}

int64_t damageBeforeDefence(charStatus& hero, int64_t hate) {
    constexpr int kDoubled = 209;  // weapon whose special effect doubles what its owner suffers
    // Kills have given charges that each ward off a hit.
    if (fightState.buff50overLay < 1) return fightState.dicJueDoing.has(kDoubled) ? toLong(2.0 * double(hate)) : hate;
    // A charge makes the damage 0 but doesn't end the hit: the equipment still answers, and
    // shields, heals and counters take their turn. The doubling above doesn't matter then.
    --fightState.buff50overLay;
    if (hero.zhuangbeiBuff.has(AttrType::immuneHateSecond) && !fightState.buff51Start) {
        // The flag makes the hero immune for the next second, for which isImmune asks. While it is
        // set, further charges don't prolong it.
        fightState.buff51Start = true;
        hero.after(1, [] { fightState.buff51Start = false; });
    }
    return 0;
}

void feelHit(charStatus& hero) {
    // Ends even if nothing of this hit gets through in the end.
    hero.isHero4HPRecove100ing = false;
    hero.lastDamageTick = gameClock.serverTime;  // by lasting damage, too: no hit counts right after it (comesTooSoon)
}

void takeAway(charStatus& hero, int damage) {
    // HP may fall below zero here. The callers look at it only after this, and a hit's heals can
    // still lift it before that.
    hero.HP -= float(damage);
    if (game.fightCtrl->topUI) game.fightCtrl->topUI->onHeroDamage(float(damage) / float(hero.getMaxHp()));
}

void harden(charStatus& hero) {
    if (!hero.zhuangbeiBuff.has(AttrType::E_OnDamage_addDefense) || fightState.isBuff69Got) return;
    // While the flag is set no second loan is made, so the defence doesn't pile up under quick
    // hits. The 3 s run from the first hit and aren't renewed.
    fightState.isBuff69Got = true;
    lend(hero, {{AttrType::defense, hero.getZhuangBeiAttr(AttrType::E_OnDamage_addDefense)}}, 3, [] { fightState.isBuff69Got = false; });
}

void answerWithWater(charStatus& hero) {
    const int chance = hero.getZhuangBeiAttr(AttrType::E_PlayerBehit_AddBuff_Shuimuhuti);
    // One number serves twice: with a value of 20 the buff comes in 21 of 101 draws, and the heal
    // is then 20 %.
    if (hero.zhuangbeiBuff.has(AttrType::E_PlayerBehit_AddBuff_Shuimuhuti) && succeeds(chance)) {
        addStacks(*hero.buffManager, BUFF::SHUIMUHUTI);
        if (hero.zhuangbeiBuff.has(AttrType::E_PlayerBuhit_RestorePercentHp)) hero.RestorePercentHp(float(chance));  // as many percent
    }
    if (hero.zhuangbeiBuff.has(AttrType::E_PlayerBehit_AddBuff_ShuiShang)) addStacks(*hero.buffManager, BUFF::WATERZENGYI);
}

void answerWithBurst(charStatus& hero) {
    if (fightState.buff59overLay < 1) return;
    // The charge is spent and the burst comes even while the attributes below are still lent; only
    // the loan waits for its end.
    --fightState.buff59overLay;
    hero.sksys->ReliveSkill();
    if (!hero.zhuangbeiBuff.has(AttrType::E_hunDun_end_5second_addhate_addSpeed_reduceCD) || fightState.buff60Start) return;
    fightState.buff60Start = true;
    lend(hero, {{AttrType::attack, 100}, {AttrType::speed, 100}, {AttrType::cooldown, 2000}}, 5, [] { fightState.buff60Start = false; });
}

void becomeImmune(charStatus& hero) {  // once a minute
    constexpr int kLongest = 581;  // equipment effect: much longer, and the attack of effect 58 once more
    if (!hero.zhuangbeiBuff.has(AttrType::E_immuneHateSecond_per_Minute) || fightState.buff57Start) return;
    // The minute runs from the start of the last immunity, not from its end.
    if (gameClock.serverTime - fightState.lastBuff57Tick < 60000) return;
    fightState.lastBuff57Tick = gameClock.serverTime;
    fightState.buff57Start = true;
    const bool longer = hero.zhuangbeiBuff.has(AttrType::E_immuneHate_addHate), longest = hero.zhuangbeiBuff.has(kLongest);
    // With an attack value of 40, the longer effect alone lends 40 for 3 s, and together with the
    // longest 80 for 15 s. Without either, the immunity lasts 2 s and the loan adds 0.
    const int attack = hero.getZhuangBeiAttr(AttrType::E_immuneHate_addHate) * (int(longer) + int(longest));
    lend(hero, {{AttrType::attack, attack}}, longest ? 15 : longer ? 3 : 2, [] { fightState.buff57Start = false; });
}

// Must run before the damage is worked out: the defence from harden already counts against this
// hit, and the immunity from becomeImmune already stops it. Lasting damage doesn't call up the
// water.
void answerByEquipment(charStatus& hero, Fall by) {
    harden(hero);
    if (by == ByHit) answerWithWater(hero);
    answerWithBurst(hero);
    becomeImmune(hero);
    hero.sksys->checkFuShiOnDamage();
    if (hero.characteAnimation) hero.characteAnimation->Flash();
}

// ---- What stops, holds or shares the damage ----------------------------------------------------------------------

// isImmune and isFreshlyRevived also end an immunity that has lasted long enough.
bool isImmune() {
    // No timer ends this immunity, so the flag can stay set long after its 2 s, until the next
    // damage comes here.
    if (gift(Gift::HealsAndWardsOff) && flySince(fightState.lastStartWuDi) >= 2) fightState.bWudi = false;
    return fightState.buff57Start || fightState.buff51Start || (gift(Gift::HealsAndWardsOff) && fightState.bWudi);
}
bool isFreshlyRevived() {
    if (flySince(fightState.lastStartNormalWudi) >= 3) fightState.bNormalWuDi = false;
    return fightState.bNormalWuDi;
}

bool hasSwords(const SkillRef<GuardSwords>& swords) { return swords && swords->nCurJianNumber >= 1; }

// The first kind that is there decides: swords that the hero holds back stop nothing, and no other kind helps out.
bool swordStops(charStatus& hero, Fall by) {
    // Each kind loses one sword for a stopped hit, whatever the size of the hit. These can't be
    // held back, unlike the two kinds below.
    if (hasSwords(hero.xf41904)) return hero.xf41904->reduceJian(), true;
    if (hasSwords(hero.shentong110)) return !holdsSwords(hero) && (hero.shentong110->reduceJian(), true);
    if (hasSwords(hero.shentong4010140))
        return !holdsSwords(hero) && !gift(Gift::KeepsAimedSwords) && (hero.shentong4010140->reduceJian(), true);
    // Lasting damage would use up these charges at a call each, so they are kept for hits.
    if (by != ByHit || fightState.buff232Times < 1) return false;
    --fightState.buff232Times;
    showSwordMarks(hero);
    return true;
}

int behindCover(charStatus& hero, int damage) {  // of hero 7
    if (!gift(Gift::WoodenCover) || hero.Hero7FangHuZhaoHp < 1 || !hero.Hero7FangHuZhaoGameObject) return damage;
    // A cover that holds 30 takes 12 and keeps 18. Against 50 it ends and lets 20 through; against
    // exactly 30 it ends as well, with nothing left over.
    if (damage < hero.Hero7FangHuZhaoHp) {
        hero.Hero7FangHuZhaoHp -= damage;
        return 0;
    }
    damage -= hero.Hero7FangHuZhaoHp;
    endCover(hero);
    return damage;
}

// Only the fighters of the divine ability 40401 take a share: no other summon has that `pre`.
int sharedWithSummons(const charStatus& hero, int damage) {
    const int percent = hero.getAddAttr(AttrType::ATTR_722401);
    if (percent < 1) return damage;
    const List<Object*>& summons = Helper::getZhwNpcsInMyCircle(hero.object(), kHeroMiddle, 6, "zhaoHuan_NPC");
    if (summons.empty()) return damage;
    // Rounded down for each summon, and the hero keeps the remainder: of 1000 damage at 25 percent
    // three summons take 83 each and he takes 751. If a share comes to less than 1, he bears
    // everything.
    const int share = toInt(double(damage) * percent / 100) / summons.count();
    if (share >= 1)
        for (Object* summon : summons) summon->need<NpcStatus>().HP -= share;
    return damage - summons.count() * share;
}

template <class Act>
void toMonstersAround(const charStatus& hero, float radius, Act&& act) {
    const List<Object*> monsters = Helper::getMonsterInMyCircle(hero.object(), kHeroMiddle, radius);  // a copy: a buff may search, too
    for (Object* monster : monsters) act(monster->need<monsterStatus>());
}

void answerAround(charStatus& hero) {
    // Each attribute has a cooldown of its own, named after its number. It starts only if the hero
    // has the attribute, and the answer comes even when the damage was already brought down to 0.
    const auto everyHalfMinute = [&](AttrType attribute) {
        const int value = hero.getAddAttr(attribute);
        return value >= 1 && useEvery("ATTR_" + std::to_string(attribute), 30) ? value : 0;
    };
    // The value widens the circle: 50 makes it 1.5 times 2.8, that is 4.2.
    if (const int frost = everyHalfMinute(AttrType::ATTR_732201))
        toMonstersAround(hero, (float(frost) / 100 + 1) * 2.8f, [](monsterStatus& monster) { monster.setBinDong(0); });
    if (const int burns = everyHalfMinute(AttrType::ATTR_732301))
        toMonstersAround(hero, 8, [&](monsterStatus& monster) { addStacks(*monster.buffManager, BUFF::ZHUOSHAO, burns); });
    if (const int poison = everyHalfMinute(AttrType::ATTR_732401))
        toMonstersAround(hero, 8, [&](monsterStatus& monster) { addStacks(*monster.buffManager, BUFF::ZHONGDU, poison); });
    if (const int flashes = everyHalfMinute(AttrType::ATTR_732501)) {
        lend(hero, {{AttrType::speed, 20}}, 5);
        addStacks(*hero.buffManager, BUFF::SHANDIAN, flashes);
    }
}

int lessByConstellation(const charStatus& hero, int damage, Fall by) {
    // The reductions don't multiply: the first that applies decides. Of 100 damage 20 remain with
    // the first gift, 50 with either of the others.
    if (gift(Gift::FifthOfDamage)) return toInt(float(damage) * 0.2f);
    if (gift(Gift::TwoStances) && !hero.hero11StatusIsA) return toInt(float(damage) * 0.5f);
    return by == ByHit && gift(Gift::BackToTheSun) ? damage / 2 : damage;
}

void gatherForShock(const charStatus& hero, int damage) {  // the wave looks like ice, but stuns
    constexpr int kShock = 22;  // equipment effect; among attributes 22 is something else
    if (!hero.zhuangbeiBuff.has(kShock)) return;
    const int64_t full = toLong(double(hero.getMaxHp()) * 0.4);
    fightState.GotDamageHp22 += damage;
    if (fightState.GotDamageHp22 < full) return;
    // The surplus is kept: at a maximum of 1000 a wave needs 400, so 350 gathered and a hit of 120
    // release one and leave 70. One call releases a single wave, however much has gathered; the
    // rest waits for the next.
    fightState.GotDamageHp22 -= full;
    Object* wave = FactroyManager::CreactSkillBullet("buff_bingdong_1004_2", hero.object().position(), 0, true);
    if (!wave) return;
    wave->setLocalScale(5);
    if (simpleButtleControll* hits = wave->get<simpleButtleControll>()) {
        // Without a skill and with 0 damage the wave carries nothing but its buff.
        hits->skillCfg = nullptr;
        hits->hate = 0;
        hits->buff = BUFF::JIYUN;
    }
    FactroyManager::Despawn(wave, 0.8f);
}

// Damage that is already 0 still passes through all steps, because several of them act on being
// hit and not on the amount. The shields come last, so they have to hold only what the reductions
// have left.
int whatGetsThrough(charStatus& hero, int damage, Fall by) {
    const bool immune = isImmune();
    // The order matters: isImmune was asked above and isFreshlyRevived stands first here, so that
    // both run and can end their time. The other way round, one could be skipped.
    if (isFreshlyRevived() || immune) damage = 0;
    // An immune hero keeps his swords, as there is nothing for them to stop.
    if (!immune && swordStops(hero, by)) damage = 0;  // one freshly revived spends swords all the same
    if (hero.shentong111 && useEvery("shentong111", 2)) hero.shentong111->doSkill();
    damage = sharedWithSummons(hero, behindCover(hero, damage));
    answerAround(hero);
    damage = lessByConstellation(hero, damage, by);
    // Added in 64 bits, so that a long fight can't overflow the sum before it is narrowed. What
    // the shields absorb afterwards is included.
    hero.allGotDamageHP = narrow<int>(int64_t(hero.allGotDamageHP) + damage);
    gatherForShock(hero, damage);
    hero.Hudun = hero.GetPlayerShield();
    // damage is passed twice: its value is spread over the shields, and the variable receives what
    // is left.
    if (hero.Hudun > 0) hero.OnDamageToShield(float(damage), damage);
    return damage;
}

// ---- After a hit -------------------------------------------------------------------------------------------------

void healAfterHit(charStatus& hero, int damage) {
    const auto now = float(Time::now());
    // While the first heal is cooling down, the second may still help a hero who has both gifts.
    if (gift(Gift::HealsHalf) && now - fightState.last8755HuiFuTick > 2) {
        fightState.last8755HuiFuTick = now;
        hero.heal(float(damage / 2));
    } else if (gift(Gift::HealsInNeed) && now - fightState.lastYuHeroHuiFuTick > 60 && hero.HP / float(hero.getMaxHp()) <= 0.3f) {
        fightState.lastYuHeroHuiFuTick = now;
        hero.heal(float(hero.getMaxHp()) * 0.3f);
    } else {
        return;
    }
    hero.freshHPSlider();
    Helper::showAddHpFx(hero.object());
}

// Of the effects that answer an attacker only the first that the hero has, whether it succeeds or not.
void answerAttacker(charStatus& hero, int64_t hate, int damage, const Ref<Object>& attacker) {
    const AttrTable& effects = hero.zhuangbeiBuff;
    const auto burn = [](const Ref<Object>& unit) {
        if (BuffManager* buffs = unit ? unit->get<BuffManager>() : nullptr) addStacks(*buffs, BUFF::ZHUOSHAO);
    };
    if (effects.has(AttrType::E_PlayerBehit_Rebound_AddBuff_Zhuoshao)) {
        // A quarter of the hit before defence. The rebound further down goes by the damage that
        // really got through.
        strike(attacker, hate / 4);
        burn(attacker);
    } else if (effects.has(AttrType::E_PlayerBehit_AddShield)) {
        if (!succeeds(22) || hero.HP <= 0) return;
        // Hit points become a shield: from 1000 he gives 900 and gets 1350 for 4 s. At least a
        // tenth stays, so this by itself can't fell him.
        const int given = toInt(hero.HP * 0.9f);
        hero.HP -= float(given);
        hero.AddShield(ShieldData(float(given) * 1.5f, 4, AttrType::E_PlayerBehit_AddShield));
    } else if (effects.has(AttrType::E_PlayerBehit_RestorePercentHp)) {
        // Added directly and not through heal, so it may pass the maximum; onDamage cuts that off
        // with heal(0). It also works below zero: at -20 of 1000 he gets 100 and survives with 80.
        hero.HP += hero.MaxHP * 0.1f;
    } else if (effects.has(AttrType::E_PlayerBehit_ReboundDamage_AddBuff_Zhuoshao)) {
        if (!succeeds(24)) return;
        for (const Ref<Object>& target : Helper::findTargetCircle(hero.object(), 4))
            if (target->get<monsterStatus>()) burn(target);
        strike(attacker, int64_t(damage) * hero.getZhuangBeiAttr(AttrType::E_PlayerBehit_ReboundDamage_AddBuff_Zhuoshao) / 100);
    } else if (effects.has(AttrType::E_PlayerBehit_AddMoveSpeed)) {
        addStacks(*hero.buffManager, BUFF::Behit_SpeedUp);
    } else if (effects.has(AttrType::E_PlayerBehit_AddObject_TianhePingzhang)) {
        if (!succeeds(30)) return;
        Object* wall = FactroyManager::CreactSkillBullet("SkillObject_TianhePingzhang", hero.object().position(), 0, true);
        if (!wall) return;
        // First made a child of the hero, so that the position set next is relative to him and the
        // wall moves along.
        wall->moveTo(&hero.object());
        wall->setLocalPosition({0, 1.5f});
        if (StandingEffect* effect = wall->get<StandingEffect>()) effect->StartSkillEffect();
    }
}

// Only the first mind art that can act does: sword qi comes when neither of the others has healed.
void healByMindArts(charStatus& hero) {
    const auto cure = [&](int art, float share) {
        // What one stack of healing gives, in points. With a maximum of 1000, a share of 0.05, 3
        // stacks and 10 points each, he gets 50 + 30 = 80.
        const float each = ShenTongCtrl::getEquipXinFaAtton(art) + float(SD::skillbuff_dic.at(BUFF::ZHILIAO).effectVal);
        hero.heal(float(hero.getMaxHp()) * share + each * float(hero.buffs(BUFF::ZHILIAO)));
        hero.freshHPSlider();
    };
    if (ShenTongCtrl::hasEquipXinfa(41201) && useEvery("xinfa41201", 2)) {
        cure(41201, 0.05f);
        Helper::showAddHpFx(hero.object());
    } else if (ShenTongCtrl::hasEquipXinfa(41205) && useEvery("xinfa41205", 2)) {
        cure(41205, 0.02f);
    } else if (const float swordQi = ShenTongCtrl::getEquipXinFaAtton(4110141); swordQi > 0) {
        // A fraction is rounded up, so a value of 1.2 gives two stacks.
        addStacks(*hero.buffManager, BUFF::JIANQI, toInt(std::ceil(swordQi)));
    }
}

// The cover of the stars rises once a fight. True: the hero still has it, so nothing else helps yet.
bool waitsForCover(charStatus& hero, float seconds) {
    const float below = hero.getGongFaBuffAdd(AttrType::fanghuzhao);  // percent of the hit points
    if (below <= 0 || fightState.bFanghuzhaoisSend) return false;
    // With a value of 30 a hero at 45 % returns true here and the cover waits; at exactly 30 % or
    // less it rises.
    if (below < hero.HP / float(hero.getMaxHp()) * 100) return true;
    // Two flags with different lives: the first stays set, so the cover doesn't come again, while
    // the second drops after the given seconds and lets damage through again.
    fightState.bFanghuzhaoisSend = hero.fanghuzhaoSending = true;
    showOn(hero, "fanghuzhao", seconds);
    hero.after(seconds, [&hero] { hero.fanghuzhaoSending = false; });
    return true;
}

void helpInNeed(charStatus& hero) {
    const auto gets = [&](int buff, float coolDown) {
        // Asked for last in the conditions below, because a yes also starts the cooldown and gives
        // the buff.
        if (!hero.buffManager->CanAddBuff(buff, coolDown)) return false;
        hero.buffManager->SetBuffCooldownTime(buff, float(game.fightCtrl->flyTimes));
        addStacks(*hero.buffManager, buff);
        return true;
    };
    const float share = hero.HP / hero.MaxHP;
    // Below a fifth both can apply, but one call gives one buff: the first hit brings BUQV, and a
    // hit during its 20 s can bring Immortal.
    if (hero.zhuangbeiBuff.has(AttrType::E_30LowHp_AddHpRecover_AddBuff_BuQv) && share < 0.3f && gets(BUFF::BUQV, 20)) return;
    if (hero.zhuangbeiBuff.has(AttrType::E_Taozhuang_GetDamageToAddHp) && share < 0.2f && gets(BUFF::Immortal, 60)) {
        // The hero was below 0.2 of MaxHP, so the sum stays under 0.7 and needs no cap.
        hero.HP += hero.MaxHP * 0.5f;
        hero.freshHPSlider();
    }
}

}  // namespace

// ---- One hit -----------------------------------------------------------------------------------------------------

void charStatus::onDamage(int64_t hate, Object* skillOwner) {
    if (!game.fightCtrl || game.fightCtrl->isWon || isDefeated) return;
    const Ref<Object> attacker = skillOwner;
    if (isSheltered(*this) || throwsBack(*this, hate, attacker)) return;
    healByMarks(*this);
    // The order decides what is used up. A hit that comes too soon costs nothing, a charge is
    // spent before dodging is tried, and the shield breaks only if he didn't dodge. The cover of
    // the stars is asked last, so charges and that shield go even while it is up.
    if (comesTooSoon(*this) || spendsCharge(*this) || dodges(*this) || breaksShield40604() || fanghuzhaoSending) return;

    loseStrengthOfUnhurt(*this);
    // A negative hit counts as 0, so it can't heal.
    const int64_t base = damageBeforeDefence(*this, std::max<int64_t>(hate, 0));
    feelHit(*this);
    if (game.zhengdong == 1) Vibrate();
    if (HP <= 0) return;
    answerByEquipment(*this, ByHit);

    const float before = HP;
    // The defence is a percentage with an upper limit: a base of 500 at a defence of 40 becomes
    // 300.
    int damage = whatGetsThrough(*this, toInt((100 - std::min(getDefense(), kMostDefense)) * float(base) / 100), ByHit);
    // At 80 hit points a hit of 200 is cut to 79 and leaves 1.
    if (HP < float(damage) && buffs(BUFF::Immortal) >= 1) damage = toInt(HP - 1);  // a hit of exactly all still fells him
    takeAway(*this, damage);

    ++fightState.playerBeenHateTimes;
    AudioManager::PlayUISound("hero_onDamage2");
    if (CoopRoom::current && game.fightCtrl->isNetWorkCopyMap()) CoopRoom::current->sendReduceHeroHP_netSync(damage);
    healAfterHit(*this, damage);
    answerAttacker(*this, base, damage, attacker);
    heal(0);                               // no more than the maximum
    freshHPSlider();
    healByMindArts(*this);
    if (bloodSlider) shakePosition(bloodSlider->object(), 0.1f, 0.15f);
    game.fightCtrl->CMShake();

    // Looked at only after the heals and answers, so that what lifts HP above zero averts the
    // fall. before holds the hit points from ahead of this hit.
    if (HP <= 0) return fall(*this, ByHit, before);
    // The cover lasts 15 s plus the attribute, 20 s at a value of 5. A negative value doesn't
    // shorten it.
    if (waitsForCover(*this, float(15 + std::max(getAddAttr(AttrType::ATTR_159), 0)))) return;
    helpInNeed(*this);
    strongOnGuide();
}

// ---- Damage over time --------------------------------------------------------------------------------------------
// It meets less than a hit does: no defence, dodging, charges or last stand, and no heals or answers after it, and the cover of the
// stars always lasts 15 s.

void charStatus::OnDamagePerSecond(float percent) {
    if (!game.fightCtrl || game.fightCtrl->isWon) return;
    // Damage at each call would otherwise let a hero without hit points fall again and again.
    if (HP <= 0) return freshHPSlider();
    if (fanghuzhaoSending) return;
    feelHit(*this);
    answerByEquipment(*this, OverTime);

    const float before = HP;
    // The percentage is of the maximum and not of what is left: 2 percent of 1500 are 30 at each
    // call, however weak he is.
    takeAway(*this, whatGetsThrough(*this, toInt(percent / 100 * float(getMaxHp())), OverTime));
    if (HP <= 0) fall(*this, OverTime, before);
    else if (!waitsForCover(*this, 15)) strongOnGuide();
    // Last, so that the bar also shows what a fall has made of the hit points.
    freshHPSlider();
}
