/*
 * Turns what the player owns and wears into the hero's attribute tables. The equipment, arts and
 * mind art counts start from a cleared table, so they can be built again at will. The natal sword
 * and the inner view clear nothing here: a second call adds their values again unless the tables
 * were emptied between. Both gather a total for each attribute before they hand it over. At the
 * top, two small methods take values back out.
 */
#include "battle/hero/FightState.h"
#include "battle/hero/Growth.h"
#include "battle/hero/HeroAttributes.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "config/Heroes.h"
#include "config/Sect.h"
#include "config/Spirits.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "state/Player.h"
#include "state/Progress.h"
#include "state/service/BenMingCtrl.h"

// How the player's growth fills the hero's tables.

void HeroAttributes::reduceAttr(AttrType attrType, int attrVal) {
    // An attribute that was never added stays absent; taking from it creates no entry.
    if (!attrAddDic.has(attrType)) return;
    // With 30 in the table and 50 to take, left is -20 and 0 is stored. The missing 20 is not
    // remembered, so a later gain starts from 0.
    const int left = getAddAttr(attrType) - attrVal;
    if (left < 0) Log::debug("reduceAttr数据变成负数");
    attrAddDic.set(attrType, std::max(left, 0));
}

// Sets what one skill gave to one attribute to 0 and leaves the skill's other attributes alone.
// The entry itself stays. A skill or attribute that isn't in the table changes nothing.
void HeroAttributes::RemoveSkillAttrValue(int skillId, AttrType attrType) {
    AttrTable* ofSkill = skillAttrAddDic.find(skillId);
    if (ofSkill && ofSkill->has(attrType)) ofSkill->set(attrType, 0);
}

// ---- Equipment ---------------------------------------------------------------------------------------------------

namespace {
// Stays in floats because initZhuangBei still multiplies both sums by a factor before it makes
// them whole.
struct MainValues {  // sums of what the pieces and the spirit give
    float attack = 0, hp = 0;
};

// Empty text gives an empty list, so the loops and counts of the callers see no effect at all.
List<std::string> effectsOf(const std::string& packed) {
    return packed.empty() ? List<std::string>{} : text::split(packed, ',');
}

// "id:value" into the table.
void addEffect(AttrTable& table, const std::string& effect) {
    // Both fields are read unconditionally, so each effect needs its colon and a number on both
    // sides.
    const auto fields = text::split(effect, ':');
    table.add(Helper::wholeOf(fields[0]), Helper::wholeOf(fields[1]));
}

// For base type 3 value 0 goes to attack and value 1 to hit points; the other types use value 0
// alone. Without a chosen special attribute, power is left as it was.
void addSpirit(const QILingData& spirit, MainValues& sums, std::optional<qiLingFightData>& power) {
    const qiLing& row = SD::qiLingDic.at(spirit.id);
    (row.basetype == 2 ? sums.hp : sums.attack) += row.value(0, spirit.lv);  // 1 attack, 2 hit points, 3 both
    if (row.basetype == 3) sums.hp += row.value(1, spirit.lv);
    if (spirit.selectSpecAttrId < 1) return;
    // The special attribute goes by maxlv, while the main values above go by lv.
    const List<int> values = SD::qiLingAttr_dic.at(spirit.selectSpecAttrId).valuesAt(spirit.maxlv);
    // A row may list fewer than three values: with two, the third becomes 0.
    const auto value = [&](int i) { return i < values.count() ? float(values[i]) : 0; };
    power = {spirit.selectSpecAttrId, value(0), value(1), value(2)};
}

// Quality 3 opens the first effect, each one more the next; the fifth never counts, so quality 8 opens the sixth.
void addEffects(AttrTable& table, const zhuangbei& row, int quality) {
    const List<std::string> effects = effectsOf(row.entries);
    // Quality 5 takes the effects at 0, 1 and 2. Quality 7 reaches index 4, which is skipped, and
    // so gives the same four as quality 6.
    for (int i = 0; i < effects.count() && i + 3 <= quality; ++i)
        if (i != 4) addEffect(table, effects[i]);
}

void addSets(AttrTable& table, const Dict<int, int>& pieces) {
    for (const auto& [id, count] : pieces) {
        const taozhuangConfig& set = SD::taozhuang_dic.at(id);
        const List<std::string> effects = effectsOf(set.entries);
        if (effects.count() != 2 && effects.count() != 3) continue;  // a set with more or fewer steps does nothing
        // steps() must not exceed the two or three effects of the row, since effects[i] isn't
        // checked here.
        for (int i = 0; i < set.steps(count); ++i) addEffect(table, effects[i]);
    }
}
}  // namespace

