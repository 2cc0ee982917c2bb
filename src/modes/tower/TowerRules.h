#pragma once
#include "core/pure/Goods.h"
#include "engine/base/Containers.h"

// The equipment tower: its layers and its gifts. Each function that changes something saves it.
namespace tower {

constexpr int kStage = 30325;          // the stage of all layers
constexpr int kTopIndex = 40;          // the top layer as `curEquipCopyLayer` counts it, from 0. Below, layers count from 1
constexpr int kGiftPoint = 55303;      // the item that unlocks a gift

bool isPassEquipCopy(int layer);       // it was won before
// A won layer that the server has charged: gives the pieces picked up in it, and after the first win its goods, which it returns.
List<ItemInfo> credit(int layer, const List<getZhuangBeiInfo>& picked);
bool breakThrough();                   // opens the next layer; false: the player may not go there yet

bool giftWaits();                      // one can be unlocked just now
std::string unlockGift(int id);        // why not; empty when it is unlocked
bool resetGifts();                     // locks all, and gives their points back; false: none was unlocked

}  // namespace tower
