#pragma once
#include <functional>
#include <map>
#include <string>

struct Item;

// Places that run dry: whether one of them still has such goods for him. Each feature tells of its own.
inline std::map<std::string, std::function<bool(const Item&)>> stillGives;
std::string sourcesOf(const Item& item);  // its `desc2`, without those that have nothing left of it; of an art, with its sect
std::string openOf(const std::string& sources);  // "来源：历练、长路": those that are open to him; when none is, when the first one opens
std::string leftInBag(const Item& item);  // the open cave pays from its store alone: what of it lies in his bag, and the way there

// What a player can do about a refusal, as far as its own words leave it out: a row of the table `refusal`, or where the
// goods come from that he lacks. It names only places that are open to him; when there is none, it says when the next one
// opens. Empty: nothing to add.
std::string remedyFor(const std::string& refusal);
bool isPlaceOpen(const std::string& name);  // by the table `place`
bool opensRecipe(const Item& item);         // a scroll: it is of use once its pill is
std::string useWaitsFor(const Item& item);  // "修到金丹一层": until then it is of no use to him; empty: it is
void advise(std::string words);        // the remedy for the tip that follows
void lacks(int item);                  // names the goods for the tip that follows, where the wallet wasn't asked to pay
