#pragma once
#include "state/service/BenMingCtrl.h"
#include "state/service/Wallet.h"

// What the player does with natal swords and their fragments. Actions save what they change; those that return a string return
// the tip to show.
namespace swords {

using Fragment = Shared<benMingSuiPian>;
using Sword = Shared<benMingFeiJian>;

constexpr int kPlaces = 5;                             // a sword has one fragment in each place, 1 to 5
constexpr int kDestinyPlace = 2, kColourPlace = 3, kShapePlace = 4;    // the fragments there give the sword its destiny attributes, colour, shape
constexpr int kExpOnly = 6;                            // "place" of fragments that only bring experience
constexpr int kTopLevel = 15;                          // of a fragment
constexpr int kComposeLevel = 41;                      // the player's level from which on he can make swords; texts call it 化神期
constexpr int kHammer = 76001, kPliers = 76002;        // items that smelting uses up
using BenMingCtrl::kCrystal, BenMingCtrl::kExpOfCrystal;

const benmingfabao& rowOf(const Fragment& fragment);
List<Fragment> loose(int place);                       // those in no sword, in the order in which they came
bool isLoose(const Fragment& fragment);                // the player has it, and it is in no sword
void toggleLock(const Fragment& fragment);             // a locked one is neither fodder nor broken up, but may go into a sword

// ---- Composing and breaking up
void foldExpFragments();                               // turns all fragments that only bring experience (kExpOnly) into it
Cost composeCost();
std::string whyNotCompose(const Dict<int, Fragment>& chosen);  // chosen: by place. Empty: it can be done
Sword compose(const Dict<int, Fragment>& chosen);              // null when it is refused
List<Fragment> unlockedOfQuality(int quality);         // the loose ones that decompose would take
Refund yieldOfQuality(int quality);                    // what breaking those up brings
bool decompose(int quality);                           // false: there was nothing to take

// ---- Strengthening: raises a part, a fragment in a sword, by one level. Loose fragments (fodder) are used up for their
// experience; what they lack comes from the player's store of it.
int expNeeded(const Fragment& part);                   // for the next level; 0 at the top
Cost strengthenCost(const Fragment& part);             // the money for one attempt
List<Fragment> fodderFor(int place);                   // all that may be chosen for a part of this place, and locked ones; the worst first
List<Fragment> stillFodder(List<Fragment> chosen);     // without what was locked, fitted or used up meanwhile
int expOf(const List<Fragment>& fodder);
std::string strengthen(const Fragment& part, const List<Fragment>& chosen);  // may fail by chance, and costs as much then

// ---- Smelting (熔炼, `ronglian`): draws a part's two extra attributes anew
struct Locks {                                         // of the two attributes: those that stay
    bool first = false, second = false;
};
Cost smeltCost(Locks locks);
bool smeltRisks(const Fragment& part, Locks locks, int grade);  // an attribute of this grade or better would go
// Empty: done. With both locked it would cost and change neither, so the screen refuses that.
std::string smelt(const Fragment& part, Locks locks);

// ---- Replacing, wearing, destroying
Refund refundOfPart(const Fragment& part);             // for a part that is replaced
Refund refundOfSword(const Sword& sword);              // for one that is destroyed
bool canBeReplaced(const Fragment& part);
bool replacePart(const Sword& sword, const Fragment& by);  // `by` takes over the smelted attributes, but not the level; false: refused
void toggleWorn(const Sword& sword);
bool destroy(const Sword& sword);                      // false: it is gone already

// ---- Words
struct Line {                                          // an attribute; empty words: none
    std::string words;
    int grade = 0;                                     // the number on its badge; 0: no badge
};
Line mainLine(const Fragment& fragment, bool withNext = false);  // withNext: and the value at the next level
List<Line> smeltedLines(const Fragment& part);         // always two
List<Line> destinyLines(const Fragment& fragment);     // always two; both empty but for fragments of kDestinyPlace
std::string lore(const Fragment& fragment);            // what its card tells of it; empty for kDestinyPlace: its attributes stand there
std::string pictureOf(const Sword& sword);

}  // namespace swords
