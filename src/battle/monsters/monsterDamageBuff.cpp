/*
 * Works out the damage that a buff does to a foe and takes it off a monster. damageOfBuff builds a
 * Hit without a skill, lets the rules of buffDamage gather a factor and bonuses for the elements,
 * makes damage of these, and lets buffEnd change that number. OnDamageBuff takes the result past
 * records, display, shields and locks before it lowers HP. ReduceHpFromBuff comes last, since it
 * reads the lowered HP to tell a wound from a death.
 */
#include "battle/companions/Fates.h"
#include "battle/companions/NpcStatus.h"
#include "battle/hero/FightState.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/SharedRules.h"
#include "core/Targets.h"
#include "core/pure/Global.h"

// What buffs do to a foe while they last. It goes by many rules of the hits, in an order of its own; the hero's attack
// stands in the buff's damage already.

namespace {

constexpr int kBurning = BUFF::ZHUOSHAO, kFirePoison = BUFF::HUODU, kPoison = BUFF::ZHONGDU, kBleeding = BUFF::LIUXUE;

// ---- Of single buffs -----------------------------------------------------------------------------------------------------

void byFires(Hit& hit) {               // the more enemies burn, the harder
    // With an art's value of 5 and 4 burning enemies the factor is 0.05 * 4 + 1 = 1.2. An
    // attribute of 50 adds half of the art's part again, 0.1, which makes 1.3.
    const auto burning = float(Helper::getTargetCountHasZhuoShaoBuff());
    const float art = hit.artValue(hit.hasArt(41301) ? 41301 : 41304);
    float factor = art / 100 * burning + 1;
    if (const int more = hit.attr(74061); more >= 1) factor += art / 100 * float(more) / 100 * burning;
    hit.times(factor);
}

// What the attribute adds to the factor: its percent for each full hundred stacks of burning.
float hundreds(const Hit& hit, int attribute) {
    // A negative attribute counts as 0. An attribute of 20 with 250 stacks gives 0.2 * 2 = 0.4.
    return float(std::max(hit.attr(attribute), 0)) / 100 * float(hit.on(kBurning) / 100);
}

// damageOfBuff passes the buff as the hit's id, so `ids` names buffs here. `when` is asked while
// Book makes its list, which holds until the equipment changes; `on`, `own` and `against` are
// asked at each hit. State that changes in between belongs in `then`.
constexpr Rule kSingleBuffs[] = {
    {.name = "burning enemies", .ids = {kBurning}, .when = [](const Striker& by) { return by.hasArt(41301) || by.hasArt(41304); }, .then = byFires},
    {.name = "deep burns", .ids = {kBurning}, .on = kBurning, .stacks = 100,
     .then = [](Hit& hit) { hit.times(hundreds(hit, 742301) + hundreds(hit, 752301) + 1); }},
    {.ids = {kBurning}, .on = BUFF::NPC_ZHUOHUN, .then = [](Hit& hit) {
        // The bonus goes by the companion kept in the oldest of these buffs, not by the one who
        // fights now.
        if (const npcInfo* npc = giver(hit.foeBuffs, BUFF::NPC_ZHUOHUN)) hit.percent(float(getShenTongEffect(*npc, 7104001, 0)));
    }},
    {.name = "companion's poison", .ids = {kPoison}, .against = Against::Monsters, .then = [](Hit& hit) {
        // Here the companion who fights now counts. A fate of 2 and an effect of 15 give 2 * 15 /
        // 100 + 1 = 1.3.
        const npcInfo* npc = hit.companion();
        if (!npc) return;
        const int fate = threeFates(*npc, 220);
        if (fate > 0) hit.times(float(fate) * float(getShenTongEffect(*npc, 7104001, 0)) / 100 + 1);
    }},
    {.ids = {kBleeding}, .attribute = 753101, .on = kBleeding, .stacks = 150,
     .then = [](Hit& hit) { hit.times(float(hit.attr(753101)) / 100 * float(hit.on(kBleeding) / 150) + 1); }},
    {.ids = {kBleeding}, .attribute = 739947, .on = kBleeding, .stacks = 100,
     .then = [](Hit& hit) { hit.times(float(hit.attr(739947)) / 100 * float(hit.on(kBleeding) / 100) + 1); }},
};

constexpr Rule kBattleLevel[] = {{.name = "battle level", .then = [](Hit& hit) { hit.times(float(hit.levelTens() + 1)); }}};

constexpr Rule kKinds[] = {
    {.name = "equipment 75, 408", .when = [](const Striker& by) { return by.hasEffect(75) || by.hasEffect(408); }, .against = Against::Big,
     .then = [](Hit& hit) {
         // Both effects add up before they become one percentage. 408 brings its 30 for a boss
         // only.
         hit.percent(float((hit.hasEffect(75) ? hit.effectValue(75) + hit.effectValue(751) : 0) + (hit.boss() && hit.hasEffect(408) ? 30 : 0)));
     }},
    {.name = "instant kill", .when = mayKillAtOnce, .against = Against::Ordinary,
     .then = [](Hit& hit) { hit.foe.HandleInstantKill(nullptr); }},
};

constexpr Rule kFrost[] = {{.name = "art of frost", .when = hasFrostArt, .on = BUFF::BINGSHUANG, .then = [](Hit& hit) {
    byFrost(hit, false, hit.hasArt(41202) && isXingQingPet(game) && !hit.foe.isNpc() ? 8.88f : 1);
}}};

// kBlood[0] is taken by its place: a rule put before it in that table would change what runs here.
constexpr Rule kThunderBuffs[] = {
    {.xi = Of::Thunder, .against = Against::Monsters, .on = BUFF::XIE, .then = kBlood[0].then},  // for thunder it counts twice
    {.xi = Of::Thunder, .own = BUFF::BENTING, .then = [](Hit& hit) { hit.thunder += float(10 * hit.own(BUFF::BENTING)); }},
};

// These work on an element's own field, not on the factor; damageOfBuff reads it once all chapters
// are through.
constexpr Rule kElements[] = {
    {.xi = Of::Sword, .jue = 2021, .then = byJue<&Hit::sword>},
    {.xi = Of::Fire, .jue = 2022, .then = byJue<&Hit::fire>},
    {.xi = Of::Water, .jue = 2023, .then = byJue<&Hit::water>},
    {.xi = Of::Wood, .jue = 2024, .then = byJue<&Hit::wood>},
    {.xi = Of::Thunder, .jue = 2025, .then = byJue<&Hit::thunder>},
    {.xi = Of::Wood, .own = BUFF::WoodDamage, .then = perOwnStack<&Hit::wood, BUFF::WoodDamage>},
    {.xi = Of::Thunder, .own = BUFF::LightningDamage, .then = perOwnStack<&Hit::thunder, BUFF::LightningDamage>},
};

constexpr Rule kAgainstBig[] = {
    {.attribute = 739916, .against = Against::Big, .then = byAttribute},
    {.attribute = 749921, .against = Against::Big, .then = byAttribute},
    {.xi = Of::Element, .attribute = 759916, .then = byAttribute},    // against small ones, too
};

constexpr Rule kPets[] = {
    {.name = "pets 8, 9", .when = [](const Striker& by) {
        // `when` may ask for the element and the id, since Book keeps a list of its own for each
        // pair of them.
        const bool helped = by.xi == XI::JIAN || by.id == kBurning || by.id == kFirePoison || by.id == kPoison;
        return helped && (isMoXiePet(game) || isXingQingPet(game));
    }, .against = Against::Monsters, .then = bySwordQi},
    {.name = "pets 11 to 14, 16, 20", .when = [](const Striker&) { return isBeiNiPet(game) || isZhaoZhao(game); }, .against = Against::Monsters, .then = bySwordQi},
};

constexpr Rule kHero8993Swords[] = {{.gift = Gift::SwordsTwoHundredfold, .xi = Of::Sword, .times = 200}};

constexpr Rule kHeroes[] = {
    {.xi = Of::Water, .art = 4120141, .own = BUFF::XUNLEI, .then = [](Hit& hit) { hit.water += hit.artValue(4120141); }},
    {.gift = Gift::WrathFire, .times = 1.6f},
    {.gift = Gift::KarmicFire, .then = [](Hit& hit) {
        // Asked here and not in `when`, because a change of this state doesn't make Book choose
        // its rules anew. With flySince at 50 the factor is 50 * 0.006 + 1 = 1.3.
        const float since = fightState.lastHero18StartbianShen;
        if (hit.hero.isHero18BianSheng && since > 0) hit.times(float(flySince(since)) * 0.006f + 1);
    }},
    {.gift = Gift::Severed, .when = [](const Striker&) { return isRanZhiPet(game); },
     .then = byGift},
    {.gift = Gift::BladeSpirits, .then = [](Hit& hit) { hit.times(float(2 * hit.own(BUFF::DAO8995HERO) + 1)); }},
    {.gift = Gift::WeaponsFeedThunder, .xi = Of::Thunder, .art = 41604, .on = BUFF::MIANSHENG, .then = [](Hit& hit) { hit.thunder += hit.artValue(41604); }},
};

constexpr Rule kWeaknesses[] = {
    {.name = "affix 5", .against = Against::Boss, .then = [](Hit& hit) {
        if (const bossBuff* affix = hit.fight.getBossBuff(5)) hit.percent(float(-affix->valueX));
    }},
    {.name = "affix 11", .against = Against::Boss, .on = BUFF::HUDUNYISHANG, .then = kBrokenShield[0].then},
    {.on = BUFF::POJIA, .then = [](Hit& hit) { hit.percent(buffPercent(BUFF::POJIA)); }},
    {.on = BUFF::BENGMIE, .then = [](Hit& hit) { hit.percent(buffPercent(BUFF::BENGMIE)); }},
};

// The rules run in this order. Book keeps pointers to them, so the tables must live as long as the
// books.
constexpr Rules kChapters[] = {
    kSingleBuffs, kAllElements, kBreath, kBattleLevel, kHeroState, kKinds, kStrongMonsters, kFrost, kDeepFrost, kMaid, kStunned,
    kThunder, kThunderBuffs, kBlood, kHundreds, kElements, kFireBrands, kMoreForAllElements, kSpun, kTreasures, kYoungHero, kAgainstBig,
    kHealthAndTime, kSwordsOnIce, kPets, kSwordsOnFrost, kHero8993Swords, kHero8993, kLateFight, kWeapon332, kInHealth, kPet4, kSwordPair,
    kFacingAndSpread, kEasilyHurt, kHeroes, kWeaknesses,
};

// ---- When it has become damage ---------------------------------------------------------------------------------------------

constexpr Rule kEnd[] = {
    {.gift = Gift::WrathCriticals, .then = [](Hit& hit) {
        // 3 stacks give a chance of 80 percent, 5 give 100.
        if (!hit.hero.isHero18BianSheng || !Global::byChance(hit.own(BUFF::YEHUOYINJI) * 10 + 50)) return;
        hit.become(hit.damage);        // an NPC's is whole before it grows
        // This opens a second Hit with id 0, so critical rules that name skills can't count in it.
        hit.damage = hit.foe.calDoubleDamage(hit.damage, nullptr);
    }},
    {.name = "stacks", .then = [](Hit& hit) { hit.become(hit.damage * hit.brought); }},  // a buff brings their number
    {.name = "companion's fires", .ids = {kBurning}, .then = [](Hit& hit) {
        const npcInfo* npc = hit.companion();
        // Without a companion the count stays 0, which also keeps the next line from reading a
        // null `npc`.
        const int burning = npc ? Helper::getAllMapEnemyHasSpecBuffCount(BUFF::NPC_ZHUOHUN) : 0;
        if (burning >= 1) hit.become(hit.damage * (float(toInt(getShenTongEffect(*npc, 7104002, 0)) * burning) / 100 + 1));
    }},
    {.xi = Of::Wood, .on = BUFF::KUXIU, .then = [](Hit& hit) { hit.become(hit.damage + hit.damage * hit.on(BUFF::KUXIU) * 0.15); }},
    {.against = Against::Monsters, .on = BUFF::MONSTER_REDUCEHATE, .then = [](Hit& hit) { hit.damage /= 1e8; }},
    {.name = "guild", .when = inGuildFight, .against = Against::Monsters, .then = [](Hit& hit) { hit.damage *= GuildBonus::current->GetDotRatio(); }},
};
// The critical hit grows the damage of one stack before the number of stacks multiplies it; the
// rules after that work on the whole.
constexpr Rules kEndChapters[] = {kEnd};

}  // namespace

