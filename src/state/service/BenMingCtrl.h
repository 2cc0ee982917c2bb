#pragma once
#include "config/Equipment.h"
#include "state/records/benMingData.h"

// Natal swords: five fragments, one for each place, 1 to 5: their `type`. What changes something saves it.
namespace BenMingCtrl {

constexpr int kCrystal = 760001, kExpOfCrystal = 100;        // item: turns into experience as it comes
void addSuiPian(int itemid, int cnt);                        // so many new fragments
void createRandAttr(benMingSuiPian& suipian, const benmingfabao& bm);  // two at quality 5, one at 4, else none
int ronglian(const benMingSuiPian& suiPian, int place);      // attribute drawn by the next smelting; trying again draws the same one
void deleteSuiPian(const benMingSuiPian& bm, bool bsavedata);  // of those that lie loose
Shared<benMingFeiJian> getFeiJian(int onlyid);               // throws when there is none
void destroyFeiJian(int onlyid);
int getQuality(const benMingFeiJian& fj);                    // of its worst fragment; 7 with the one that lifts the whole sword
int getLv(const benMingFeiJian& fj);                         // of all fragments together
Shared<benMingFeiJian> nextToWear();                         // better than the sword worn, of no lower level; null: none
std::string getFeiJianName(const benMingFeiJian& fj);
std::string getPostionName(int place);
int getStrengthRate(int curLv);                              // percent: the chance to strengthen a fragment of that level
bool checkFeiJianMainAttr(int mainAttrEffect);               // the sword worn has this effect
void addBenMingExp(int num);                                 // one store for all swords

}  // namespace BenMingCtrl
