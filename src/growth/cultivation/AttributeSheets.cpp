/*
 * Turns the hero's computed values into rows of a label and finished text, ready to be listed as
 * they are. The caller first fills `chinfo` with initCharInfo; the lists only read it, partly
 * through its getters and partly through the sums in coreAttGraph. Divine sense and the realm's
 * damage come from the global `game` instead, so a list is consistent only while game.lv is still
 * the level at which `chinfo` was filled.
 */
#include "growth/cultivation/AttributeSheets.h"
#include "battle/hero/Dodge.h"
#include "battle/hero/Growth.h"
#include "core/pure/Texts.h"
#include "engine/base/Text.h"
#include "growth/cultivation/Cultivation.h"
#include "state/Player.h"

using std::to_string;

static std::string whole(float value) { return to_string(toInt(value)); }
static std::string percent(float value) { return whole(value) + "%"; }

// ---- Values that more than one list names

// Tenths, rounded down. The 0.01 is for a speed such as 3.2, which may be stored as slightly less.
static std::string speedOf(const HeroAttributes& chinfo) { return whole(chinfo.getSpeed() * 10 + 0.01f); }
static std::string reachOf(const HeroAttributes& chinfo) { return Helper::figure(chinfo.getPickRange()); }

static AttributeLine attackOf(const HeroAttributes& chinfo) { return {"伤害", whole(chinfo.getAttackAttonNew())}; }
// Shared by the main list and the totals, so both show the reduction with the same text.
static AttributeLine guardOf(const HeroAttributes& chinfo) { return {"伤害减免", Helper::figure(chinfo.getDefense()) + "%"}; }

List<AttributeLine> mainAttributes(const HeroAttributes& chinfo) {
    return {{"气血值", to_string(chinfo.getMaxHp())},
            {"气血恢复", Helper::figure(chinfo.getHPRecove()) + "/秒"},
            {"神识", to_string(getShenShi(game))},
            {"移动速度", speedOf(chinfo)},
            {"拾取范围", reachOf(chinfo)},
            {"闪避", to_string(dodgeChance(chinfo)) + "%"},
            attackOf(chinfo),
            guardOf(chinfo)};
}

List<AttributeLine> baseAttributes(const HeroAttributes& chinfo) {
    const AttrGraph& graph = chinfo.coreAttGraph;
    // Hit points, speed and reach are final values even in this list; the damage is the realm's
    // alone, without the hero's additions.
    return {{"血量", to_string(chinfo.getMaxHp())},
            {"攻击力", to_string(toInt(curRealm().damage))},
            {"基础爆伤", percent(50)},                   // what every critical hit adds
            {"移动速度", speedOf(chinfo)},
            {"拾取范围", reachOf(chinfo)},
            {"基础暴击率", percent(graph.baseCritical)},
            {"基础防御", percent(float(graph.baseDefense))}};
}

// A beginner's first stars raise the damage by less than one. So a small value is shown with its tenths, rounded down.
static std::string attackWithTenths(const HeroAttributes& chinfo) {
    constexpr float kSmall = 500;
    const float attack = chinfo.getAttackAttonNew();
    // 0.7 as a float is a little less than 0.7: times 10 it would be cut to 6 and show 0.6, but
    // the added 0.01 lifts it past 7. A value of 12.37 shows as 12.3, and exactly 500 already goes
    // to whole().
    return attack < kSmall ? text::format(std::trunc(double(attack) * 10 + 0.01) / 10, "0.0") : whole(attack);
}

List<AttributeLine> wholeAttributes(const HeroAttributes& chinfo) { return {{"伤害", attackWithTenths(chinfo)}, guardOf(chinfo)}; }

List<AttributeLine> addedAttributes(const HeroAttributes& chinfo) {
    const AttrGraph& graph = chinfo.coreAttGraph;
    // Subtracts the same whole number that baseAttributes shows as the realm's damage, so the two
    // rows add up to getPlayerAttack().
    return {{"攻击力增加", to_string(graph.getPlayerAttack() - toInt(curRealm().damage))},
            {"暴击几率", percent(graph.PlayerCriticalChance)},
            {"暴击伤害", percent(graph.PlayerCriticalDamage)},
            {"气血增加", percent(graph.PlayerHP)},
            {"防御增加", percent(graph.PlayerDefense)},
            {"剑系增伤", percent(graph.PlayerSwordElement)},
            {"水系增伤", percent(graph.PlayerWaterElement)},
            {"火系增伤", percent(graph.PlayerFireElement)},
            {"木系增伤", percent(graph.PlayerWoodElement)},
            {"雷系增伤", percent(graph.PlayerThunderElement)},
            {"器系增伤", percent(graph.PlayerQiElement)}};
}
