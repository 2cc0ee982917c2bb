/*
 * Unlocks recipes, brews pills in numbered furnaces and fills up missing materials after an
 * advert. A recipe has to be open before startBatch accepts it; the batch then lies in
 * game.danyaoSys.Making under its slot, as recipe, start time and pill count. brewIn works out the
 * rest from the clock, and collectBatch relies on it to decide whether the pills may go into the
 * bag. Costs are paid through Wallet, and refusals come back as text for the screens to show.
 */
#include "growth/alchemy/Alchemy.h"
#include "config/C.h"
#include "config/Items.h"
#include "core/pure/ArrayHelper.h"
#include "engine/base/Clock.h"
#include "growth/alchemy/Pills.h"
#include "growth/cultivation/Cultivation.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Wallet.h"

static constexpr int kAncientRecipe = 55402, kAncientScroll = 100104;  // a recipe that isn't sold, and the item that unlocks it
static constexpr const char* kNotSold = "此丹方无处可买";

// ---- Recipes

List<const make*> recipesOf(int type) {
    List<const make*> recipes;
    for (const auto& [id, row] : SD::make_Dic)
        if (row.type == type && !row.item.empty()) recipes.add(&row);
    return ArrayHelper::OrderBy(recipes, [](const make* row) { return row->lv; });
}

std::string realmNameOf(const make& recipe) { return C::getJinJIeName(std::max(recipe.lv, 1)); }
bool isRecipeOpen(int recipe) { return game.danyaoSys.danfangOpen.has(recipe); }

std::string recipeRealmRefusal(const make& recipe) { return recipe.type == kDailyPill && game.lv < recipe.lv ? "境界不足，无法解锁" : ""; }

// What the pill would do for the player now, so that nobody buys a recipe in vain: from which realm on he can take it, or how
// long he would otherwise cultivate for as much.
static std::string useOf(const make& recipe) {
    if (const int level = leastLevelFor(recipe); game.lv < level) return "\n此丹修到" + SD::break_Dic.at(level).name + "方可服用。";
    if (recipe.id == kStaminaPill) return "";
    if (recipe.id == kDissolvingPill) return "\n重新突破可计入当日任务，此外别无好处。";
    if (game.lv >= kTopRealm) return "\n你已是最高境界，自己服下无益。";
    // An effectTime of 0 gives the factor 1, so the effect counts once. An effect of 5 over 2
    // hours brings 5 * 7200 = 36000.
    const int64_t brings = int64_t(recipe.effect) * std::max(1, recipe.effectTime * 3600);  // at once, or each second for so many hours
    return "\n以你的境界，一枚抵得上" + DatetimeHelper::inWholeMinutes(brings * 60 / SD::break_Dic.at(game.lv).CultivationSpeed) + "修炼。";
}

std::string unlockQuestion(const make& recipe) {
    if (recipe.sellmoney > 0) return "确定花费" + std::to_string(recipe.sellmoney) + "铜钱购买该丹方？" + useOf(recipe);
    // Without a copper price only kAncientRecipe can still be had, for its scroll; unlockRecipe
    // decides by the same two conditions, so question and payment must change together.
    return recipe.id == kAncientRecipe ? "确定消耗 " + SD::Item_Dic.at(kAncientScroll).name + " 解锁丹方？" + useOf(recipe) : kNotSold;
}

std::string unlockRecipe(const make& recipe) {
    if (isRecipeOpen(recipe.id)) return "丹方已经解锁";
    // Both checks come before the payment, so a recipe that is already open or beyond the player's
    // realm costs nothing.
    if (std::string refusal = recipeRealmRefusal(recipe); !refusal.empty()) return refusal;
    if (recipe.sellmoney > 0) {
        if (!Wallet::pay(Cost(Currency::Copper, recipe.sellmoney))) return "铜钱不足";
    } else if (recipe.id != kAncientRecipe) {
        return kNotSold;
    } else if (!Wallet::pay(Cost(kAncientScroll, 1))) {
        return "物品 " + SD::Item_Dic.at(kAncientScroll).name + " 不存在";
    }
    // isRecipeOpen asks only whether the key exists; the 1 itself is not looked at there.
    game.danyaoSys.danfangOpen[recipe.id] = 1;
    saveData();
    return {};
}

// ---- Furnaces

std::string furnaceLock(int slot) {
    // Slots 1 to 4 give 0, 5, 10 and 15. The comparison below is strict: slot 2 is still locked at
    // curStageID 5 and opens at 6.
    const int stage = 5 * (slot - 1);
    return game.curStageID > stage || slot == 1 ? "" : "通关第 " + std::to_string(stage) + " 关后解锁";
}

