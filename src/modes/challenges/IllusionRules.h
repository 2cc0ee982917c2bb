#pragma once
#include "engine/base/Containers.h"

struct HuoDong_shop;

// The illusion realm: five lesser bosses, each of which weakens the lord or his escort for the day.

inline constexpr int kFirstLesser = 3011, kLesserBosses = 5, kFirstLord = 3021, kDifficulties = 5;  // copy maps
inline constexpr int kIllusionCoin = 36, kEquipmentRow = 2;                      // an item; a type of shop row

bool beatenToday(int copy);
int lordCopy(int difficulty);                          // difficulty: from 0
struct Weakening { int hitPoints, damage; };           // percent
Weakening weakeningOfLord(int difficulty);             // by a win over the first lesser boss
List<int> lordEscorts();                               // monsters
inline int staminaOfIllusion(int copy) { return copy < kFirstLord ? 10 : 20; }  // taken when it is won

int leftOf(const HuoDong_shop& row);
bool buyIllusionGoods(const HuoDong_shop& row, int count);  // false: too few left, or too few coins
