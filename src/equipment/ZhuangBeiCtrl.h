#pragma once
#include "config/PieceWords.h"
#include "state/records/zhuangbeiLV.h"
#include "state/service/Wallet.h"

struct zhuangbei;

// The rules of equipment (zhuang bei). They show nothing; what returns false has changed no piece.
// `id` is a row of the table, `onlyid` one owned piece, `quality2` its stars. Merging raises quality and stars.
namespace ZhuangBeiCtrl {

using Piece = Shared<zhuangbeiLV>;
constexpr int kBestQuality = 7;

const zhuangbei& rowOf(const zhuangbeiLV& piece);
int starsOf(const zhuangbeiLV& piece);                 // quality2, but at least 1 at quality 5 and 6
Piece displayCopy(int id, int lv, int quality, int quality2);  // only to be shown: the player doesn't own it

// ---- The store: all pieces that the player owns
List<Piece> allPieces();
bool isOwned(const Piece& piece);
Piece getZhuangBeiLv(int onlyId);                      // none when there is no such piece
void addZhuangBei(const Piece& piece);                 // saves
void deleteEquip(const Piece& piece, bool save);       // unless its quality differs from that of the stored piece
void clearAllZhuangBei();                              // does not save

// ---- Wearing
List<Piece> wornPieces();
Piece wornInPlaceOf(const Piece& piece, const List<Piece>& worn = wornPieces());  // in the same slot, perhaps itself; none: it is free
void equipZhuangBei(const Piece& piece);               // takes off what was worn in its slot; saves
void takeOff(const Piece& piece);                      // saves
bool countsForSets(const Piece& piece);                // from quality 3 on, as in battle
int GetEquipTaozhuangNum(int setId);                   // pieces of a set that are worn and count
bool HasEquipTaozhuang(int equipId);                   // a piece of this row is worn and counts
// By set id: how many of its steps begin (below 0: end) when the player wears `piece` in place of `other`.
Dict<int, int> changesOfSets(const Piece& piece, const Piece& other);

// ---- Levels. Their prices and gains go by bands of levels, whatever the piece's quality.
int getQuality(const Piece& piece, int lv);            // not its quality, but the band of that level, from 1; 0 beyond the last
int getLvLimite(int id, int quality);                  // level cap
inline int getLvLimite(const Piece& piece) { return getLvLimite(piece->id, piece->quality); }
float getZhuangBeiMainAttr(const Piece& piece);        // attack or hit points, see raisesAttack()
Cost upgradeCost(const Piece& piece);                  // of one level: copper coins, then material
bool canUpgrade(const Piece& piece);
bool upgrade(const Piece& piece);                      // buys one level; does not save
struct Upgrades {
    int levels = 0;
    Cost cost;
};
Upgrades payableUpgrades(const Piece& piece);          // all levels that the player can pay, up to the cap
bool upgradeZhuangBei(const Piece& piece, bool oneKey);  // one level, or with oneKey all that he can pay; counts for the day and saves
List<int> JiangjiCaiLiao(const Piece& piece);          // refund of a downgrade: coins, material, its count
bool jiangjiZhuangbei(const Piece& piece);             // back to level 1 with that refund; saves

// ---- Merging (he cheng): two materials are used up and raise a third piece, the base, which keeps its level
int getHechengEndQuality(const Piece& piece);          // quality after the next merge
int getHechengEndQuality2(const Piece& piece);         // stars after it
float getNextZhuangBeiMainAttr(const Piece& piece);    // attack or hit points after it
int materialStars(const Piece& base);                  // stars that its materials must have; they are of its quality
List<Piece> getZhuangBeiByQuality(const Piece& base, bool anyId);  // those that fit by stars, level and quality; anyId: of any row
List<Piece> GetHeChengCailiao(const Piece& base);      // all that may be its materials; none when it can't be merged
bool heCheng(const Piece& base, const List<Piece>& materials);  // counts for the day and saves
struct Merge { int base, first, second; };             // onlyids of the base and its materials
List<Merge> oneKeyMerges();                            // what oneKeyHeCheng() would do, in that order: at most up to quality 4 with 2 stars
int oneKeyHeCheng();                                   // merges all that it can, counts that for the day and saves; how many merges

// ---- Red dots: what the player should do with a piece
enum class Mark : uint8_t {
    None,
    Wear,                                              // its slot is free, or what is worn there has a lower quality
    Lower,                                             // it is not worn, and a downgrade gives back all that its levels have cost
    Merge,                                             // it is worn, of quality 4 or higher, and has two materials
    Raise,                                             // it is worn, and he can pay the next level
};
Mark markOf(const Piece& piece, const List<Piece>& worn = wornPieces());
bool anyMarked();                                      // some piece has a mark
bool anyToWear();                                      // some piece has Mark::Wear

// ---- Dismantling (fen jie) undoes the last merge, if its base was of quality 4 or higher
List<Piece> partsOf(const Piece& piece);               // the two materials that it gives back
inline bool canFenJie(const Piece& piece) { return !partsOf(piece).empty(); }
Piece getFenJieEnd(const Piece& piece);                // as it was before: a copy, only to be shown, with its onlyid and so its spirit
bool fenJieZhuangBei(const Piece& piece);              // saves

}  // namespace ZhuangBeiCtrl
