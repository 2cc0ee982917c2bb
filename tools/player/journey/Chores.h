#pragma once
#include "engine/base/Containers.h"
#include <span>
#include <string>

// What the player of a journey does in a sitting. He watches no advert but those that his sect's guide asks for.
namespace journey {

// ---- At home: Chores.cpp
void comeBack();                       // what the hours away brought
void claimPresents();                  // sign-in, guide, tasks, free draws
void cultivate();                      // pills and breakthroughs
void brew();
void goShopping();                     // for spirit stones only
void dress();                          // the best that he has found, as it is
void tendPet();                        // takes it along, and raises it
void arm();                            // equipment, weapons, pet, constellation
void gazeAtStars();                    // with the copper that is left
void meditate();                       // with what is left after the last star
void serveSect();
void makeTalisman();                   // once he owns what it takes

// ---- What home shows: RedDots.cpp
std::string followDot(std::string_view button);        // does what it leads to, until it goes out or leads into another scene; tells the ways

// ---- Away: Outings.cpp
void walkTheRoad(int battles, bool stubborn);  // the next stage, as far as stamina lasts; then its chests
bool enterStage(int stage);
void openChests();                     // those of the stage map
void stumbleOn(std::string_view kind, int battles, bool revives);  // Newcomer.cpp: the road and what he is shown at home, as such a newcomer
void tendCave();
void foundGuild();                     // there is nobody else's to join

struct Mode {
    const char* name;
    List<std::string_view> way;                        // from the home screen into it
};
std::span<const Mode> modes();
std::string tryMode(const Mode& mode); // how it went; empty: he did not get in
void lookAtRanking(const Mode& mode);  // enters today's score and takes yesterday's award, where it has them

}  // namespace journey
