/*
 * Binds the story tables to their dictionaries and picks what a place on the world map offers.
 * currentStory walks a place's stories and asks the caller's `complete` about progress, which is
 * not kept here. Its result can then go to taskLevel and taskTitle, which look up the matching
 * entry by that id.
 */
#include "config/Story.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, story> SD::story_dic;
Dict<int, story> SD::QLstory_dic;
Dict<int, eventTable> SD::eventTable_dic;
Dict<int, storyResource> SD::storyResource_Dic;
Dict<int, storySonMap> SD::storySonMap_Dic;
Dict<int, StoryPoint> SD::storyPoint_Dic;
Dict<int, juqingreward> SD::juqingreward_Dic;
Dict<int, mapFog> SD::mapFog_Dic;
Dict<int, mapRoadPoint> SD::mapRoadPoint_Dic;
Dict<int, paiZiResrource> SD::paiZiResrource_Dic;

List<Table> storyTables() {
    // story and QLstory share a row type but fill separate dictionaries; huisu is the table behind
    // storyPoint_Dic.
    return {
        table("story", SD::story_dic),
        table("QLstory", SD::QLstory_dic),
        table("eventTable", SD::eventTable_dic),
        table("storyResource", SD::storyResource_Dic),
        table("storySonMap", SD::storySonMap_Dic),
        table("huisu", SD::storyPoint_Dic),
        table("juqingreward", SD::juqingreward_Dic),
        table("mapFog", SD::mapFog_Dic, &mapFog::Init),
        table("mapRoadPoint", SD::mapRoadPoint_Dic, &mapRoadPoint::Init),
        table("paiZiResrource", SD::paiZiResrource_Dic, &paiZiResrource::Init),
    };
}

// ---- Places of the world map ----

// Entry i of a column whose entries are joined by |: it belongs to story i of gotoStoryid.
static std::string entryOf(const std::string& packed, int i) {
    const auto entries = text::split(packed, '|');
    // A column with fewer entries than gotoStoryid gives an empty text here, which the conditions
    // take as none.
    return i < entries.count() ? entries[i] : std::string();
}

static bool isNone(const std::string& ids) { return ids.empty() || ids == "0"; }

using Complete = std::function<bool(int story)>;

static int countComplete(const std::vector<std::string>& stories, const Complete& complete) {
    return int(std::count_if(stories.begin(), stories.end(), [&](auto& id) { return complete(Helper::wholeOf(id)); }));
}

// "a&b" asks for both stories, "a:b" for one of them.
static bool agrees(const std::string& ids, const Complete& complete) {
    if (isNone(ids)) return true;
    const auto all = text::split(ids, '&');
    // A single id has no & and goes on to the split by ':', where one completed story is enough.
    if (all.count() > 1) return countComplete(all, complete) == all.count();
    return countComplete(text::split(ids, ':'), complete) > 0;
}

static bool excludes(const std::string& ids, const Complete& complete) {
    return !isNone(ids) && countComplete(text::split(ids, ':'), complete) > 0;
}

int storyResource::currentStory(const Complete& complete) const {
    if (gotoStoryid.empty()) return 0;
    const auto stories = text::split(gotoStoryid, '|');
    // The order in gotoStoryid is the priority. With stories 10|11, avoid 10|0 and agree 0|10,
    // story 10 is told until it is completed, then 11. A completed story still qualifies unless
    // its own avoid entry rules it out.
    for (int i = 0; i < stories.count(); ++i)
        if (!excludes(entryOf(avoidStoryId, i), complete) && agrees(entryOf(agreeStoryId, i), complete))
            return Helper::wholeOf(stories[i]);
    return 0;
}

// A story that the list lacks counts as its first.
static int placeOf(const std::string& stories, int story) {
    return std::max(text::split(stories, '|').indexOf(std::to_string(story)), 0);
}

int storyResource::taskLevel(int story) const {
    // Without the check for 0, placeOf would fall back to the first story and give its level to a
    // place that has none to tell.
    const std::string mark = story == 0 ? "" : entryOf(tasklevel, placeOf(gotoStoryid, story));
    return mark.empty() ? 0 : Helper::wholeOf(mark);
}

// Story 0 is not told apart here and would yield the first title.
std::string storyResource::taskTitle(int story) const { return entryOf(nextpoint, placeOf(gotoStoryid, story)); }

void mapFog::Init() { storyIds = parsed("storyid", storyid, Helper::getSplitArray); }
void mapRoadPoint::Init() { StoryResrouceIDs = parsed("StoryResrouceID", StoryResrouceID, Helper::getSplitArray); }
void paiZiResrource::Init() { storyids = parsed("storyid", storyid, Helper::getSplitArray); }
