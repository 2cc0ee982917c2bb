/*
 * Decides how many pills may be taken, applies them and keeps track of those that go on working.
 * takePill checks the bag, lets letWork choose the effect, and removes and saves only what was
 * really taken. Pills that work at once add to game.gas or game.tili, or reset the level; the
 * others store an end time in game.danyaoSys.eating, from which the rate and the time left are
 * read. Old entries stay there until forgetSpentPill removes them, after the gain has been
 * credited.
 */
#include "growth/alchemy/Pills.h"
#include "engine/base/Clock.h"
#include "growth/cultivation/Cultivation.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"

using std::to_string;

namespace {

constexpr int kHandful = 10, kDailyLimit = 20;

// At the top realm more cultivation is of no use, so only the two pills that bring something else
// are let through.
bool isUselessAtTheTop(int pill) { return game.lv >= kTopRealm && pill != kStaminaPill && pill != kDissolvingPill; }

PillTaken takeSoaring() {
    const int least = leastLevelFor(SD::make_Dic.at(kSoaringPill));
    if (game.lv < least) return {0, SD::break_Dic.at(least).name + "境界才能服用该丹药"};
    // At least 1 here, since takePill has already refused an empty bag.
    const int count = pillsAtOnce(kSoaringPill), gained = SD::make_Dic.at(kSoaringPill).effect * count;
    gain(game.gas, gained);
    return {count, "修为增加+" + to_string(gained)};
}

PillTaken takeStamina() {
    const int gained = SD::make_Dic.at(kStaminaPill).effect;
    gain(game.tili, gained);
    return {1, "体力恢复" + to_string(gained) + "点"};
}

// Back to level 1; the cultivation that the levels have cost comes back.
PillTaken dissolveLevels() {
    if (game.lv <= 1) return {0, "尚无境界可散"};
    // A player of level 4 gets back the exp of levels 1, 2 and 3. This has to run before the level
    // is reset, or the loop would have nothing to count.
    for (int lv = 1; lv < game.lv; ++lv) gain(game.gas, SD::break_Dic.at(lv).exp);
    game.danyaoSys.dissolvedFrom = farthestRealm(game);
    game.lv = 1;
    return {1, {}};
}

// Each pill adds its hours to those that are left.
void lengthen(const make& recipe, int count) {
    constexpr double kHour = 3'600'000;                // ms
    DanYaoEating& eaten = game.danyaoSys.eating[recipe.id];
    // Counts from the later of the old end and now: with half an hour left, 3 pills of 2 hours
    // give 6.5 hours, while an end already past adds nothing. The id is written too, because the
    // save rule in Alchemy.cpp drops entries whose id differs from the key.
    eaten = {.danYaoId = recipe.id, .endTime = std::max(eaten.endTime, Clock::utcNow()) + count * recipe.effectTime * kHour};
}

// kSoaringPill is listed by id because its type is a lasting one. letWork handles it separately,
// so here it matters for cultivationIn.
bool bringsItAtOnce(const make& recipe) { return recipe.type == kInstantPill || recipe.type == kDailyPill || recipe.id == kSoaringPill; }
bool isWithinHisRealm(const make& recipe) { return game.lv >= leastLevelFor(recipe); }

PillTaken takeByRecipe(const make& recipe) {
    if (!isWithinHisRealm(recipe)) return {0, "境界太低，无法服用该丹药"};
    const int count = pillsAtOnce(recipe.id);
    // Only a daily pill can get here with 0, once its limit is used up; for others a filled bag
    // gives at least 1.
    if (count < 1) return {0, "今日仅能使用20次该丹药"};
    // Counted under the pill's own id, the key by which allowedToday looks it up.
    if (recipe.type == kDailyPill) addPerDayDoData(game, recipe.id, count);
    if (bringsItAtOnce(recipe)) gain(game.gas, int64_t(count) * recipe.effect);
    else lengthen(recipe, count);
    return {count, "丹药X" + to_string(count) + "服用成功"};
}

PillTaken letWork(int pill) {
    switch (pill) {
        case kSoaringPill: return takeSoaring();
        case kStaminaPill: return takeStamina();
        case kDissolvingPill: return dissolveLevels();
        default: return takeByRecipe(SD::make_Dic.at(pill));
    }
}

}  // namespace

