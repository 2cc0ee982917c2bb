#include "growth/alchemy/Pills.h"
#include "config/Heroes.h"
#include "engine/base/Clock.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"

using std::to_string;

namespace {

constexpr int kSoaringPill = 944, kStaminaPill = 55112, kDissolvingPill = 55555;
constexpr int kHandful = 10, kDailyLimit = 20;

int oneOrHandful(int held) { return held >= kHandful ? kHandful : 1; }

PillTaken takeSoaring(int held) {
    constexpr int kRealm = 71;
    if (game.lv < kRealm) return {0, SD::break_Dic.at(kRealm).name + "境界才能服用该丹药"};
    const int count = oneOrHandful(held), gained = SD::make_Dic.at(kSoaringPill).effect * count;
    gain(game.gas, gained);
    return {count, "修为增加+" + to_string(gained)};
}

PillTaken takeStamina() {
    const int gained = SD::make_Dic.at(kStaminaPill).effect;
    gain(game.tili, gained);
    return {1, "体力恢复" + to_string(gained) + "点"};
}

PillTaken dissolveLevels() {
    if (game.lv <= 1) return {0, "尚无境界可散"};
    for (int lv = 1; lv < game.lv; ++lv) gain(game.gas, SD::break_Dic.at(lv).exp);
    game.lv = 1;
    return {1, {}};
}

void lengthen(const make& recipe, int count) {
    constexpr double kHour = 3'600'000;
    DanYaoEating& eaten = game.danyaoSys.eating[recipe.id];
    eaten = {.danYaoId = recipe.id, .endTime = std::max(eaten.endTime, Clock::utcNow()) + count * recipe.effectTime * kHour};
}

bool isWithinHisRealm(const make& recipe) { return game.lv / 10 + 1 >= recipe.lv; }

PillTaken takeByRecipe(const make& recipe, int held) {
    if (!isWithinHisRealm(recipe)) return {0, "境界太低，无法服用该丹药"};
    int count = oneOrHandful(held);
    if (recipe.type == kDailyPill) {
        count = std::min({held, kHandful, kDailyLimit - getTodayDoNum(game, recipe.id)});
        if (count < 1) return {0, "今日仅能使用20次该丹药"};
        addPerDayDoData(game, recipe.id, count);
    }
    if (recipe.type == kInstantPill || recipe.type == kDailyPill) gain(game.gas, int64_t(count) * recipe.effect);
    else lengthen(recipe, count);
    return {count, "丹药X" + to_string(count) + "服用成功"};
}

PillTaken letWork(int pill, int held) {
    switch (pill) {
        case kSoaringPill: return takeSoaring(held);
        case kStaminaPill: return takeStamina();
        case kDissolvingPill: return dissolveLevels();
        default: return takeByRecipe(SD::make_Dic.at(pill), held);
    }
}

}  // namespace

bool bringsRealm(int pill) {
    const make* recipe = SD::make_Dic.find(pill);
    return recipe && recipe->type == kInstantPill && isWithinHisRealm(*recipe);
}

PillTaken takePill(int pill) {
    const int held = CaiLiaoCtrl::getCaiLiaoNum(pill);
    if (held < 1) return {0, "丹药数量为0"};
    const PillTaken taken = letWork(pill, held);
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
    for (const int pill : workingPills()) sum += SD::make_Dic.at(pill).effect;
    return sum;
}

int secondsLeftOf(int pill) {
    const DanYaoEating* eaten = game.danyaoSys.eating.find(pill);
    return eaten ? std::max(0, toInt((eaten->endTime - Clock::utcNow()) / 1000)) : 0;
}

void forgetSpentPill() {
    accrue(game);                                      // its last seconds count first
    for (const int pill : game.danyaoSys.eating.keys())
        if (game.danyaoSys.eating.at(pill).endTime <= Clock::utcNow()) return game.danyaoSys.eating.remove(pill), SaveDanYaoSystem();
}
