#pragma once
#include "cave/rules/CaveRules.h"

// Fishing with rod and net. These rules change the cave's record and do not save it.
namespace cave {

constexpr int kNetItems = 240100;                      // plus the net's id

int catchesToUnlock(int place);
bool holdsRod(const PlayerData& cave, const rods& rod);
bool isBait(int item);
List<int> baitsIn(const PlayerData& cave);
List<const fishs*> fishOf(const fishPool& place);      // by day or night, each once
const fishs* drawFish(const fishPool& place, bool night, int bait);  // null: none takes this bait
int secondsToBite(int bait);

// A hooked fish against a rod.
class Struggle {
public:
    enum class Outcome : uint8_t { Open, Caught, LineBroke, Escaped };

    Struggle(const fishs& fish, const rods& rod);
    Outcome advance(float seconds, bool pulling);

    const fishs& fs;
    const rods& rod;
    float distance;                                    // 0 caught, 1 gone
    float strain = 0;                                  // the line breaks at 1
    bool kuangbao = false;                             // the fish is in a frenzy
    int warnings = 0;                                  // of the coming frenzy, up to 3

private:
    List<float> timeline;                              // seconds: calm, frenzy, calm...
    float flytimes = 0;
};

void landFish(PlayerData& cave, const fishs& fish);    // uses up one of the chosen bait
void loseFish(PlayerData& cave);                       // uses one up every second time
Goods castNet(PlayerData& cave, int net);              // the haul; empty without such a net
bool canClaim(const PlayerData& cave, const fishQuest& quest);
std::string claimQuest(PlayerData& cave, const fishQuest& quest);  // grants its reward; or the refusal

}  // namespace cave
