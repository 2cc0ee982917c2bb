#pragma once
#include "tables/Source.h"

// Tells of texts in the assets, the code and the tools that use a word which docs/words.md has replaced, or double their
// punctuation; and of descriptions that promise what the rules don't give, or leave out what a player must know.
List<std::string> faultsOfWords(const List<Source>& sources);