Book buffDamage(kChapters), buffEnd(kEndChapters);

// A boss with affix 6 gains a shield each time that a buff hurts it: a fifth of X percent of its hit points.
static void growShield(monsterStatus& monster) {
    const bossBuff* affix = monster.isBoss() ? game.fightCtrl->getBossBuff(6) : nullptr;
    if (!affix) return;
    // With X = 10 and 1000 MAXHP the shield grows by 1000 * 0.2 * 10 / 100 = 20.
    monster.huDunHP += monster.MAXHP * double(0.2f) * affix->valueX / 100;
    if (game.fightCtrl->topUI) game.fightCtrl->topUI->freshBossHuDunSlider(monster.huDunHP, monster.MAXHP);
}

double damageOfBuff(const Foe& foe, int buff, int stacks) {
    const skillbuff& row = SD::skillbuff_dic.at(buff);
    Hit hit(foe, nullptr, buff, row.xi);
    hit.brought = stacks;
    hit.factor = towerFactor();
    hit.follow(buffDamage);
    // This has to wait for the rules above, which may still raise the element's bonus. A bonus of
    // 50 percent and a guild's share of 0.1 make 0.6.
    hit.share = hit.element() / 100 + (foe.isNpc() ? 0 : guildShare(hit.xi));
    // One stack's damage: a multiplier of 1, a factor of 2, a share of 0.5 and a hate of 100 make
    // 300.
    hit.damage = hit.hero.coreAttGraph.DingZhiMultiplier * hit.factor * (1 + hit.share) * float(row.getHate());
    if (!std::isfinite(hit.damage)) hit.damage = 0x1p63;
    hit.follow(buffEnd);
    if (Breakdown::listener && Nest::depth == 1) Breakdown::listener->say("damage", hit.damage);
    // The breakdown has heard the number as it was; a negative one becomes 0 only here, so that a
    // buff can't add hit points.
    return std::max(hit.damage, 0.0);
}

