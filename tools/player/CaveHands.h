#pragma once
#include "cave/map/Things.h"

// What a player's fingers do in the cave. All of it goes by taps and drags; only the view and the lists are moved directly.
// A path is a chain of names, such as "uiPre/btnClose", each somewhere below the one before, the first below the canvas; only what is
// shown counts, the frontmost first.
namespace hands {

Object* shown(std::string_view path);                  // null: nothing of that name is shown
void tap(Object& control);                             // throws when it is covered, can't be pressed or the like
void tap(std::string_view path);                       // also throws when it isn't shown
bool tapIfThere(std::string_view path);                // false: it isn't shown
void pass(double seconds);                             // waits so long of real time, by long frames: that takes less work
void closePanels();                                    // all that lie over the cave, also the window that shows what came

// Taps the row with that text, or its button of that name. False: there is no such row.
bool tapRow(std::string_view list, const std::string& words, std::string_view button = {});
bool tapTile(std::string_view list, int item);         // the tile of that item; false: none
void chooseAmount(int amount);                         // in the open panel; at most what it allows

bool select(MapThing& thing);                          // taps it, so that its buttons show; false: other things hide it
bool open(script_build& building);                     // opens its panel, and closes a help page that lies over it
bool place(const BuiltDongFu& row);                    // puts such a building on free ground, out of the build menu; false: there is none
void study(int node);                                  // a row of techTree

}  // namespace hands
