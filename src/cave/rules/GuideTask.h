#pragma once
#include "cave/ModelDongFu.h"

// The chain of guide tasks of the open cave.
class BuildingFunc;

namespace cave {

constexpr int kCookingTask = 8, kBountyTask = 18;      // met by reportTask
const guide* currentTask();                            // null after the last
bool isTaskMet();                                      // its reward can be claimed
std::string taskProgress();                            // "12/40", of all that it asks for
bool canHandIn();                                      // it asks for goods, and they are in the store
bool handIn();                                         // the goods are only shown: nothing is taken
bool claimTask();
const techTree* researchFor(const techTree& node);     // what to study next on the way to that node; null: there is nothing to study
const techTree* wantedResearch();                      // for the current task, and after the last what can be paid; null: none
struct NextStep {
    std::string brief, words;                          // for the HUD, and with all that is missing and where it comes from
    Ref<BuildingFunc> place;                           // where it is done, once the guide has ended; null: by research
};
NextStep nextStep();                                   // towards the current task; empty: its text says it all
std::string sourcesOf(int item, const BuiltDongFu* wanted = nullptr);  // the trees, rocks and other buildings that give it, and what to do there
std::string wayToPermit(const BuiltDongFu& row);       // where the next is to be had, or the last one went; empty: nowhere
void reportTask(int task);                             // counts if that is the current one

// Ranks: what stands in the way is buildings alone.
bool canRankUp();
bool rankUp();
std::string hallPicture(int rank);

}  // namespace cave
