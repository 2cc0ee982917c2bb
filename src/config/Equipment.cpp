/*
 * Holds the tables of equipment, relics and the natal treasure, and works out what their rows come
 * to for a given level, quality or draw. equipmentTables ties each dictionary to its table name,
 * and refundOf, rollAffix and ronglian look their rows up there, so the tables must be filled
 * first. Packed numbers are split on use; only those of zhuangbei are kept split, in one shared
 * cache.
 */
#include "config/Equipment.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, zhuangbei> SD::zhuangbei_Dic;
Dict<int, taozhuangConfig> SD::taozhuang_dic;
Dict<int, jiuxiuConfig> SD::jiuxiu_dic;
Dict<int, benmingfabao> SD::benmingfabao;
Dict<int, benmingfabao_appear> SD::benmingfabao_appear;
Dict<int, benmingfabao_fushuxing> SD::benmingfabao_fushuxing;
Dict<int, benmingfabao_canpianbaoxiang> SD::benmingfabao_canpianbaoxiang_dic;
Dict<int, benmingfabao_xiaohui> SD::benmingfabao_xiaohui_dic;
Dict<int, benming_ronglian> SD::benming_ronglian;
Dict<int, fushuxing> SD::fushuxing_dic;

List<Table> equipmentTables() {
    return {
        table("zhuangbei", SD::zhuangbei_Dic),
        table("taozhuang", SD::taozhuang_dic),
        table("jiuxiu", SD::jiuxiu_dic),
        table("benmingfabao", SD::benmingfabao),
        table("benmingfabao_appear", SD::benmingfabao_appear),
        table("benmingfabao_fushuxing", SD::benmingfabao_fushuxing),
        table("benmingfabao_canpianbaoxiang", SD::benmingfabao_canpianbaoxiang_dic),
        table("benmingfabao_xiaohui", SD::benmingfabao_xiaohui_dic),
        table("benming_ronglian", SD::benming_ronglian),
        table("fushuxing", SD::fushuxing_dic),
    };
}

// ---- Equipment ----

// Read once: a screen compares all pieces again and again.
static const List<double>& numbersOf(const std::string& packed) {
    // Growing an unordered_map leaves its elements where they are, so mainValue can hold three of
    // these references at once.
    static std::unordered_map<std::string, List<double>> known;
    const auto [at, isNew] = known.try_emplace(packed);
    if (isNew) at->second = Helper::getSplitDoubleArray(packed);
    return at->second;
}

// The caps must rise, as the first one not below the level wins: with 10,20,30 level 10 is in band
// 1, level 11 in band 2, and level 31 gives 0.
static int bandOf(int lv, const List<double>& caps) {
    for (int i = 0; i < caps.count(); ++i)
        if (lv <= caps[i]) return i + 1;
    return 0;
}
int zhuangbei::band(int lv) const { return bandOf(lv, numbersOf(lvLimit)); }

// Each level counts at the rate of its own band, level 1 included: caps 10,20 and rates 5,8 make
// 10 * 5 + 2 * 8 = 66 at level 12. The level must lie within the last cap, since band 0 has no
// rate.
double zhuangbei::mainValue(int lv, int quality) const {
    const List<double> &caps = numbersOf(lvLimit), &byLevel = numbersOf(upgradeLvAttr), &byQuality = numbersOf(upgradeQualityAttr);
    double value = 0;
    for (int level = 1; level <= lv; ++level) value += byLevel[bandOf(level, caps) - 1];
    for (int reached = 2; reached <= quality; ++reached) value += byQuality[reached - 2];
    return value;
}

// Three steps take 2, 3 and 4 pieces, two steps 2 and 4.
int taozhuangConfig::steps(int pieces) const {
    const int all = text::split(entries, ',').count();
    int reached = 0;
    while (reached < all && pieces >= (all == 3 ? reached + 2 : 2 * reached + 2)) ++reached;
    return reached;
}

int jiuxiuConfig::value(bool allElements, int lv, double measured) const {
    // The table joins levels by the letter 丨, and split() takes a single byte.
    const auto levels = text::split(text::replaced(allElements ? effect1 : effect2, "丨", "|"), '|');
    const List<int> values = Helper::getSplitArray(levels[lv - 1]);
    int reached = 0;
    for (const int threshold : Helper::getSplitArray(effectBaseUp)) {
        // Thresholds 100,200,300 with values 5,8,12 give 8 for a measured 250; meeting a threshold
        // exactly counts. A level with fewer values than thresholds stays at its last value.
        if (measured < threshold || reached == values.count()) break;
        ++reached;
    }
    return reached == 0 ? 0 : values[reached - 1];
}

// ---- Natal treasure ----

Refund refundOf(int quality, int lv) {
    const benmingfabao_xiaohui& row = SD::benmingfabao_xiaohui_dic.at(quality);
    const auto paid = [lv](const std::string& costs) {
        const List<int> steps = Helper::getSplitArray(costs);
        int64_t sum = 0;
        // Level 1 gives back 0; level 3 adds steps[0] and steps[1].
        for (int i = 0; i + 1 < lv; ++i) sum += steps[i];  // steps[0] led to level 2
        return sum;
    };
    return {paid(row.exp), paid(row.tongbi), paid(row.lingshi)};
}

const fushuxing* rollAffix(int place, int& value) {
    List<const fushuxing*> rows;
    List<int> weights;
    for (const auto& [id, row] : SD::fushuxing_dic)
        if (row.type.find(std::to_string(place)) != std::string::npos) {
            rows.add(&row);
            weights.add(row.rate);
        }
    const int drawn = Helper::pickByWeight(weights);
    // With nothing drawn, value stays as the caller set it.
    if (drawn < 0) return nullptr;
    value = Global::RDInt(rows[drawn]->effectdown, rows[drawn]->effectup);
    return rows[drawn];
}

int ronglian(int place, int times, int fragmentOnlyId) {
    // Place 2, smelted 3 times, fragment 7 seeds this roll with 300 + 2000 + 70 = 2370 and the
    // pick below with 2 + 30 + 35 = 67. Other factors would bring other rows for the same numbers.
    const int roll = Global::RDInt2(0, 1000, times * 100 + place * 1000 + fragmentOnlyId * 10);
    for (const auto& [id, band] : SD::benming_ronglian) {
        if (band.type != place || roll < band.gl1 || roll > band.gl2) continue;
        const List<int> rows = Helper::getSplitArray(band.fushuxing);  // of benmingfabao_fushuxing, not of the table fushuxing
        // RDInt2 leaves its upper end out, so the last is never drawn: the table repeats the first there.
        return rows[Global::RDInt2(0, rows.count() - 1, place + times * 10 + fragmentOnlyId * 5)];
    }
    return 1;                                          // no band holds the roll
}
