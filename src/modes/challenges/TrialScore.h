#pragma once
#include <algorithm>
#include <cmath>

// The boss trial's score: points for the level, for each second left of twenty minutes, and for the share taken of the boss's hit
// points.

struct TrialLevel {
    const char* name;
    float base, perSecond, perShare;                   // points; perShare: for the whole boss
};
inline constexpr TrialLevel kTrialLevels[] = {{"入门", 4200, 3.5f, 5600}, {"弟子", 6000, 5, 8000}, {"长老", 9600, 8, 12800}, {"宗主", 15000, 12.5f, 20000}};

inline int trialScore(int level, float seconds, double share) {  // level: 1 to 4; seconds: that it took; share: 0 to 1
    const TrialLevel& row = kTrialLevels[level - 1];
    return int(std::nearbyint(row.base + (1200 - seconds) * row.perSecond + row.perShare * float(std::clamp(share, 0.0, 1.0))));
}

// What the ranking counts of a battle's score. A lost battle counts only what was taken of the boss: else it would be best to fall at once.
inline int countedScore(int level, int score, float seconds, bool won) {
    return won ? score : std::max(0, score - trialScore(level, seconds, 0));
}

// "Among the best N percent", as if 1000 players were ranked, or 100 in the highest band. rank: from 1; lv: the player's realm level.
inline int trialRating(int rank, int lv) { return int(std::min(99.f, std::ceil(float(rank) / (lv <= 60 ? 1000.f : 100.f) * 100))); }

inline int trialBand(int lv) { return lv <= 40 ? 1 : lv <= 60 ? 2 : 3; }  // players of one band are ranked together
