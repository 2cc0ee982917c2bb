#pragma once
#include "engine/base/Containers.h"

// The game as a player sees it: frames in real time, drawn, and waiting for nothing.
class Live {
public:
    static inline bool on = false;
    static void frame();
    static List<std::string> flaws();                  // seen since the last call: missing pictures, words that don't suit their ground
};
