#pragma once
#include "cave/ModelDongFu.h"

class BuildingFunc;

// The guide tasks of the open cave, which come one after the other, and its ranks.

namespace cave {

constexpr int kCookingTask = 8, kBountyTask = 18;      // met by cooking once, and by sending somebody on a bounty
const guide* currentTask();                            // null after the last
bool isTaskMet();                                      // its reward can be claimed
std::string taskProgress();                            // "12/40": how much of all that it asks for is there
bool canHandIn();                                      // it asks for goods, and they are in the store
bool handIn();                                         // reports it if canHandIn(); the goods stay in the store
bool claimTask();                                      // takes the reward of a task that is met, and goes on to the next
const techTree* researchFor(const techTree& node);     // the first to study on the way to that node, or itself; null: none, or not open
const techTree* wantedResearch();                      // for the current task; after the last, one that the player can pay; null: none

// What the player can do next for the current task; after the last one, something else that waits.
struct NextStep {
    std::string brief;                                 // for the HUD
    std::string words;                                 // for the task's panel: what is missing, and where it comes from
    Ref<BuildingFunc> place;                           // after the last task: the building to open; null: the research screen
};
NextStep nextStep();                                   // empty: the task's own text is enough
// The trees, rocks and buildings that give the item, and what to do there. `wanted`, for which it is needed, is left out.
std::string sourcesOf(int item, const BuiltDongFu* wanted = nullptr);
std::string wayToPermit(const BuiltDongFu& row);       // how to get leave to build another one, or why there is none; empty: no way
void reportTask(int task);                             // the player has done what that task asks for; counts if it is the current one

// ---- The cave's rank
bool canRankUp();                                      // the buildings that the next rank asks for stand
bool rankUp();
std::string hallPicture(int rank);                     // the hall grows at ranks 5 and 10

}  // namespace cave
