#pragma once
#include <functional>
#include <map>
#include <string>

struct Item;

// Where items come from, what they wait for, and what a tip about something refused adds as a way out.

// By a place's name, for places whose goods run out: whether the player can still get the item there. Features add their own.
inline std::map<std::string, std::function<bool(const Item&)>> stillGives;
// Names of the places that give the item, joined by ",": those of its `desc2` without the ones that have none left for the
// player. The library of arts (藏经阁) comes with the name of its sect.
std::string sourcesOf(const Item& item);
std::string whereToGet(const std::string& sources);  // "来源：历练、长路": those open to the player, or when the first one opens
// While the player is in the cave, which pays from its own store: how many of the item his bag holds, in words. Else empty.
std::string leftInBag(const Item& item);

// What a player can do about a refusal, as far as its own words leave it out: a row of the table `refusal`, or where the
// goods come from that he lacks. It names only places that are open to him; when there is none, it says when the next one
// opens. Empty: nothing to add.
std::string remedyFor(const std::string& refusal);
bool isPlaceOpen(const std::string& name);  // by the table `place`; one that it doesn't name is open
bool opensRecipe(const Item& item);         // it is the scroll of a pill's recipe
std::string useWaitsFor(const Item& item);  // what the player must reach before it is of use, "修到金丹一层"; empty: nothing

// Called just before showTips, for the tips of the same frame:
void advise(std::string words);             // adds these words as the remedy
void lacks(int item);                       // adds where this item comes from; needed only where Wallet::pay didn't refuse
