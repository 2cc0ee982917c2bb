/*
 * Remembers in the player's prefs which fee is still to be taken, and takes it once the deed is
 * confirmed. Settling clears the note before it charges, so a second call finds nothing to settle.
 */
#include "guild/GuildFees.h"
#include "core/pure/Helper.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

namespace guild {

constexpr char kFounding[] = "guildFoundingAsked", kDonating[] = "guildDonationAsked";  // the guild's name; the day

// He may have spent some of it while he waited.
static void charge(const Cost& fee) {
    const auto [item, count] = fee.parts.front();
    // With 30000 due and 12000 owned it takes 12000.
    if (Wallet::pay(Cost(item, std::min(count, Wallet::owned(item))))) saveData();
}

void noteFounding(const std::string& name) { myPlayerPrefs::SetString(kFounding, name); }

void settleFounding(const std::string& name) {
    if (name.empty() || myPlayerPrefs::GetString(kFounding) != name) return;
    noteFounding("");
    charge(kFoundingFee);
}

void noteDonation(bool asked) { myPlayerPrefs::SetString(kDonating, asked ? DatetimeHelper::getUCTNowDay() : ""); }
// A note from an earlier day isn't open any more, but settleDonation still accepts it, as it asks
// only whether there is a note.
bool isDonationOpen() { return myPlayerPrefs::GetString(kDonating) == DatetimeHelper::getUCTNowDay(); }

bool settleDonation(const std::string& goods) {
    if (myPlayerPrefs::GetString(kDonating).empty()) return false;
    noteDonation(false);
    for (const auto& [id, count] : Helper::AnalyzeReward(goods)) addItem(id, count, false);
    charge(kDonation);
    return true;
}

}  // namespace guild
