#pragma once
#include <string_view>

// The noise of a battle: casts, hits and deaths. They sound side by side, each a little higher or lower than the last.
// Where many sound, each steps back. What finds no free voice, or comes too soon after its like, is left out. The player's option for sounds rules them.
class Voices {
public:
    static constexpr int kMost = 16;   // sounds at a time

    // volume, pitch: 1 as the clip is. pause: real seconds that must have passed since this clip began last.
    static void play(std::string_view clip, float volume, float pause, float pitch = 1);
};
