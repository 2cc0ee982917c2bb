/*
 * Tables of rules work on one shared Hit: a rule names the conditions it needs, if it has any, and
 * what it then does. The chapters of skillSecond gather percentages, sums by element and factors,
 * and on the way lay, count or remove stacks on hero and foe. Once those figures have been turned
 * into damage, the chapters of skillEnd rewrite hit.damage directly, so the two books must run in
 * that order. Stacks and the counters in fightState outlive the hit, which is how one hit prepares
 * the next.
 */
#include "battle/monsters/SharedRules.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "config/Heroes.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "state/EventRecord.h"

// The second half of a hit by a skill: heroes, weapons, pets, what is weak; and what happens to the damage at the end.

namespace {

using Info = ZhuangBeiBuffInfo;

void addLonger(BuffManager& buffs, int id, float seconds) { buffs.addBuff(id, 0, seconds, {}, {}); }  // than usual: one stack

// Both rules look at skill 40903 but ask for different things, a weapon and a gift, so a hero who
// has both gets the stacks and the factor. The factor jumps from 5 to 25 at exactly 1500 stacks of
// BINGSHUANG, with no steps between.
constexpr Rule kSwordCasts[] = {
    {.ids = {40903}, .weapon = 330, .then = [](Hit& hit) { addStacks(hit.heroBuffs, BUFF::JIANQI, 60); }},
    {.gift = Gift::AutumnSwords, .ids = {40903}, .against = Against::Monsters, .then = [](Hit& hit) { hit.times(hit.on(BUFF::BINGSHUANG) >= 1500 ? 25 : 5); }},
};

// The hundredfold hit on a boss is paid for with the boss's buffs: stacks that earlier hits laid
// on it are wiped and have to be built up again.
constexpr Rule kSlam[] = {{.gift = Gift::Slam, .ids = {40906}, .against = Against::Boss, .then = [](Hit& hit) {
    hit.foeBuffs.clearAll();
    hit.times(100);
}}};
constexpr Rule kHero8990[] = {{.gift = Gift::AllOnFrost, .on = BUFF::BINGSHUANG, .stacks = 1000, .times = 10}};
constexpr Rule kSwordQi[] = {{.ids = {40904}, .then = [](Hit& hit) { addStacks(hit.heroBuffs, BUFF::JIANQI, 5); }}};

// Parts of the natal sword that sleep until another of its parts wakes them.
bool hasSword759910(const Striker&) { return BenMingCtrl::checkFeiJianMainAttr(759910); }
// Part 759947 is a second way to wake the first rule below and no other; the rules with
// hasSword759910 stay asleep without 759910. The Striker goes unused and is there to fit the
// signature of .when.
bool wakesColdSoul(const Striker& by) { return hasSword759910(by) || BenMingCtrl::checkFeiJianMainAttr(759947); }
// Rules with .attribute need that part of the sword as well as the one that wakes it. The rule for
// 759910 has no .attribute because it takes a fixed 1024 instead of the part's own value. The last
// rule needs no waking, but it needs a thunder field and a foe within its radius.
constexpr Rule kNatalSword[] = {
    {.xi = Of::Element, .attribute = 729910, .when = wakesColdSoul, .then = byAttribute},
    {.xi = Of::Water, .attribute = 739910, .when = hasSword759910, .then = byAttribute},
    {.xi = Of::Element, .attribute = 7499100, .when = hasSword759910, .then = byAttribute},
    {.name = "natal sword 759910", .when = hasSword759910, .then = [](Hit& hit) { hit.times(hit.doubling(1024)); }},
    {.attribute = 749938, .then = [](Hit& hit) { if (hasThunderField(hit) && hit.near(thunderRadius(hit))) byAttribute(hit); }},
};

// Thunder and fire feed each other here: a thunder hit lays ZHUOSHAO on the foe, a fire hit gives
// the hero SHANDIAN, and XUNLEI on the hero raises either from 10 to 20 stacks.
// AilmentsFeedThunder then turns both kinds of stacks into thunder damage.
constexpr Rule kHeroes8992To8994[] = {
    {.gift = Gift::FireAndLightning, .xi = Of::Thunder, .then = [](Hit& hit) { addStacks(hit.foeBuffs, BUFF::ZHUOSHAO, hit.own(BUFF::XUNLEI) ? 20 : 10); }},
    {.gift = Gift::FireAndLightning, .xi = Of::Fire, .then = [](Hit& hit) { addStacks(hit.heroBuffs, BUFF::SHANDIAN, hit.own(BUFF::XUNLEI) ? 20 : 10); }},
    {.gift = Gift::AilmentsFeedThunder, .xi = Of::Thunder, .own = BUFF::XUNLEI, .then = [](Hit& hit) {
        // With 20 stacks of ZHUOSHAO on the foe and 10 of SHANDIAN on the hero this adds 60 + 400
        // = 460. The hero's own stacks weigh far more than the foe's.
        hit.thunder += float(3 * hit.on(BUFF::ZHUOSHAO) + 40 * hit.own(BUFF::SHANDIAN));
    }},
    {.gift = Gift::ThunderMastery, .own = BUFF::XUNLEI, .times = 5},
    {.gift = Gift::SwordsTwoHundredfold, .xi = Of::Sword, .times = 200},
    {.gift = Gift::SwordsGainSwordQi, .xi = Of::Sword, .then = [](Hit& hit) { addStacks(hit.heroBuffs, BUFF::JIANQI, hit.foe.isNpc() ? given(hit) : 5); }},
};
// Each stack of SHANDIAN is worth 0.4 on top of 1, so 10 stacks make the hit 5 times as strong and
// none leave it as it is.
constexpr Rule kWeapon345[] = {{.xi = Of::Element, .weapon = 345, .then = [](Hit& hit) { hit.times(float(hit.own(BUFF::SHANDIAN)) * 0.4f + 1); }}};

// ---- Pets and others that strew buffs --------------------------------------------------------------------------------

// Adds `count` stacks to the foe, each of a buff drawn from the first `kinds` below; they last so many seconds longer than usual.
void strew(Hit& hit, int count, float seconds, int kinds = 5) {
    // The order matters, since callers choose by the length of the front part. CHAOSHI stands last
    // so that the usual five kinds leave it out and only a call with 6 can draw it. A larger
    // `kinds` would read past the end of the array.
    constexpr int kBuffs[] = {BUFF::BINGSHUANG, BUFF::ZHUOSHAO, BUFF::HUODU, BUFF::LIUXUE, BUFF::ZHONGDU, BUFF::CHAOSHI};
    // Every round draws anew, so the same buff may come up several times and others not at all.
    // The draw starts at 1, hence the - 1 for the index.
    for (int i = 0; i < count; ++i) addLonger(hit.foeBuffs, kBuffs[Global::RDInt(1, kinds) - 1], seconds);
}

constexpr Rule kStrewn[] = {
    {.name = "pet 8", .when = [](const Striker&) { return isXingQingPet(game); }, .against = Against::Boss, .then = [](Hit& hit) {
        strew(hit, 5, 30);
        // Skills that are strengthened whatever their element.
        const bool favoured = hit.id == 40402 || hit.id == 3 || hit.id == 14 || hit.id == 301 || hit.id == 1401;
        // The favoured skills get the sword qi bonus whatever their element, and water skills get
        // it whatever their id. A skill that is both gets it once.
        if (favoured || hit.xi == XI::SHUI) bySwordQi(hit);
    }},
    {.name = "pet 9", .when = [](const Striker&) { return isMoXiePet(game); }, .against = Against::Boss,
     .then = [](Hit& hit) { strew(hit, 10, 20); }},
    {.gift = Gift::TenWounds, .then = [](Hit& hit) {
        // Without this check a boss would be strewn twice in one hit, by the pet and by the gift.
        // Other foes still get the gift's ten, because the rules of pets 8 and 9 apply to bosses
        // alone.
        if (!hit.boss() || !(isXingQingPet(game) || isMoXiePet(game))) strew(hit, 10, 18, 6);  // on bosses these pets have strewn theirs
    }},
    {.name = "pets 11, 12, 13, 20", .xi = Of::Sword, .when = [](const Striker&) { return isBeiNiPet(game); },
     .then = [](Hit& hit) { strew(hit, 10, 20); }},
    {.name = "pet 19", .xi = Of::Sword, .when = [](const Striker&) { return isBaiJi(game); }, .then = [](Hit& hit) { strew(hit, 5, 10); }},
    {.name = "pets 14, 16", .xi = Of::Thunder, .when = [](const Striker&) { return isZhaoZhao(game); }, .then = [](Hit& hit) {
        strew(hit, 10, 20);
        addStacks(hit.heroBuffs, BUFF::JIANQI, 5);
    }},
};

// Attributes 719942 and 739943 are hundredths of a factor, not percentages added to 1, so values
// under 100 weaken the hit. For thunder the first counts 8.88 times: 50 gives 0.5 for other
// elements and 4.44 for thunder.
constexpr Rule kTimeAndAttributes[] = {
    {.gift = Gift::Severed, .then = byGift},
    {.gift = Gift::SummerGrowth, .xi = Of::Water | Of::Wood, .then = [](Hit& hit) {
        // The larger of two figures counts, never their sum. Weapon 329 in the bag replaces the
        // gift's own figure with 500; attribute 749910 wins only when it is higher still.
        hit.times(hit.doubling(std::max(shenBinCtrl::getHasEquipedInBeiBao(329) ? 500 : given(hit), hit.attr(749910))));
    }},
    {.attribute = 719942, .then = [](Hit& hit) { hit.times(float(hit.attr(719942)) / 100 * (hit.xi == XI::LEI ? 8.88f : 1)); }},  // a plain factor: 50 halves
    {.ids = {4050140, 40501}, .attribute = 729942, .times = 3},
    {.xi = Of::Sword, .attribute = 739943, .then = [](Hit& hit) { hit.times(float(hit.attr(739943)) / 100); }},
};

// ---- Heroes with another form, or with blade spirits -------------------------------------------------------------------

constexpr Rule kHero18[] = {
    {.gift = Gift::WrathBurns, .then = [](Hit& hit) { if (hit.hero.isHero18BianSheng) addLonger(hit.foeBuffs, BUFF::ZHUOSHAO, 6); }},
    {.gift = Gift::KarmicFire, .then = [](Hit& hit) {
        // Ten more for each minute, up to 100 from the tenth minute on. This part does not ask for
        // the other form; the factor below does.
        hit.fire += float(10 * std::min(hit.minutes(), 10));
        // The factor grows with the time since the change of form: 50 gives 1.3. The check for a
        // start above 0 keeps a form without a recorded start from counting the time from zero.
        if (hit.hero.isHero18BianSheng && fightState.lastHero18StartbianShen > 0) hit.times(float(flySince(fightState.lastHero18StartbianShen)) * 0.006f + 1);
    }},
    {.gift = Gift::Scripture, .xi = Of::Wood, .then = [](Hit& hit) {
        if (!hit.hero.isHero18BianSheng) return;
        addStacks(hit.foeBuffs, BUFF::BINGSHUANG);
        addStacks(hit.foeBuffs, BUFF::HUODU);
    }},
    {.gift = Gift::EasilyHurt, .ids = {40905}, .then = [](Hit& hit) {
        // The division comes before the multiplication, so only full hundreds of stacks count: 250
        // stacks are 2 hundreds and give a factor of 2.
        if (hit.hero.isHero18BianSheng) hit.times(float(hit.on(BUFF::ZHUOSHAO) / 100) * 0.5f + 1);
    }},
    {.gift = Gift::WrathFire, .xi = Of::Fire, .then = [](Hit& hit) { if (hit.hero.isHero18BianSheng) hit.times(4); }},
    {.gift = Gift::Scripture, .xi = Of::Fire, .then = [](Hit& hit) { hit.times(std::exp2(float(std::max(fightState.hero18CanJing, 0)))); }},
};

// 5 times more for each ten blade spirits.
void bySpirits(Hit& hit) { hit.times(float(hit.own(BUFF::DAO8995HERO) / 10 * 5 + 1)); }
// 40 spirits give bySpirits a factor of 40 / 10 * 5 + 1 = 21, and 49 give no more than that.
// Elements other than thunder get it only with the pet and from 300 spirits on. BladeSpirits is a
// factor of its own, 2 * 40 + 1 = 81, and comes on top.
constexpr Rule kHero8995[] = {
    {.gift = Gift::BladeThunder, .xi = Of::Thunder, .then = bySpirits},
    {.gift = Gift::BladeThunder, .xi = ~Of::Thunder, .when = [](const Striker&) { return isRanZhiPet(game); },
     .then = [](Hit& hit) { if (hit.own(BUFF::DAO8995HERO) > 299) bySpirits(hit); }},
    {.gift = Gift::BladeSpirits, .then = [](Hit& hit) { hit.times(float(2 * hit.own(BUFF::DAO8995HERO) + 1)); }},
};

void addLightning(Hit& hit) { addStacks(hit.heroBuffs, BUFF::SHANDIAN); }
// Much of this chapter serves skill 40207, whose bonuses go to hit.water even where the same art,
// 41604, feeds hit.thunder for thunder hits. Art 41510 counts once for each stack of YISHANG,
// while 41604 counts once however many stacks of MIANSHENG there are. With pets 14 and 16 only
// full hundreds of BINGSHUANG count: 250 stacks add 2 * 188 = 376.
constexpr Rule kHeroes8996And8997[] = {
    {.gift = Gift::ThunderGathers, .xi = Of::Thunder, .then = addLightning},
    {.gift = Gift::Hundredfold, .health = 0.01f, .times = 100},
    {.gift = Gift::IceWallLightning, .ids = {40207}, .then = addLightning},
    {.gift = Gift::FrostHundredfold, .on = BUFF::BINGSHUANG, .times = 100},
    {.ids = {40207}, .weapon = 346, .then = spendSwordQi},
    {.ids = {40207}, .weapon = 347, .against = Against::Monsters, .then = spendSwordQi},
    {.name = "pets 14, 16", .ids = {40207}, .when = [](const Striker&) { return isZhaoZhao(game); },
     .then = [](Hit& hit) { hit.water += float(hit.on(BUFF::BINGSHUANG) / 100 * 188); }},
    {.name = "natal sword 7499391", .xi = Of::Thunder, .when = [](const Striker&) { return BenMingCtrl::checkFeiJianMainAttr(7499391); },
     .then = [](Hit& hit) { hit.thunder += 888; }},
    {.gift = Gift::WeaponsFeedThunder, .xi = Of::Thunder, .art = 41604, .on = BUFF::MIANSHENG, .then = [](Hit& hit) { hit.thunder += hit.artValue(41604); }},
    {.gift = Gift::IceWallArts, .ids = {40207}, .art = 41509, .on = BUFF::CHAOSHI, .then = byArt},
    // Pet 16 alone, though 14 has the same name and card.
    {.gift = Gift::IceWallArts, .ids = {40207}, .when = [](const Striker&) { return isZhaoZhao2(game); }, .then = [](Hit& hit) {
        strew(hit, 10, 10);
        addStacks(hit.heroBuffs, BUFF::JIANQI, 5);
    }},
    {.gift = Gift::IceWallArts, .ids = {40207}, .art = 41510, .against = Against::Monsters, .on = BUFF::YISHANG,
     .then = [](Hit& hit) { hit.water += hit.artValue(41510) * float(hit.on(BUFF::YISHANG)); }},
    {.gift = Gift::WeaponsFeedThunder, .ids = {40207}, .art = 41604, .against = Against::Monsters, .on = BUFF::MIANSHENG, .then = [](Hit& hit) { hit.water += hit.artValue(41604); }},
    {.gift = Gift::DayOfThunder, .ids = {40207}, .against = Against::Monsters, .own = BUFF::XUNLEI, .times = 100},
};

// ---- What bosses are weak to -------------------------------------------------------------------------------------------

template <int kind>
void byValueX(Hit& hit) { byAffix(hit, kind, &bossBuff::valueX); }

// Each stack of a buff that protects the boss takes so many percent of the hit; all together take `most` percent at most.
void lessByLayers(Hit& hit, int buff, float most) { hit.percent(-std::min(buffPercent(buff) * float(hit.on(buff)), most)); }

// Stacks of BOSS_QIANGJIAN come from answer(), which adds them when an area hit reaches a boss
// with that affix, and more of them the longer the boss has lived. The cap of 20 percent keeps
// that growth from swallowing the hit.
constexpr Rule kAffixes[] = {
    {.name = "affix 1", .xi = Of::Fire, .against = Against::Boss, .then = byValueX<1>},
    {.name = "affix 2", .against = Against::Boss, .then = byValueX<2>},
    {.name = "affix 3", .xi = Of::Thunder, .against = Against::Boss, .then = byValueX<3>},
    {.name = "affix 4", .xi = Of::Sword, .against = Against::Boss, .then = byValueX<4>},
    {.name = "affix 8", .against = Against::Boss, .then = [](Hit& hit) { if (hit.foe.isBinDong) byValueX<8>(hit); }},
    {.name = "affix 10", .against = Against::Boss, .on = BUFF::REDUCEHATE, .then = [](Hit& hit) {
        // The stacks alone do not protect: without affix 10 they neither weaken the hit nor get
        // used up.
        if (!hit.fight.getBossBuff(10)) return;
        lessByLayers(hit, BUFF::REDUCEHATE, 50);
        // Taken off only after lessByLayers has counted, so this hit still meets the full number
        // of layers and the next one meets one fewer.
        hit.foeBuffs.removeBuff(BUFF::REDUCEHATE, 1);       // it grows back by the second
    }},
    {.against = Against::Boss, .on = BUFF::BOSS_QIANGJIAN, .then = [](Hit& hit) { lessByLayers(hit, BUFF::BOSS_QIANGJIAN, 20); }},
};

// Measured between the positions of the two objects, with no allowance for how large the foe is.
float distance(const Hit& hit) { return (hit.hero.object().position() - hit.foe.object.position()).length(); }

// Marks and CloseMarks count the same stacks of ZHIMING separately. With 10 stacks a hero who has
// both gifts gets 1.3, and within 2.5 of the foe another factor of 2.
constexpr Rule kHeroes131And3[] = {
    {.gift = Gift::Swordless, .ids = {40101, 403022, 4010140},
     .then = [](Hit& hit) { hit.times(float(fightState.JIANQI_BUFF_GOT_TOTALNUM / 2000 + 1)); }},
    {.gift = Gift::SwordsTwice, .xi = Of::Sword, .times = 2},
    {.gift = Gift::Marks, .own = BUFF::ZHIMING, .then = [](Hit& hit) { hit.times(float(hit.own(BUFF::ZHIMING)) * 0.03f + 1); }},
    {.gift = Gift::CloseMarks, .own = BUFF::ZHIMING, .then = [](Hit& hit) {
        if (distance(hit) <= 2.5f) hit.times(float(hit.own(BUFF::ZHIMING)) * 0.1f + 1);
    }},
    {.gift = Gift::LastStand, .own = BUFF::ZHIMING, .then = [](Hit& hit) {
        // The gift works only for the first 10 seconds after its start. Inside that window the
        // factor of 1.2 goes to critical and other hits alike; the rest is for critical hits.
        if (flySince(fightState.lastStartMingzuo35Tick) >= 10) return;
        hit.times(1.2f);
        // The counter stops the healing, not the factor: after ten heals of one percent of full
        // health each, hits in the window are still 1.2 times as strong.
        if (!hit.critical || fightState.MingZuo35HPRecoveTimes > 9) return;
        hit.hero.heal(float(hit.hero.getMaxHp()) * 0.01f);
        hit.hero.freshHPSlider();
        showOn(hit.hero, "bullet_40911_1", 0.9f);
        ++fightState.MingZuo35HPRecoveTimes;
    }},
};

// Two ways of counting stand side by side. SUIJIA, POJIA, RUOSHUI, RUOLEI and RUOHUO add their
// percentage once, however many stacks there are, while QUANXIATTON and BINGYUZHENGYE multiply it
// by the hero's stacks. Bonuses tied to an element go into that element's sum; hit.percent serves
// all elements.
constexpr Rule kWeaknesses[] = {
    {.xi = Of::Breath, .on = BUFF::FABAOXURUO, .then = [](Hit& hit) { hit.qi += 50; }},
    {.xi = Of::Sword, .on = BUFF::SUIJIA, .then = [](Hit& hit) { hit.sword += buffPercent(BUFF::SUIJIA); }},
    {.on = BUFF::POJIA, .then = [](Hit& hit) { hit.percent(buffPercent(BUFF::POJIA)); }},
    {.xi = Of::Water, .on = BUFF::RUOSHUI, .then = [](Hit& hit) { hit.water += buffPercent(BUFF::RUOSHUI); }},
    {.xi = Of::Thunder, .on = BUFF::RUOLEI, .then = [](Hit& hit) { hit.thunder += buffPercent(BUFF::RUOLEI); }},
    {.xi = Of::Fire, .on = BUFF::RUOHUO, .then = [](Hit& hit) { hit.fire += buffPercent(BUFF::RUOHUO); }},
    {.xi = Of::Water, .on = BUFF::SHUIXIYISHANG, .then = perStack<&Hit::water, BUFF::SHUIXIYISHANG>},
    {.xi = Of::Water, .own = BUFF::SHUIXIATTON, .then = perOwnStack<&Hit::water, BUFF::SHUIXIATTON>},
    {.own = BUFF::QUANXIATTON, .then = [](Hit& hit) { hit.percent(buffPercent(BUFF::QUANXIATTON) * float(hit.own(BUFF::QUANXIATTON))); }},
    {.own = BUFF::BINGYUZHENGYE, .then = [](Hit& hit) { hit.percent(buffPercent(BUFF::BINGYUZHENGYE) * float(hit.own(BUFF::BINGYUZHENGYE))); }},
    {.xi = Of::Sword, .attribute = 729952, .then = [](Hit& hit) { hit.sword += 888; }},
};

// ---- The spirit in the ring, divine sense, titles, weapons -------------------------------------------------------------

// Percent that the spirit's power adds to a hit. The table QiLingAttr tells what each power is, and its X, Y and Z.
float spiritPercent(const Hit& hit, const qiLingFightData& spirit) {
    // The names are bound by position, and Y comes before X in the struct. Reordering its members
    // would swap the values here without an error.
    const auto [power, y, x, z] = spirit;
    switch (power) {
        // The loss is gradual, not in steps. With Y = 40 and X = 10, after 240 seconds 40 * (1 -
        // 10 * 2 / 100) = 32 is left.
        case 1: return y * (1 - x * (hit.fight.flyTimes / 120) / 100);     // X percent of it go every two minutes
        case 2: return hit.fight.flyTimes > 1800 ? y : 0;
        // Rewards skills that are seldom used: at 30 or more uses per minute the bonus is gone.
        // Hits without an element never get it.
        case 4: return hit.xi != XI::NONE && Info::getShengTongSkillCountPerMins(hit.id) < 30 ? y : 0;
        // Y percent for each time the hero was hurt, with X as the limit: Y = 2 and X = 15 give 15
        // after ten times, not 20.
        case 5: return fightState.playerBeenHateTimes >= 1 ? std::min(x, y * float(fightState.playerBeenHateTimes)) : 0;
        case 6: {
            const float defence = hit.hero.getDefense();
            // Counts tens of defence above 90, again up to X: a defence of 120 with Y = 3 gives 9.
            return defence > 90 ? std::min(x, float(toInt((defence - 90) / 10)) * y) : 0;
        }
        // passShields takes this hit off the shield only once its damage is known, so the very hit
        // that breaks the shield still gets the bonus.
        case 7: return hit.foe.huDunHP > 0 ? y : 0;    // it has a shield
        case 10: {                     // heavy equipment
            // For this power Y is no percentage but the number of levels in a step, X is the gain
            // for each step and Z the limit. With 270 levels, Y = 20, X = 5 and Z = 12 there are 3
            // full steps, which make 15, cut to 12.
            const int levels = fightState.zhuangBeiTotalLv, each = toInt(y);
            // Testing `each` first keeps a Y below 1 from causing a division by zero.
            return levels >= 201 && each ? std::min(z, x * float((levels - 200) / each)) : 0;
        }
        default: return 0;             // 8 lays BINGLENGCIGU, the icicles below; 9 counts at the end of the hit; there is no 3
    }
}

// Rules that call qiLingFightData.value() need this as their .when, since value() throws on an
// empty optional.
bool hasSpirit(const Striker& by) { return by.hero.qiLingFightData.has_value(); }
// The icicles count with any spirit, not just power 8, as long as the foe has stacks of
// BINGLENGCIGU.
constexpr Rule kSpirit[] = {
    {.name = "spirit in the ring", .when = hasSpirit, .then = [](Hit& hit) { hit.percent(spiritPercent(hit, hit.hero.qiLingFightData.value())); }},
    {.name = "icicles of the spirit", .when = hasSpirit, .on = BUFF::BINGLENGCIGU, .then = [](Hit& hit) { hit.percent(buffPercent(BUFF::BINGLENGCIGU) * float(hit.on(BUFF::BINGLENGCIGU))); }},
};

// Most factors here add 1 so that a count of zero changes nothing. YEJI goes without: its rule
// asks for the buff first, so the count is at least 1, and one stack leaves the hit as it was.
// Weapon 371 turns 300 points of full health into a factor of 4.
constexpr Rule kLastFactors[] = {
    // On purpose this rule asks for one buff of the hero and counts another.
    {.own = BUFF::BINGLENGCIGU, .then = [](Hit& hit) { hit.percent(buffPercent(BUFF::BINGLENGCIGU) * float(hit.own(BUFF::BINGYUZHENGYE))); }},
    {.art = 41701, .then = [](Hit& hit) { hit.percent(hit.artValue(41701) * float(hit.shenShi() / 50)); }},
    {.name = "title 5111", .when = [](const Striker&) { return getCurChengHaoId(game) == 5111; }, .times = 1.05f},
    {.weapon = 371, .against = Against::Monsters, .then = [](Hit& hit) { hit.times(float(hit.hero.getMaxHp()) / 100 + 1); }},
    {.weapon = 368, .then = [](Hit& hit) { hit.times(hit.weaponValue(368) * float(std::max(fightState.shenBin326ReliveTimes, 0)) + 1); }},  // revivals by weapon 331
    {.gift = Gift::NightBlade, .against = Against::Big, .times = 3},
    {.against = Against::Npcs, .own = BUFF::YEJI, .then = [](Hit& hit) { hit.times(float(hit.own(BUFF::YEJI))); }},
    {.gift = Gift::FrostFourfold, .on = BUFF::BINGSHUANG, .times = 4},
    {.weapon = 372, .then = byWeapon},
};

// The order of the chapters is part of the rules. kSlam wipes a boss and kStrewn lays new stacks,
// and both stand before kAffixes, kWeaknesses and kLastFactors, which ask for stacks on the foe.
// Moving a chapter can change what the others find.
constexpr Rules kSecondChapters[] = {
    kHealthAndTime, kSwordsOnFrost, kLateFight, kSwordCasts, kWeapon332, kHero8993, kSlam, kInHealth, kPet4, kHero8990, kSwordPair, kSwordQi,
    kFacingAndSpread, kEasilyHurt, kNatalSword, kHeroes8992To8994, kSwordsOnIce, kWeapon345, kStrewn, kTimeAndAttributes, kHero18, kHero8995,
    kHeroes8996And8997, kAffixes, kBrokenShield, kHeroes131And3, kWeaknesses, kSpirit, kLastFactors,
};

// ---- The end: bonuses and factor have become damage --------------------------------------------------------------------

void echo(Hit& hit) {                  // a burst of swords answers a critical hit, at most every 0.3 s
    // The time is kept on the hero, not on the foe, so critical hits on several foes at once still
    // bring one burst between them.
    if (hit.fight.flyTimes - hit.hero.last87855Tick < 0.3f) return;
    // Set before the cast, so that a critical hit landed during the cast finds the interval
    // already used and cannot start another burst.
    hit.hero.last87855Tick = hit.fight.flyTimes;
    // The cast may yield no skill object, and then there is nothing to remove; the interval is
    // spent all the same.
    if (IPlayerSkill* burst = castSkill(40908, hit.foe.object.position())) FactroyManager::Despawn(burst->object(), 1.5f);
}

// From here on rules must change hit.damage itself, as percentages and factors added now would no
// longer reach it. KUXIU adds 15 percent for each stack, so 4 stacks make 1.6 times the damage.
constexpr Rule kAdded[] = {
    {.on = BUFF::YISHANG, .then = [](Hit& hit) {
        // Level 25 gives 3.5, and from level 50 on it stays at 6. Dividing by 10.0 keeps the
        // fraction that an integer division would drop.
        const double level = std::min(hit.hero.lv / 10.0, 5.0) + 1;    // by each level, not each ten
        hit.damage += whole(level * SD::skillbuff_dic.at(BUFF::YISHANG).hate / 100 * SD::break_Dic.at(game.lv).damage);
    }},
    {.xi = Of::Wood, .on = BUFF::KUXIU, .then = [](Hit& hit) { hit.become(hit.damage + hit.damage * hit.on(BUFF::KUXIU) * 0.15); }},
    {.gift = Gift::Noon, .ids = {50001}, .then = [](Hit& hit) {  // a share of the monster, whatever the hero's attack
        // The limit of 2e9 holds for the monster's share before factor and bonuses, so the result
        // may exceed it. Full health of 1,000,000 gives 150,000, and with a share of 0.5 and a
        // factor of 2 that becomes 450,000.
        hit.become(double((1 + hit.share) * hit.factor) * std::min(whole(hit.foe.MAXHP * 0.15), 2e9));
    }},
    {.gift = Gift::FrostAndLightning, .xi = Of::Thunder, .then = [](Hit& hit) { addStacks(hit.foeBuffs, BUFF::BINGSHUANG); }},
    {.gift = Gift::FrostAndLightning, .xi = Of::Water, .then = [](Hit& hit) { addStacks(hit.heroBuffs, BUFF::SHANDIAN); }},
};

constexpr Rule kModes[] = {
    {.name = "guild", .when = inGuildFight, .against = Against::Monsters, .then = [](Hit& hit) { hit.damage *= GuildBonus::current->GetDamageRatio(); }},
    {.name = "realm", .then = [](Hit& hit) {   // in the illusion realm's borrowed body
        const huanjingBuff& realm = getCurJingJieHuanJingBuff();
        if (hit.own(realm.id) >= 1) hit.damage = whole(realm.hate_multiply * hit.damage);
    }},
    {.on = BUFF::BOSS_YINPI, .then = [](Hit& hit) {
        // Each stack takes one point, and one more for each full minute the foe has lived: 30
        // stacks after 120 seconds take 90. The floor of 0 matters because ReduceHP subtracts the
        // result, and a negative one would heal the foe.
        hit.damage = std::max(0.0, hit.damage - double(hit.on(BUFF::BOSS_YINPI)) * (toInt(hit.foe.liveFlytimes / 60) + 1));
    }},
};

// The new stack helps later hits and not this one, since kWeaknesses and kLastFactors have already
// counted BINGYUZHENGYE by now. No more are added once the hero has 20.
constexpr Rule kHero19[] = {{.gift = Gift::FrostFeathers, .then = [](Hit& hit) {
    if (hit.critical && hit.own(BUFF::BINGYUZHENGYE) <= 19) addStacks(hit.heroBuffs, BUFF::BINGYUZHENGYE);
}}};
// Kept apart from the other end chapters so that talismans can use it alone. It follows kModes, so
// a critical hit multiplies what the flat deduction of BOSS_YINPI has left.
constexpr Rule kCritical[] = {
    {.name = "critical", .then = [](Hit& hit) { if (hit.critical) hit.damage = hit.foe.calDoubleDamage(hit.damage, hit.skill); }},
    {.gift = Gift::SwordBursts, .xi = Of::Sword, .then = [](Hit& hit) { if (hit.critical) echo(hit); }},
};

// These come after the critical hit and therefore act on its raised damage. The spirit stands
// last, so its limit is compared with the damage after all the other changes.
constexpr Rule kLastChanges[] = {
    {.xi = Of::Sword, .own = BUFF::NPC_JIANZHENG, .then = [](Hit& hit) {  // for bosses, at the cost of all others
        const npcInfo* npc = hit.companion();
        if (!npc) return;
        const double more = getShenTongEffect(*npc, 7105002, hit.boss() ? 1 : 0) / 100;
        // An effect of 30 gives 1.3 times the damage on a boss and 0.7 times on other foes. The
        // effect is looked up separately for the two cases, so gain and loss need not be equal.
        hit.become(hit.damage * (hit.boss() ? 1 + more : 1 - more));
    }},
    {.xi = Of::Element, .own = BUFF::YEHUOYINJI, .then = [](Hit& hit) { hit.damage *= 0.5; }},
    {.gift = Gift::DeadlyMarks, .own = BUFF::ZHIMING, .then = [](Hit& hit) {
        if (Global::byChance(hit.own(BUFF::ZHIMING))) hit.damage = whole(hit.damage * 1.1);
    }},
    {.against = Against::Monsters, .on = BUFF::MONSTER_REDUCE_BOSS, .then = [](Hit& hit) { hit.damage /= 10; }},
    {.against = Against::Monsters, .on = BUFF::MONSTER_REDUCEHATE, .then = [](Hit& hit) { hit.damage /= 1e8; }},
    {.name = "spirit in the ring", .when = hasSpirit, .then = [](Hit& hit) {
        const qiLingFightData& spirit = hit.hero.qiLingFightData.value();
        // The limit decides who gets the bonus and does not cap the result: with Y = 50, 150,000
        // becomes 225,000, while 200,000 stays as it is.
        if (spirit.attrId == 9 && hit.damage < 200000) hit.become(hit.damage * (1 + spirit.Y / 100));
    }},
};

constexpr Rules kEndChapters[] = {kAdded, kModes, kHero19, kCritical, kLastChanges};
// A talisman's hit ends with the critical chapter alone, so the guild's and the realm's
// multipliers and the deductions in kLastChanges do not come from this book.
constexpr Rules kTalismanEnd[] = {kCritical};

}  // namespace

Book skillSecond(kSecondChapters), skillEnd(kEndChapters), talismanEnd(kTalismanEnd);
