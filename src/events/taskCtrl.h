#pragma once
#include "core/pure/Goods.h"

struct requst;
struct zongmen_requst;

// The rules of daily tasks, achievements and active points, and of the sect's chores.
namespace taskCtrl {

enum class Kind : uint8_t { Daily, Achievement };      // the column `loop`

int getTaskCompleteNum(const requst& task);            // its counter
bool isTaskComplete(const requst& task);
bool isTaskGot(const requst& task);                    // claimed: ever, or a daily one today
bool canClaim(const requst& task);
List<const requst*> tasksOf(Kind kind);                // whose prerequisite is claimed: claimable, under way, claimed
bool canGetRewardTask();                               // the red marks: a daily task,
bool canGetRewardChengJiu();                           // an achievement

// Both save. A single claim adds the count of the task's first reward as active points; of all at once only daily tasks do.
bool claim(const requst& task);
int claimAll(Kind kind);                               // how many
List<ItemInfo> promised(const requst& task);           // the goods that a claim brings, where the bag has room
List<ItemInfo> promisedByAll(Kind kind);

// ---- Today's active points
int activePoints();
int activeRewardsGot();                                // id of the last one granted
bool allActiveRewardsGot();
void ActivePointAddHandle(int point);                  // grants and shows the rewards that are reached with them
List<ItemInfo> MergeItemLists(const List<List<ItemInfo>>& lists);

int getZongMenTaskCompleteNum(const zongmen_requst& chore);
bool isZongMenTaskComplete(const zongmen_requst& chore);

}  // namespace taskCtrl
