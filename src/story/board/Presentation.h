#pragma once
#include "engine/ui/Controls.h"

// How things come and go on the story board's screen.
namespace helper {
float displayText(Text& textObj, const std::string& text);  // types it; returns the seconds until it counts as done
void fadingSet(Object& object, bool show, float time);
void openUi(Object& panel);
void closeUi(Object& panel);                               // and destroys it
}
