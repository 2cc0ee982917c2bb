#pragma once
#include "story/board/Model.h"
#include <map>
#include <set>

// Plays a chapter many times by its real rules, as weak and strong, thorough and hasty players, who win and lose their
// battles, and whose game is killed now and then. It touches no save, and the same script gives the same result.
struct Rehearsal {
    // Lines are told by their ids.
    std::set<int> shown;               // lines that some play came to
    std::set<int> stuckOn;             // the last new line of each play that could come to no end
    std::set<int> got;                 // keys of the once-only rewards taken: all plays are one player's
    std::map<int, int> paid;           // by line, how often its once-only reward was taken
    std::set<int> namesStranger;       // lines in which the hero named somebody of whom no line had told yet
};
Rehearsal rehearse(const BoardScript& script, const mapConfig& map);
