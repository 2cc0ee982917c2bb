#pragma once
#include "state/service/BenMingCtrl.h"
#include "state/service/Wallet.h"

// What the player does with natal swords and their fragments. An action that returns words tells its tip by them.
namespace swords {

using Fragment = Shared<benMingSuiPian>;
using Sword = Shared<benMingFeiJian>;

constexpr int kPlaces = 5;                             // of a sword's fragments, from 1
constexpr int kDestinyPlace = 2, kColourPlace = 3, kShapePlace = 4;    // what the sword has from the fragment there
constexpr int kExpOnly = 6;                            // "place" of fragments that only bring experience
constexpr int kTopLevel = 15, kComposeLevel = 41;      // of a fragment; the player's, from which on he can make swords
constexpr int kHammer = 76001, kPliers = 76002;
using BenMingCtrl::kCrystal, BenMingCtrl::kExpOfCrystal;

const benmingfabao& rowOf(const Fragment& fragment);
List<Fragment> loose(int place);                       // those in no sword, in the order in which they came
bool isLoose(const Fragment& fragment);
void toggleLock(const Fragment& fragment);

// ---- Composing and breaking up
void foldExpFragments();                               // turns fragments that only bring experience into it
Cost composeCost();
std::string whyNotCompose(const Dict<int, Fragment>& chosen);  // empty: it can be done
Sword compose(const Dict<int, Fragment>& chosen);              // none when it is refused
List<Fragment> unlockedOfQuality(int quality);         // all that decompose would take
Refund yieldOfQuality(int quality);                    // what breaking those up brings
bool decompose(int quality);                           // false: there was nothing to take

// ---- Strengthening
int expNeeded(const Fragment& part);                   // 0 at the top
Cost strengthenCost(const Fragment& part);
List<Fragment> fodderFor(int place);                   // the worst first
List<Fragment> stillFodder(List<Fragment> chosen);     // without what was locked, fitted or used up meanwhile
int expOf(const List<Fragment>& fodder);
std::string strengthen(const Fragment& part, const List<Fragment>& chosen);

// ---- Smelting
struct Locks {
    bool first = false, second = false;
};
Cost smeltCost(Locks locks);
bool smeltRisks(const Fragment& part, Locks locks, int grade);  // an attribute of this grade or better would go
std::string smelt(const Fragment& part, Locks locks);           // empty: done

// ---- Replacing, wearing, destroying
Refund refundOfPart(const Fragment& part);
Refund refundOfSword(const Sword& sword);
bool canBeReplaced(const Fragment& part);
bool replacePart(const Sword& sword, const Fragment& by);
void toggleWorn(const Sword& sword);
bool destroy(const Sword& sword);

// ---- Words
struct Line {                                          // an attribute; empty words: none
    std::string words;
    int grade = 0;                                     // 0: no badge
};
Line mainLine(const Fragment& fragment, bool withNext = false);  // with the value of the next level, too
List<Line> smeltedLines(const Fragment& part);         // always two
List<Line> destinyLines(const Fragment& fragment);     // always two
std::string lore(const Fragment& fragment);
std::string pictureOf(const Sword& sword);

}  // namespace swords
