#pragma once
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/monsters/Hit.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"
#include "state/service/BenMingCtrl.h"

// Rules that hits of skills and the damage of buffs have in common. The books put these lists into their own orders.
// Some rules take NPCs otherwise than monsters.

constexpr float kHalf = 0.5f, kOverHalf = moreThan(0.5f);

template <int onMonsters, int onNpcs>
void byKind(Hit& hit) { hit.times(hit.foe.isNpc() ? onNpcs : onMonsters); }

inline bool isBuffOnNpc(const Hit& hit) { return !hit.skill && hit.foe.isNpc(); }  // some gifts don't strengthen it

// The star that raises attack with each battle level also adds its plain value to breath, 20 at most.
inline constexpr Rule kBreath[] = {{.name = "breath", .xi = Of::Breath, .then = [](Hit& hit) {
    hit.qi += hit.jueValue(202) + std::min(hit.hero.getGongFaBuffAdd(AttrType::lingliLvUpgradeAttackAdd), 20.0f);
}}};

inline constexpr Rule kHeroState[] = {
    {.effect = 24, .times = 1.15f},
    {.gift = Gift::DamageWhenStill, .then = [](Hit& hit) {  // 5 percent for each second that the hero stands after the third, at most 30
        const int still = toInt(float(Time::now()) - hit.hero.lastMoveTick);
        hit.percent(float(clamp(5 * still - 15, 0, 30)));
    }},
    {.gift = Gift::DamageByLevel, .then = [](Hit& hit) { hit.times(1 + float(hit.hero.lv * 6) / 100); }},
    {.gift = Gift::DamageInHealth, .health = moreThan(0.8f), .times = 1.2f},
    {.own = BUFF::ZENGSHANG, .then = [](Hit& hit) { hit.percent(float(15 * hit.own(BUFF::ZENGSHANG))); }},
};

inline constexpr Rule kAllElements[] = {{.jue = 209, .then = allByJue}};
inline constexpr Rule kMoreForAllElements[] = {{.jue = 211, .then = allByJue}, {.jue = 212, .then = allByJue}, {.jue = 2092, .then = allByJue}};

// 10 percent for each of three marks that the foe's own damage is above. A monster's is a whole number: any that hurts is above all.
inline constexpr Rule kStrongMonsters[] = {{.effect = 76, .then = [](Hit& hit) {
    const bool fresh = hit.foe.HP == hit.foe.MAXHP && hit.hasEffect(77);
    const auto above = [hate = hit.foe.hate](float least) { return hate > least ? 10 : 0; };
    hit.percent(float(above(0.7f) + above(0.8f) + above(0.9f) + (fresh ? 100 : 0)));
}}};

// More damage by the hero's sword qi: he keeps it, or it may be used up.
inline void bySwordQi(Hit& hit) { hit.percent(hit.artValue(41101) * float(hit.own(BUFF::JIANQI))); }
inline void spendSwordQi(Hit& hit) { hit.percent(ShenTongCtrl::getJianXiuAtton(hit.hero, hit.skill)); }

inline bool bySkill(const Striker& by) { return by.skill; }
inline bool byBuff(const Striker& by) { return !by.skill; }
inline bool inGuildFight(const Striker&) { return bool(GuildBonus::current); }

// ---- Frost ---------------------------------------------------------------------------------------------------------

// Mind art 41202, or else 41206: more damage by each stack of frost on the foe. Attribute 742201 adds to water alone, or with
// `alwaysMore` to all elements; `pet` is a factor on all that.
inline void byFrost(Hit& hit, bool alwaysMore, float pet = 1) {
    const auto frost = float(hit.on(BUFF::BINGSHUANG));
    if (!hit.hasArt(41202)) return hit.percent(std::min(hit.artValue(41206) * frost, 120.0f));
    float percent = hit.artValue(41202) * frost;
    if (hit.hasWeapon(323)) percent *= 1.5f;
    percent *= 1 + hit.weaponValue(321) / 100;
    percent *= 1 + hit.weaponValue(3212) / 100;
    // Weapon 121 lifts the limit, too, though its card speaks of other things.
    const bool nearlyUnlimited = hit.hasWeapon(121) || hit.hasWeapon(316) || hit.hasWeapon(321) || hit.hasWeapon(3212) || hit.hasWeapon(323);
    percent = std::min(percent, nearlyUnlimited ? 10000.0f : !gift(Gift::ColdForest) || hit.foe.isNpc() ? 120.0f : 720.0f);
    if (const int more = hit.attr(742201); more > 0 && (alwaysMore || hit.xi == XI::SHUI)) percent += hit.artValue(41202) * float(more) / 100 * frost;
    hit.percent(percent * pet);
}
inline bool hasFrostArt(const Striker& by) { return by.hasArt(41202) || by.hasArt(41206); }

