#pragma once
#include <optional>
#include <string>

// The folder `assets`: beside the program or its build folder, or where the program is started. Throws when there is none.
std::string assetFolder();

std::optional<std::string> wholeFile(const std::string& path);  // none when it can't be read
