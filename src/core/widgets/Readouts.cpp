/*
 * Fills the small displays that tell a state: time left, a value before and after, an item's
 * heading, a lock and a reward. The countdown, the lock and the reward are given functions once
 * and ask them again later, so their owners needn't report changes. The other two show what they
 * were last given, until `show` is called again.
 */
#include "core/widgets/Readouts.h"
#include "config/Items.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Texts.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Prices.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/draw/art/Palette.h"

static const Registered<Countdown> countdownEntry("Countdown");
static const Registered<BeforeAfter> changeEntry("BeforeAfter");
static const Registered<DetailHead> headEntry("DetailHead");
static const Registered<Locked> lockedEntry("Locked");
static const Registered<ClaimButton> claimEntry("ClaimButton");

static constexpr int kHour = 3600, kDay = 24 * kHour;  // s

double Countdown::nextDay() {
    constexpr double kZone = 8 * kHour;
    // Shifts to UTC+8, counts whole days, adds one and shifts back: 17:00 UTC is 01:00 there, so
    // the result is 16:00 UTC on the next day, 23 hours off. Exactly at midnight it gives the
    // following one.
    return ((std::floor((Clock::utcNow() / 1000 + kZone) / kDay) + 1) * kDay - kZone) * 1000;
}

void Countdown::poll() {
    if (!end) return;
    const double now = Clock::utcNow(), ends = end();
    // Rounded up, so that 400 ms left still count as 1 s and 0 appears only when the end has come.
    const int64_t seconds = std::max<int64_t>(0, toLong(std::ceil((ends - now) / 1000)));
    set(seconds == 0 && !over.empty() ? over : text::replaced(pattern, "{}", DatetimeHelper::timeLeft(seconds)));
    // The end kept from the last poll decides, and it is replaced before the action runs, so each
    // end is told once. One that had already passed when first seen is never told.
    const double due = std::exchange(awaited, ends > now ? ends : 0);  // `ends` may already be the next one
    if (due > 0 && due <= now && overAction) overAction();
}

void BeforeAfter::show(std::string name, std::string before, std::string after) {
    const bool changes = !after.empty();
    txtName->set(std::move(name));
    txtBefore->set(std::move(before));
    txtAfter->set(Helper::getColorName(after, "#3FD39A"));
    txtAfter->object().activate(changes);
    arrow->activate(changes);
}

void BeforeAfter::show(std::string name, int64_t before, int64_t after) {
    // Compares the numbers, not the words: 1234100 and 1234900 both read "123.4万" and still show
    // the arrow.
    show(std::move(name), shortNumber(before), after == before ? "" : shortNumber(after));
}

void DetailHead::show(std::string_view icon, int quality, std::string name, std::string note, bool isArt) {
    // The clamped quality serves the tile, the band's picture and the name's colour alike, so
    // these agree.
    tile->quality = quality = clamp(quality, 1, 7);
    tile->isArt = isArt;
    object().need<Image>().setPicture("band_" + std::to_string(quality));
    imgIcon->setPicture(icon);
    txtName->set(Helper::getColorName(name, art::qualityOf(quality).light));
    txtNote->set(std::move(note));
}

void DetailHead::showItem(int item) {
    const Item& row = itemRow(item);
    show(row.icon, row.colorlevel, row.name, "拥有 " + shortNumber(Wallet::held(item)));
}

void Locked::lockedBy(std::function<std::string()> reason) {
    visibleIf([reason] { return !reason().empty(); });
    onTap([reason] { showTips(reason()); });
    txtReason->shows(reason);
}

void ClaimButton::claims(std::function<Claim()> state, std::function<void()> claim) {
    stamp->visibleIf([state] { return state() == Claim::Claimed; });
    btnClaim->visibleIf([this, state] {                // asked each frame, so the label is kept up here, too
        btnClaim->label = state() == Claim::Ready ? ready : notYet;
        return state() != Claim::Claimed;
    });
    btnClaim->pressableIf([state] { return state() == Claim::Ready; });
    // Asks again at the tap, as the state may have changed since the button was last made
    // pressable.
    btnClaim->onTap([state, claim] { if (state() == Claim::Ready) claim(); });
}