// How many of the pills in the bag can still be taken today.
static int allowedToday(int pill) {
    const int held = CaiLiaoCtrl::getCaiLiaoNum(pill);
    const make* recipe = SD::make_Dic.find(pill);
    // With 15 held and 12 taken today, 8 are allowed. The lower bound of 0 covers a count that is
    // already above the limit.
    return recipe && recipe->type == kDailyPill ? std::max(0, std::min(held, kDailyLimit - getTodayDoNum(game, pill))) : held;
}

// Cultivation that the pills of this kind in the bag would bring at once; 0 for those that last.
static int64_t cultivationIn(int pill) {
    const make* recipe = SD::make_Dic.find(pill);
    return recipe && bringsItAtOnce(*recipe) && isWithinHisRealm(*recipe) ? int64_t(allowedToday(pill)) * recipe->effect : 0;
}

// Nothing is lacking at the top realm, nor once canBreakAtHome() holds; then bringsCultivation is
// false whatever the bag contains.
static bool lacksCultivation() { return game.lv < kTopRealm && !canBreakAtHome(); }

bool bringsCultivation(int pill) { return lacksCultivation() && cultivationIn(pill) > 0; }

List<int> pillsInBag() {
    List<int> pills;
    for (const needCaiLiao& pill : CaiLiaoCtrl::getAllDanYao()) pills.add(pill.ItemId);
    // The amount is negated to put the largest first; equal amounts, such as the zeros of lasting
    // pills, are ordered by id.
    std::ranges::sort(pills, {}, [](int pill) { return std::pair(-cultivationIn(pill), pill); });
    return pills;
}

bool pillsWait() {
    return std::ranges::any_of(CaiLiaoCtrl::getAllDanYao(), [](const needCaiLiao& pill) { return bringsCultivation(pill.ItemId); });
}

int pillsAtOnce(int pill) {
    const int held = CaiLiaoCtrl::getCaiLiaoNum(pill);
    if (pill == kStaminaPill || pill == kDissolvingPill) return std::min(held, 1);
    const make* recipe = SD::make_Dic.find(pill);
    // Unlike the rule below, this gives amounts between one and ten: with 6 held and 15 taken
    // today it is 5.
    if (recipe && recipe->type == kDailyPill) return std::min(kHandful, allowedToday(pill));
    // 12 held give 10, 9 held give 1, and an empty bag gives 0.
    return held >= kHandful ? kHandful : std::min(held, 1);
}

std::string questionBefore(int pill) {
    // At level 1 there is nothing to confirm, as dissolveLevels refuses there and the pill is
    // kept.
    if (pill != kDissolvingPill || game.lv <= 1) return {};
    return "服下散功丹，境界便从" + curRealm().name + "退回" + SD::break_Dic.at(1).name + "，气血与随境界开启的去处一同退去，要重新突破" + to_string(game.lv - 1) +
           "次才能回来。历层所耗修为尽数奉还，每次突破都计入当日任务，此外别无好处。\n确定服用吗？";
}

PillTaken takePill(int pill) {
    if (CaiLiaoCtrl::getCaiLiaoNum(pill) < 1) return {0, "丹药数量为0"};
    if (isUselessAtTheTop(pill)) return {0, "已经是最高境界"};
    const PillTaken taken = letWork(pill);
    // The bag is reduced only after the effect, since the functions behind letWork read it through
    // pillsAtOnce. They must return count 0 before changing anything, as a refusal is not saved.
    if (taken.count > 0) CaiLiaoCtrl::reduceCaiLiao(pill, taken.count), saveData();
    return taken;
}

List<int> workingPills() {
    List<int> pills;
    for (const auto& [pill, eaten] : game.danyaoSys.eating)
        if (eaten.endTime > Clock::utcNow()) pills.add(pill);
    return pills;
}

int64_t pillGainPerSecond() {
    int64_t sum = 0;
    // One kind counts once, however many were taken: further pills lengthen the time and don't
    // raise the rate.
    for (const int pill : workingPills()) sum += SD::make_Dic.at(pill).effect;
    return sum;
}

int secondsLeftOf(int pill) {
    const DanYaoEating* eaten = game.danyaoSys.eating.find(pill);
    return eaten ? std::max(0, toInt((eaten->endTime - Clock::utcNow()) / 1000)) : 0;
}

void forgetSpentPill() {
    accrue(game);                                      // the spent pill's last seconds count first
    for (const int pill : game.danyaoSys.eating.keys())
        if (game.danyaoSys.eating.at(pill).endTime <= Clock::utcNow()) return game.danyaoSys.eating.remove(pill), SaveDanYaoSystem();
}
