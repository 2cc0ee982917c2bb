#pragma once
#include "engine/ui/Controls.h"

// The button that wears a thing, or takes it off once it is worn.
inline void showWorn(Button& button, bool worn, const char* wear = "装备") {
    button.label = worn ? "卸下" : wear;
    button.surface = worn ? "paper" : "jade";
}
