/*
 * Turns elapsed seconds, table rows and worker skills into counts and goods, which the callers
 * book themselves. takeFinished() builds on runOf() and is the one calculation that changes the
 * job it is given. Chance is drawn per copy for a harvest and per hour for finds, while fixed
 * yields are simply multiplied. The rule at the end resets saved jobs whose recipe or count is out
 * of range.
 */
#include "cave/works/WorkRules.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/pure/Picks.h"
#include "state/SaveRules.h"

namespace works {

Goods times(const Goods& goods, int copies) {
    Goods all;
    for (const auto [item, count] : goods) all.set(item, count * copies);
    return all;
}

// 600 s cut by 25 percent give 0.75 * 600 = 450 s; a cut of 100 percent or more would reach 0 or
// less and is raised to 1.
int shortened(int seconds, int percent) { return std::max(1, toInt((1 - float(percent) / 100) * float(seconds))); }

Run runOf(int elapsed, int period) {
    period = std::max(period, 1);
    // With a period of 60, 60 s give 0 finished and 60 into the copy, 61 s give 1 and 1, and 120 s
    // give 2 and 0: the late second concerns the first copy alone.
    const int finished = elapsed > period ? elapsed / period : 0;
    return {finished, elapsed - finished * period};
}

int takeFinished(BuildAttribute& job, int elapsed, int period) {
    const int finished = std::min(runOf(elapsed, period).finished, job.ForgingNum);
    // The start moves by whole copies, so time spent on the next one is kept: 150 s at 60 s a copy
    // finish 2 and leave 30 s. The 64-bit factor keeps the milliseconds from overflowing an int
    // after about 24 days.
    job.startTime.date.ms += int64_t(finished) * period * 1000;
    job.ForgingNum -= finished;
    return finished;
}

Goods refundOf(const Item& formula, const npcwork& skill, int batches) {
    Goods back;
    // The rate is tested before it divides. For 5 pieces and a rate of 3, a batch returns (5 + 2)
    // / 3 = 2, so 4 batches return 8.
    for (const auto [item, count] : formula.MaterialsRequiredDic)
        if (skill.id > 9 && skill.rateBackMat2 > 0 && count >= 2) back.set(item, batches * ((count + skill.rateBackMat2 - 1) / skill.rateBackMat2));
    return back;
}

Goods yieldOf(const plant& sown, Crop kind) { return pairsOf(kind == Breeding ? sown.result2 : sown.result); }

// Each copy draws once, and a mutated one swaps a plain piece for a mutant: 5 copies of 2 pieces
// with 2 mutations give 8 plain and 2 mutated.
Goods harvestOf(const plant& sown, Crop kind, int copies) {
    const std::string& mutation = kind == Breeding ? sown.resultBianyi2 : sown.resultBianyi;
    int mutated = 0;
    for (int i = 0; i < copies; ++i) mutated += Helper::getindexByRate(mutation);  // 1 or 0
    Goods all;
    for (const auto [item, count] : yieldOf(sown, kind))
        if (count * copies > mutated) all.set(item, count * copies - mutated);
    // Added rather than set, so plain pieces stay counted if the mutant is the same item.
    if (mutated > 0) all[pairsOf(mutation).keys()[0]] += mutated;
    return all;
}

const Goods& findsOf(const BuiltDongFu& yard, const npcwork& skill) { return yard.Type2 == LumberYard ? skill.linchangDic : skill.shichangDic; }

// A find comes every hour, whatever its chance: that counts for the items in `nodes` alone, once their node of research is open for study.
static bool isFound(int item, int chance, const PlayerData& cave) {
    static const Dict<int, int> nodes{{1002, 31}, {1004, 32}, {1005, 33}, {1012, 49}, {1014, 51}, {1015, 53}};
    const int* node = nodes.find(item);
    return !node || !cave::canStudyTreePoint(cave, *node) || Global::byChance(chance);
}

Goods outputOf(const BuiltDongFu& yard, const npcwork& skill, int hours, const PlayerData& cave) {
    Goods all = times(yard.speedDic, hours);
    for (int hour = 0; hour < hours; ++hour)
        for (const auto [item, chance] : findsOf(yard, skill))
            if (isFound(item, chance, cave)) ++all[item];
    return all;
}

// Only whole intervals count, and time after the run adds nothing. With a run of 7200 s, an
// interval of 3600 s and 2 pills each, 5000 s give 2 and 9000 s give 4.
int pillsOf(const julingzhen& array, int elapsed) {
    if (array.giveitemtime < 1) return 0;
    const Goods each = pairsOf(array.giveitem);
    return std::min(elapsed, array.continueTime) / array.giveitemtime * each.at(each.keys()[0]);
}

// ---- A damaged save: a job that its building cannot run is given up ----------------------------------------------------

static bool canRun(const BuildAttribute& job, int kind) {
    const Item* recipe = SD::Item_Dic.find(job.ForgingID);
    const int most = kind == LumberYard || kind == Quarry ? kMostHours : kind == Field ? kMostSown : kMostCopies;
    if (job.ForgingNum < 1 || job.ForgingNum > most) return false;
    if (kind == Field) return SD::plantDic.has(job.ForgingID) && job.PlantPhase >= 0 && job.PlantPhase <= kBreeding;
    return kind == LumberYard || kind == Quarry || (recipe && !recipe->result.empty());
}

static const SaveRule<PlayerData> rule([](PlayerData& cave) {
    for (const auto& site : cave.MapDatas)
        for (const auto& job : site->BuildDataList) {
            const BuiltDongFu* row = SD::BuiltDic.find(job->Id);
            // The gathering array stays out: it keeps a count of collected pills in ForgingNum,
            // where 0 is valid during a run, but canRun() would reject it.
            const bool makes = row && List<int>{Furnace, Field, Canteen, LumberYard, Quarry}.contains(row->Type2);
            if (makes && (job->ForgingID == 0 || !canRun(*job, row->Type2))) job->ForgingID = job->ForgingNum = job->selected = job->PlantPhase = 0;
        }
});

}  // namespace works
