#pragma once
#include <cstdint>

// How the schedulers cast and end a skill of the hero's side, whatever its script does. Casts.cpp lists the skills that differ
// from these defaults.
struct CastRule {
    enum Place : uint8_t { AtCaster, OnCaster, InView, Nowhere };  // OnCaster: moves with him; InView: the middle of the screen
    // Why a cast ended, a bit each: its time was up, removeSkill(), removeAllSkills().
    enum Ending : uint8_t { Never = 0, Expired = 1, Removed = 2, AllRemoved = 4, Always = 7 };

    Place place = AtCaster;
    float lift = 0;                    // units over the caster's feet
    int codex = 0;                     // fused skill that this cast enters in the player's codex; 0: itself, if it is a first fusion
    uint8_t told = Always;             // after which endings endSkill() of its script is called
    const char* skillPre = nullptr;    // template of its object; null: the one that its row names
    bool inert = false;                // its object is only made: no script is called
};

// Template of the swords that 40101 and 4010140 send out: red ones with a certain pet or keepsake.
const char* waveBulletOf(int skillid);

const CastRule& castRule(int skillid);
