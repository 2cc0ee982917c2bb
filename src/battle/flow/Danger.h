#pragma once
#include "sect/disciples/npcCtrl.h"
#include <cmath>

// How much stronger the enemies of the room dungeon are at a danger level, from 1.
namespace Danger {

inline double factor(const std::array<float, 10>& percentMore, int level) { return 1 + double(percentMore[size_t(std::clamp(level, 1, 10) - 1)]) / 100; }
inline double hitPoints(int level) { return factor(npcCtrl::EnemyHPAtton, level); }
inline double damage(int level) { return factor(npcCtrl::EnemyHateAtton, level); }

// In its form with a map of points danger has no end. Beyond kMost hit points would be no numbers any more.
inline double onMap(int level) {
    constexpr int kMost = 4000;
    if (level <= 0) return 1;
    return level < 50 ? level + 1 + 0.05 * level * level : 176 * std::pow(1.15, std::min(level, kMost) - 50);
}

}  // namespace Danger
