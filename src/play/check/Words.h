#pragma once
#include "engine/base/Containers.h"

// Texts of the game that use a word which docs/words.md has replaced.
List<std::string> faultsOfWords();
