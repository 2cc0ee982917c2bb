/*
 * Keeps a cave's daily board of bounties and works out what a cultivator earns from one. renew()
 * fills the board and resets the day's allowance. take() spends from both, then rolls the awards
 * of the row that upgraded() picks, with amountFor() sizing each one won.
 */
#include "cave/trade/Bounties.h"
#include "core/pure/Global.h"
#include "sect/disciples/Life.h"
#include "state/Player.h"

namespace bounty {

bool renew(PlayerData& cave) {
    // Only dates are compared, so a clock set back to an earlier day renews nothing either.
    if (cave.OfferCreateTime.date >= LocalTime::today().date) return false;
    cave.OfferIdToday.clear();
    cave.OfferLeftNumToday = kADay, cave.OfferCreateTime = LocalTime::now();
    for (int type = 1; type <= kADay; ++type) {
        const OfferDongFu* easiest = nullptr;
        for (const auto& [id, row] : SD::OfferDic)
            if (row.Type == type && (!easiest || row.RequireNpcRank < easiest->RequireNpcRank)) easiest = &row;
        if (easiest) cave.OfferIdToday.add(easiest->Id);
    }
    return true;
}

const OfferDongFu& upgraded(const OfferDongFu& listed, const npcInfo& npc) {
    const OfferDongFu* best = nullptr;
    for (const auto& [id, row] : SD::OfferDic)
        if (row.Type == listed.Type && row.RequireNpcRank <= npc.lv && (!best || row.RequireNpcRank > best->RequireNpcRank)) best = &row;
    return best ? *best : listed;
}

int amountFor(const rateItemDrop& award, const npcInfo& npc) {
    constexpr int kRicherBounties = 118, kExtraFateItems = 185;  // attributes: percent, pieces
    // With the attribute at 50, an award of 4 becomes 1.5 * 4 = 6; the extra pieces below are
    // added afterwards, unscaled.
    const int amount = toInt((float(GetNpcAttrValue(npc, kRicherBounties)) / 100 + 1) * float(award.itemNum));
    return amount + (award.itemId == disciple::kFateItem ? GetNpcAttrValue(npc, kExtraFateItems) : 0);
}

int minutesAway(const OfferDongFu& bounty, const npcInfo& npc) {
    constexpr int kShorterBounties = 126;              // attribute, percent
    return toInt(float(bounty.RequireTime) * (1 - float(GetNpcAttrValue(npc, kShorterBounties)) / 100));
}

std::optional<cave::Goods> take(PlayerData& cave, const OfferDongFu& listed, const npcInfo& npc) {
    // remove() stands last because it changes the board: a refusal over the allowance or her level
    // leaves the bounty up.
    if (cave.OfferLeftNumToday < 1 || npc.lv < listed.RequireNpcRank || !cave.OfferIdToday.remove(listed.Id)) return {};
    --cave.OfferLeftNumToday;
    cave::Goods won;
    for (const rateItemDrop& award : upgraded(listed, npc).AwardList)
        if (award.itemRate > 99 || Global::byChance(award.itemRate)) won[award.itemId] += amountFor(award, npc);
    return won;
}

}  // namespace bounty
