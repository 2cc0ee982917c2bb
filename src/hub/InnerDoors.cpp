#include "hub/InnerDoors.h"
#include "state/Counters.h"
#include "state/service/StageRules.h"
#include <algorithm>
#include <iterator>

// Its end takes the record away, the count of visits stays.
template <int chapter, int visits>
static bool isChapterBegun() { return game.dicChapterData.has(chapter) || getTotalDoNum(game, visits) > 0; }

static bool isWorldBegun() { return !game.danyaoSys.storyCompleteDic.empty() || !game.danyaoSys.curLightPaiZiDic.empty(); }

static constexpr std::string_view kTale = "medal:gold:img_item_icon_91009";

static constexpr InnerDoor kDoors[] = {
    {"btnChapter1", 6, kTale, "石药村旧事", "在历练的地图上，走一遍村中旧事", 1, isChapterBegun<1, DayCounter::VillageVisits>},
    {"btnChapter2", 16, kTale, "南山旧日", "在历练的地图上，走一遍山中旧日", 2, isChapterBegun<2, DayCounter::MountainVisits>},
    {"btnStory", 20, kTale, "剧情", "在历练的地图上，读一段往事", 0, isWorldBegun},
    {"btnZhenLinDiGong", 6, "medal:gold:img_item_icon_91006", "真灵地宫", "在历练的地图上，金丹期起可入内寻宝"},
    {"herbs", 14, "medal:gold:img_item_icon_55002", "百草谷", "在秘境之中，避开毒瘴采撷灵草"},
};

bool InnerDoor::isOpen() const { return isCleared(game, cleared); }
bool InnerDoor::waits() const { return isBegun && isOpen() && !isBegun(); }

const InnerDoor* innerDoor(std::string_view button) {
    const auto found = std::ranges::find(kDoors, button, &InnerDoor::button);
    return found == std::end(kDoors) ? nullptr : found;
}

bool storyWaits(int firstPage, int lastPage) {
    return std::ranges::any_of(kDoors, [=](const InnerDoor& door) { return door.page >= firstPage && door.page <= lastPage && door.waits(); });
}
