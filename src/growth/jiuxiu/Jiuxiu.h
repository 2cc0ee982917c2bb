#pragma once
#include "state/records/jiuxiuData.h"
#include "state/service/Wallet.h"

// Relics (jiuxiu): their words, levels and elements, and how they are won. Wearing them and what they add to a hit
// stand in state/Progress.h. A rule that answers with a text has refused and changed nothing; what it changes it saves.

enum class jiuxiuType : int { none, ring, helmet, bracelet, armArmor, strap, gauntlet };
constexpr int kRelicKinds = int(jiuxiuType::gauntlet), kEveryElement = 6;
constexpr int kImmortalSect = 11, kImmortalPoints = 65001;  // the sect that identifies, and the item of its points
constexpr int kIdentifyStory = 4133001;                // told at the first visit; it opens the relics' screen

// ---- A relic
std::string GetCurEffectXiName(int xi);
std::string GetLevelEffectDetailedInfoDes(const jiuxiuData& relic, int level, int type);
std::string asItStands(const jiuxiuData& relic);       // what the hero has, before a battle, of the value that it asks for
std::string GetCurrentlevelEffectSimpleInfoDes(const jiuxiuData& relic);
std::string chooseElement(jiuxiuData& relic, int xi);  // once
struct RelicPrice {
    ItemInfo material;
    int copper = 0;
};
RelicPrice nextLevelPrice(const jiuxiuData& relic);
std::string raiseRelic(jiuxiuData& relic);

// ---- Identification
std::string identifyLock();                            // empty: open
const identifyGailv& identifyRowOf(int item);
Cost identifyFee(int item);
struct Identified {
    const identifyGailv::gailvInfo* outcome = nullptr; // what it turned out to be, granted; null: can't be paid
    List<ItemInfo> came;                               // of it: a full bag takes no more herbs
};
Identified identify(int item);

// ---- The shop; an offer is one of GetTodayIdentifyShopItem
const ItemInfo& unitPriceOf(const identifyShopData& offer);
int mostUnitsOf(const identifyShopData& offer);        // that can be paid; for tiles one at a time
std::string buyOffer(identifyShopData& offer, int units);  // one step up its ladder, however many

// ---- Forging fragments in the divine fire
bool isForgedAlready(const chipConfig& row);           // an art or hero that can be had only once
std::string forgeFragments(const chipConfig& row);
int convertFragments(const chipConfig& row);           // all that are held; how many of the second product came, 0: too few
