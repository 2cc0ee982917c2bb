#pragma once
#include "core/pure/Goods.h"

struct requst;
struct zongmen_requst;

// The rules of daily tasks, achievements and active points, and of the sect's chores.
namespace taskCtrl {

enum class Kind : uint8_t { Daily, Achievement };      // the column `loop` of the table

int getTaskCompleteNum(const requst& task);            // how far it is; complete at its `value`
bool isTaskComplete(const requst& task);
bool isTaskGot(const requst& task);                    // claimed: a daily task today, an achievement ever
bool canClaim(const requst& task);
List<const requst*> tasksOf(Kind kind);                // those open to the player: claimable ones first, claimed ones last
bool canGetRewardTask();                               // some daily task can be claimed, and active rewards are left today
bool canGetRewardChengJiu();                           // some achievement can be claimed

// Claiming saves. The count of a task's first reward is also its active points: `claim` adds them for either kind,
// `claimAll` only for daily tasks. `claimAll` shows all that came, `claim` only what the points brought: the row has shown the rest.
bool claim(const requst& task);                        // false: it can't be claimed
int claimAll(Kind kind);                               // how many tasks were claimed
List<ItemInfo> promised(const requst& task);           // all that `claim` would grant, to see whether the bag has room
List<ItemInfo> promisedByAll(Kind kind);               // the same for `claimAll`

// ---- Today's active points, and the rewards for reaching so many
int activePoints();
int activeRewardsGot();                                // how many were granted today; they come in the order of their ids, from 1
bool allActiveRewardsGot();
void ActivePointAddHandle(int point);                  // adds so many points; grants and shows the rewards that they reach
List<ItemInfo> MergeItemLists(const List<List<ItemInfo>>& lists);  // one list, each item once

// ---- The sect's chores
int getZongMenTaskCompleteNum(const zongmen_requst& chore);  // how far it is; complete at its `value`
bool isZongMenTaskComplete(const zongmen_requst& chore);

}  // namespace taskCtrl