// Neither armour nor affix 7 lessens what buffs do: those are for hits.
void monsterStatus::OnDamageBuff(int buffid, int overLayer) {
    if (!monsterConfig || HP <= 0 || isFaded()) return;
    double damage = damageOfBuff(*this, buffid, overLayer);
    const double told = moreBySeal(*this, damage);     // what the records and the bar are told: before its shields
    ZhuangBeiBuffInfo::addBuffHateRecode(buffid, told);
    if (isBoss() || isJingYing()) showBar(*this, (HP - told) / MAXHP);
    showBuffDamage(*this, buffid, damage);
    // When the shields stop the hit, HP stay as they are, though the records and the display have
    // been told already.
    if (!Foe(*this).passShields(damage)) return;
    // Comes after the shields are passed, so that what is gained now can't take up this same hit.
    growShield(*this);
    // A locked monster keeps its HP, but its shield has grown by now.
    if (isLocked(*this, damage)) return;
    // The first call only served `told`; this one works on the damage that goes off HP.
    damage = moreBySeal(*this, damage);
    HP -= damage;
    fightState.damageDone += damage;
    ReduceHpFromBuff(damage);
}

// Takes nothing off HP itself: the caller must have done so, because HP decide here between the
// event and the death. A boss's loss is reported in both cases.
void monsterStatus::ReduceHpFromBuff(double damageVal) {
    if (isBoss()) {
        game.fightCtrl->accrualReduceBOSSHPperSeconde(damageVal);
        tellBoss(*this, damageVal);
    }
    if (HP > 0) OnDamageEvent.raise(damageVal);
    else startDie(nullptr, damageVal, Blow::Buff);
}
