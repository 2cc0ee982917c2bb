/*
 * Tables of rules that work out one hit by a skill of the hero: a rule names its conditions, such
 * as element, skill, attribute, gift or buff, and a factor or function to apply to the Hit.
 * kChapters puts these tables in order among shared ones, and skillFirst makes a Book of them.
 * Bonuses of an element gather in fields such as hit.sword, others go through percent() and
 * times(). Rules also change the battle: they add and spend stacks, heal the hero, set off effects
 * and keep times in fightState, so a rule may depend on what an earlier one left behind.
 */
#include "battle/companions/NpcStatus.h"
#include "battle/hero/Growth.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/SharedRules.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"

// The first half of what a hit by a skill of the hero is worth: the elements, equipment, and what the hit sets off.

namespace {

using Info = ZhuangBeiBuffInfo;

// ---- The hero --------------------------------------------------------------------------------------------------------

constexpr Rule kHero[] = {
    {.ids = {6002}, .then = [](Hit& hit) { hit.times(std::min(float(hit.hero.lv) / 10, 5.0f) + 1); }},  // by each level, not each ten
    {.gift = Gift::FierceStance, .then = [](Hit& hit) { if (hit.hero.hero11StatusIsA) hit.times(2.5f); }},
    // On purpose this rule asks for the monster's stacks and counts the hero's.
    {.on = BUFF::NIFENGXING, .then = [](Hit& hit) { hit.percent(float(hit.own(BUFF::NIFENGXING))); }},
};
constexpr Rule kSwordIntent[] = {{.own = BUFF::JIANYI, .times = 1.2f}};

// Four separate rules for skill 40905, so several can act on the same hit. The last asks for
// nothing but the skill: with levelTens() at 3 it calls times(4), and at 0 it leaves the hit as it
// is.
constexpr Rule kFireBurst[] = {
    {.ids = {40905}, .attribute = 742301, .on = BUFF::ZHUOSHAO, .stacks = 100, .then = [](Hit& hit) {
        // Whole hundreds of stacks count: 250 stacks and an attribute of 15 give percent(30). The
        // condition on stacks keeps the quotient at 1 or more.
        hit.percent(float(hit.attr(742301) * (hit.on(BUFF::ZHUOSHAO) / 100)));
    }},
    {.ids = {40905}, .attribute = 74071, .then = byAttribute},
    {.gift = Gift::HotterBursts, .ids = {40905}, .times = 1.1f},
    {.ids = {40905}, .then = [](Hit& hit) { hit.times(float(hit.levelTens() + 1)); }},
};

// ---- Elements --------------------------------------------------------------------------------------------------------

constexpr Rule kSword[] = {
    {.xi = Of::Sword, .art = 41107, .attribute = 74041, .then = [](Hit& hit) { hit.sword += hit.artValue(41107) * float(hit.attr(74041)) / 100; }},
    {.xi = Of::Sword, .jue = 2021, .then = byJue<&Hit::sword>},
    {.xi = Of::Sword, .attribute = 74121, .then = [](Hit& hit) {
        // Counts only while the hero has no JIANQI. The division drops the rest, so a total of 120
        // adds the attribute twice and a total of 49 adds nothing.
        if (hit.own(BUFF::JIANQI) < 1) hit.sword += float(fightState.LIUXUE_BUFF_TOTALNUM / 50) * exactly(hit.hero, 74121);
    }},
    {.gift = Gift::DeepSea, .xi = Of::Sword, .times = 50, .then = [](Hit& hit) {
        // kSword stands before kFrost in the chapters, so the art of frost can already find the
        // ice that this same hit brought.
        addStacks(hit.foeBuffs, BUFF::BINGSHUANG, 50);
        addStacks(hit.foeBuffs, BUFF::LIUXUE, 50);
    }},
    {.xi = Of::Sword, .against = Against::Monsters, .own = BUFF::NPC_JIANZHENG, .then = [](Hit& hit) { if (hit.companion()) hit.sword += float(hit.attr(119)); }},
    {.xi = Of::Sword, .effect = 233, .against = Against::Monsters, .then = [](Hit& hit) { if (reaches(hit.effectValue(233))) hit.sword += 25; }},
    {.xi = Of::Sword, .own = BUFF::SwordDamage_one, .then = [](Hit& hit) {
        // The percentage is looked up by the buff and not by its count, and one stack is spent per
        // hit: three stacks strengthen three hits, not one hit threefold. Foe::spoilsOfKill gives
        // this buff. SwordDamage, in the next rule, is not spent.
        hit.sword += buffPercent(BUFF::SwordDamage_one);
        hit.heroBuffs.removeBuff(BUFF::SwordDamage_one, 1);
    }},
    {.xi = Of::Sword, .own = BUFF::SwordDamage, .then = [](Hit& hit) { hit.sword += buffPercent(BUFF::SwordDamage); }},
};

constexpr Rule kWater[] = {
    {.xi = Of::Water, .jue = 2023, .then = byJue<&Hit::water>},
    {.xi = Of::Water, .art = 41213, .then = [](Hit& hit) { hit.water += hit.artValue(41213); }},
    {.xi = Of::Water, .on = BUFF::CHAOSHI, .then = [](Hit& hit) { hit.water += 100; }},
    {.xi = Of::Water, .against = Against::Monsters, .own = BUFF::WATERZENGYI, .then = perOwnStack<&Hit::water, BUFF::WATERZENGYI>},
    {.xi = Of::Water, .against = Against::Monsters, .on = BUFF::BINGDONG, .then = [](Hit& hit) {
        // Needs both buffs on the foe. Effect 260 in kEquipment puts them on together, but that
        // chapter comes later, so a hit that brings them doesn't profit from them here.
        if (hit.on(BUFF::TIANHEDONGJIE)) hit.water += buffPercent(BUFF::TIANHEDONGJIE);
    }},
    {.xi = Of::Water, .effect = 257, .against = Against::Monsters,
     .then = [](Hit& hit) { if (hit.hero.GetPlayerShield() > 0) hit.water += float(hit.effectValue(257)); }},
    {.xi = Of::Water, .ids = {40207}, .own = BUFF::ZHUANZHU,
     .then = [](Hit& hit) { hit.percent(float(20 * std::min(hit.own(BUFF::ZHUANZHU), 50))); }},
    {.xi = Of::Water, .ids = {40207}, .attribute = 722205, .on = BUFF::BINGSHUANG, .stacks = 100, .then = [](Hit& hit) {
        // The list takes each foe once, however often it is hit. As with fire, only whole hundreds
        // of stacks count: 399 are worth 3 times the attribute.
        const Ref<Object> monster = hit.foe.object;
        if (!fightState.listHitBingShuangMonsters.contains(monster)) fightState.listHitBingShuangMonsters.add(monster);
        hit.percent(float(hit.attr(722205) * (hit.on(BUFF::BINGSHUANG) / 100)));
    }},
    {.xi = Of::Water, .on = BUFF::NPC_BINGWU, .then = [](Hit& hit) {
        // The effects belong to whoever gave the buff, and without a giver the whole bonus falls
        // away, the hero's own attribute 138 included. A negative 138 counts as 0 and takes
        // nothing off.
        const npcInfo* npc = giver(hit.foeBuffs, BUFF::NPC_BINGWU);
        if (!npc) return;
        hit.water += float(getShenTongEffect(*npc, 7002001, 1) + getShenTongEffect(*npc, 7102001, 1));
        hit.water += float(std::max(hit.attr(138), 0));
    }},
    {.xi = Of::Water, .art = 4120141, .own = BUFF::XUNLEI, .then = [](Hit& hit) { hit.water += hit.artValue(4120141); }},
};

constexpr Rule kFire[] = {
    {.xi = Of::Fire, .art = 41307, .then = [](Hit& hit) {      // for the second time: the bonus that a hit begins with holds it, too
        // The attribute strengthens the art by a share of itself: an art value of 40 with 25 in
        // the attribute adds 40 + 10 = 50. Below zero it counts as 0, so the art never drops under
        // its own value.
        hit.fire += hit.artValue(41307) + hit.artValue(41307) * float(std::max(hit.attr(74091), 0)) / 100;
    }},
    {.xi = Of::Fire, .jue = 2022, .then = byJue<&Hit::fire>},
    {.xi = Of::Fire, .ids = {40304}, .then = [](Hit& hit) {  // it burns hotter from its first hit on
        const float now = hit.fight.topUI ? hit.fight.topUI->flytimes : hit.fight.flyTimes;    // stands while a panel holds the battle
        // Zero stands for "not burning yet". The start is noted before the attribute is looked at,
        // so time also counts for a hero who gains 722303 later in the fire.
        if (fightState.startflyTimes40304 == 0) fightState.startflyTimes40304 = now;
        const float burning = now - fightState.startflyTimes40304;
        // Grows in step with the time since the first hit and stops at 600: an attribute of 2
        // after 30 gives percent(60). The first hit itself has a time of 0 and gets nothing.
        if (hit.attr(722303) > 0 && burning >= 1) hit.percent(exactly(hit.hero, 722303) * std::min(burning, 600.0f));
    }},
    {.xi = Of::Fire, .on = BUFF::NPC_ZHUOHUN, .then = [](Hit& hit) {
        if (const npcInfo* npc = hit.companion()) hit.fire += float(toInt(getShenTongEffect(*npc, 7104002, 1)));
    }},
    {.xi = Of::Fire, .effect = 214, .then = [](Hit& hit) { hit.percent(float(hit.effectValue(214))); }},
};

constexpr Rule kWood[] = {
    {.xi = Of::Wood, .jue = 2024, .then = byJue<&Hit::wood>},
    {.gift = Gift::StrongerSummons, .xi = Of::Wood, .ids = {40401, 40402, 40403}, .times = 1.2f},
    {.xi = Of::Wood, .ids = {40402}, .art = 41408, .then = byArt},
    {.xi = Of::Wood, .ids = {40402}, .attribute = 749901, .then = byAttribute},
    {.xi = Of::Wood, .own = BUFF::NPC_SHUCONGRUNING, .then = [](Hit& hit) {
        // The buff is on the hero, so its giver is sought in heroBuffs; NPC_BINGWU in kWater lies
        // on the foe and is sought there. No giver, no bonus.
        if (const npcInfo* npc = giver(hit.heroBuffs, BUFF::NPC_SHUCONGRUNING)) hit.wood += float(getShenTongEffect(*npc, 7103003, 1));
    }},
    {.xi = Of::Wood, .own = BUFF::WoodDamage, .then = perOwnStack<&Hit::wood, BUFF::WoodDamage>},
};

// What a thunder art is worth lies anywhere up to its special effect; under swift thunder it is all of that, or more.
// GathersLightning takes the place of that effect for bolts (the dragons 40501, 4050140), but multiplies it for storms (40502 to 40504).
float boltFactor(const Hit& hit) {
    const auto effect = float(hit.skill->getCastEffect());
    // Without XUNLEI the factor is drawn anew at each call, from 0.5 up to the effect. DragonPower
    // puts its own fixed value in place of the draw.
    if (hit.own(BUFF::XUNLEI) < 1)
        return gift(Gift::DragonPower) ? float(gift(Gift::DragonPower)) : Global::RDFloat(0.5f, effect);
    // From here on the first gift that applies decides and the others don't add to it, so the
    // order of these lines is a ranking. With an effect of 3, SwiftThunderTenfold gives 30 even if
    // GathersLightning is there, too.
    if (const int power = gift(Gift::SwiftDragonPower)) return float(power);
    if (gift(Gift::SwiftThunderTenfold)) return 10 * effect;
    // A fixed factor: the skill's own effect plays no part in it.
    if (gift(Gift::DeepSea)) return isLiFuPet(game) ? 2500 : 50;
    // Against NPCs GathersLightning changes nothing, and the plain effect stays.
    return gift(Gift::GathersLightning) && !hit.foe.isNpc() ? 15 : effect;
}
float stormFactor(const Hit& hit) {
    const auto effect = float(hit.skill->getCastEffect());
    // DragonPower has no say here: for storms the draw stands.
    if (hit.own(BUFF::XUNLEI) < 1) return Global::RDFloat(0.5f, effect);
    // For NPCs the tenfold gift is a flat 10 in place of the effect; for monsters, below, it
    // multiplies the effect.
    if (hit.foe.isNpc()) return gift(Gift::SwiftThunderTenfold) ? 10 : effect;
    // One of the two gifts at most: with an effect of 3 a storm is worth 30 with the tenfold gift,
    // else 45 with GathersLightning, else 3. Holding both gives 30.
    return effect * (gift(Gift::SwiftThunderTenfold) ? 10 : gift(Gift::GathersLightning) ? 15 : 1);
}

// The two rules named "special effect" share no skill, so a hit gets either boltFactor or
// stormFactor. DragonsEightyfold is a rule of its own beside them and takes in just one of the
// storms, 40503.
constexpr Rule kBolts[] = {
    {.xi = Of::Thunder, .weapon = 346, .then = spendSwordQi},
    {.xi = Of::Thunder, .weapon = 347, .then = spendSwordQi},
    {.gift = Gift::ThunderBySwordQi, .xi = Of::Thunder, .then = [](Hit& hit) { hit.thunder += ShenTongCtrl::getJianXiuAtton(hit.hero, hit.skill); }},
    {.gift = Gift::ThunderDoubles, .xi = Of::Thunder, .then = doublingToGift},
    {.xi = Of::Thunder, .jue = 2025, .then = byJue<&Hit::thunder>},
    {.name = "special effect", .xi = Of::Thunder, .ids = {40501, 4050140}, .then = [](Hit& hit) { hit.times(boltFactor(hit)); }},
    {.xi = Of::Thunder, .ids = {40501, 4050140}, .attribute = 722501, .then = [](Hit& hit) {
        // The more targets the battle has found, the stronger, up to 100: 15 in the attribute with
        // 4 targets gives percent(60), with 8 targets percent(100) and not 120.
        hit.percent(float(std::min(hit.attr(722501) * hit.fight.listFindTargets.count(), 100)));
    }},
    {.name = "special effect", .xi = Of::Thunder, .ids = {40502, 40503, 40504}, .then = [](Hit& hit) { hit.times(stormFactor(hit)); }},
    {.xi = Of::Thunder, .art = 41509, .on = BUFF::CHAOSHI, .then = byArt},
    {.gift = Gift::DragonsEightyfold, .xi = Of::Thunder, .ids = {40501, 40503, 4050140}, .times = 80},
    {.xi = Of::Thunder, .own = BUFF::NPC_LEIGUANG, .then = [](Hit& hit) {
        if (const npcInfo* npc = giver(hit.heroBuffs, BUFF::NPC_LEIGUANG)) hit.thunder += float(getShenTongEffect(*npc, 7101001, 0));
    }},
    {.xi = Of::Thunder, .own = BUFF::BENTING, .then = [](Hit& hit) { hit.thunder += float(10 * hit.own(BUFF::BENTING)); }},
    {.xi = Of::Thunder, .own = BUFF::LightningDamage, .then = perOwnStack<&Hit::thunder, BUFF::LightningDamage>},
};

// ---- The hit lands: the dead go no further ---------------------------------------------------------------------------

constexpr Rule kLands[] = {
    {.name = "dead", .then = [](Hit& hit) { hit.over = hit.foe.HP <= 0; }},
    {.name = "flash", .against = Against::Monsters, .then = [](Hit& hit) {
        // For the eye only, so skipping it leaves the damage as it is. The animation may be
        // missing and has to be tested before use.
        if (!hit.foe.isBinDong && hit.foe.characteAnimation && !hit.fight.isSpeedMode()) hit.foe.characteAnimation->Flash();
    }},
    // Once, however many pieces bring it; for the damage of buffs they add up.
    {.effect = 75, .against = Against::Big, .then = [](Hit& hit) { hit.percent(hit.hasEffect(751) ? 70 : 20); }},
    {.name = "instant kill", .when = mayKillAtOnce, .against = Against::Ordinary,
     .then = [](Hit& hit) { hit.foe.HandleInstantKill(hit.foe.isNpc() ? nullptr : hit.skill); }},
};

// A defeated hero gets nothing, or a late hit would give hit points to one whose defeat already
// counts. The bar is refreshed here, so callers needn't do it.
void heal(Hit& hit, float points) {    // hit points, also beyond the maximum
    if (hit.hero.isDefeated) return;
    hit.hero.HP += points;
    hit.hero.freshHPSlider();
}
// Of the numbers drawn only 0 counts.
bool oneInAHundred() { return Global::RDInt(0, 100) < 1; }

constexpr Rule kEquipment[] = {
    {.effect = 223, .then = [](Hit& hit) {
        // No draw and no pause: this happens at each hit that reaches the rule.
        addStacks(hit.foeBuffs, BUFF::ChanRao);
        addStacks(hit.foeBuffs, BUFF::ZHONGDU);
        hit.hero.RestorePercentHp(5);
    }},
    {.effect = 246, .against = Against::All & ~Against::Boss, .then = [](Hit& hit) {
        // The smaller of a tenth of the hero's maximum and 8 % of what the foe has left: with a
        // maximum of 1000 and a foe at 500 he gets 40, not 100. Weak or nearly fallen foes thus
        // heal little.
        if (oneInAHundred()) heal(hit, std::min(hit.hero.MaxHP * 0.1f, float(hit.foe.HP * 0.08)));
    }},
    {.effect = 260, .then = [](Hit& hit) {
        // One draw decides over both buffs and the healing together.
        if (!oneInAHundred()) return;
        addStacks(hit.foeBuffs, BUFF::BINGDONG);       // for the rules that ask for ice: the foe walks on
        addStacks(hit.foeBuffs, BUFF::TIANHEDONGJIE);
        heal(hit, hit.hero.MaxHP * 0.1f);
    }},
};

// The bar is drawn before the damage is known: what came with the hit stands for it.
constexpr Rule kBar[] = {{.name = "bar", .against = Against::BigMonsters, .then = [](Hit& hit) {
    // A skill whose getHate() is zero or less takes nothing off the bar. A critical hit counts
    // double: 300 brought against a foe with 1000 of 1000 leaves the bar at 0.4.
    const double shown = hit.skill->getHate() <= 0 ? 0 : hit.critical ? hit.brought * 2 : hit.brought;
    showBar(hit.monster(), (hit.foe.HP - shown) / hit.foe.MAXHP);
}}};

constexpr Rule kFrost[] = {{.name = "art of frost", .when = hasFrostArt, .on = BUFF::BINGSHUANG, .then = [](Hit& hit) { byFrost(hit, false); }}};

constexpr Rule kAnswers[] = {
    {.gift = Gift::CounterStrike, .xi = Of::None, .then = [](Hit& hit) {
        // The pause is noted on the foe, so each foe has its own. It starts only when the draw
        // succeeds; a failed draw leaves the next hit free to try again.
        if (Time::now() - hit.foe.lastDaJiZhengDangCD <= 1 || !Global::byChance(15)) return;
        hit.foe.lastDaJiZhengDangCD = Time::now();
        hit.foe.DaJiZhengDang(toInt(hit.brought));
    }},
    {.gift = Gift::WoodByAilments, .xi = Of::Wood, .then = [](Hit& hit) { hit.wood += float(30 * hit.foeBuffs.getBuffTypeNum()); }},
};

constexpr Rule kStandingWater[] = {
    {.xi = Of::Thunder, .against = Against::Monsters, .on = BUFF::ZHISHUI, .then = [](Hit& hit) {
        // One stack pays for one lightning chain. Effect 207 in kSetOff brings the stacks, and
        // that chapter comes later, so a hit finds here what earlier ones left.
        hit.foeBuffs.removeBuff(BUFF::ZHISHUI, 1);
        setOff(hit.foe, "SkillObject_ShandianLian");
    }},
    {.against = Against::Npcs, .on = BUFF::ZHISHUI, .then = [](Hit& hit) {
        // Unlike the rule for monsters this one asks for no element, so any hit that gets here
        // uses up a stack.
        hit.foeBuffs.removeBuff(BUFF::ZHISHUI, 1);
        Log::debug("触发滞水");        // on NPCs standing water does nothing more
    }},
};

// ---- What elements set off ---------------------------------------------------------------------------------------------

// Of whole sets of equipment: about four hits in ten, with a pause of so many seconds between two.
void setOffSometimes(const Hit& hit, const std::string& cooldown, std::string_view effect, double pause) {
    // The numbers 0 to 39 pass. The cooldown is set only once the effect goes off, so a failed
    // draw costs no waiting. The length of the pause is given when asking, not when setting: one
    // cooldown can be judged by different pauses.
    if (Global::RDInt(0, 100) > 39 || !getCanCoolDown(game, cooldown, pause)) return;
    setOff(hit.foe, effect);
    setCoolDown(game, cooldown);
}

// Some of these rules hand over to each other across hits: effect 230 leaves LEIYIN with thunder,
// which fire later turns into ZHUOSHAO; effect 238 leaves JianHun with the sword, which water
// turns into YISHANG. Each step uses up one stack.
constexpr Rule kSetOff[] = {
    {.xi = Of::Sword, .effect = 235, .then = [](Hit& hit) { if (reaches(hit.effectValue(235))) addStacks(hit.foeBuffs, BUFF::LIUXUE); }},
    {.xi = Of::Sword, .effect = 238, .then = [](Hit& hit) { addStacks(hit.foeBuffs, BUFF::JianHun); }},
    {.xi = Of::Fire, .on = BUFF::LEIYIN, .then = [](Hit& hit) {
        addStacks(hit.foeBuffs, BUFF::ZHUOSHAO);
        hit.foeBuffs.removeBuff(BUFF::LEIYIN, 1);
        if (hit.hasEffect(231)) setOff(hit.foe, "SkillObject_Leibao");
    }},
    {.xi = Of::Fire, .effect = 407, .then = [](Hit& hit) {
        // Static, so that the string is built once and not at each hit.
        static const std::string cooldown = "E_Taozhuang_FireEffect";
        setOffSometimes(hit, cooldown, "SkillObject_ZhuqueFentian", 12);
    }},
    {.xi = Of::Fire, .against = Against::Boss, .then = [](Hit& hit) { hit.fire += 50; }},  // whatever he wears
    {.xi = Of::Water, .effect = 207, .then = [](Hit& hit) {
        // Asked before anything is added, and the time is noted only after a stack went on: a
        // refused stack doesn't put off the next one. The time is that of the battle, flyTimes,
        // not of Time::now().
        if (!hit.foeBuffs.CanAddBuff(BUFF::ZHISHUI, 1)) return;
        addStacks(hit.foeBuffs, BUFF::ZHISHUI);
        hit.foeBuffs.SetBuffCooldownTime(BUFF::ZHISHUI, hit.fight.flyTimes);
    }},
    {.xi = Of::Water, .against = Against::Monsters, .on = BUFF::JianHun, .then = [](Hit& hit) {
        hit.foeBuffs.removeBuff(BUFF::JianHun, 1);
        addStacks(hit.foeBuffs, BUFF::YISHANG);
    }},
    {.xi = Of::Water, .effect = 408, .then = [](Hit& hit) {
        static const std::string cooldown = "E_Taozhuang_WaterEffect";
        // Both pauses are measured against the same cooldown: an effect set off at a monster also
        // holds back the next one at an NPC, for 15 seconds instead of 12.
        setOffSometimes(hit, cooldown, "SkillObject_TianheZhinu", hit.foe.isNpc() ? 15 : 12);
    }},
    {.xi = Of::Wood, .effect = 222, .then = [](Hit& hit) { addStacks(hit.foeBuffs, BUFF::HUOZHONG); }},
    {.xi = Of::Thunder, .effect = 230, .then = [](Hit& hit) { addStacks(hit.foeBuffs, BUFF::LEIYIN); }},
};

constexpr Rule kFrostSword[] = {{.xi = Of::Element, .ids = {40201}, .attribute = 722203, .on = BUFF::BINGSHUANG, .stacks = 4, .then = [](Hit& hit) {
    // Whole groups of four: 10 stacks make 2 groups, and with 5 in the attribute that is
    // percent(10).
    hit.percent(float(hit.attr(722203) * (hit.on(BUFF::BINGSHUANG) / 4)));
}}};

constexpr Rule kTreasureArts[] = {
    {.xi = Of::Breath, .ids = {40681, 40682, 40683}, .art = 41606, .then = [](Hit& hit) { hit.qi += hit.artValue(41606); }},
    {.xi = Of::Breath, .ids = {40684, 40685, 40686}, .art = 41607, .then = [](Hit& hit) { hit.qi += hit.artValue(41607); }},
};

// A `when` is handed the Striker and not the Hit, so it can ask for the skill but not for the
// foe's state. The drawn skill is read from fightState whenever the condition runs, so it may
// change during a battle.
constexpr Rule kDrawnArt[] = {
    {.name = "art drawn by 41605", .when = [](const Striker& by) { return by.id == fightState.youbeiwuhuanSkillId; }, .times = 1.2f},
};
constexpr Rule kFrostFire[] = {{.gift = Gift::FlamesOnFrost, .ids = {40304}, .on = BUFF::BINGSHUANG, .stacks = 500, .then = [](Hit& hit) {
    // One more for each full 500 stacks: 1200 give times(3). The rule starts at 500, so the factor
    // is at least 2.
    hit.times(float(hit.on(BUFF::BINGSHUANG) / 500 + 1));
}}};

// Each attribute has a rule of its own, so a hero with several of them gets each one applied, not
// just the greatest.
constexpr Rule kAgainstBig[] = {
    {.attribute = 739916, .against = Against::Big, .then = byAttribute},
    {.attribute = 749930, .against = Against::BigMonsters, .then = byAttribute},
    {.attribute = 7499491, .against = Against::BigMonsters, .then = byAttribute},
    {.attribute = 749801, .against = Against::BigMonsters, .then = byAttribute},
    {.attribute = 749802, .against = Against::BigMonsters, .then = byAttribute},
    {.attribute = 749803, .against = Against::BigMonsters, .then = byAttribute},
    {.attribute = 749804, .against = Against::BigMonsters, .then = byAttribute},
    {.attribute = 749805, .against = Against::BigMonsters, .then = byAttribute},
    {.attribute = 7499391, .against = Against::BigMonsters, .then = byAttribute},
    {.attribute = 749921, .against = Against::Big, .then = byAttribute},
    {.xi = Of::Element, .attribute = 759916, .then = byAttribute},    // against small ones, too
};

// The order matters. What stands before kLands also runs for a foe that is already dead, spent
// stacks included. kStandingWater comes before kSetOff, so that fresh standing water waits for a
// later hit. A new table has no effect until it is listed here.
constexpr Rules kChapters[] = {
    kBreath, kHeroState, kHero, kAllElements, kSwordIntent, kFireBurst, kSword, kWater, kFire, kFireBrands, kWood, kBolts,
    kLands, kStrongMonsters, kEquipment, kBar, kFrost, kDeepFrost, kMaid, kAnswers, kStunned, kThunder, kStandingWater, kBlood,
    kSetOff, kFireBrands,              // for the second time: the brands count twice
    kFrostSword, kHundreds, kMoreForAllElements, kSpun, kTreasureArts, kTreasures, kDrawnArt, kYoungHero, kFrostFire, kAgainstBig,
};

}  // namespace

// Outside the unnamed namespace, so that other code can reach it. The tables above are constexpr
// and need no set-up of their own before it is built.
Book skillFirst(kChapters);
