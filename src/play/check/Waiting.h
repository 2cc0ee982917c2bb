#pragma once
#include "engine/base/Containers.h"
#include <set>

// tests/waiting.txt: the things that are known to be missing, such as "screen shopPanel". The log tells of a missing
// thing as "there is no screen shopPanel".
namespace waiting {

std::set<std::string> things();
void strike(const std::set<std::string>& done);        // takes these lines out of the file
List<std::string> otherErrors();                       // of the log: all but those about a thing that waits
std::string projectFile(std::string_view path);        // by its path from the project's root

}  // namespace waiting
