#pragma once
#include "engine/base/Containers.h"

// Spirit beasts. What the deployed one does is the battle's: see isPet in state/Player.h.

constexpr int kTopPetLevel = 15, kPetLevelPrice = 1000,  // price of one level, in copper
              kPetBonus = 2;                           // to show: percent that each level adds to hit points and attack, see addPetGifts

List<int> ownedPets();                                 // ids: the rabbit and the dragon, then the others in the order they came
int levelOfPet(int id);                                // 1 to kTopPetLevel; 0: not owned
std::string bonusOfPet(int id);                        // "+6%": what its level adds to hit points, and the same to attack
std::string getPetName(int id);
std::string getPetMainAttr(int id);                    // what this kind of pet does in battle, in words
std::string getPetPicture(int id);                     // some pets look older at higher levels, here and on the icon
std::string getPetIcon(int id);

void deployOrWithdrawPet(int id);                      // withdraws the deployed pet; any other takes its place. Saves
bool hasIdlePet();                                     // the player owns pets, but none is deployed
bool canRaisePet();                                    // the deployed pet can gain a level, and the player can pay for it
std::string raisePet(int id);                          // pays for a level and saves; returns why not, empty: done
