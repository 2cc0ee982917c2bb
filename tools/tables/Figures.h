#pragma once
#include "engine/base/Containers.h"
#include <string>

// Texts that write out a figure which they have to take from a value, as config/Figures.h tells.
List<std::string> writtenFigures(const std::string& folder);

// Texts, mostly rules of a place, whose figure is not that of the constant they speak of.
List<std::string> differingFigures(const std::string& project);
