#pragma once
#include "core/pure/Goods.h"
#include "engine/base/Basics.h"
#include <functional>
#include <string>

// A balance stops at its type's end and never wraps to a debt.
template <class Number>
void gain(Number& balance, int64_t amount) {
    int64_t sum;
    if (__builtin_add_overflow(int64_t(balance), amount, &sum)) sum = amount > 0 ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
    balance = narrow<Number>(sum);
}

// Goods that the player gets, whatever their source. What an item does when it is granted is told by its kind. In place of
// another one of what he has for good comes what the table `instead` names, and he is told.

void addItem(int itemid, int num, bool bneedSave);     // an unknown item grants nothing; bneedSave: saves the player
List<ItemInfo> addFound(const List<ItemInfo>& goods);  // the same, unsaved; returns what came, as a full bag takes no more herbs
void bringHome(const List<ItemInfo>& finds);           // grants what does not come again: a full bag takes it, too. Saves
std::string provideRewards(const std::string& rewards);  // addFound for "item:count,item:count", and saves
bool hasRoomFor(const List<ItemInfo>& goods);          // the bag would refuse none of it
void whenRoomFor(const List<ItemInfo>& goods, std::function<void()> claim);  // the player is asked first if the bag would refuse some
void addShenBin(int id, int num);                      // fragments of a divine weapon
void addZhuangBei(int id, int quality, int lv, int quality2);  // a piece of equipment; quality2: stars
void addToDongfuData(int itemid, int itemNum);         // into the cave's store, or into the bag while there is no cave
