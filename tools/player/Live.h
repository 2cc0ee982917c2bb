#pragma once
#include "engine/base/Containers.h"

// The game as a player sees it: frames in real time, drawn, and waiting for nothing.
class Live {
public:
    static inline bool on = false;                     // Player::frame() is this one then
    static void frame();                               // waits until it is due
    static List<std::string> flaws();                  // of the frames since the last call: missing pictures, words hard to read
};
