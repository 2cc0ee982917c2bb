#pragma once
#include "core/widgets/InReach.h"
#include "state/records/npcData.h"

// A disciple leads a newcomer through the sect, step by step: to a welcome, donations, the library, worn arts and a post. Each step
// opens buildings. "She" is the guide, "he" the player.
namespace sect::guide {

constexpr int kDone = 6;                               // after the last step
constexpr int kOpensTraining = 3;                      // the step after which the training room is open
int step();                                            // from 1; 0: there is no guide, and never will be for one who had a sect art first
bool runs();                                           // a step is under way
bool leadsOn();                                        // he can do at once what she asks for, or fetch her reward
Control* nextTap();                                    // what he taps next inside the sect to do what she asks for; null: nothing
bool welcomes();                                       // he is in no sect yet, and would get her first gift for joining one
void begin();                                          // when the sect is entered: starts the first step, or brings the guide along
Shared<npcInfo> leader();                              // the guide; none before begin()
bool leads(const npcInfo& npc);                        // this disciple is the guide, and not done yet
void countDonation();                                  // towards her second step
bool trainingWaits();                                  // something to do in the training room, once it is open
bool somethingWaits();                                 // for him in the sect: her guidance, pay, what he has finished, or what he gets for joining one

struct Step {
    std::string words;                                 // what she says
    std::string progress;                              // the goal and how far he is, as "（1/10）"; empty: there is only the reward to fetch
    std::string reward;                                // "item:count,..."
    bool met = true;                                   // the reward can be claimed
    std::string where;                                 // what she speaks of, by the names on the screens
    std::string_view way = {};                         // controls that lead there, see lastInReach; empty: he can't go on today
};
Step current();
std::optional<std::string> claim();                    // ends the step; gives the goods that came, "item:count,...". None: its goal is not met

}  // namespace sect::guide
