/*
 * Works out numbers for skills, divine abilities and buffs by adding up what worn arts, weapons,
 * the constellation's gifts and attributes give. Results are computed from the present state on
 * each call, except that getBuffContinueSecond may keep its first answer. The value of a mind art
 * goes through hasEquipXinfa, so a running board replaces the player's own choice there.
 * getJianXiuAtton is more than a query: it may also use up sword qi.
 */
#include "battle/hero/ShenTongCtrl.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/FightState.h"
#include "battle/hero/Growth.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "state/Player.h"

using shenBinCtrl::effect1;
using shenBinCtrl::jue;

namespace ShenTongCtrl {

static charStatus& hero() { return *game.fightCtrl->chinfo; }
static int added(int attribute) { return hero().getAddAttr(attribute); }

void reset() {
    fightState.lastXinFa41101Tick = fightState.lastXinFa41104Tick = 0;
    fightState.LIUXUE_BUFF_TOTALNUM = fightState.JIANQI_BUFF_GOT_TOTALNUM = fightState.ZHUOSHAO_BUFF_TOTALNUM_ADD = 0;
}

XI GetShenTongXi(const skillConfig* skcfg) { return skcfg ? skcfg->element() : XI::NONE; }

// Weapon 339 counts as an ability of MU and the gift LearnsArt as one of LEI, even when none is
// equipped. An equipped art without a row has no element, since GetShenTongXi accepts null.
bool casts(int element) {
    if (element == XI::MU && shenBinCtrl::haveEquipShenBin(339)) return true;
    if (element == XI::LEI && gift(Gift::LearnsArt)) return true;
    return std::ranges::any_of(game.zongMenData.dicEquipShentong.keys(), [element](int art) { return GetShenTongXi(SD::skillInfo_Dic.find(art)) == element; });
}

// ---- Mind arts ---------------------------------------------------------------------------------------------------

bool hasEquipXinfa(int id) {
    return NatalBoard::current ? NatalBoard::current->hasEquipXinfa(id) : ::hasEquipXinfa(game, id);
}

// By the level that the player has learnt. An art that he hasn't learnt counts as worn when it stands on the board, or when it is
// 41604 and he wears 41510; it has no value then.
float getEquipXinFaAtton(int id) {
    if (!hasEquipXinfa(id)) return 0;
    const int lv = game.zongMenData.dicXinFa.get(id, 0);
    // Upgrades are indexed from 0, so level 3 reads upgrades[2]. Level 0 must be caught first, or
    // the index would be -1.
    return lv < 1 ? 0 : SD::zongmen_xinfa_dic.at(id).upgrades[lv - 1];
}
// An art that stands only on the board passes the test but is missing from the player's own worn
// arts, so it gives 0 here.
int getEquipXinfaLv(int id) { return hasEquipXinfa(id) ? game.zongMenData.dicEquipXinFa.get(id, 0) : 0; }

int getEquipXinFaNumber(XI xi) {
    if (NatalBoard::current) return NatalBoard::current->getEquipXinFaNumber(xi);
    int count = 0;
    for (const auto& [id, worn] : game.zongMenData.dicEquipXinFa)
        if (Helper::wholeOf(SD::zongmen_xinfa_dic.at(id).xi) == xi) ++count;
    return count;
}
int getEquipShenTongLv(int id) { return game.zongMenData.dicShentong.get(id, 0); }

// The first of two arts that is worn; 0 when neither is.
static float either(int first, int second) {
    // The second art needs no test, because getEquipXinFaAtton gives 0 for one that isn't worn.
    return hasEquipXinfa(first) ? getEquipXinFaAtton(first) : getEquipXinFaAtton(second);
}

// What an attribute, a percentage, adds to a value.
static float percentMore(float value, int attribute) { return value * float(std::max(added(attribute), 0)) / 100; }

// ---- Skills ------------------------------------------------------------------------------------------------------

int getSpecSkillBallisticNum(int skillid) { return HeroAttributes::getSpecSkillBallisticNum(skillid); }

int getShenBinAttonBulletNum(const skillConfig& skcfg) {
    // Special effects of weapons, by element. Their numbers have fire before water.
    static constexpr int kMore[XI::kCount] = {0, 2061, 2063, 2062, 2064, 2065, 206};
    const XI xi = GetShenTongXi(&skcfg);
    // The range check keeps the index within the table. A skill without an element still gets the
    // general gift and the board's bullets.
    int num = xi > XI::NONE && xi <= XI::QI ? jue(kMore[xi]) : 0;
    num += gift(Gift::MoreBullets);
    if (xi == XI::JIAN) num += gift(Gift::MoreSwords);
    if (skcfg.id == 40601) num += countOf(exactly(hero(), AttrType::ATTR_723601));
    return num + getSpecSkillBallisticNum(skcfg.id);
}

// When `which` is not Chance::Now, the weapons' special effects and the bonus for sword qi held
// are left out; the rest is the same.
int getShenTongCritical(const skillConfig* skcfg, Chance which) {
    static constexpr int kMore[] = {0, 2041, 2043, 2042, 2044, 2045};  // special effects of weapons, by element
    // A natal sword trades chance for critical damage: its attributes, by element.
    static constexpr int kTrades[] = {0, AttrType::ATTR_712101, AttrType::ATTR_712201, AttrType::ATTR_712301,
                                      AttrType::ATTR_712401, AttrType::ATTR_712501};
    const XI xi = GetShenTongXi(skcfg);
    const bool has = xi >= XI::JIAN && xi <= XI::LEI;
    int chance = hero().getShenTongCritical();
    if (xi == XI::JIAN && gift(Gift::SwordCriticalChance)) chance += 15;
    if (has && which == Chance::Now) chance += jue(kMore[xi]);
    if (xi != XI::NONE) chance += toInt(hero().coreAttGraph.PlayerCriticalChanceXI.at(size_t(xi)));
    if (has && added(kTrades[xi]) >= 1) chance -= 50;  // the graph has taken 50 as well: both count
    // Cut to 0 before the last bonuses, so that a deficit doesn't eat them: 30 less 50 becomes 0,
    // and 4 stacks of sword qi at 2 each still give 8.
    chance = std::max(chance, 0);
    if (xi == XI::JIAN && which == Chance::Now) chance += std::max(added(AttrType::ATTR_752101), 0) * hero().buffs(BUFF::JIANQI);
    return chance + gift(Gift::AlwaysCritical) + gift(Gift::ArtCriticals);
}

// One source is enough. The lucky share is rolled anew on each call, so ask once per use and keep
// the answer.
static bool keepsSwordQi() {
    const int lucky = added(AttrType::ATTR_742101);
    return (lucky >= 1 && Global::byChance(lucky)) || shenBinCtrl::hasEquipShenBin(121) ||
           gift(Gift::KeepsSwordQi) || isZhaoZhao(game);
}

float getJianXiuAtton(charStatus& hero, const skillConfig*) {
    // Read before the stacks are cleared below, because the damage still counts them.
    const int stacks = hero.buffs(BUFF::JIANQI);
    if (!keepsSwordQi()) {
        if (gift(Gift::DoubleSwordQiLater)) fightState.costJianQiTotalNumber += stacks;
        hero.buffManager->clearBuff(BUFF::JIANQI);
        if (hero.zhuangbeiBuff.has(AttrType::E_RemoveBuffJianqi_AddBuff_SwordDamage))
            addStacks(*hero.buffManager, BUFF::SwordDamage);
    }
    // Doubling affects only the damage; the running total above takes the stacks as they were.
    // With 3 stacks, this gift and an art worth 5, the result is 5 * 6 = 30 percent.
    const int counted = gift(Gift::SwordQiTwice) ? stacks * 2 : stacks;
    return (getEquipXinFaAtton(41101) + getEquipXinFaAtton(41104)) * float(counted);
}

void setBullet(charStatus& hero, const skillConfig& skcfg, Object& bullet, simpleButtleControll* bc, BulletMove* mv) {
    int range = hero.getBallisticRange();
    // The skill's rate multiplies the hero's range bonus, not the bullet's size: a bonus of 20 and
    // a rate of 50 give 30, thus a scale of 1.3. With a bonus of 0 the rate changes nothing.
    if (skcfg.rangAddRate >= 1) range = toInt((1 + float(skcfg.rangAddRate) / 100) * float(range));
    bullet.setLocalScale(1 + float(range) / 100);
    if (bc) {
        bc->throughNumbber = skcfg.buttleThroughNum + hero.getBalllisticPass() + hero.getSpecSkillBalllisticPass(skcfg.id);
        if (gift(Gift::SwordsPierce) && GetShenTongXi(&skcfg) == XI::JIAN) ++bc->throughNumbber;
    }
    // The row holds hundredths: 500 is a speed of 5, and a hero's bonus of 20 percent makes it 6.
    if (mv) mv->speed = float(skcfg.buttleSpeed) / 100 * (1 + float(hero.getBallisticSpeed()) / 100);
}

// ---- Divine abilities --------------------------------------------------------------------------------------------

static int elementOf(int id) {
    const std::string& xi = SD::zongmen_shentong_dic.at(id).xi;
    // An ability without an element gets 0, which lies outside the range from JIAN to LEI, so it
    // takes no bonus tied to an element.
    return xi.empty() ? 0 : Helper::wholeOf(xi);
}

float getShengTongContinueAtton(int id) {
    const float more = elementOf(id) == XI::LEI ? getEquipXinFaAtton(41506) : 0;
    // The attribute works as a switch: from 1 on it adds a flat 300, whatever its amount or the
    // ability's element.
    return added(AttrType::ATTR_7499100) >= 1 ? more + 300 : more;
}

// The points grow with the bleeding counted in fightState: an art worth 2 and a count of 30 give
// 60, and ATTR_74021 at 50 adds another 30. The equipment's points come on top and aren't raised.
static float swordReduce() {
    const float bleeding = float(fightState.LIUXUE_BUFF_TOTALNUM + gift(Gift::BleedingCounted));
    float points = (getEquipXinFaAtton(41102) + getEquipXinFaAtton(41105)) * bleeding;  // only one can be worn
    points += percentMore(either(41102, 41105) * bleeding, AttrType::ATTR_74021);
    return points + float(hero().getZhuangBeiAttr(AttrType::E_SwordSkill_ReduceCD));
}

float getShenTongCDReduceAtton(int id) {
    // Special effects of weapons, by element. There are only two for the sword.
    static constexpr int kMore[][3] = {{}, {20701, 207101}, {20703, 207203, 207103}, {207202, 207102, 20702},
                                       {20704, 207204, 207104}, {20705, 207205, 207105}};
    const int xi = elementOf(id);
    float points = xi == XI::JIAN ? swordReduce() : xi == XI::SHUI ? getEquipXinFaAtton(41211) : 0;
    // Elements without a row in the table skip it and keep the general bonuses below.
    if (xi >= XI::JIAN && xi <= XI::LEI)
        for (const int effect : kMore[xi]) points += float(jue(effect));

    points += float(gift(Gift::ArtCooldown));
    if (hero().buffs(BUFF::XUNLEI) >= 1) points += 200;
    points += float(std::max(added(AttrType::ATTR_739914), 0) + std::max(added(AttrType::ATTR_739915), 0));
    // The weapon's share is cut to whole points, so 12.7 counts as 12.
    if (const shenbinAttr* weapon = shenBinCtrl::getEquipShenBinAtt(327)) points += std::trunc(weapon->effect2);
    return shenBinCtrl::hasEquipShenBin(332) ? points + 200 : points;
}

// ---- How long buffs last -----------------------------------------------------------------------------------------

static float frostSeconds() {
    const float winter = getEquipXinFaAtton(41204);
    // ATTR_74051 raises only the value of 41204: 4 seconds at 50 percent become 6, while 41208 is
    // added unchanged.
    float more = winter + percentMore(winter, AttrType::ATTR_74051) + getEquipXinFaAtton(41208);
    more += shenBinCtrl::hasEquipShenBin(3212) ? effect1(3212) : effect1(321);  // the better form takes the other's place
    if (shenBinCtrl::hasEquipShenBin(323)) more += 18;
    if (shenBinCtrl::hasEquipShenBin(342)) more += 20;
    more += effect1(330);
    return more + float(gift(Gift::FrostSeconds));
}

static float woundSeconds(float seconds) { return seconds + percentMore(seconds, AttrType::ATTR_74081); }

static float baseSeconds(int id) {
    const auto seconds = float(SD::skillbuff_dic.at(id).effectTime);
    switch (id) {
        case BUFF::BINGSHUANG: return seconds + frostSeconds();
        case BUFF::ZHUOSHAO: return seconds + float(gift(Gift::BurningSeconds)) + exactly(hero(), AttrType::ATTR_739938);
        // The percentage raises the table's time alone: 10 seconds at 20 percent are 12, and the
        // pet's 30 are added after that.
        case BUFF::YISHANG: return woundSeconds(seconds) + (isXingQingPet(game) ? 30.0f : 0.0f);
        case BUFF::LIUXUE:
        case BUFF::SHENDULIUXUE:
            // The percentage is taken of the art's seconds, not of the buff's own time: a buff of
            // 10 seconds with an art worth 4 and 50 percent lasts 16 before the gift.
            return seconds + getEquipXinFaAtton(41103) + getEquipXinFaAtton(41106) +
                   percentMore(either(41103, 41106), AttrType::ATTR_74031) + float(gift(Gift::BleedingSeconds));
        case BUFF::XUNLEI: return seconds + float(gift(Gift::SwiftThunderSeconds));
        case BUFF::PILIZHINU: return seconds + float(gift(Gift::RageSeconds));
        // This gift replaces the table's time, where those above add to it.
        case BUFF::ZHIMING: return gift(Gift::MarkSeconds) ? float(gift(Gift::MarkSeconds)) : seconds;
        default: return seconds;
    }
}

// The special cases return before the stored answers are looked up and aren't stored themselves,
// so they are worked out on each call. A NPC_BINGWU buff without an npc takes the general path.
float getBuffContinueSecond(int id, const buff& bf, const BuffManager* carrier) {
    if (id == BUFF::NPC_SHUCONGRUNING) return 50;
    if (id == BUFF::NPC_BINGWU && bf.npc)
        return float(toInt(getShenTongEffect(*bf.npc, 7002001, 0)) + toInt(getShenTongEffect(*bf.npc, 7102002, 1)));
    // This answer must stay out of the store: one kept from before 600 would hide the extra second
    // later.
    if (id == BUFF::YISHANG && gift(Gift::KarmicFire))  // a second longer from the tenth minute on; no pet adds to it
        return (game.fightCtrl->flyTimes >= 600 ? 1.f : 0.f) + woundSeconds(float(SD::skillbuff_dic.at(id).effectTime));
    // The first answer holds for the whole fight, whoever carries the buff later.
    if (fightState.dicBuffContiueTime.has(id)) return float(fightState.dicBuffContiueTime.get(id)) / 1000;
    float seconds = baseSeconds(id);
    // A carrier without a charStatus counts as an enemy; with no carrier the gift adds nothing.
    const bool onEnemy = carrier && !carrier->charStatus;
    if (onEnemy && SD::skillbuff_dic.at(id).type == 2) seconds += float(gift(Gift::AilmentSeconds));
    // Kept as whole thousandths: 7.5 seconds are stored as 7500 and divided by 1000 when read
    // above. Bonuses gained later don't change a stored length.
    fightState.dicBuffContiueTime.set(id, toInt(seconds * 1000));
    return seconds;
}

}  // namespace ShenTongCtrl
