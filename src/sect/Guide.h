#pragma once
#include "core/widgets/InReach.h"
#include "state/records/npcData.h"

// A disciple leads a newcomer through the sect: to a welcome, donations, the library, worn arts and a post. Each step opens buildings.
namespace sect::guide {

constexpr int kDone = 6;
int step();                                            // 0: there is no guide, and never will be for one who had a sect art first
bool runs();
bool leadsOn();                                        // he can do at once what she asks for, or fetch her reward
Control* nextTap();                                    // what he taps next inside the sect to do what she asks for
bool welcomes();                                       // who joins a sect now gets her first gift
void begin();                                          // when the sect is entered: starts it, or brings the guide along
Shared<npcInfo> leader();
bool leads(const npcInfo& npc);
void countDonation();
constexpr int kOpensTraining = 3;                      // the step after which the training room is open
bool trainingWaits();                                  // something to do there, once it is open
bool somethingWaits();                                 // for him in the sect: her guidance, pay, what he has finished, or what he gets for joining one

struct Step {
    std::string words, progress, reward;
    bool met = true;
    std::string where;                                 // what she speaks of, by the names on the screens
    std::string_view way = {};                         // the way there, as in hub/YinDao.h; empty: not today
};
Step current();
std::optional<std::string> claim();                    // what came; none: its goal is not met

}  // namespace sect::guide
