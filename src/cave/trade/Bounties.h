#pragma once
#include "cave/rules/CaveRules.h"

struct npcInfo;

// The rules of the bounty board. They change the cave's record and do not save it.
namespace bounty {

constexpr int kADay = 5;

bool renew(PlayerData& cave);                          // on a new day the easiest of each type is put up; false: today's stand
const OfferDongFu& upgraded(const OfferDongFu& listed, const npcInfo& npc);  // the hardest of its type that she is fit for
int amountFor(const rateItemDrop& award, const npcInfo& npc);
int minutesAway(const OfferDongFu& bounty, const npcInfo& npc);
// Takes it off the board and rolls its rewards, which are the caller's to pay. None: it is not on offer.
std::optional<cave::Goods> take(PlayerData& cave, const OfferDongFu& listed, const npcInfo& npc);

}  // namespace bounty
