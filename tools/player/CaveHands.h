#pragma once
#include "cave/map/Things.h"

// What a player's fingers do in the cave. All of it goes by taps and drags; only the view and the lists are moved directly.
// A path is a chain of names, each somewhere below the one before; only what is shown counts, the frontmost first.
namespace hands {

Object* shown(std::string_view path);
void tap(Object& control);                             // throws when a finger could not
void tap(std::string_view path);
bool tapIfThere(std::string_view path);
void pass(double seconds);                             // waits, by long frames: that takes less work
void closePanels();

bool tapRow(std::string_view list, const std::string& words, std::string_view button = {});  // false: no row says so
bool tapTile(std::string_view list, int item);
void chooseAmount(int amount);                         // in the open panel, or as many as it allows

bool select(MapThing& thing);                          // makes it the near object; false: nothing of it is in front
bool open(script_build& building);                     // opens its panel, and closes a help page that lies over it
bool place(const BuiltDongFu& row);                    // drags one from the build menu to free ground; false: there is none
void study(int node);

}  // namespace hands
