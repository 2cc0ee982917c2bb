#pragma once
#include "core/pure/Goods.h"
#include "state/records/npcData.h"
#include <functional>

// The weighted draws behind arts and traits. Every one ends, also when nothing is left to draw. None saves.
// A root is element + 10 x tier, as in npcInfo::rootId.
namespace rolls {

// Rolls from 0 to `total`, the sum of all weights. attempt: rolls of this draw that were refused before.
using Dice = std::function<int(int total, int attempt)>;
int freely(int total, int attempt);                    // by chance
Dice seeded(int seed, int stride);                     // the same again for one account, below total; attempt n has seed + n x stride

// A seed for one of a candidate's draws. attonRand: her own seed. `what` names the draw, else her first name would decide her second.
int seedFor(int attonRand, std::string_view what);

int rootTier(int roll);                                // 1 to 3 for a roll of 1 to 100
int drawRoot();

// One art of either kind that she lacks, but no fifth divine ability.
void learnAnyArt(npcInfo& npc, int root, const Dice& dice);
bool hasInsight(const npcInfo& npc);                   // whether she learns an art now: 16 times in 101, more often with some traits
// From level 41 on she has a divine ability; from 70 on she gains a mind art while she has fewer than six. repeatable: the same again
// for one account, else by chance.
void learnWhatIsDue(npcInfo& npc, int root, int lv, bool repeatable);

int drawTrait(const npcInfo& npc, const Dice& dice);   // a fate change that she hasn't got; 0: none is left
int specialTrait();                                    // one of the special disciple's five
void addOpenSlot(npcInfo& npc, int trait);             // adds this fate change, in a slot that may be drawn anew; 0: nothing

}  // namespace rolls
