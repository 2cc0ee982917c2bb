/*
 * Counts progress, decides what can be claimed and grants it, for tasks, achievements and the
 * sect's chores. Progress isn't stored per task: counter reads it from the counts in game, by the
 * task's type. A claim marks the task, adds its active points and grants the rewards that these
 * reach, then saves. The promised functions work out the same goods beforehand without changing
 * anything, so they must follow the same rules as claim and claimAll.
 */
#include "events/taskCtrl.h"
#include "config/Daily.h"
#include "config/Items.h"
#include "config/Sect.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Daily.h"
#include "state/service/Rewards.h"

namespace taskCtrl {
namespace {

// Types that only tasks have: how many of the six beasts' runes, and of the fourteen talisman papers, are held.
enum Collection { kBeastRunes = 29, kPapers = 281 };

// Counts kinds, not pieces: five of one item and one of another make 2.
int kindsHeld(std::initializer_list<int> items) {
    return int(std::ranges::count_if(items, [](int item) { return CaiLiaoCtrl::getCaiLiaoNum(item) > 0; }));
}

// tick: UTC ms at which the count was last raised.
int today(int count, double tick) { return isToday(tick) ? count : 0; }

// What a task or chore of this type counts.
int counter(int type) {
    // Types 1 to 8 fall back to 0 on a new day through their tick, 11 to 18 read running values
    // that no day limits. A type unknown here counts 0, so a task of it with a value above 0 is
    // never complete.
    switch (type) {
        case 1: return today(game.todayKill, game.lasttodayTick);
        case 2: return today(game.todayJINGKill, game.lasttodayTick);
        case 3: return today(game.todayBOSSKill, game.lasttodayTick);
        case 4: return today(game.todayTupo, game.lasttodayTupoTick);
        case 5: return today(game.todayShengBinShengJI, game.lasttodayShengBinShengJI);
        case 6: return today(game.todayChouKa, game.lasttodayChouKaTick);
        case 7: return today(game.todayAD, game.lasttodayADTick);
        case 8: return today(game.todayTongGuan, game.lasttodayTongGuanTick);
        case 11: return game.totalKill;
        case 12: return game.totalJINGKill;
        case 13: return game.totalBOSSKill;
        case 14: return game.lv;
        case 15: case 16: return game.totalChouKa;     // 15 counts draws, too: so its tasks say
        case 17: return game.totalAD;
        case 18: return game.totalTongGuan;
        case 27: return std::max(1, getTodayDoNum(game, DayCounter::Logins));  // playing past midnight is a login, too
        case 28: return getTodayDoNum(game, DayCounter::BattleMinutes);
        case 928: return getTotalDoNum(game, DayCounter::BattleMinutes);
        case kBeastRunes: return kindsHeld({602308, 602312, 602313, 602318, 602324, 602333});
        case kPapers: return kindsHeld({63101, 63102, 63103, 63104, 63105, 63106, 63107, 63201, 63202, 63203, 63204, 63205, 63206, 63207});
        default: return type >= 19 && type <= 26 ? getTodayDoNum(game, type - 17) : 0;  // DayCounter 2 to 9, Defeats to BeastEntries
    }
}

// need is the id of the task that must be claimed first; 0 or less means none. For a daily task
// that claim holds only today, so a chain of them starts over each day.
bool isOffered(const requst& task) { return task.need <= 0 || isTaskGot(SD::requst_Dic.at(task.need)); }
// Needs at least one reward in the row.
int pointsOf(const requst& task) { return task.rewards[0].itemCount; }

bool anyClaimable(Kind kind) {
    for (const auto& [id, task] : SD::requst_Dic)
        if (task.loop == int(kind) && canClaim(task)) return true;
    return false;
}

// came: "item:count,...", as provideRewards returns it.
List<ItemInfo> listOf(const std::string& came) { return came.empty() ? List<ItemInfo>() : Helper::AnalyzeReward(came); }

// What one tap claims: also an achievement that opens as it claims the one before it.
List<const requst*> claimedAtOnce(Kind kind) {
    List<const requst*> tasks;
    for (const auto& [id, task] : SD::requst_Dic) {
        // Taking a task opens its successor within the same walk, provided the successor comes
        // later in the table. If 12 needs 11 and both are complete, 11 is added first and 12 then
        // finds it in the list. isOffered stands first so that a need of 0 is never looked up.
        const bool isOpen = isOffered(task) || tasks.contains(&SD::requst_Dic.at(task.need));
        if (task.loop == int(kind) && isOpen && isTaskComplete(task) && !isTaskGot(task)) tasks.add(&task);
    }
    return tasks;
}

// The rewards not granted yet that so many more active points would reach.
List<const activePointConfig*> reachedWith(int points) {
    List<const activePointConfig*> reached;
    // With 40 points today, 30 more and 2 rewards granted, a row with id 3 and Need 60 is reached:
    // 70 >= 60 and 3 > 2.
    for (const auto& [id, row] : SD::activePointReward_dic)
        if (activePoints() + points >= row.Need && id > activeRewardsGot()) reached.add(&row);
    return reached;
}

List<ItemInfo> goodsOf(const List<const activePointConfig*>& rows) {
    List<List<ItemInfo>> goods;
    for (const activePointConfig* row : rows) goods.add(Helper::AnalyzeReward(row->Reward));
    return MergeItemLists(goods);
}

List<ItemInfo> grantReached(int points) {
    // Has to be worked out before the points are stored, or they would count twice: 40 held and 30
    // added would be taken for 100.
    const List<const activePointConfig*> reached = reachedWith(points);
    addPerDayDoData(game, DayCounter::ActivePoints, points);
    // Only the last id is kept, and it stands for all rewards up to it. This relies on the table
    // being walked in ascending order of ids.
    if (!reached.empty()) setPerDayDoData(game, DayCounter::ActiveReward, reached.back()->id);
    return listOf(provideRewards(Helper::packed(goodsOf(reached))));
}

void showGains(const List<ItemInfo>& gains) {
    if (!gains.empty()) showGetItem(Helper::packed(gains));
}

}  // namespace

// ---- Tasks -------------------------------------------------------------------------------------------------------

int getTaskCompleteNum(const requst& task) { return counter(task.type); }
bool isTaskComplete(const requst& task) { return getTaskCompleteNum(task) >= task.value; }

bool isTaskGot(const requst& task) {
    // Compares whole ids after the split, so that task 1 isn't found in "11".
    const auto among = [&](const std::string& ids) { return text::split(ids, ',').contains(std::to_string(task.id)); };
    if (task.loop == int(Kind::Achievement)) return among(game.strTaskachievement);
    // Yesterday's list may still be stored; the tick makes it count for nothing.
    return task.loop == int(Kind::Daily) && isToday(game.lastTaskTick) && among(game.strTodayTaskList);
}

bool canClaim(const requst& task) { return isTaskComplete(task) && !isTaskGot(task) && isOffered(task); }

List<const requst*> tasksOf(Kind kind) {
    List<const requst*> ready, underWay, claimed;
    // Within each of the three groups the tasks keep the order of the table.
    for (const auto& [id, task] : SD::requst_Dic)
        if (task.loop == int(kind) && isOffered(task)) (isTaskGot(task) ? claimed : isTaskComplete(task) ? ready : underWay).add(&task);
    ready.insert(ready.end(), underWay.begin(), underWay.end());
    ready.insert(ready.end(), claimed.begin(), claimed.end());
    return ready;
}

// Goes quiet once the last active reward is granted, even if daily tasks are still claimable.
bool canGetRewardTask() { return !allActiveRewardsGot() && anyClaimable(Kind::Daily); }
bool canGetRewardChengJiu() { return anyClaimable(Kind::Achievement); }

// Takes the points into account for achievements too, as claim does.
List<ItemInfo> promised(const requst& task) { return MergeItemLists({task.rewards, goodsOf(reachedWith(pointsOf(task)))}); }

List<ItemInfo> promisedByAll(Kind kind) {
    List<List<ItemInfo>> goods;
    int points = 0;
    for (const requst* task : claimedAtOnce(kind)) {
        goods.add(task->rewards);
        points += pointsOf(*task);
    }
    // The points are summed first, because together they may reach what none reaches alone: with
    // 45 held and two tasks of 10, a reward at 60 is due, though each by itself would only make
    // 55.
    if (kind == Kind::Daily) goods.add(goodsOf(reachedWith(points)));
    return MergeItemLists(goods);
}

bool claim(const requst& task) {
    // Asked again here, so a second call for the same task grants nothing.
    if (!canClaim(task)) return false;
    addTaskComplete(task.id);
    // Only what the points bring is shown; the return value of addTaskComplete, the task's own
    // goods, is left aside.
    ActivePointAddHandle(pointsOf(task));
    saveData();
    return true;
}

int claimAll(Kind kind) {
    // Fixed before the first claim, since each claim changes what isTaskGot and isOffered answer.
    const List<const requst*> tasks = claimedAtOnce(kind);
    int points = 0;
    List<List<ItemInfo>> gains;
    for (const requst* task : tasks) {
        points += pointsOf(*task);
        const List<ItemInfo> came = listOf(addTaskComplete(task->id));
        gains.add({came.begin() + (kind == Kind::Daily), came.end()});  // without a daily task's first reward, its active points
    }
    // Granted once for the sum, after the loop, so that one receipt can show everything.
    if (kind == Kind::Daily) gains.add(grantReached(points));
    saveData();
    showGains(MergeItemLists(gains));
    return tasks.count();
}

// ---- Active points -----------------------------------------------------------------------------------------------

int activePoints() { return getTodayDoNum(game, DayCounter::ActivePoints); }
int activeRewardsGot() { return getTodayDoNum(game, DayCounter::ActiveReward); }
// Compares an id with a number of rows, which works only while the ids run from 1 without gaps.
bool allActiveRewardsGot() { return activeRewardsGot() >= SD::activePointReward_dic.count(); }

// Doesn't call saveData itself; claim does so afterwards.
void ActivePointAddHandle(int point) { showGains(grantReached(point)); }

List<ItemInfo> MergeItemLists(const List<List<ItemInfo>>& lists) {
    // Adds up by item: {5: 2} and {5: 3, 7: 1} give {5: 5, 7: 1}. The result has the order of the
    // Dict, not of the lists.
    Dict<int, int> counts;
    for (const List<ItemInfo>& list : lists)
        for (const ItemInfo& one : list) counts[one.itemId] += one.itemCount;
    List<ItemInfo> merged;
    for (const auto& [item, count] : counts) merged.add({item, count});
    return merged;
}

// ---- Chores ------------------------------------------------------------------------------------------------------

int getZongMenTaskCompleteNum(const zongmen_requst& chore) { return chore.type == kBeastRunes || chore.type == kPapers ? 0 : counter(chore.type); }
bool isZongMenTaskComplete(const zongmen_requst& chore) { return getZongMenTaskCompleteNum(chore) >= chore.value; }

}  // namespace taskCtrl
