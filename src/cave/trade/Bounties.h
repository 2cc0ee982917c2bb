#pragma once
#include "cave/rules/CaveRules.h"

struct npcInfo;

// The rules of the bounty board. They change the cave's record and do not save it.
namespace bounty {

constexpr int kADay = 5;                               // bounties put up each day, one of each type from 1 to 5; offerFunc writes "/5"

bool renew(PlayerData& cave);                          // on a new day puts up the easiest of each type; false: today's are up already
const OfferDongFu& upgraded(const OfferDongFu& listed, const npcInfo& npc);  // the hardest of its type for her level, which she does
int amountFor(const rateItemDrop& award, const npcInfo& npc);  // count of that item, with what her attributes add
// Of the listed one, less what her attributes save: a harder one that she does in its place takes no longer.
int minutesAway(const OfferDongFu& bounty, const npcInfo& npc);
// Takes the bounty off the board and rolls its rewards, which are the caller's to pay. None: it isn't on the board, or her
// level is too low.
std::optional<cave::Goods> take(PlayerData& cave, const OfferDongFu& listed, const npcInfo& npc);

}  // namespace bounty
