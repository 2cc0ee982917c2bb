#pragma once
#include "engine/base/Basics.h"
#include <array>
#include <cmath>

class FightCtrl;

// How much stronger the enemies of the room dungeon are at a danger level, from 1 to 10.
namespace Danger {

// Percent added to an enemy's hit points and damage, by the level: the first level doubles both.
constexpr std::array<float, 10> EnemyHPAtton{100, 360, 750, 1500, 2300, 3100, 3900, 4700, 5500, 6300};
constexpr std::array<float, 10> EnemyHateAtton{100, 105, 110, 115, 120, 125, 130, 135, 140, 145};

// What one of the two tables says for a level.
constexpr float at(const std::array<float, 10>& percentMore, int level) { return percentMore[size_t(std::clamp(level, 1, 10) - 1)]; }
// What hit points and damage are multiplied by.
inline double hitPoints(int level) { return 1 + double(at(EnemyHPAtton, level)) / 100; }
inline double damage(int level) { return 1 + double(at(EnemyHateAtton, level)) / 100; }

// On the endless map one factor raises hit points and damage, and danger has no highest level. From level 50 on it grows by 15 percent
// a level, from the 176 that the first formula reaches there. Beyond kMost, hit points would be too large for a number.
inline double onMap(int level) {
    constexpr int kMost = 4000;
    if (level <= 0) return 1;
    return level < 50 ? level + 1 + 0.05 * level * level : 176 * std::pow(1.15, std::min(level, kMost) - 50);
}

// How fast the danger level rises in a run, in percent: some finds in the bag slow it, others speed it up.
int pace(const FightCtrl& run);

}  // namespace Danger
