#pragma once
#include <functional>
#include <map>
#include <string>

struct Item;

// Places whose goods come to an end: whether there is still some of an item for the player. Each feature tells of its own.
inline std::map<std::string, std::function<bool(const Item&)>> stillGives;
std::string sourcesOf(const Item& item);  // the places of its `desc2`, but for those that have none left; an art's library with its sect
std::string openOf(const std::string& sources);  // "来源：历练、长路": those open to the player, or when the first one opens
std::string leftInBag(const Item& item);  // in words: how much lies in the player's bag, with which he can't pay in the open cave

// What a player can do about a refusal, as far as its own words leave it out: a row of the table `refusal`, or where the
// goods come from that he lacks. It names only places that are open to him; when there is none, it says when the next one
// opens. Empty: nothing to add.
std::string remedyFor(const std::string& refusal);
bool isPlaceOpen(const std::string& name);  // by the table `place`
bool opensRecipe(const Item& item);         // it is the scroll of a pill's recipe
std::string useWaitsFor(const Item& item);  // what the player must reach before it is of use, "修到金丹一层"; empty: nothing
void advise(std::string words);        // the remedy for the tip that follows
void lacks(int item);                  // names the goods for the tip that follows, where the wallet wasn't asked to pay
