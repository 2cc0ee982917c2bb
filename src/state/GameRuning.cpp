#include "state/GameRuning.h"
#include "config/PlayerFacts.h"

GameRuning game;

// What the tables ask of the player.
[[maybe_unused]] static const bool answered = [] {
    playerFacts.lv = [] { return std::max(game.lv, 1); };  // 0 without a save, but rows begin at 1
    playerFacts.shenTongLv = [](int id) { return game.zongMenData.dicShentong.get(id, 0); };
    playerFacts.shenTongExp = [](int id) { return game.zongMenData.dicShenTongExp.get(id, 0); };
    return true;
}();
