#pragma once
#include "state/records/npcData.h"

// The rules of the inheritance hall: a cultivator leaves the nine realms, and another takes up the arts that she left.
namespace legacy {

using Arts = Dict<int, int>;                           // levels by art
constexpr int kMostDivine = 4, kMostMindArts = 6;

bool mayInherit(const npcInfo& npc);
bool mayLeave(const npcInfo& npc);
bool leave(const Shared<npcInfo>& npc);                // from the roster and the open cave; false: she may not, or is gone
Arts withLegacy(const npcInfo& heir, const ddccInfo& left);  // what she would know
std::string inherit(npcInfo& heir, int leaver);        // the refusal; empty: done

}  // namespace legacy
