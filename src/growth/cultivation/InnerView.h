#pragma once
#include "state/records/neiGuanData.h"

// The inner view: experience grows with time; each level brings one node, chosen of six, to one of three branches.
// A rule that answers with a text has refused and changed nothing; what it changes it saves.

constexpr int kBranches = 3, kBranchNodes = 35, kNodeChoices = 6;

bool isInnerViewStarted();
void startInnerView();
neiGuanData& innerView();                              // once it is started

int getNodeCountByType(const neiGuanData& view, int type);
int getLevel(const neiGuanData& view);                 // all nodes together
bool isMax(const neiGuanData& view);                   // every branch is full
bool hasNextLevel(const neiGuanData& view);
int nextLevelCost(const neiGuanData& view);
int progressOf(const neiGuanData& view);               // percent of that cost; 0 at the top
double branchFactor(const neiGuanData& view, int type);
double getSpeedoneHour(const neiGuanData& view);
Dict<int, double> getAllAttr(const neiGuanData& view); // sums by attribute
void CalExp(neiGuanData& view);                        // turns the time passed into experience; a clock set back takes some

namespace nodeCtrl {
nodeAttr createNode(int type, int index);              // the same for one account, level-up and slot
}
inline int branchOfChoice(int slot) { return slot / 2 + 1; }
std::string raiseInnerView();                          // pays a level and rolls its choices
std::string chooseNode(int slot);

// Twelve hours for tiles, four times a day.
bool canSpeedUp();
int speedUpPrice();
std::string speedUpInnerView();

// Taking nodes back refunds the top levels, whatever their branch. Each way costs one of its item.
enum class Reset : int { All = 955, Branch = 956, LastNode = 957 };
std::string resetInnerView(Reset way, int type = 0);
