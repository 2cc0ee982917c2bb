#pragma once
#include "engine/base/Containers.h"
#include <span>
#include <string>

// What the player of a journey does in a sitting. He watches adverts only to dig for copper, where his sect's guide asks for
// them, and to be revived on a stage that has held him up.
namespace journey {

// ---- At home: Chores.cpp
void comeBack();                       // takes what the hours away brought, and signs in
void claimPresents();                  // sign-in, guide, tasks, draws that cost nothing but time or talismans
void cultivate();                      // takes pills and breaks through
void brew();                           // pills
void goShopping();                     // buys what costs spirit stones
void dress();                          // wears the best equipment that he has found, and merges what a mark tells; raises none
void tendPet();                        // takes it along, and raises it
void arm();                            // wears and raises the best equipment and weapons; raises pet and constellation
void gazeAtStars();                    // raises stars with the copper that is left
void meditate();                       // once he has all stars: turns copper into cultivation
void serveSect();                      // joins one, then all that it offers: donations, arts, a talisman, posts, pay, bounties
void makeTalisman();                   // once he owns what it takes

// ---- What home shows: RedDots.cpp
// Does what the red dot of that home button leads to, until it goes out or leads into another scene. Tells each way, one a line.
std::string followDot(std::string_view button);

// ---- Away: Outings.cpp
// Fights on the main road, as far as stamina lasts, then opens its chests. After a loss he earns copper a page further back; a
// stubborn one tries the same stage until he has won it, and watches adverts to be revived.
void walkTheRoad(int battles, bool stubborn);
bool enterStage(int stage);            // false: he got into no battle
void openChests();                     // those of the stage map
// The same road as a newcomer of this kind (Newcomer.cpp), who at home does what he is shown. revives: by adverts, after a loss.
void stumbleOn(std::string_view kind, int battles, bool revives);
void tendCave();
void foundGuild();                     // once he has the tiles for it: there is none that he could join

struct Mode {
    const char* name;
    List<std::string_view> way;                        // taps from the home screen into it, as for follow()
};
std::span<const Mode> modes();
std::string tryMode(const Mode& mode); // plays it once: "won", "over", or "begun" for a story; empty: he did not get in
void lookAtRanking(const Mode& mode);  // enters today's score and takes yesterday's award, where it has them

}  // namespace journey
