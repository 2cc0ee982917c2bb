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
int starsOf(const zhuangbeiLV& piece);                 // a piece of quality 5 or 6 is found without any, and counts as if it had one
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
bool HasEquipTaozhuang(int equipId);                   // a piece of this row is worn and counts
Dict<int, int> changesOfSets(const Piece& piece, const Piece& other);  // steps by set id, when he wears the first in place of the other

// ---- Levels. Cost and gain go by the band that a level lies in, whatever the piece's quality.
int getQuality(const Piece& piece, int lv);            // the band of that level, from 1; 0 beyond the last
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
Upgrades payableUpgrades(const Piece& piece);          // the levels that the one key buys: up to the cap, or as far as he can pay
bool upgradeZhuangBei(const Piece& piece, bool oneKey);  // one level or all that can be paid; counts for the day and saves
List<int> JiangjiCaiLiao(const Piece& piece);          // refund of a downgrade: coins, material, its count
bool jiangjiZhuangbei(const Piece& piece);             // back to level 1 with that refund; saves

// ---- Merging (he cheng): a base and two materials. The level stays.
int getHechengEndQuality(const Piece& piece);
int getHechengEndQuality2(const Piece& piece);
float getNextZhuangBeiMainAttr(const Piece& piece);
int materialStars(const Piece& base);                  // of its two materials; their quality is that of the base
List<Piece> getZhuangBeiByQuality(const Piece& base, bool anyId);  // idle pieces of level 1 with those stars; anyId: also of other rows
List<Piece> GetHeChengCailiao(const Piece& base);      // all that may serve as its materials
bool heCheng(const Piece& base, const List<Piece>& materials);  // counts for the day and saves
struct Merge { int base, first, second; };             // their unique ids
List<Merge> oneKeyMerges();                            // all that the one key does, in the store's order, up to quality 4 with 2 stars
int oneKeyHeCheng();                                   // does them, counts them for the day and saves; how many

// ---- Red dots: which button of a piece has one
enum class Mark : uint8_t {
    None,
    Wear,                                              // it is better than what is worn
    Lower,                                             // it is idle, and a downgrade gives back all that its levels have cost
    Merge,                                             // it is worn, and two materials lie ready; only from quality 4 on, as the one key merges the others
    Raise,                                             // it is worn, and he can pay the next level
};
Mark markOf(const Piece& piece, const List<Piece>& worn = wornPieces());
bool anyMarked();
bool anyToWear();

// ---- Dismantling (fen jie): the last merge is taken apart, if it began at quality 4 or higher
List<Piece> partsOf(const Piece& piece);               // the two materials that it gives back
inline bool canFenJie(const Piece& piece) { return !partsOf(piece).empty(); }
Piece getFenJieEnd(const Piece& piece);                // a copy in the state before
bool fenJieZhuangBei(const Piece& piece);              // saves

}  // namespace ZhuangBeiCtrl