void HeroAttributes::initZhuangBei() {
    zhuangbeiBuff.clear();
    MainValues sums;
    Dict<int, int> sets;
    for (const auto& [id, pieces] : game.dicZhuangBei)
        for (const auto& [onlyid, piece] : pieces) {
            if (piece->equiped != 1) continue;
            const zhuangbei& row = SD::zhuangbei_Dic.at(id);
            // The main attribute's text begins with its id: 1 is attack, and whatever else stands
            // there counts as hit points.
            const bool attacks = Helper::wholeOf(text::split(row.mainAttr, ':')[0]) == 1;
            (attacks ? sums.attack : sums.hp) += float(row.mainValue(piece->lv, piece->quality));
            fightState.zhuangBeiTotalLv += piece->lv;  // a fight's start empties it first
            if (row.Position == 4)                     // a ring: spirits live only there
                if (const auto spirit = hasQiLingGongMing(game, piece->onlyid)) addSpirit(*spirit, sums, qiLingFightData);
            // A piece below quality 3 has already given its main value, its level and its ring's
            // spirit, but it neither counts towards a set nor opens effects.
            if (piece->quality < 3) continue;
            if (row.taoZhuangId > 0) ++sets[row.taoZhuangId];
            addEffects(zhuangbeiBuff, row, piece->quality);
        }
    // Sets can be settled only now, when the pieces of each have been counted over the whole
    // equipment.
    addSets(zhuangbeiBuff, sets);

    const float factor = 1 + ShenTongCtrl::getEquipXinFaAtton(41603) / 100;
    addZhuangbeiAttr(AttrType::baseHP, toInt(sums.hp * factor));
    addZhuangbeiAttr(AttrType::baseAttack, toInt(sums.attack * factor));
    // Attack also hands over its exact product, which getAttackAttonNew reads back through
    // fractionOf. Hit points get only the whole number.
    addFraction(*this, AttrType::baseAttack, double(sums.attack * factor));

    static constexpr struct { int effect, attribute, value; } kMore[] = {  // what some effects raise
        {24, AttrType::speed, 5},
        {219, AttrType::defense, 15}, {219, AttrType::ATTR_2024, 10}, {221, AttrType::ATTR_2024, 15},
        {221, AttrType::speed, 8}, {229, AttrType::ATTR_2025, 12}, {251, AttrType::E_Hate_BossandJingYin_addHate, 25},
        {251, AttrType::ATTR_3201, 40}, {259, AttrType::defense, 20}, {259, AttrType::ammospeed, 20},
    };
    // Comes after addSets, so effects that a set gave count too. Only their presence is asked: two
    // pieces with effect 219 still raise defense by 15 once.
    for (const auto& [effect, attribute, value] : kMore)
        if (zhuangbeiBuff.has(effect)) addAttr(attribute, value);
}

// ---- Stars, natal sword, inner view, mind arts -------------------------------------------------------------------

