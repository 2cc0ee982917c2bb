#pragma once
#include "tables/Source.h"
#include <map>

// Texts and numbers that the code hands to certain places, each with one file and line where it stands.
//
//     namedAt(sources, {"Templates::make(", ".weapon ="})
//
// A place is a field of a `Rule`, or a call, of which the first argument counts; "f(game," asks for the second. The name is
// followed back through parameters, constants, both sides of a "?", loops and rows of constant tables. What is put together
// while the game runs is not found: the player's command `walk` tries it.
using Named = std::map<std::string, std::string>;
// No: names that a function got as a parameter are left out, for it may hand on only some of them.
enum class Callers : bool { No, Followed };
Named namedAt(const List<Source>& sources, const List<std::string>& places, Callers callers = Callers::Followed);

// The first token of each run of tokens that reads like the pattern.
List<int> findTokens(const Source& file, const Source& pattern);

// The same in all files. Throws when there is none: what a check reads was renamed, and it would be content with nothing.
struct Spot {
    const Source& file;
    int at = 0;
};
List<Spot> findInAll(const List<Source>& sources, const std::string& pattern);
