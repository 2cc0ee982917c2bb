#pragma once
#include "config/Talisman.h"
#include "engine/ui/DragDrop.h"
#include "state/records/oneFu.h"
#include "state/service/Wallet.h"

// Papers, runes and stones, and the talismans made of them: runes on a paper, of which the core rune gives the skill. The stone
// that is worn gives the energy for all casts. What a talisman does in a fight is in fufaSkill. Actions save what they change.
namespace talismans {

constexpr int kCore = 1, kOrdinary = 2;                // kinds of runes
constexpr int kInk = 64001, kGoldDust = 64002;         // items that upgrades of stones cost

// Ids of the rows that the bag holds, in its order; core runes by their grade first.
List<int> ownedPapers();
List<int> ownedRunes(int kind);
List<int> ownedStones();

// ---- The paper on the crafting screen. Lengths are in units of the layer in which runes are dragged.
constexpr float SIZE08 = 0.8f;                         // scale of a rune on a plain paper
constexpr float kCell = 140;                           // side of a cell in the templates of runes, before that scale
constexpr float kBondGrowth = 1.2f;                    // scale of runes that look for neighbours to bond with
struct Paper {
    explicit Paper(int fuzhiId);
    float runeScale;
    Vec2 sheet;                                        // size of the whole picture in its template, which is larger than the grid
    SnapGrid grid;                                     // the cells on which runes are laid
};
struct Piece {                                         // a rune that is carried over the paper or lies there
    int rune = 0;
    Vec2 middle, cells;                                // cells: its size, in cells
};
// Also where it would lie once let go: from the margin it moves to the nearest cells. `others` may hold the piece itself.
bool touches(const Paper& paper, const Piece& piece, const List<Piece>& others);
bool mayDrop(const Paper& paper, const Piece& piece, const List<Piece>& others);  // it is over the paper and touches no other
// The runes that the piece bonds with: those that its table row names and that it touches once all that can bond have grown.
List<int> bondsOf(const Paper& paper, const Piece& piece, const List<Piece>& all);

// ---- Talismans
// Adds a new talisman, or one drawn anew, whose place in the saved loadouts it takes. Its runes leave other talismans.
void finish(const Shared<oneFu>& talisman);
void dropUnusable();                                   // takes off worn talismans that are gone or have no core rune
// Puts it on or takes it off; false: both slots are taken. When no stone is worn, the player's best one is put on with it.
bool toggleWorn(const oneFu& talisman);
bool lacksStone();                                     // a talisman is worn, but no stone, without which it never fires
bool canWearStone();                                   // the same, and the player owns a stone

// ---- Upgrades by one level. They return false when it can't be paid or is at the top.
Cost runeCost(int rune);
bool upgradeRune(int rune);
int stoneLevel(int stone);                             // from 1 to the last that its table has
Cost stoneCost(int stone);
bool upgradeStone(int stone);
// Energy a second that the hungriest worn talisman can use. Each gets all that the stone gives, so that more is wasted.
double energySpent();
bool canRaiseStone();                                  // the player can pay the next level of the stone that he wears
void toggleStone(int stone);                           // puts it on or takes it off

// ---- Words
struct Value {
    std::string name, amount, gain;                    // "攻击", "+12.5%", and what a level adds, if anything
    std::string line() const { return name + "  " + amount; }
};
List<Value> valuesOf(const oneFu& talisman, bool zerosToo);  // of all its runes together, with their bonds
List<Value> valuesOf(const fufa_fuwen& rune, int lv);
std::string describe(const fufa_fuwen& rune);
// The least time between two casts: the skill's cooldown, or how long it lasts if that is more. percentLonger: what runes add to
// how long it lasts.
std::string cooldownOf(const fufa_fuwen& core, double percentLonger = 0);
std::string bondWords(const fufa_fuwen& rune, int lv); // with which runes it bonds, and what that gives; empty: with none
std::string bondsInForce(const oneFu& talisman);       // the runes on it that have bonded; empty: none
std::string describe(const fufa_fushi& stone, int lv);

}  // namespace talismans
