#pragma once
#include "engine/base/Containers.h"

// The files of assets/art. For any thread.
namespace art {

// The file of a picture; "" when it has none. A picture is named by its path without the ending ("skill/phoenix"); those
// below icons, portraits, places, cave and ui by their file's name alone, or by another name from icons/same.txt.
std::string fileOf(std::string_view picture);

List<std::string> pictureNames();                      // of all pictures that have a file of their own
List<std::string> figureNames();                       // of the drawings in figures: "wolf"
std::string firstName(std::string_view picture);       // the first name of its line in icons/same.txt; without one, itself
Vec2 svgSize(std::string_view svg, const std::string& file);  // by its viewBox; throws unless both sides are 1 to 4096

// The text files of a folder of assets/art in the order of their names, but "common.txt" last: of several lines that fit, the first
// counts, and its are the most general.
List<std::string> textsIn(std::string_view subfolder);

}  // namespace art
