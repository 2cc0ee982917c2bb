#pragma once
#include "cave/rules/CaveRules.h"

// Fishing with rod and net. These rules change the cave's record and do not save it. `place` and `net` are ids of their
// tables, `bait` is an item.
namespace cave {

constexpr int kNetItems = 240100;                      // a net's item is this plus its id

int catchesToUnlock(int place);                        // fish of any kind to catch before one can fish there
bool holdsRod(const PlayerData& cave, const rods& rod);
bool isBait(int item);
List<int> baitsIn(const PlayerData& cave);             // items in the store
List<const fishs*> fishOf(const fishPool& place);      // all that bite there by day or by night, each once
const fishs* drawFish(const fishPool& place, bool night, int bait);  // null: none takes this bait
int secondsToBite(int bait);

// The struggle of a hooked fish against the player's rod. The fish is calm and in a frenzy by turns.
class Struggle {
public:
    enum class Outcome : uint8_t { Open, Caught, LineBroke, Escaped };

    Struggle(const fishs& fish, const rods& rod);
    Outcome advance(float seconds, bool pulling);      // Open: it goes on

    const fishs& fs;
    const rods& rod;
    float distance;                                    // of the fish: 0 caught, 1 escaped
    float strain = 0;                                  // the line breaks at 1
    bool kuangbao = false;                             // the fish is in a frenzy
    int warnings = 0;                                  // 1, 2, 3: about 1 s, 0.5 s, 0.1 s before the next frenzy

private:
    List<float> timeline;                              // lengths in seconds: calm, frenzy, calm...; then anew
    float flytimes = 0;                                // seconds into the timeline
};

void landFish(PlayerData& cave, const fishs& fish);    // uses up one of the chosen bait
void loseFish(PlayerData& cave);                       // uses one up with a chance of one half
Goods castNet(PlayerData& cave, int net);              // uses up a net; what it caught, or nothing without such a net
bool canClaim(const PlayerData& cave, const fishQuest& quest);
std::string claimQuest(PlayerData& cave, const fishQuest& quest);  // the refusal; empty: the reward was granted

}  // namespace cave
