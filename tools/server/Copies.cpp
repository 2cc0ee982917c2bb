#include "Calendar.h"
#include "Call.h"

// A player's essence, which won layers of dungeons cost. It comes back with time.

namespace {

constexpr int kMostCopyPoints = 100, kSecondsForCopyPoint = 360;
constexpr int kCopyCost = 50;          // of a layer; the game shows the same price (kEssence in modes/dungeon/Dungeon.h)

// A moment later than now is of a clock that ran ahead: everything has come back since.
int64_t lastPaid(const Account& player) { return player.copyTime > now() ? 0 : player.copyTime; }

int copyPoints(const Account& player, int64_t at = now()) {
    const int64_t gained = std::max<int64_t>(0, at - lastPaid(player)) / kSecondsForCopyPoint;
    return int(std::min<int64_t>(kMostCopyPoints, player.copyPoints + gained));
}

// "points|fruits", read by readPoints. This server gives no such fruits (洗炼果), which the game only shows.
std::string copyInfo(Call& call) { return std::to_string(copyPoints(call.player())) + "|0"; }

// The player has paid at his tap, and what comes back from then on is his. Where a later fight's call was faster, he may have been counted
// as full until then, so that nothing could come back: the points of the time between the two taps are taken off the price.
// Whether he was full is no longer known, so that is done in any case: at worst he pays too little.
std::string payCopy(Call& call) {
    Account& player = call.changed();
    player.copyTime = lastPaid(player);
    const int64_t tap = call.made() ? std::min(call.made(), now()) : now(), paid = std::max(tap, player.copyTime);
    const int cost = int(std::max<int64_t>(0, kCopyCost - (paid - tap) / kSecondsForCopyPoint)), points = copyPoints(player, paid);
    // What has passed of the next point's time is kept.
    player.copyTime = points == kMostCopyPoints ? paid : paid - (paid - player.copyTime) % kSecondsForCopyPoint;
    player.copyPoints = points - cost;
    if (copyPoints(player) < 0) refuse("not_enough");
    return "success";
}

const Endpoints endpoints{
    {"/copy/copyInfo.php", "", copyInfo},
    {"/copy/costJitui.php", "", payCopy},
};

}  // namespace
