#pragma once
#include <string>
#include <string_view>

struct entries;

// Amounts as texts tell them.

double shownAmount(int attribute, double amount);      // of an attribute or a mind art: two points of cooldown are told as 1% faster
int gainOf(const entries& perk, int times);            // what the perk gives in all once it was taken so many times
std::string wordsOf(const entries& perk, int times, std::string_view colour = {});  // its description with that gain
