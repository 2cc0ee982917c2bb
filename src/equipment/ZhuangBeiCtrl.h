#pragma once
#include "config/PieceWords.h"
#include "state/records/zhuangbeiLV.h"
#include "state/service/Wallet.h"

struct zhuangbei;

// The rules of equipment (zhuang bei). They show nothing; a refusal is their result, and changes nothing.
// A piece's state is its quality and its stars (quality2).
namespace ZhuangBeiCtrl {

using Piece = Shared<zhuangbeiLV>;
constexpr int kBestQuality = 7;

const zhuangbei& rowOf(const zhuangbeiLV& piece);
int starsOf(const zhuangbeiLV& piece);                 // that it counts with: those of quality 5 and 6 are found without their first
Piece displayCopy(int id, int lv, int quality, int quality2);  // to be shown only: it is in no store

// ---- The store
List<Piece> allPieces();                               // in its order
bool isOwned(const Piece& piece);
Piece getZhuangBeiLv(int onlyId);                      // none when there is no such piece
void addZhuangBei(const Piece& piece);                 // saves
void deleteEquip(const Piece& piece, bool save);
void clearAllZhuangBei();                              // does not save

// ---- Wearing
List<Piece> wornPieces();
void equipZhuangBei(const Piece& piece);               // in place of what was worn in its slot; saves
void takeOff(const Piece& piece);                      // saves
bool countsForSets(const Piece& piece);                // from quality 3 on
int GetEquipTaozhuangNum(int setId);                   // pieces of a set that are worn and count
bool HasEquipTaozhuang(int equipId);                   // one of this row does
Dict<int, int> changesOfSets(const Piece& piece, const Piece& other);  // by their ids, the steps that come into force, or are lost, when he wears it in place of the other

// ---- Levels. Cost and gain go by the band that a level lies in, whatever the piece's quality.
int getQuality(const Piece& piece, int lv);            // that band, from 1; 0 beyond the last
int getLvLimite(int id, int quality);                  // level cap
inline int getLvLimite(const Piece& piece) { return getLvLimite(piece->id, piece->quality); }
float getZhuangBeiMainAttr(const Piece& piece);
Cost upgradeCost(const Piece& piece);                  // copper coins, then material
bool canUpgrade(const Piece& piece);
bool upgrade(const Piece& piece);                      // one level; does not save the store
struct Upgrades {
    int levels = 0;
    Cost cost;
};
Upgrades payableUpgrades(const Piece& piece);          // all that one key takes: up to the cap or what he can pay
bool upgradeZhuangBei(const Piece& piece, bool oneKey);  // one level or all that can be paid; counts for the day and saves
List<int> JiangjiCaiLiao(const Piece& piece);          // refund of a downgrade: coins, material, its count
bool jiangjiZhuangbei(const Piece& piece);             // back to level 1 with that refund; saves

// ---- Merging (he cheng): a base and two materials. The level stays.
int getHechengEndQuality(const Piece& piece);
int getHechengEndQuality2(const Piece& piece);
float getNextZhuangBeiMainAttr(const Piece& piece);
int materialStars(const Piece& base);                  // that its materials must have, at its own quality
List<Piece> getZhuangBeiByQuality(const Piece& base, bool anyId);
List<Piece> GetHeChengCailiao(const Piece& base);      // all that may serve as its materials
bool heCheng(const Piece& base, const List<Piece>& materials);  // counts for the day and saves
struct Merge { int base, first, second; };             // their unique ids
List<Merge> oneKeyMerges();                            // all that the one key does, in the store's order, up to quality 4 with 2 stars
int oneKeyHeCheng();                                   // how many. Counts and saves

// ---- Red dots, each for one button of a piece
enum class Mark : uint8_t {
    None,
    Wear,                                              // it is better than what is worn
    Lower,                                             // nobody wears it, and its levels come back in full
    Merge,                                             // it is worn, and two materials for it lie ready; the one key does this up to quality 4
    Raise,                                             // it is worn, and he can pay the next level
};
Mark markOf(const Piece& piece, const List<Piece>& worn = wornPieces());
bool anyMarked();
bool anyToWear();

// ---- Dismantling (fen jie): the last merge is taken apart, if it began at quality 4 or higher
List<Piece> partsOf(const Piece& piece);               // that it would give back
inline bool canFenJie(const Piece& piece) { return !partsOf(piece).empty(); }
Piece getFenJieEnd(const Piece& piece);                // a copy in the state before
bool fenJieZhuangBei(const Piece& piece);              // saves

}  // namespace ZhuangBeiCtrl
