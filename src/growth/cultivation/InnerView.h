#pragma once
#include "state/records/neiGuanData.h"

// The inner view: experience grows with time; each level brings one node, chosen of six, to one of three branches.
// A rule that answers with a text has refused and changed nothing; what it changes it saves.

constexpr int kBranches = 3;                           // `type` is a branch, 1 to 3
constexpr int kBranchNodes = 35, kNodeChoices = 6;     // most nodes of a branch; nodes to choose from at a new level

bool isInnerViewStarted();
void startInnerView();
neiGuanData& innerView();                              // only once it is started

int getNodeCountByType(const neiGuanData& view, int type);
int getLevel(const neiGuanData& view);                 // all nodes together
bool isMax(const neiGuanData& view);                   // every branch is full
bool hasNextLevel(const neiGuanData& view);            // the table of costs has one; it may end before the branches are full
int nextLevelCost(const neiGuanData& view);            // in experience
int progressOf(const neiGuanData& view);               // percent of that cost; 0 at the top
double branchFactor(const neiGuanData& view, int type);  // by which a branch's nodes multiply the speed
double getSpeedoneHour(const neiGuanData& view);       // experience an hour
Dict<int, double> getAllAttr(const neiGuanData& view); // by attribute, the sum of its nodes
// Adds the experience of the time since the last call, all of it at the present speed; a clock set back takes some. The screen calls
// it whenever it shows itself anew, but not at the top level: the time spent there is paid after nodes were taken back.
void CalExp(neiGuanData& view);

namespace nodeCtrl {
nodeAttr createNode(int type, int index);              // index: the slot. The same account, level-up and slot always get the same node
}
inline int branchOfChoice(int slot) { return slot / 2 + 1; }  // slots 0 to 5: two for each branch
std::string raiseInnerView();                          // pays for a level and draws the nodes to choose from
std::string chooseNode(int slot);

// ---- Endless tiles buy the experience of twelve hours, four times a day
bool canSpeedUp();                                     // not four times yet today
int speedUpPrice();                                    // in tiles; it rises with each time
std::string speedUpInnerView();

// ---- Taking nodes back. For each one the experience of the highest level comes back. A way is the id of the item that it uses up.
enum class Reset : int { All = 955, Branch = 956, LastNode = 957 };  // LastNode: of a branch
std::string resetInnerView(Reset way, int type = 0);   // type: the branch, except for All