Brew brewIn(int slot) {
    const DanYaoMaking* making = game.danyaoSys.Making.find(slot);
    // An idle furnace gives a Brew without a recipe, which is neither running nor finished.
    if (!making) return {};
    const make& recipe = SD::make_Dic.at(making->danfangid);
    const int pills = std::max(making->danyaoNum, 1), seconds = recipe.time * pills;  // a stored 0 is one
    const int64_t elapsed = toLong((Clock::utcNow() - making->startMakeTime) / 1000);
    // Three pills of 60 seconds make 180. After 100 seconds 80 remain; at 180 the rest is 0, which
    // still counts as running, and at 181 it is -1 and the batch is finished.
    return {.recipe = &recipe, .pills = pills, .seconds = seconds, .remaining = narrow<int>(seconds - elapsed)};
}

int largestBatch(const make& recipe) { return Wallet::timesPayable(recipe.item, kLargestBatch); }

std::string startBatch(const make& recipe, int pills) {
    if (!isRecipeOpen(recipe.id) || pills < 1 || pills > kLargestBatch) return "请先选择丹方";
    // Looks for the lowest slot that is both empty and unlocked; ending above kFurnaces means
    // there is none.
    int slot = 1;
    while (slot <= kFurnaces && (game.danyaoSys.Making.has(slot) || !furnaceLock(slot).empty())) ++slot;
    if (slot > kFurnaces) return "没有空闲的丹炉";
    // Paid only once a furnace is found, so that a full house doesn't cost materials.
    if (!Wallet::pay(Cost(recipe.item) * pills)) return "材料不足";
    game.danyaoSys.Making[slot] = {.danfangid = recipe.id, .startMakeTime = Clock::utcNow(), .danyaoNum = pills};
    saveData();
    return {};
}

void hastenBatch(int slot) {
    // Moves the start 600,000 ms into the past instead of storing a bonus. With 100 seconds left,
    // the rest becomes -500 and the batch is finished.
    if (DanYaoMaking* making = game.danyaoSys.Making.find(slot)) making->startMakeTime -= kHaste * 1000.0;
    SaveDanYaoSystem();
}

int collectBatch(int slot) {
    constexpr int kPassTask = 11;                      // task of the season pass: pills made
    const Brew brew = brewIn(slot);
    if (!brew.finished()) return 0;
    // brew is a copy and its recipe points into the config table, so both outlast the removal of
    // the furnace's entry below.
    CaiLiaoCtrl::addCaiLiao(brew.recipe->id, brew.pills);
    game.danyaoSys.Making.remove(slot);
    for (int i = 0; i < brew.pills; ++i) countPassTask(game, kPassTask);
    saveData();
    return brew.pills;
}

// ---- Adverts

std::string topUpRefusal() { return getTodayDoNum(game, DayCounter::MaterialTopUps) >= 400 ? "每日限制400次广告获得炼丹材料" : ""; }

void topUpMaterials(const make& recipe) {
    // Counts the advert even if nothing turns out to be lacking. topUpRefusal reads the same
    // counter but isn't asked here; the caller does that before the advert.
    addPerDayDoData(game, DayCounter::MaterialTopUps, 1);
    const Cost cost = recipe.item;
    // Adds just the difference for one pill: with 5 needed and 3 owned, 2 are added; an item
    // already held in full is left alone.
    for (const auto [item, needed] : cost.parts)
        if (const int64_t lacking = needed - Wallet::owned(item); lacking > 0) CaiLiaoCtrl::addCaiLiao(item, narrow<int>(lacking));
}

static const SaveRule<GameRuning> brewing([](GameRuning& player) {
    DanYaoSystem& record = player.danyaoSys;
    keepIf(record.danfangOpen, hasRowIn(SD::make_Dic));
    keepIf(record.Making, [](int slot, DanYaoMaking& making) {
        // Only the upper end is limited here, because brewIn reads a count below 1 as one pill.
        making.danyaoNum = std::min(making.danyaoNum, kLargestBatch);
        // brewIn fetches the recipe with at(), so a batch whose recipe has left the table must not
        // stay in the record.
        return slot >= 1 && slot <= kFurnaces && SD::make_Dic.has(making.danfangid);
    });
    // pillGainPerSecond likewise needs a table row for a pill that works, and the id inside the
    // entry has to match its key.
    keepIf(record.eating, [](int pill, const DanYaoEating& eaten) { return pill == eaten.danYaoId && SD::make_Dic.has(pill); });
    bound(record.dissolvedFrom, 0, SD::break_Dic.count());
});
