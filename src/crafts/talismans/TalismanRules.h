#pragma once
#include "config/Talisman.h"
#include "engine/ui/DragDrop.h"
#include "state/records/oneFu.h"
#include "state/service/Wallet.h"

// Papers, runes and stones, and the talismans made of them. What a talisman gives in a fight is told by fufaSkill.
namespace talismans {

constexpr int kCore = 1, kOrdinary = 2;                // kinds of runes
constexpr int kInk = 64001, kGoldDust = 64002;         // what upgrades cost

// Ids of the rows that the bag holds, in its order; core runes by their grade first.
List<int> ownedPapers();
List<int> ownedRunes(int kind);
List<int> ownedStones();

// ---- The paper, in the units of the drag layer
constexpr float SIZE08 = 0.8f;                         // scale of a rune on a plain paper
constexpr float kCell = 140;                           // of a rune's template
constexpr float kBondGrowth = 1.2f;
struct Paper {
    explicit Paper(int fuzhiId);
    float runeScale;
    Vec2 sheet;                                        // as its template draws it, beyond the grid
    SnapGrid grid;
};
struct Piece {                                         // a rune on its way over the paper, or lying there
    int rune = 0;
    Vec2 middle, cells;
};
bool touches(const Paper& paper, const Piece& piece, const List<Piece>& others);
bool mayDrop(const Paper& paper, const Piece& piece, const List<Piece>& others);
// The runes that a piece needs and comes to touch when all that seek a bond grow at once.
List<int> bondsOf(const Paper& paper, const Piece& piece, const List<Piece>& all);

// ---- Talismans
void finish(const Shared<oneFu>& talisman);            // saves it, also in loadouts that held the one of its id, and takes its runes from the others
void dropUnusable();                                   // from the slots: those that are gone or have no core rune
bool toggleWorn(const oneFu& talisman);                // false: both slots are taken. Who has no stone on gets his best with it
bool lacksStone();                                     // a talisman is worn, and without a stone's energy it never fires
bool canWearStone();                                   // none is on, and he owns one

// ---- Upgrades. They return false when it can't be paid or is at the top.
Cost runeCost(int rune);
bool upgradeRune(int rune);
int stoneLevel(int stone);                             // at most its table's last
Cost stoneCost(int stone);
bool upgradeStone(int stone);
double energySpent();                                  // a second, by the hungriest talisman that he wears; more from a stone does nothing
bool canRaiseStone();                                  // he can pay the next level of the stone that he wears
void toggleStone(int stone);

// ---- Words
struct Value {
    std::string name, amount, gain;                    // "攻击", "+12.5%", and what a level adds, if anything
    std::string line() const { return name + "  " + amount; }
};
List<Value> valuesOf(const oneFu& talisman, bool zerosToo);
List<Value> valuesOf(const fufa_fuwen& rune, int lv);
std::string describe(const fufa_fuwen& rune);
std::string cooldownOf(const fufa_fuwen& core, double percentLonger = 0);  // no talisman fires sooner again, whatever its energy
std::string bondWords(const fufa_fuwen& rune, int lv);
std::string bondsInForce(const oneFu& talisman);
std::string describe(const fufa_fushi& stone, int lv);

}  // namespace talismans
