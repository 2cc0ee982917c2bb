#pragma once
#include <string>
#include <string_view>

struct entries;

// Amounts as texts tell them.

double shownAmount(int attribute, double amount);      // also by the id of a mind art; two points of cooldown are 1% faster
int gainOf(const entries& perk, int times);            // of all these choices together
std::string wordsOf(const entries& perk, int times, std::string_view colour = {});  // with what they bring, in that colour
