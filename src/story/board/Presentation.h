#pragma once
#include "engine/ui/Controls.h"

// How things come and go on the story board's screen.
namespace helper {
float displayText(Text& textObj, const std::string& text);  // letter by letter; returns the seconds until a tap may go on
void fadingSet(Object& object, bool show, float time);      // fades it in or out in so many seconds
void openUi(Object& panel);                                 // unfolds it
void closeUi(Object& panel);                                // folds it up and destroys it
}
