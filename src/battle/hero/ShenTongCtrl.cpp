#include "battle/hero/ShenTongCtrl.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/Growth.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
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

bool casts(int element) {
    if (element == XI::MU && shenBinCtrl::haveEquipShenBin(339)) return true;
    if (element == XI::LEI && reachesAny({{8989, 5}, {8995, 1}})) return true;
    return std::ranges::any_of(game.zongMenData.dicEquipShentong.keys(), [element](int art) { return GetShenTongXi(SD::skillInfo_Dic.find(art)) == element; });
}

// ---- Mind arts ---------------------------------------------------------------------------------------------------

bool hasEquipXinfa(int id) {
    return NatalBoard::current ? NatalBoard::current->hasEquipXinfa(id) : ::hasEquipXinfa(game, id);
}

// The value is that of the player's own level; an art that only stands on the board, or in for another, may have none.
float getEquipXinFaAtton(int id) {
    if (!hasEquipXinfa(id)) return 0;
    const int lv = game.zongMenData.dicXinFa.get(id, 0);
    return lv < 1 ? 0 : SD::zongmen_xinfa_dic.at(id).upgrades[lv - 1];
}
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
    return hasEquipXinfa(first) ? getEquipXinFaAtton(first) : getEquipXinFaAtton(second);
}

// What an attribute adds to a value, in percent of it.
static float percentMore(float value, int attribute) { return value * float(std::max(added(attribute), 0)) / 100; }

// ---- Skills ------------------------------------------------------------------------------------------------------

int getSpecSkillBallisticNum(int skillid) { return HeroAttributes::getSpecSkillBallisticNum(skillid); }

int getShenBinAttonBulletNum(const skillConfig& skcfg) {
    static constexpr int kMore[XI::kCount] = {0, 2061, 2063, 2062, 2064, 2065, 206};  // special effects of weapons
    const XI xi = GetShenTongXi(&skcfg);
    int num = xi > XI::NONE && xi <= XI::QI ? jue(kMore[xi]) : 0;
    if (getMingZuoLv(8344) >= 1) num += 12;
    if (getMingZuoLv(8993) >= 8 && xi == XI::JIAN) num += 4;
    if (skcfg.id == 40601) num += countOf(exactly(hero(), AttrType::ATTR_723601));
    return num + getSpecSkillBallisticNum(skcfg.id);
}

int getShenTongCritical(const skillConfig* skcfg) {
    static constexpr int kMore[] = {0, 2041, 2043, 2042, 2044, 2045};  // special effects of weapons, by element
    static constexpr int kTrades[] = {0, AttrType::ATTR_712101, AttrType::ATTR_712201, AttrType::ATTR_712301,
                                      AttrType::ATTR_712401, AttrType::ATTR_712501};
    const XI xi = GetShenTongXi(skcfg);
    const bool has = xi >= XI::JIAN && xi <= XI::LEI;
    int chance = hero().getShenTongCritical();
    if (xi == XI::JIAN && reachesAny({{2, 4}, {13, 4}})) chance += 15;
    if (has) chance += jue(kMore[xi]);
    if (xi != XI::NONE) chance += toInt(hero().coreAttGraph.PlayerCriticalChanceXI.at(size_t(xi)));
    if (has && added(kTrades[xi]) >= 1) chance -= 50;
    chance = std::max(chance, 0);
    if (xi == XI::JIAN) chance += std::max(added(AttrType::ATTR_752101), 0) * hero().buffs(BUFF::JIANQI);
    if (reachesAny({{8100, 2}, {8630, 1}, {8755, 1}, {8777, 5}, {8790, 5}, {8788, 5}, {8789, 5}, {8791, 5}, {131, 4}, {8778, 1},
                    {8991, 2}, {8779, 2}, {8781, 2}, {8782, 2}, {8783, 2}, {8784, 2}, {8780, 2}, {8993, 2}, {8994, 2}}))
        chance += 100;
    return chance;
}

