#pragma once
#include "core/pure/Goods.h"
#include "state/records/npcData.h"
#include <functional>

// The weighted draws behind arts and traits. Every one ends, also when nothing is left to draw. None saves.
namespace rolls {

using Dice = std::function<int(int total, int attempt)>;  // a value from 0 to the sum of all weights
int freely(int total, int attempt);
Dice seeded(int seed, int stride);                     // the same for an account; each attempt moves the seed by a stride

// For a candidate's many draws from one number: `what` keeps them apart, else her first name would decide her second.
int seedFor(int attonRand, std::string_view what);

int rootTier(int roll);                                // 1 to 3 for a roll of 1 to 100
int drawRoot();                                        // element + 10 x tier

// One art of either kind that she lacks, but no fifth divine ability.
void learnAnyArt(npcInfo& npc, int root, const Dice& dice);
bool hasInsight(const npcInfo& npc);                   // 16 in 101, more with her traits
// From level 41 on she has a divine ability; from 70 on she gains a mind art while she has fewer than six.
void learnWhatIsDue(npcInfo& npc, int root, int lv, bool repeatable);

int drawTrait(const npcInfo& npc, const Dice& dice);   // a fate change that she lacks; 0: none is left
int specialTrait();                                    // one of the special disciple's five
void addOpenSlot(npcInfo& npc, int trait);             // a fate change that may be drawn anew

}  // namespace rolls
