#pragma once
#include "engine/base/Containers.h"

// The files of assets/art. For any thread.
namespace art {

// The file of a picture; "" when it has none. A picture is named by its path without the ending ("skill/phoenix"); those
// below icons, portraits, places, cave and ui by their file's name alone, or by another name from icons/same.txt.
std::string fileOf(std::string_view picture);

// The text files of a folder of assets/art in the order of their names, but "common.txt" last.
List<std::string> textsIn(std::string_view subfolder);

}  // namespace art
