#pragma once
#include "core/pure/Goods.h"
#include "engine/base/Containers.h"

struct equipCopyGift;

// The equipment tower: its layers and its gifts. What changes the player saves him.
namespace tower {

constexpr int kStage = 30325, kTopIndex = 40, kEssence = 50, kGiftPoint = 55303;

bool isPassEquipCopy(int layer);       // layers count from 1
inline bool isFirstPassEquipCopy(int layer) { return !isPassEquipCopy(layer); }
void addToPassEquipCopy(int layer);
// A won layer that the server has charged. Returns the goods of a first pass.
List<ItemInfo> credit(int layer, const List<getZhuangBeiInfo>& picked);
bool breakThrough();                   // opens the next layer; false: not yet

std::string describe(const equipCopyGift& gift);
bool giftWaits();                      // one can be unlocked just now
std::string unlockGift(int id);        // the refusal, or nothing
bool resetGifts();                     // false: none was unlocked

}  // namespace tower
