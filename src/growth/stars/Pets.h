#pragma once
#include "engine/base/Containers.h"

// Spirit beasts. What the deployed one does is the battle's: see isPet in state/Player.h.

constexpr int kTopPetLevel = 15, kPetLevelPrice = 1000,  // copper
              kPetBonus = 2;                           // percent of hit points and attack that a level gives

List<int> ownedPets();                                 // the first two, then as they came
int levelOfPet(int id);                                // its own; 0: not owned
std::string bonusOfPet(int id);                        // to hit points and attack, in words
std::string getPetName(int id);
std::string getPetMainAttr(int id);                    // its effect in words
std::string getPetPicture(int id);                     // some change as they grow
std::string getPetIcon(int id);

void deployOrWithdrawPet(int id);                      // both save
bool hasIdlePet();                                     // and none is deployed
bool canRaisePet();                                    // the deployed one
std::string raisePet(int id);                          // empty: done; else why not