static bool keepsSwordQi() {
    const int lucky = added(AttrType::ATTR_742101);
    return (lucky >= 1 && Global::byChance(lucky)) || shenBinCtrl::hasEquipShenBin(121) ||
           reachesAny({{8100, 7}, {8630, 2}, {8755, 6}, {8766, 2}, {8777, 2}, {8790, 2}, {8788, 2}, {8789, 2}, {8791, 2}, {8792, 2},
                       {8778, 2}, {8779, 3}, {8991, 3}, {8781, 3}, {8782, 3}, {8784, 3}, {8988, 7}, {8989, 2}, {8990, 2}, {8993, 4},
                       {8994, 7}}) ||
           isZhaoZhao(game);
}

float getJianXiuAtton(charStatus& hero, const skillConfig*) {
    const int stacks = hero.buffs(BUFF::JIANQI);
    if (!keepsSwordQi()) {
        if (getMingZuoLv(131) >= 7) fightState.costJianQiTotalNumber += stacks;
        hero.buffManager->clearBuff(BUFF::JIANQI);
        if (hero.zhuangbeiBuff.has(AttrType::E_RemoveBuffJianqi_AddBuff_SwordDamage))
            hero.buffManager->addBuff(BUFF::SwordDamage, 0, 0, {}, {});
    }
    const int counted = getMingZuoLv(8778) > 3 ? stacks * 2 : stacks;
    return (getEquipXinFaAtton(41101) + getEquipXinFaAtton(41104)) * float(counted);
}

void setBullet(charStatus& hero, const skillConfig& skcfg, Object& bullet, simpleButtleControll* bc, BulletMove* mv) {
    int range = hero.getBallisticRange();
    if (skcfg.rangAddRate >= 1) range = toInt((1 + float(skcfg.rangAddRate) / 100) * float(range));
    bullet.setLocalScale(1 + float(range) / 100);
    if (bc) {
        bc->throughNumbber = skcfg.buttleThroughNum + hero.getBalllisticPass() + hero.getSpecSkillBalllisticPass(skcfg.id);
        if (getMingZuoLv(8785) >= 2 && GetShenTongXi(&skcfg) == XI::JIAN) ++bc->throughNumbber;
    }
    if (mv) mv->speed = float(skcfg.buttleSpeed) / 100 * (1 + float(hero.getBallisticSpeed()) / 100);
}

// ---- Divine abilities --------------------------------------------------------------------------------------------

static int elementOf(int id) {
    const std::string& xi = SD::zongmen_shentong_dic.at(id).xi;
    return xi.empty() ? 0 : Helper::wholeOf(xi);
}

float getShengTongContinueAtton(int id) {
    const float more = elementOf(id) == XI::LEI ? getEquipXinFaAtton(41506) : 0;
    return added(AttrType::ATTR_7499100) >= 1 ? more + 300 : more;
}

static float swordReduce() {
    const float bleeding = float(fightState.LIUXUE_BUFF_TOTALNUM + (getMingZuoLv(2) >= 6 ? 100 : 0));
    float points = (getEquipXinFaAtton(41102) + getEquipXinFaAtton(41105)) * bleeding;
    points += percentMore(either(41102, 41105) * bleeding, AttrType::ATTR_74021);
    return points + float(hero().getZhuangBeiAttr(AttrType::E_SwordSkill_ReduceCD));
}

float getShenTongCDReduceAtton(int id) {
    // Special effects of weapons, by element.
    static constexpr int kMore[][3] = {{}, {20701, 207101}, {20703, 207203, 207103}, {207202, 207102, 20702},
                                       {20704, 207204, 207104}, {20705, 207205, 207105}};
    const int xi = elementOf(id);
    float points = xi == XI::JIAN ? swordReduce() : xi == XI::SHUI ? getEquipXinFaAtton(41211) : 0;
    if (xi >= XI::JIAN && xi <= XI::LEI)
        for (const int effect : kMore[xi]) points += float(jue(effect));

    if (reachesAny({{4, 4}, {6, 4}})) points += 35;
    else if (reachesAny({{7, 4}, {14, 4}})) points += 20;
    else if (reachesAny({{8779, 3}, {8781, 3}, {8782, 3}})) points += 2000;
    if (hero().buffs(BUFF::XUNLEI) >= 1) points += 200;
    points += float(std::max(added(AttrType::ATTR_739914), 0) + std::max(added(AttrType::ATTR_739915), 0));
    if (const shenbinAttr* weapon = shenBinCtrl::getEquipShenBinAtt(327)) points += std::trunc(weapon->effect2);
    return shenBinCtrl::hasEquipShenBin(332) ? points + 200 : points;
}

