#include "core/widgets/Dialogs.h"
#include "player/Player.h"
#include "player/Riches.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"

// The sect's share of `rich`, and commands for disciples.

namespace {

void addFellow(int lv, int haogan) {   // haogan: favour, below 0 an enemy
    const Shared<npcInfo> one = npcCtrl::createNpc(lv, 0);
    one->haogan = haogan;
    one->zongmen = std::max(game.zongMenData.zmid, 1); // the player's; the first, while he has none
}

// From the closest friend to an enemy, and the special one; none of them is chosen to fight at his side.
const Riches fellows("disciples", [] {
    if (!game.NPCData.listNpc.empty()) return;
    for (const auto& [lv, haogan] : {std::pair(64, 21000), {45, 8000}, {25, 2000}, {15, 700}, {6, 30}, {35, -300}}) addFellow(lv, haogan);
    npcCtrl::createSpecNpc(1, npcCtrl::NPC_YUREN);
});

std::string disciples(const List<std::string>& words) {
    for (int i = 0; i < Player::whole(words[0]); ++i) addFellow(game.lv, 0);
    return {};
}

std::string card(const List<std::string>& words) {
    const int id = Player::whole(words[0]);
    const Shared<npcInfo> one = npcCtrl::getNpc(id) ? npcCtrl::getNpc(id) : npcCtrl::getDongFuNpcInfo(id);
    if (!one) throw Failure("there is no disciple " + words[0]);
    showNpcInfo(one, Object::findInScene("Canvas/uiPre"));
    Player::frame();
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("disciples COUNT", 1, 1, disciples);
    Player::add("card DISCIPLE", 1, 1, card);
    return true;
}();

}  // namespace
