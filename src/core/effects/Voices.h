#pragma once
#include <string_view>

// The noise of a battle: casts, hits and deaths. They sound side by side, each a little higher or lower than the last.
// Where many sound, each steps back. What finds no free voice, or comes too soon after its like, is left out. The player's option for sounds rules them.
class Voices {
public:
    static constexpr int kMost = 10;

    static void play(std::string_view clip, float volume, float pause, float pitch = 1);  // pause: s since this clip began last
};
