/*
 * Adds commands and printable values by which a script sets up and inspects the cave. The lambda
 * behind `known` registers them during static initialisation, so nothing has to call this code.
 */
#include "cave/map/script_npc.h"
#include "play/Player.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include <algorithm>

namespace {

[[maybe_unused]] const bool known = [] {
    // Changes every resident of the cultivator kind and leaves the others alone; with none there,
    // it does nothing and reports no failure. A fraction in LEVEL is cut off.
    Player::add("residentLevel LEVEL", 1, 1, [](const auto& words) {
        for (const auto& npc : model().NpcTempList)
            if (npc->npcAttribute->NpcType == cave::kCultivator) {
                npcInfo& cultivator = *npc->disciple();
                cultivator.lv = int(Player::number(words[0]));
                npcCtrl::randOneShentong(11, cultivator), npcCtrl::randOneXinFa(11, cultivator), npcCtrl::randOneXinFa(11, cultivator);
            }
        return "";
    });
    Player::add("studied NODE", 1, 1, [](const auto& words) { return model().data.techTreeStudyDic.set(int(Player::number(words[0])), 1), ""; });
    // Counts the residents that are away at the moment of printing.
    Player::value("caveAway", [] { return std::to_string(std::ranges::count_if(model().NpcTempList, [](const auto& one) { return one->isAway(); })); });
    Player::value("caveSeeds", [] { return std::to_string(model().stock(200011)); });
    Player::value("caveLegacies", [] { return std::to_string(game.NPCData.listAllDdcc.count()); });
    return true;
}();

}  // namespace
