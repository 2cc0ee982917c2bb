#pragma once
#include "state/records/smShopData.h"
#include "state/service/Wallet.h"

// The rules of the market: a stock drawn by weight, each slot sold once, and the keeper's story.
namespace ShopCtrl {

List<shopItem> freshShop();                            // a new stock; the table's entries that were drawn. Saves
void freshByAdvert();                                  // the same, and counts it
constexpr int kMostSlots = 12;
int floorWithSlot(int slot);                           // the lowest floor that has this slot, from 1
double nextFreshTick();                                // UTC ms
bool isStale();                                        // never drawn, or less than a second is left

inline bool isEquipment(const shopItem& offer) { return offer.zhuangbeiQuality >= 1; }
bool isSold(const shopItem& offer);
int getPrice(const shopItem& offer);                   // a constellation of hero 15 makes the day's first purchase cheaper
Cost costOf(const shopItem& offer);
std::string buy(const shopItem& offer);                // the refusal; empty: bought and saved

// ---- The keeper leaves, her maid waits for her, the player brings her back. Each talk is a story event.
enum Talk { kFarewell = 8888001, kWaiting = 8888101, kWorry = 8888201, kPlea = 8888301, kRescued = 8888501, kThanks = 8888601 };
int talkOffered(int cooldownSeconds);                  // 0: none just now
void talkEnded(int talk);                              // the next one may have to wait
int portraitAtStall(int talkOffered);                  // of the maid who stands in for her; 0: the keeper is there
bool chats();                                          // she has idle lines at this point of the story
std::string idleLine();

}  // namespace ShopCtrl
