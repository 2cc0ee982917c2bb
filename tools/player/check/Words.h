#pragma once
#include "tables/Source.h"

// Texts of the assets and of the code that use a word which docs/words.md has replaced.
List<std::string> faultsOfWords(const List<Source>& sources);
