#include "core/widgets/storyCtrl.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

// The story id that a column ("id|id") gives for an option; 0 when the column is empty.
static int entryOf(const std::string& column, int index) {
    return column.empty() ? 0 : Helper::wholeOf(text::split(column, '|')[index]);
}

static Dict<int, int>& completed() {
    constexpr int kBegun = 1234567;                    // put in as the set is first used; no story has this id
    auto& stories = game.danyaoSys.storyCompleteDic;
    if (!stories) {
        stories.set(kBegun, 1);
        SaveDanYaoSystem();
    }
    return stories;
}

void storyCtrl::insertStory(int storyId) {
    completed().set(storyId, 1);
    auto& lit = game.danyaoSys.curLightPaiZiDic;
    if (!lit) lit.set(1, 1);                           // the first point is always lit
    for (const auto& [id, point] : SD::storyPoint_Dic)
        if (!lit.has(id) && !point.endstory.empty() && Helper::getSplitArray(point.endstory).contains(storyId)) lit.set(id, 1);
    SaveDanYaoSystem();
}

bool storyCtrl::hasCompleteStory(int storyId) { return completed().has(storyId); }
void storyCtrl::deleteStory(int storyId) { game.danyaoSys.storyCompleteDic.remove(storyId); }
void storyCtrl::deleteStroyIds(const story& row) {
    for (const int id : Helper::getSplitArray(row.deletestoryid)) deleteStory(id);
}

int storyCtrl::gotoStoryId(int resourceId) { return SD::storyResource_Dic.at(resourceId).currentStory(hasCompleteStory); }

bool storyCtrl::canShowNpcNextId(const story& row, int index) {
    const int needed = entryOf(row.npcNextneed, index);
    return needed == 0 || hasCompleteStory(needed);
}

void storyCtrl::insertStroyIdWhenSelectNpcNextId(const story& row, int index) {
    const int id = entryOf(row.insertStroyID, index);
    if (id != 0 && !hasCompleteStory(id)) insertStory(id);
}
