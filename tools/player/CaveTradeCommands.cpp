/*
 * Registers script commands that change the cave and values that read it back, all as a side
 * effect of initialising one constant. Commands act on the live model or the open screen and
 * answer with an empty string; those that look for a building or a list row throw Failure when
 * none serves. Picking needs a list that is already open.
 */
#include "cave/map/script_npc.h"
#include "config/Items.h"
#include "core/widgets/ItemTile.h"
#include "player/CaveHands.h"
#include "player/Player.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include <algorithm>

// Commands for the cave's residents, buildings and research.

namespace {

[[maybe_unused]] const bool known = [] {
    // For all cultivators. The arts are what one of them can leave to another as a legacy (cave/trade/Legacies.h).
    Player::add("residentLevel LEVEL", 1, 1, [](const auto& words) {
        for (const auto& npc : model().NpcTempList)
            if (npc->npcAttribute->NpcType == cave::kCultivator) {
                npcInfo& cultivator = *npc->disciple();
                cultivator.lv = Player::whole(words[0]);
                constexpr int kPlainRoot = 11;           // element 1, lowest grade
                npcCtrl::randOneShentong(kPlainRoot, cultivator);
                npcCtrl::randOneXinFa(kPlainRoot, cultivator), npcCtrl::randOneXinFa(kPlainRoot, cultivator);
            }
        // One save after the loop covers all the cultivators changed.
        saveNpcData(true);
        return "";
    });
    Player::add("visit ROW", 1, 1, [](const auto& words) {
        // Loops over a copy, so that opening a building may alter the original list. Opening is
        // tested last: an unfinished building is skipped, and one that won't open leaves the next
        // of that row to be tried.
        for (const auto& building : List(model().BuildTempList))
            if (building->buildId == Player::whole(words[0]) && building->finished() && hands::open(*building)) return "";
        throw Failure("no finished building of that row can be opened");
    });
    Player::add("pick ITEM", 1, 1, [](const auto& words) {
        const int item = Player::whole(words[0]);
        if (!hands::tapRow("uiPre/list", itemRow(item).name)) throw Failure("the open list does not hold that item");
        return "";
    });
    Player::add("studied NODE", 1, 1, [](const auto& words) { return model().data.techTreeStudyDic.set(SD::techTreeDic.at(Player::whole(words[0])).id, 1), ""; });
    // Counts residents of every type, not cultivators alone.
    Player::value("caveAway", [] { return std::to_string(std::ranges::count_if(model().NpcTempList, [](const auto& one) { return one->isAway(); })); });
    Player::value("caveLegacies", [] { return std::to_string(game.NPCData.listAllDdcc.count()); });
    return true;
}();

}  // namespace
