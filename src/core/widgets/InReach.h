#pragma once
#include "engine/ui/Canvas.h"

// Finds controls as a player does. A control is named by the end of its path, or by "A B": the end B, somewhere below A. With
// "#ROW" behind the name, it counts only while it is about that row of its table, such as a recipe.

void setAbout(Control& control, int row);              // tells the row for "#ROW"
bool isNamed(const Object& object, std::string_view name);
bool canBePressed(Control& control);
bool isOpenTab(const Control& control);                // a tap on it would do nothing
Control* frontmost(const std::function<bool(Control&)>& wanted, Object* below = nullptr);  // the last drawn that is shown and `wanted`
Control* frontWindow();                                // null when no window is open over the scene
bool isInFront(const Object& screen);                  // it is shown, and no window but its own lies over it
Control* inReach(std::string_view name);               // the frontmost of that name that can be pressed; a red dot stands for the button it is on
// The control of the last of these names, with commas between, that can be pressed now; no open tab. isFirst: it is the first name's.
Control* lastInReach(std::string_view way, bool* isFirst = nullptr);
