#pragma once
#include "state/records/npcData.h"

// The rules of the inheritance hall: a cultivator leaves the nine realms, and another takes up the arts that she left.
namespace legacy {

using Arts = Dict<int, int>;                           // by art: its level, 1 to 3
constexpr int kMostDivine = 4, kMostMindArts = 6;      // arts of each kind that an heir may end up with

bool mayInherit(const npcInfo& npc);                   // an ordinary cultivator, who isn't on trial
bool mayLeave(const npcInfo& npc);                     // one of those, from level 70 on, or from the one that her attributes set
bool leave(const Shared<npcInfo>& npc);                // takes her off the roster and the open cave; false: she may not, or is gone
Arts withLegacy(const npcInfo& heir, const ddccInfo& left);  // what the heir would know; of an art that both have, the higher level
std::string inherit(npcInfo& heir, int leaver);        // leaver: the id she had, which her legacy keeps. The refusal; empty: done

}  // namespace legacy
