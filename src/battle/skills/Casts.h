#pragma once
#include <cstdint>

// How the schedulers cast and end a skill of the hero's side, whatever its script does. Casts.cpp lists what is special;
// the rest begins at the caster's feet, hears of its end and gives its bullets back with it.
struct CastRule {
    enum Place : uint8_t { AtCaster, OnCaster, InView, Nowhere };  // OnCaster: hangs on him; InView: its middle
    enum Ending : uint8_t { Never = 0, Expired = 1, Removed = 2, AllRemoved = 4, Always = 7 };

    Place place = AtCaster;
    float lift = 0;                    // units over the caster's feet
    int codex = 0;                     // fused skill that the player has found by this cast
    uint8_t told = Always;             // endings of which its script is told
    const char* skillPre = nullptr;    // template of its object, whatever its row names
    const float* angle = nullptr;      // degrees at which its object begins
    bool inert = false;                // its object is only made: no script is called
};

// Degrees at which the last ring of these divine abilities stopped. Their scripts note it; the next cast goes on there.
inline float lastQuaternion40206 = 0, lastQuaternion4020640 = 0;

const char* waveBulletOf(int skillid);     // of the sword rings 40101 and 4010140: red for a pet or a keepsake

const CastRule& castRule(int skillid);
