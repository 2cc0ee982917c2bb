#pragma once
#include <cstdint>

// How the schedulers cast and end a skill of the hero's side, whatever its script does. Casts.cpp lists what is special;
// the rest begins at the caster's feet, hears of its end and gives its bullets back with it.
struct CastRule {
    enum Place : uint8_t { AtCaster, OnCaster, InView, Nowhere };  // OnCaster: hangs on him; InView: its middle
    enum Ending : uint8_t { Never = 0, Expired = 1, Removed = 2, AllRemoved = 4, Always = 7 };

    Place place = AtCaster;
    float lift = 0;                    // units over the caster's feet
    int codex = 0;                     // fused skill that the player has seen now
    uint8_t told = Always;             // ends at which its script hears of it
    uint8_t clearsItself = Never;      // ends at which its script takes back the bullets
};

const CastRule& castRule(int skillid);