// ---- How long buffs last -----------------------------------------------------------------------------------------

static float frostSeconds() {
    const float winter = getEquipXinFaAtton(41204);
    float more = winter + percentMore(winter, AttrType::ATTR_74051) + getEquipXinFaAtton(41208);
    more += shenBinCtrl::hasEquipShenBin(3212) ? effect1(3212) : effect1(321);  // the better form takes the other's place
    if (shenBinCtrl::hasEquipShenBin(323)) more += 18;
    if (shenBinCtrl::hasEquipShenBin(342)) more += 20;
    more += effect1(330);
    return getMingZuoLv(8993) >= 3 ? more + 18 : more;
}

static float xunLeiSeconds() {
    if (getMingZuoLv(8988) >= 5) return 100;
    if (getMingZuoLv(8989) >= 3) return 9999;
    if (getMingZuoLv(8995) >= 7) return 100;
    return reachesAny({{8998, 8}, {8997, 8}}) ? 28 : 0;
}

static float woundSeconds(float seconds) { return seconds + percentMore(seconds, AttrType::ATTR_74081); }

static float baseSeconds(int id) {
    const auto seconds = float(SD::skillbuff_dic.at(id).effectTime);
    switch (id) {
        case BUFF::BINGSHUANG: return seconds + frostSeconds();
        case BUFF::ZHUOSHAO: return seconds + float(getMingZuoLv(6) >= 2) + exactly(hero(), AttrType::ATTR_739938);
        case BUFF::YISHANG: return woundSeconds(seconds) + (isXingQingPet(game) ? 30.0f : 0.0f);
        case BUFF::LIUXUE:
        case BUFF::SHENDULIUXUE:
            return seconds + getEquipXinFaAtton(41103) + getEquipXinFaAtton(41106) +
                   percentMore(either(41103, 41106), AttrType::ATTR_74031) + (getMingZuoLv(8993) >= 6 ? 18.0f : 0.0f);
        case BUFF::XUNLEI: return seconds + xunLeiSeconds();
        case BUFF::PILIZHINU: return seconds + (getMingZuoLv(14) >= 6 ? 1.0f : 0.0f);
        case BUFF::ZHIMING: return getMingZuoLv(3) >= 6 ? 10 : seconds;
        default: return seconds;
    }
}

float getBuffContinueSecond(int id, const buff& bf, const BuffManager* carrier) {
    if (id == BUFF::NPC_SHUCONGRUNING) return 50;
    if (id == BUFF::NPC_BINGWU && bf.npc)
        return float(toInt(getShenTongEffect(*bf.npc, 7002001, 0)) + toInt(getShenTongEffect(*bf.npc, 7102002, 1)));
    if (id == BUFF::YISHANG && getMingZuoLv(18) >= 2) {
        const int minutes = std::min(10, toInt(game.fightCtrl->flyTimes / 60));
        return std::trunc(float(minutes) * 0.1f) + woundSeconds(float(SD::skillbuff_dic.at(id).effectTime));
    }
    if (fightState.dicBuffContiueTime.has(id)) return float(fightState.dicBuffContiueTime.get(id)) / 1000;
    float seconds = baseSeconds(id);
    const bool onEnemy = carrier && !carrier->charStatus;
    if (onEnemy && getMingZuoLv(8783) >= 1 && SD::skillbuff_dic.at(id).type == 2) seconds += 77;
    fightState.dicBuffContiueTime.set(id, toInt(seconds * 1000));
    return seconds;
}

}  // namespace ShenTongCtrl
