#pragma once
#include "engine/base/Containers.h"

// What is wrong with the looks of what lies in front on the screen, one line each: words that are too small, leave their
// place or run into others, and buttons that are too small, overlap or can't be pressed. Only what is sure to be wrong is told.
List<std::string> flawsOnScreen();
