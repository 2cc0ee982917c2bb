/*
 * Holds the table of doors and answers questions on it: whether one is open, which are to be told
 * at a level, and whether an open story still waits to be begun. Opening goes by the cleared stage
 * alone; the realm only picks what doorsOf() lists. The table is constant, so pointers and names
 * taken from it stay valid, while progress is read from `game` at each call.
 */
#include "hub/InnerDoors.h"
#include "state/Counters.h"
#include "state/service/StageRules.h"
#include <algorithm>
#include <iterator>

// A chapter's record goes when it ends; the count of visits stays.
template <int chapter, int visits>
static bool isChapterBegun() { return game.dicChapterData.has(chapter) || getTotalDoNum(game, visits) > 0; }

// A story was read to the end, or a token lit. Who began all anew keeps the first token.
static bool isWorldBegun() { return !game.danyaoSys.storyCompleteDic.empty() || !game.danyaoSys.curLightPaiZiDic.empty(); }

static constexpr std::string_view kTale = "medal:gold:img_item_icon_91009";

static constexpr InnerDoor kDoors[] = {
    {"btnChapter1", 6, kTale, "石药村旧事", "在历练的地图上，走一遍村中旧事", 0, 1, isChapterBegun<1, DayCounter::VillageVisits>},
    {"btnChapter2", 16, kTale, "南山旧日", "在历练的地图上，走一遍山中旧日", 0, 2, isChapterBegun<2, DayCounter::MountainVisits>},
    {"btnStory", 20, kTale, "剧情", "在历练的地图上，读一段往事", 0, 0, isWorldBegun},
    {"btnZhenLinDiGong", 6, "medal:gold:img_item_icon_91006", "真灵地宫", "在历练的地图上，金丹期起可入内寻宝", 21},
    {"herbs", 14, "medal:gold:img_item_icon_55002", "百草谷", "在秘境之中，避开毒瘴采撷灵草"},
    {"btnFuFa", 5, "btn_zongmen_qifutan", "祈符坛", "在宗门里制符，佩上便在战中发动", 21},
    {"btnJiuJie", 5, "btn_zongmen_jiujiemijing", "九界秘境", "在宗门里斗九界树妖，按伤害上榜得瓦片", 21},
    {"tower", 2, "place_tower", "造化塔", "在秘境之中，逐层破塔，夺取装备", 31},
    {"btnLianQi", 5, "img_zongmen_lianqige", "炼器阁", "在宗门里，以碎片合成本命飞剑", 41},
    {"dragonChart", 0, "medal:gold:img_guanxing_big_2", "青龙星图", "在观星之中，第四幅星图可以点亮", 41},
    {"innerPalace", 6, "medal:gold:img_item_icon_91006", "内宫", "真灵地宫更深一重，药材更好", 41},
    {"deepMarsh", 14, "medal:gold:img_item_icon_55002", "雾泽深处", "百草谷的新地，探明甲壳花圃便可前往", 41},
    {"btnNeiGuan", 0, "medal:dusk:meditation", "归真", "在修炼中内观经脉，经验随时间增长，逐窍添属性", 51},
    {"btnShenHuoLianQi", 5, "btn_zongmen_shenhuolianqi_1", "神火炼器", "在宗门里，以残片重铸神通与心法", 61},
};

bool InnerDoor::isOpen() const { return isCleared(game, cleared); }
// Doors without isBegun aren't stories and never wait; the null check has to come before the call.
bool InnerDoor::waits() const { return isBegun && isOpen() && !isBegun(); }

const InnerDoor* innerDoor(std::string_view button) {
    const auto found = std::ranges::find(kDoors, button, &InnerDoor::button);
    return found == std::end(kDoors) ? nullptr : found;
}

List<std::string_view> doorsOf(int realm) {
    List<std::string_view> names;
    // For realm 41 with stages 6 and 14 not cleared, innerPalace and deepMarsh are left out,
    // though their realm fits.
    for (const InnerDoor& door : kDoors)
        if (door.realm == realm && door.isOpen()) names.add(door.button);
    return names;
}

bool storyWaits(int firstPage, int lastPage) {
    // Both ends count. Page 0 also matches doors that aren't on the map, but these have no
    // isBegun, so only btnStory can wait there.
    return std::ranges::any_of(kDoors, [=](const InnerDoor& door) { return door.page >= firstPage && door.page <= lastPage && door.waits(); });
}
