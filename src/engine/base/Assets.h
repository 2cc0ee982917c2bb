#pragma once
#include <string>

// The folder `assets`: beside the program or its build folder, or where the program is started. Throws when there is none.
std::string assetFolder();
