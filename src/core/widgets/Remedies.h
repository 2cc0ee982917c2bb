#pragma once
#include <string>

// What a player can do about a refusal, as far as its own words leave it out: a row of the table `refusal`, or where the
// goods come from that he lacks. It names only places that are open to him; when there is none, it says when the next one
// opens. Empty: nothing to add.
std::string remedyFor(const std::string& refusal);
bool isPlaceOpen(const std::string& name);  // by the table `place`
void lacks(int item);                  // names the goods for the tip that follows, where the wallet wasn't asked to pay
