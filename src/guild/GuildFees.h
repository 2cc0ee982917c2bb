#pragma once
#include "online/web/Guild.h"

// Founding and donating are done by the server and paid by the game. Each is noted in the save before it is asked for, and
// paid once: at the reply, or, when that was lost, as soon as the server is seen to have done it.

namespace guild {

constexpr char kFoundingFee[] = "6:200", kDonation[] = "1:30000";

void noteFounding(const std::string& name);            // empty: it was refused
void settleFounding(const std::string& name);          // he leads the guild of that name

void noteDonation(bool asked);                         // false: it was refused
bool isDonationOpen();                                 // one of today has had no answer
bool settleDonation(const std::string& goods);         // takes the copper and grants these; false: it is settled already

}  // namespace guild
