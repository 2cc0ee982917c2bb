/*
 * Plays the world map's stories through from a beginning player, down each answer that is open to
 * him, and gathers as faults the dead ends, endless talks and misplaced goods it meets. Two
 * methods call each other: goOn picks the story that waits on the map, and follow plays its lines
 * until the talk ends and goOn has to pick again. What is complete belongs to one branch of play,
 * while the lines shown and the stories ever completed gather over all branches. Only after the
 * whole play can run tell what none of them reached.
 */
#include "player/check/WorldCheck.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Stages.h"
#include "config/Story.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "story/world/Journey.h"
#include <set>

namespace {

// Both ends count. Lines outside are played as well when a jump leads there, but aren't missed
// when none does.
constexpr int kFirstLine = 7100000, kLastLine = 7199999;  // the world map's share of the table story
constexpr int kBegun = 1234567;        // no story, but complete for every player (core/widgets/storyCtrl.cpp)

using Stories = std::set<int>;

// False for an empty list: a fog without stories counts as left.
bool anyOf(const List<int>& stories, const Stories& among) {
    return std::ranges::any_of(stories, [&](int id) { return among.contains(id); });
}

class WorldCheck {
public:
    List<std::string> run() {
        goOn({kBegun}, kBegun, {});
        for (const int id : SD::story_dic.keys())
            if (id >= kFirstLine && id <= kLastLine && !shown.contains(id)) tell(id, "can't be reached");
        // One branch that completes one of the stories is enough, so this asks everComplete and
        // not the end of a single play.
        for (const auto& [id, node] : SD::storyPoint_Dic)
            if (!node.endstory.empty() && !anyOf(Helper::getSplitArray(node.endstory), everComplete))
                faults.add("the world map: no play lights " + node.storyPoint);
        return faults;
    }

private:
    // Many branches pass the same line, so a fault already told is dropped.
    void tell(int line, const std::string& fault) {
        const std::string told = "the world map, line " + std::to_string(line) + ": " + fault;
        if (!faults.contains(told)) faults.add(told);
    }

    static bool givesMoreThanHerbs(const story& line) {
        const List<ItemInfo> goods = line.giveitem.empty() ? List<ItemInfo>() : Helper::AnalyzeReward(line.giveitem);
        return std::ranges::any_of(goods, [](const ItemInfo& one) { return SD::Item_Dic.at(one.itemId).type != ItemKind::Ingredient; });
    }

    // The order of the tables decides: the first road whose story is complete, and at each of its
    // points the signposts before the point itself. 0: nothing waits.
    static int waitingStory(const Stories& complete) {
        for (const auto& [id, road] : SD::mapRoadPoint_Dic) {
            if (!complete.contains(road.storyid)) continue;
            for (const int point : road.StoryResrouceIDs) {
                List<int> places = signpostsOf(point);
                places.add(point);
                for (const int place : places)
                    if (const int story = SD::storyResource_Dic.at(place).currentStory([&](int id) { return complete.contains(id); })) return story;
            }
        }
        return 0;
    }

    // After a talk that ended with lastLine: the first story that waits at a place in sight, also one beside the main road. So nobody is
    // tried who leaves those out: a main story must not need them. `told` holds the lines since one
    // last completed a story.
    void goOn(const Stories& complete, int lastLine, const Stories& told) {
        const int story = waitingStory(complete);
        // Nothing was completed since this story was last played, so the map would offer it again
        // for ever.
        if (told.contains(story)) return tell(story, "its story is never complete");
        if (story != 0) return follow(lastLine, story, complete, told);
        for (const auto& [id, fog] : SD::mapFog_Dic)
            if (fog.defaultShow == 1 && !anyOf(fog.storyIds, complete)) return tell(lastLine, "after it no story waits, and fog is left");
    }

    // Plays the line `id`, to which the line `from` has led, and then all that can come after it.
    void follow(int from, int id, Stories complete, Stories told) {
        const story* line = SD::story_dic.find(id);
        // Blames the line that led here, as it holds the wrong number.
        if (!line) return tell(from, "no line " + std::to_string(id));
        if (!told.insert(id).second) return tell(id, "the talk never ends");
        shown.insert(id);
        if (line->saveToDB == 1 && !line->giveitem.empty()) tell(id, "a game that ends here loses its goods: let the line before give them");
        if (givesMoreThanHerbs(*line) && line->useitem.empty()) tell(id, "its goods come for nothing each time the stories are read anew: only herbs may");
        // Clearing drops this line too. A talk that jumps back to it passes once more, finds it
        // already complete, clears nothing, and is caught the third time.
        if (line->saveToDB == 1 && complete.insert(id).second) everComplete.insert(id), told.clear();
        // Comes before the jumps: an answer that needs a story forgotten here isn't open any more.
        for (const int forgotten : Helper::getSplitArray(line->deletestoryid)) complete.erase(forgotten);
        for (const Jump& jump : jumpsOf(*line, complete)) {
            // Each answer gets its own copy, or what one completes would open ways for the next.
            Stories after = complete;
            if (jump.completes > 0) after.insert(jump.completes), everComplete.insert(jump.completes);
            if (jump.next > 0) follow(id, jump.next, after, told);
            else goOn(after, id, told);
        }
    }

    struct Jump {
        int next;              // 0 ends the talk
        int completes = 0;     // a story that the answer completes
    };
    // With "0|7100012", option 1 gives 7100012; option 2, which has no entry, gives 0, as does one
    // that is no number.
    static int entryOf(const std::string& column, int option) {
        const List<std::string> entries = text::split(column, '|');
        return option < entries.count() ? int(text::whole(entries[option]).value_or(0)) : 0;
    }
    static List<Jump> jumpsOf(const story& line, const Stories& complete) {
        if (line.select.empty()) {
            // A fight counts as won, and only where the line names no next one itself.
            const stage* battle = line.nextid < 1 && line.fight == 1 ? SD::stage_Dic.find(line.fightStage) : nullptr;
            return {{battle ? battle->successStory : line.nextid}};
        }
        List<Jump> jumps;
        for (int i = 0; i < text::split(line.select, '|').count(); ++i)
            if (const int needed = entryOf(line.npcNextneed, i); needed == 0 || complete.contains(needed))
                jumps.add({entryOf(line.npcnextid, i), entryOf(line.insertStroyID, i)});
        return jumps;
    }

    // These only grow, whatever a branch forgets.
    Stories shown, everComplete;
    List<std::string> faults;
};

}  // namespace

List<std::string> faultsOfWorldMap() { return WorldCheck().run(); }
