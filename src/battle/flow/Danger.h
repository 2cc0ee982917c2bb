#pragma once
#include <cmath>
#include <algorithm>

// How much stronger the enemies of the room dungeon are at a danger level, from 1.
namespace Danger {

constexpr int kHitPoints[] = {100, 360, 750, 1500, 2300, 3100, 3900, 4700, 5500, 6300};  // percent more
constexpr int kDamage[] = {100, 105, 110, 115, 120, 125, 130, 135, 140, 145};

inline double factor(const int (&more)[10], int level) { return 1 + more[std::clamp(level, 1, 10) - 1] / 100.0; }
inline double hitPoints(int level) { return factor(kHitPoints, level); }
inline double damage(int level) { return factor(kDamage, level); }

// In its form with a map of points danger has no end. Beyond kMost hit points would be no numbers any more.
inline double onMap(int level) {
    constexpr int kMost = 4000;
    if (level <= 0) return 1;
    return level < 50 ? level + 1 + 0.05 * level * level : 176 * std::pow(1.15, std::min(level, kMost) - 50);
}

}  // namespace Danger
