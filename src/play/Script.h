#pragma once
#include <string>

// The game's end of the line to tools/drive: obeys until the line is closed.
void obeyDriver(const std::string& clockFile);