void HeroAttributes::initGongFaBuff() {
    gongfaBuff.clear();
    for (const auto& [id, lv] : game.dicGongFa) {
        const gongfa& row = SD::gongfa_Dic.at(id);
        // These two types ignore the row's value and go by the number of constellation points
        // unlocked over all heroes, halved, and they land on another attribute than the row's
        // type.
        if (row.type == AttrType::gongfa30) addGongFaBuff(AttrType::MaxHP, getUnlockAllHeroMingZuoNumber(game) / 2);
        else if (row.type == AttrType::gongfa31) addGongFaBuff(AttrType::attack, getUnlockAllHeroMingZuoNumber(game) / 2);
        else addGongFaBuff(row.type, Helper::getSplitArray(row.value)[lv - 1]);
    }
    // The key joins hero and point: hero 18 with point 3 is row 183, so points must stay below 10.
    // Each point reached counts, from the highest down to 1; missing rows and rows without a type
    // give nothing.
    for (int point = playedMingZuoLv(); point > 0; --point)
        if (const mingZuo* row = SD::mingZuo.find(game.curHero->id * 10 + point); row && row->type > 0) addGongFaBuff(row->type, row->value);
}

void HeroAttributes::initFeiJian() {
    constexpr int kDefence = 30326;        // stage of the natal treasures' defence: the sword raises nothing there
    // The selected stage matters only while a battle runs, so outside one the sword's values still
    // show.
    if (game.benMingData.equipOnlyid < 1 || (game.fightCtrl && game.selectStageID == kDefence)) return;
    Dict<int, double> sum;
    // Summed as doubles: two values of 15 in tenths make 3 together, where rounding each first
    // would lose the halves.
    const auto add = [&](int attribute, int value, bool tenths) { sum[attribute] += tenths ? value / 10.0 : value; };
    for (const auto& [place, fragment] : BenMingCtrl::getFeiJian(game.benMingData.equipOnlyid)->dicSuiPian) {
        // Levels count from 1 and the list from 0, so a fragment needs at least level 1.
        const auto atLevel = [lv = fragment->lv](const std::string& values) { return Helper::getSplitArray(values)[lv - 1]; };
        const benmingfabao& row = SD::benmingfabao.at(fragment->initialId);
        add(row.upgradeEffect, atLevel(row.effect), row.ispoint == 1 && row.upgradeEffect != AttrType::ATTR_752101);  // that one is always whole

        // These values are the fragment's own and don't grow with its level, unlike the main
        // effect and the fusions. An id without a row is passed over.
        const std::pair<int, int> affixes[] = {{fragment->id1, fragment->val1}, {fragment->id2, fragment->val2}};
        for (const auto& [id, value] : affixes)
            if (const fushuxing* affix = SD::fushuxing_dic.find(id)) add(affix->upgradeEffect, value, affix->ispoint == 1);
        // A fusion that found nothing left the id 1 behind, which may be no row.
        for (const int id : {fragment->rongLianAttrId1, fragment->rongLianAttrId2})
            if (const benmingfabao_fushuxing* melted = SD::benmingfabao_fushuxing.find(id))
                add(melted->upgradeEffect, atLevel(melted->effect), melted->ispoint == 1);
    }
    for (const auto& [id, value] : sum) addExactly(*this, id, value);
}

void HeroAttributes::initNeiGuan() {
    if (!game.danyaoSys.neiguanData) return;
    Dict<int, double> sum;
    // Nodes of different branches may raise the same attribute, so they are added up across
    // branches first.
    for (const auto& [branch, nodes] : game.danyaoSys.neiguanData->dicSelected)
        for (const nodeAttr& node : nodes) sum[node.attrId] += node.num;
    for (const auto& [id, value] : sum) addExactly(*this, id, value);
}

void HeroAttributes::initXinFaNum() {
    xiXinfaNum.clear();
    // Each art worn counts as one for its xi, which the configuration keeps as text.
    for (const auto& [id, worn] : game.zongMenData.dicEquipXinFa)
        xiXinfaNum.add(Helper::wholeOf(SD::zongmen_xinfa_dic.at(id).xi), 1);
}
