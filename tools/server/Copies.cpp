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

std::string payCopy(Call& call) {
    if (call.made() && dayOf(call.made()) < dayOf(now()) - 1) return "success";  // what a fight of days ago cost has come back since
    const int points = copyPoints(call.player());
    if (points < kCopyCost) refuse("not_enough");
    Account& player = call.changed();
    // What has passed of the next point's time is kept.
    player.copyTime = points == kMostCopyPoints ? now() : now() - (now() - player.copyTime) % kSecondsForCopyPoint;
    player.copyPoints = points - kCopyCost;
    return "success";
}

const Endpoints endpoints{
    {"/copy/copyInfo.php", "", copyInfo},
    {"/copy/costJitui.php", "", onItsDay<payCopy>},
};

}  // namespace
