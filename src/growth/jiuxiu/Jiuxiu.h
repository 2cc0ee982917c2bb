#pragma once
#include "state/records/jiuxiuData.h"
#include "state/service/Wallet.h"

// Relics (jiuxiu): their texts, levels and elements, and how they are won. A relic measures one attribute of the hero:
// each threshold that the attribute reaches raises the damage of an element. How relics are worn, and that damage, are in
// state/Progress.h. A rule that answers with a text has refused and changed nothing; what it changes it saves.

enum class jiuxiuType : int { none, ring, helmet, bracelet, armArmor, strap, gauntlet };  // one of each can be worn
constexpr int kRelicKinds = int(jiuxiuType::gauntlet);
constexpr int kImmortalPoints = 65001;                 // item: points of kImmortals, the sect that identifies
constexpr int kIdentifyStory = 4133001;                // story event of the first visit to the appraiser; it opens the relics' screen

// ---- A relic
std::string GetCurEffectXiName(int xi);                // "火系伤害加成"; empty for 0
std::string GetLevelEffectDetailedInfoDes(const jiuxiuData& relic, int level, int xi);  // with the numbers of that level
std::string asItStands(const jiuxiuData& relic);       // tells how much of the measured attribute the hero has before a battle
std::string GetCurrentlevelEffectSimpleInfoDes(const jiuxiuData& relic);  // without numbers
std::string chooseElement(jiuxiuData& relic, int xi);  // for good: a second choice is refused
struct RelicPrice {
    ItemInfo material;
    int copper = 0;
};
RelicPrice nextLevelPrice(const jiuxiuData& relic);
std::string raiseRelic(jiuxiuData& relic);

// ---- Identification
std::string identifyLock();                            // what opens it; empty: it is open
const identifyGailv& identifyRowOf(int item);          // throws when the item can't be identified
Cost identifyFee(int item);                            // besides the item itself
struct Identified {
    const identifyGailv::gailvInfo* outcome = nullptr; // what the item turned out to be; null: the player can't pay
    List<ItemInfo> came;                               // what was granted: a full bag takes no more herbs
};
Identified identify(int item);

// ---- The shop; an offer is one of GetTodayIdentifyShopItem
const ItemInfo& unitPriceOf(const identifyShopData& offer);
int mostUnitsOf(const identifyShopData& offer);        // that the player can pay now; only one for endless tiles
std::string buyOffer(identifyShopData& offer, int units);  // then the price rises one step, however many units were bought

// ---- Fragments in the divine fire: so many are forged into one thing, or all are converted into others
bool isForgedAlready(const chipConfig& row);           // the player owns this art or hero, which can be had only once
std::string forgeFragments(const chipConfig& row);
int convertFragments(const chipConfig& row);           // uses up all that are held; returns how many items came, 0: too few fragments