inline constexpr Rule kDeepFrost[] = {
    {.gift = Gift::DeepFrostFivefold, .on = BUFF::BINGSHUANG, .stacks = 500, .times = 5},
    {.gift = Gift::WoodOnFrost, .xi = Of::Water | Of::Wood, .on = BUFF::BINGSHUANG, .then = byKind<4, 8>},
    {.gift = Gift::ColdForest, .on = BUFF::BINGSHUANG, .stacks = 500, .then = byKind<4, 8>},
};

// ---- Hero 2: wounds near by, and the maid --------------------------------------------------------------------------

inline constexpr Rule kMaid[] = {{.gift = Gift::WoundsNearBy, .then = [](Hit& hit) {
    if (Global::byChance(10) && hit.near(5.5f)) addStacks(hit.foeBuffs, BUFF::LIUXUE);
    if (gift(Gift::MaidTakesShape) && hit.xi == XI::JIAN && Global::byChance(15) && hit.hero.shiNv) hit.hero.shiNv->HuaXing();
}}};

inline constexpr Rule kStunned[] = {{.on = BUFF::XUANYUN, .times = 3}};
inline constexpr Rule kBlood[] = {{.on = BUFF::XIE, .then = [](Hit& hit) {
    hit.times(float(std::min(hit.on(BUFF::XIE), 500)) * 0.01f + 1);
}}};

// ---- Thunder -------------------------------------------------------------------------------------------------------

// Units around the hero where thunder is stronger: as far as the field of skill 40502 reaches.
inline float thunderRadius(const Striker& by) { return (by.artValue(41507) / 100 + 1 + float(by.hero.getBallisticRange()) / 100) * 5.2f; }
inline bool hasThunderField(const Striker& by) { return by.hero.sksys && by.hero.sksys->hasSkill(40502); }

inline void hundredfold(Hit& hit) { if (!isBuffOnNpc(hit)) hit.times(100); }

inline constexpr Rule kThunder[] = {
    {.xi = Of::Thunder, .attribute = 742501, .own = BUFF::XUNLEI, .then = [](Hit& hit) { hit.thunder += float(hit.attr(742501)); }},
    {.gift = Gift::MightyThunder, .xi = Of::Thunder, .times = 98},
    {.gift = Gift::HeavenlyThunder, .xi = Of::Thunder, .then = hundredfold},
    {.gift = Gift::DayOfThunder, .xi = Of::Thunder, .own = BUFF::XUNLEI, .then = hundredfold},
    // Who has 722503 needs no thunder field for either of the two.
    {.name = "thunder near the hero", .xi = Of::Thunder,
     .when = [](const Striker& by) { return by.attr(72501) > 0 || by.attr(722503) > 0; }, .then = [](Hit& hit) {
         if ((hit.attr(722503) > 0 || hasThunderField(hit)) && hit.near(thunderRadius(hit)))
             hit.thunder += float(hit.attr(72501) + hit.attr(722503));
     }},
    // Every so many hits the hero gains lightning, and enough of it becomes swift thunder.
    {.name = "lightning gathers", .xi = Of::Thunder, .then = [](Hit& hit) {
        ++hit.hero.LEIhateNum;
        const int needed = toInt(hit.hasArt(41502) ? hit.artValue(41502) : hit.artValue(41505));
        if (needed <= 0 || hit.hero.LEIhateNum < needed) return;
        hit.hero.LEIhateNum = 0;
        if (hit.own(BUFF::XUNLEI) < 1) addStacks(hit.heroBuffs, BUFF::SHANDIAN);
        if (hit.own(BUFF::SHANDIAN) < (hit.hasEffect(227) && !hit.foe.isNpc() ? 85 : 100) - gift(Gift::SoonerSwiftThunder)) return;
        addStacks(hit.heroBuffs, BUFF::XUNLEI);
        if (!gift(Gift::GathersLightning)) hit.heroBuffs.clearBuff(BUFF::SHANDIAN);
    }},
    {.gift = Gift::ThunderBalls, .xi = Of::Thunder, .then = [](Hit& hit) { if (Global::byChance(2)) hit.hero.sendLeiQiuSkill(); }},
    {.gift = Gift::DragonsOnFrost, .xi = Of::Thunder, .ids = {4050140, 40501}, .against = Against::Monsters, .on = BUFF::BINGSHUANG, .stacks = 500, .times = 3},
    {.gift = Gift::LightningNearBy, .xi = Of::Thunder, .then = [](Hit& hit) { if (hit.near(5.2f)) addStacks(hit.heroBuffs, BUFF::SHANDIAN); }},
    {.gift = Gift::ThunderFreezes, .xi = Of::Thunder, .then = [](Hit& hit) { addStacks(hit.foeBuffs, BUFF::BINGSHUANG, 5); }},
    {.gift = Gift::ThunderGrows, .xi = Of::Thunder, .then = [](Hit& hit) { hit.times(std::min(std::exp2(float(hit.minutes())), 500.0f)); }},
};

