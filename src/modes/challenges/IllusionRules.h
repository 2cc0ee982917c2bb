#pragma once
#include "engine/base/Containers.h"

struct HuoDong_shop;

// The illusion realm: five lesser bosses, each of which weakens the lord or his escort for the day.

inline constexpr int kFirstLesser = 3011, kLesserBosses = 5;  // copy maps of the lesser bosses: the first, and how many
inline constexpr int kFirstLord = 3021, kDifficulties = 5;    // copy maps of the lord, one for each difficulty
inline constexpr int kIllusionCoin = 36;               // item
inline constexpr int kEquipmentRow = 2;                // HuoDong_shop::type of a row that sells a piece of equipment

bool beatenToday(int copy);
int lordCopy(int difficulty);                          // the copy map to fight today; difficulty: from 0
struct Weakening { int hitPoints, damage; };           // percent taken off
Weakening weakeningOfLord(int difficulty);             // what a win over the first lesser boss does to him
List<int> lordEscorts();                               // monsters that fight beside him today, weakened by the other lesser bosses' defeat
inline int staminaOfIllusion(int copy) { return copy < kFirstLord ? 10 : 20; }  // taken when it is won

int leftOf(const HuoDong_shop& row);                   // how many the player may still buy
bool buyIllusionGoods(const HuoDong_shop& row, int count);  // false: too few left, or too few coins
