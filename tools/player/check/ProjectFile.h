#pragma once
#include "core/Bundle.h"

// A file or folder of the project, by its path from the root.
inline std::string projectFile(std::string_view path) { return Bundle::assets + "/../" + std::string(path); }
