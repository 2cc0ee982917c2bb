#pragma once
#include "config/Equipment.h"
#include "state/records/benMingData.h"

// Natal swords: five fragments, one for each place. What changes something saves it.
namespace BenMingCtrl {

constexpr int kCrystal = 760001, kExpOfCrystal = 100;        // an item that turns into experience as it comes
void addSuiPian(int itemid, int cnt);                        // new fragments of an item
void createRandAttr(benMingSuiPian& suipian, const benmingfabao& bm);
int ronglian(const benMingSuiPian& suiPian, int type);       // an attribute by fusion; the same count gives the same one
void deleteSuiPian(const benMingSuiPian& bm, bool bsavedata);
Shared<benMingFeiJian> getFeiJian(int onlyid);               // throws when there is none
void destroyFeiJian(int onlyid);
int getQuality(const benMingFeiJian& fj);                    // of its worst fragment
int getLv(const benMingFeiJian& fj);                         // of all fragments together
Shared<benMingFeiJian> nextToWear();                        // for the empty slot, or of better quality than the worn one and no lower level
std::string getFeiJianName(const benMingFeiJian& fj);
std::string getPostionName(int type);                        // place 1 to 5
int getStrengthRate(int curLv);                              // chance of strengthening, percent
bool checkFeiJianMainAttr(int mainAttrEffect);               // the sword worn has this effect
void addBenMingExp(int num);

}  // namespace BenMingCtrl