// ---- For each hundred stacks ---------------------------------------------------------------------------------------

inline constexpr Rule kHundreds[] = {
    {.xi = Of::Fire, .attribute = 722301, .on = BUFF::ZHUOSHAO, .stacks = 100, .then = [](Hit& hit) {
        hit.fire += float(hit.on(BUFF::ZHUOSHAO) / 100 * hit.attr(722301));
    }},
    {.xi = Of::Water, .attribute = 752201, .then = [](Hit& hit) { hit.water += float(hit.own(BUFF::ZHILIAO) / 100 * hit.attr(752201)); }},
    {.xi = Of::Wood, .attribute = 752401, .on = BUFF::ZHONGDU, .stacks = 100, .then = [](Hit& hit) {
        hit.wood += float(hit.on(BUFF::ZHONGDU) / 100 * hit.attr(752401));
    }},
};

inline constexpr Rule kFireBrands[] = {{.name = "fire brands", .xi = Of::Fire, .then = [](Hit& hit) {
    perOwnStack<&Hit::fire, BUFF::FireDamage>(hit);
    perOwnStack<&Hit::fire, BUFF::FireDamage_Jingying>(hit);
}}};

// ---- Breath: treasures and divine sense ----------------------------------------------------------------------------

inline constexpr Rule kTreasures[] = {
    {.xi = Of::Breath, .art = 41601, .then = [](Hit& hit) { hit.qi += float(hit.shenShi()) / 50 * hit.artValue(41601); }},
    {.xi = Of::Breath, .art = 41602, .then = [](Hit& hit) { hit.qi += hit.artValue(41602) * float(hit.hero.sksys->getFaBaoCount()); }},
};
inline constexpr Rule kSpun[] = {
    {.xi = Of::Breath, .art = 41604, .on = BUFF::MIANSHENG, .then = [](Hit& hit) { hit.qi += hit.artValue(41604); }},
};

// ---- Heroes: by level, health, time and frost ----------------------------------------------------------------------

// 100 percent at the first battle level, 96 at the second, and from then on 2 less with each.
inline constexpr Rule kYoungHero[] = {{.gift = Gift::YoungAndStrong, .then = [](Hit& hit) {
    const int lv = hit.hero.lv;
    hit.percent(float(lv <= 1 ? 100 : std::max(0, 100 - 2 * lv)));
}}};

inline constexpr Rule kHealthAndTime[] = {
    {.gift = Gift::MightInHealth, .health = kHalf, .then = byGift},
    {.gift = Gift::SwordsGrow, .xi = Of::Sword, .then = [](Hit& hit) {
        if (hit.fight.flyTimes > 60) hit.times(float(std::min(hit.minutes() * 20, 500)));
    }},
    {.gift = Gift::SwordsDouble, .xi = Of::Sword, .then = doublingToGift},
    {.gift = Gift::AllDoubles, .then = doublingToGift},
};

inline constexpr Rule kSwordsOnFrost[] = {
    {.gift = Gift::SwordsOnFrost, .xi = Of::Sword, .on = BUFF::BINGSHUANG, .times = 2},
    {.gift = Gift::SwordsOnDeepFrost, .xi = Of::Sword, .on = BUFF::BINGSHUANG, .stacks = 1500, .times = 5},
};
// On purpose so many of ice, not of frost: only effect 260 lays it more than once, so the rule hardly ever applies.
inline constexpr Rule kSwordsOnIce[] = {
    {.gift = Gift::SwordsOnIce, .xi = Of::Sword, .on = BUFF::BINGDONG, .stacks = 1500, .then = [](Hit& hit) {
        if (!isBuffOnNpc(hit)) hit.times(20);
    }},
};

inline constexpr Rule kLateFight[] = {
    {.name = "after 25 minutes", .when = [](const Striker&) { return fightState.b25MinHate100; }, .times = 100},
    {.name = "after 50 minutes", .when = [](const Striker&) { return fightState.b50MinHate100; }, .times = 10},
};

inline constexpr Rule kWeapon332[] = {
    {.xi = Of::Element, .weapon = 332, .then = byWeapon},
    {.xi = Of::Element, .weapon = 332, .when = [](const Striker& by) { return by.hasWeapon(331); }, .on = BUFF::BINGSHUANG, .times = 5},
};

