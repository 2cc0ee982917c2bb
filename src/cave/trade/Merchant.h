#pragma once
#include "cave/ModelDongFu.h"

// The merchant of the open cave, who stays once he has come. A text that comes back is the reason for a refusal; empty: it was done.
namespace merchant {

constexpr int kSelling = 1;                            // node of research from which he buys from the player
constexpr int kChain = 1;                              // `tasktype` of errands that stand until they are done

dongFuMerData& record();                               // what is saved of him; made at the first look
int secondsToRestock();
bool keepStocked();                                    // restocks him when he is new, due, or emptied by research; true: it did
bool lacksGoods();                                     // a restock would bring some
void restockGoods();                                   // prices, errands and the period stay

// Prices after the discounts and bonuses that research brings.
int getRealPrice(int price);                           // what the player pays
int getRealMaiPrice(int price);                        // what the merchant pays

struct Lot {
    int item = 0, count = 0;
};
Lot firstOf(const std::string& packed);                // of "item:count,..."; zeros: it is empty
List<const merChant*> goodsOnSale();                   // also what is sold out, but nothing that the player has enough of
bool sells(int item);                                  // now or after a restock
int leftOf(const merChant& goods);                     // how many times it can still be bought before the next restock
std::string buy(const merChant& goods, int times);
List<int> itemsToSell();                               // in the store, that he would buy
int salePriceOf(int item);                             // shells for one
std::string sell(int item, int count);

List<const merchantAssignments*> errands();            // open steps of the chains, then those drawn by keepStocked()
assignMentStatus statusOf(const merchantAssignments& errand);  // one that he no longer asks for counts as finished
enum Page { Buying, Selling, Errands };                // tabs of his panel, in their order
struct Waiting {
    std::string words;                                 // empty: nothing waits
    Page page = Buying;                                // where it is done
};
Waiting whatWaits();                                   // an errand's goods, or a full store that he would buy from
void accept(const merchantAssignments& errand);
bool canHandIn(const merchantAssignments& errand);     // accepted, and all of it is in the store
bool handIn(const merchantAssignments& errand);        // takes the goods and gives the reward; false: it can't be

}  // namespace merchant
