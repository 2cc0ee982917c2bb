#pragma once
#include "core/pure/Goods.h"

// The rules of the draws (chou ka). Each function that grants something saves, and counts it for the day and the season pass.
// But the free explore doesn't count for the pass, and ten explores are counted for the day where their advert is asked for and paid.
namespace Draws {

constexpr int kDugCoins = 3000;                        // copper; less than rewardPanel::kCopper, for the same advert
// The refusals of chouKaPanel name these two figures, too.
constexpr int kAdvertForgesADay = 25;                  // green ones, and as many orange ones
constexpr int kTenExploresADay = 200;                  // times ten explores

// ---- Exploring finds items, digging copper coins
int secondsToExplore();                                // until the next free one; 0: now
List<int> chouKa(int num);                             // draws so many items, grants them and saves; their ids. Counts nothing
List<int> exploreFree();                               // the item found; empty while secondsToExplore() isn't 0
List<int> exploreTen();                                // after its advert
int tenExploresLeft();                                 // today
int secondsToDig();                                    // until the next advert for copper, on this or another screen; 0: now
void dig();                                            // after its advert

// ---- Forging makes equipment
enum class Forge : uint8_t { Green = 1, Orange };      // the quality that it makes; one piece in twenty is better
int talismanOf(Forge forge);                           // the item that pays for a forging
bool talismanWaits(Forge forge);                       // the player has one
bool talismansWait();                                  // of either kind
List<getZhuangBeiInfo> forgeByTalismans(Forge forge);  // uses up ten at most; a piece for each, none without talismans
int advertForgesLeft(Forge forge);                     // today
int secondsToForge(Forge forge);                       // until there are new ones by advert; 0 while some are left today
getZhuangBeiInfo forgeByAdvert(Forge forge);           // after its advert

// ---- Other screens give copper and equipment for the same adverts: they grant it themselves, and count it here
void countDig();
void countForge(Forge forge);

std::string waitText(int seconds);                     // "00:09:30后刷新"; empty for 0
std::string leftToday(int times);                      // "今日还可3次"

}  // namespace Draws
