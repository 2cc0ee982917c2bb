#pragma once
#include "state/records/smShopData.h"
#include "state/service/Wallet.h"

// The rules of the market (the "mystery shop" of its records): a stock drawn by weight, each slot sold once, and the keeper's story.
namespace ShopCtrl {

List<shopItem> freshShop();                            // draws and saves a new stock; also returns the table's entry for each slot
void freshByAdvert();                                  // the same, and counts the advert
constexpr int kMostSlots = 12;                         // of the highest floor
int floorWithSlot(int slot);                           // the lowest floor that has this slot; both count from 1
double nextFreshTick();                                // when the next stock is due, UTC ms
bool isStale();                                        // the stock was never drawn, or the next one is due within a second

inline bool isEquipment(const shopItem& offer) { return offer.zhuangbeiQuality >= 1; }
bool isSold(const shopItem& offer);
int getPrice(const shopItem& offer);                   // a tenth less for the day's first purchase, with a constellation that gives it
Cost costOf(const shopItem& offer);                    // that price in its currency
std::string buy(const shopItem& offer);                // why it was refused; empty: bought and saved

// ---- The keeper leaves, her maid waits for her, the player brings her back. Each talk is a story event, named by its id.
// The plea leads to a fight; kRescued is told when that is won, the others at her stall.
enum Talk { kFarewell = 8888001, kWaiting = 8888101, kWorry = 8888201, kPlea = 8888301, kRescued = 8888501, kThanks = 8888601 };
int talkOffered(int cooldownSeconds);                  // the next Talk, so long after the last one; 0: none just now
void talkEnded(int talk);                              // starts the wait for the next one
int portraitAtStall(int talkOffered);                  // picture number of the maid while she stands in; 0: the keeper is there
bool chats();                                          // the keeper has idle lines at this point of the story
std::string idleLine();                                // one of them, at random

}  // namespace ShopCtrl
