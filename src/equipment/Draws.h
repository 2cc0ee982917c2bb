#pragma once
#include "core/pure/Goods.h"

// The rules of the draws (chou ka). What grants something counts it for the day and the season pass, and saves.
namespace Draws {

constexpr int kDugCoins = 3000;
constexpr int kAdvertForgesADay = 25, kTenExploresADay = 200;  // of each kind of forge

// ---- Exploring finds items, digging copper coins
int secondsToExplore();                                // until the free one; 0: now
List<int> chouKa(int num);                             // draws so many by weight, grants them and saves
List<int> exploreFree();                               // nothing while it cools down
List<int> exploreTen();                                // after its advert
int tenExploresLeft();
int secondsToDig();                                    // copper for an advert, on whatever screen
void dig();                                            // after its advert

// ---- Forging makes equipment
enum class Forge : uint8_t { Green = 1, Orange };      // the quality that it makes; one piece in twenty is better
int talismanOf(Forge forge);                           // item
bool talismanWaits(Forge forge);                       // he has one
bool talismansWait();                                  // of either kind
List<getZhuangBeiInfo> forgeByTalismans(Forge forge);  // one piece for each, ten at most
int advertForgesLeft(Forge forge);                     // today
int secondsToForge(Forge forge);                       // 0 while some are left
getZhuangBeiInfo forgeByAdvert(Forge forge);

// ---- Other screens that pay as much for an advert count it here
void countDig();
void countForge(Forge forge);

std::string waitText(int seconds);                     // empty for 0
std::string leftToday(int times);

}  // namespace Draws
