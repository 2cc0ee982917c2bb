#include "Calendar.h"
#include "Call.h"

// The points that copies cost; they come back with time.

namespace {

constexpr int kMostCopyPoints = 100, kCopyCost = 50, kSecondsForCopyPoint = 360;

int copyPoints(const Account& player) {
    const int64_t gained = std::max<int64_t>(0, now() - player.copyTime) / kSecondsForCopyPoint;
    return int(std::min<int64_t>(kMostCopyPoints, player.copyPoints + gained));
}

std::string copyInfo(Call& call) { return std::to_string(copyPoints(call.player())) + "|0"; }

// The points that have come back since the player's tap are taken off the price: so a late call finds enough, though that of a
// later fight was faster.
std::string payCopy(Call& call) {
    const int64_t sinceTap = call.made() ? std::max<int64_t>(0, now() - call.made()) : 0;
    const int cost = int(std::max<int64_t>(0, kCopyCost - sinceTap / kSecondsForCopyPoint)), points = copyPoints(call.player());
    if (points < cost) refuse("not_enough");
    Account& player = call.changed();
    // What has passed of the next point's time is kept.
    player.copyTime = points == kMostCopyPoints ? now() : now() - (now() - player.copyTime) % kSecondsForCopyPoint;
    player.copyPoints = points - cost;
    return "success";
}

const Endpoints endpoints{
    {"/copy/copyInfo.php", "", copyInfo},
    {"/copy/costJitui.php", "", payCopy},
};

}  // namespace
