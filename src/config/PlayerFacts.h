#pragma once
#include <functional>

// What table rows ask of the running game. The player's state and the battle put their answers here; until they do, a
// player of level 1 stands outside a battle.
struct PlayerFacts {
    std::function<int()> lv = [] { return 1; };                          // player's level, 1 to 81
    std::function<int(int id)> shenTongLv = [](int) { return 0; };       // level of a divine ability; 0: not learnt
    std::function<int(int id)> shenTongExp = [](int) { return 0; };      // its experience
    std::function<bool()> inBattle = [] { return false; };
    std::function<float(int skill)> skillBonus = [](int) { return 0; };  // percent that the hero adds to this skill's damage
    std::function<float()> attack = [] { return 1; };                    // the hero's attack
    std::function<int(int buff)> buffs = [](int) { return 0; };          // stacks on the hero
};
inline PlayerFacts playerFacts;
