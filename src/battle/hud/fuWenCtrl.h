#pragma once
#include <string>

// Runes that a won stage drops. A rune drawn from a pool, or held already, leaves it until the game is started anew.
namespace fuWenCtrl {
constexpr int kFirstStage = 10;            // that drops runes
std::string getDropFuWen(int stageId);     // "id,id"; empty or "0": none
int randFuWen(int poolId);                 // from this pool, else from the next that has one; 0: none has
int randFuWenInside(int poolId);           // from this pool alone; 0: none is left
}  // namespace fuWenCtrl