inline constexpr Rule kInHealth[] = {
    {.gift = Gift::MightAboveHalf, .health = kOverHalf, .times = 50},
    {.gift = Gift::AllOnDeepFrost, .on = BUFF::BINGSHUANG, .stacks = 1500, .times = 5},
    {.gift = Gift::MightOnNpcs, .against = Against::Npcs, .health = kOverHalf, .times = 50},
    {.gift = Gift::ArtsOnDeepFrost, .when = bySkill, .on = BUFF::BINGSHUANG, .stacks = 1500, .then = byKind<5, 100>},
    {.gift = Gift::ArtsOnDeepFrost, .when = byBuff, .on = BUFF::BINGSHUANG, .stacks = 1500, .times = 5},
    {.gift = Gift::Shoreless, .health = moreThan(0.01f), .then = [](Hit& hit) {
        if (!isBuffOnNpc(hit) || hit.health() > 0.1f) hit.times(100);
    }},
};
inline constexpr Rule kHero8993[] = {      // in health both count
    {.gift = Gift::MightOfSong, .health = kOverHalf, .times = 88},
    {.gift = Gift::MightOfSong, .times = 20},
};

inline constexpr Rule kPet4[] = {
    {.name = "pet 4", .when = [](const Striker&) { return isLiFuPet(game); }, .on = BUFF::BINGSHUANG, .times = 50},
};

inline constexpr Rule kSwordPair[] = {
    {.xi = Of::Sword, .weapon = 335, .then = [](Hit& hit) { hit.sword += hit.weaponValue(335); }},
    {.xi = Of::Sword, .weapon = 336, .then = [](Hit& hit) { hit.sword += hit.weaponValue(336); }},
    {.xi = Of::Sword, .weapon = 335, .when = [](const Striker& by) { return by.hasWeapon(336); },
     .then = [](Hit& hit) { addStacks(hit.heroBuffs, BUFF::JIANQI, 5); }},
};

// ---- Facing, and how much is spread ----------------------------------------------------------------------------------

// Hero and foe face the same way.
inline bool sameSide(const Hit& hit) {
    const auto& theirs = hit.foe.characteAnimation;
    const auto& ours = hit.hero.characteAnimation;
    return theirs && ours && theirs->isRight == ours->isRight;
}

inline constexpr Rule kFacingAndSpread[] = {
    {.gift = Gift::BackToTheSun, .then = [](Hit& hit) { if (sameSide(hit) && Global::byChance(50)) addStacks(hit.foeBuffs, BUFF::BINGSHUANG); }},
    {.gift = Gift::EternalDay, .own = BUFF::BUFF2021, .times = 12.59f},
    {.gift = Gift::Piercing, .then = [](Hit& hit) { hit.times(float(hit.hero.getBalllisticPass() - 1) * 0.05f + 1); }},
    {.gift = Gift::ArtsHelpEachOther, .xi = Of::Thunder, .then = [](Hit& hit) { hit.percent(float(10 * hit.hero.xiXinfaNum.get(XI::JIAN))); }},
    {.gift = Gift::ArtsHelpEachOther, .xi = Of::Sword, .then = [](Hit& hit) { hit.percent(float(10 * hit.hero.xiXinfaNum.get(XI::LEI))); }},
    // 0.77 for each kind of buff, not 0.77 more: on one kind it weakens.
    {.gift = Gift::ManyAilments, .then = [](Hit& hit) { if (const int kinds = hit.foeBuffs.getBuffTypeNum()) hit.times(0.77f * float(kinds)); }},
};

inline int wholeHundreds(float percent) { return toInt(percent) / 100; }
inline constexpr Rule kEasilyHurt[] = {
    {.xi = Of::Fire, .art = 41310, .on = BUFF::YISHANG, .then = [](Hit& hit) { hit.fire += hit.artValue(41310) * float(hit.on(BUFF::YISHANG)); }},
    {.xi = Of::Thunder, .art = 41510, .on = BUFF::YISHANG, .then = [](Hit& hit) { hit.thunder += hit.artValue(41510) * float(hit.on(BUFF::YISHANG)); }},
    {.xi = Of::Sword, .art = 41110, .on = BUFF::YISHANG, .then = [](Hit& hit) { hit.percent(hit.artValue(41110) * float(hit.on(BUFF::YISHANG))); }},
    {.xi = Of::Element, .weapon = 325, .then = [](Hit& hit) { hit.times(float(wholeHundreds(hit.weaponValue(325)) + 1)); }},
    {.gift = Gift::WaterTalismans, .xi = Of::Water, .then = [](Hit& hit) { hit.water += 0.2f; }},  // 0.2 percent
};

// ---- Affixes of bosses, numbered by bossBuff::type -------------------------------------------------------------------

inline void byAffix(Hit& hit, int kind, int bossBuff::* value) {
    if (const bossBuff* affix = hit.fight.getBossBuff(kind)) hit.percent(float(affix->*value));
}
inline constexpr Rule kBrokenShield[] = {
    {.name = "affix 11", .against = Against::Boss, .on = BUFF::HUDUNYISHANG, .then = [](Hit& hit) { byAffix(hit, 11, &bossBuff::valueZ); }},
};
