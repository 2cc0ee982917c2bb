#pragma once
#include "battle/hero/Attributes.h"
#include <array>

struct HeroAttributes;

// The hero's growth summed up for one build. Percentages are whole: 10 = a tenth more.
struct AttrGraph {
    using ByElement = std::array<float, XI::kCount>;  // by XI

    int baseAttack = 0;                      // of the hero and the equipment
    int baseHP = 0;                          // of realm and hero
    int baseDefense = 0;                     // of the realm
    float baseCritical = 0;                  // chance, percent
    int baseCriticalDamage = 0;              // unused
    float baseSpeed = 0;                     // tenths of a unit a second
    float basePickRange = 0;                 // units
    float PlayerAttack = 0;                  // percent, like all up to PickRang
    float PlayerSwordElement = 0, PlayerWaterElement = 0, PlayerFireElement = 0;  // damage of an element
    float PlayerWoodElement = 0, PlayerThunderElement = 0, PlayerQiElement = 0;
    float PlayerCriticalChance = 0;
    ByElement PlayerCriticalChanceXI{};      // on top, by element
    float PlayerCriticalDamage = 0;          // shown to the player
    ByElement PlayerCriticalDamageXI{};      // no rule reads it: monsterDamageCritical.cpp has its own
    float PlayerDefensePenetration = 0, PlayerPercentageDefensePenetration = 0, PlayerCoolingReduction = 0;  // unused
    float PlayerHP = 0;
    float PlayerDefense = 0;
    float PlayerPercentageDefense = 0, PlayerHPRecovery = 0;  // unused
    float PlayerSpeed = 0;
    float PickRang = 0;
    float DingZhiMultiplier = 1;             // factor of all damage
    float DingZhiDoubleDamageMultiplier = 1; // of critical hits; no rule reads it
    float DingZhiAllXiMultiplier = 1;        // of all elements; no rule reads it
    int zhuangBeiAddHP = 0;                  // flat, of the equipment and all else that adds baseHP
    int zhuangBeiAddAttack = 0;              // flat, of the equipment; no rule reads it: baseAttack holds it, too
    bool haseZhuangBei21 = false;            // effect 21 of equipment, which costs three tenths of the hit points

    void clear();                            // all but the last three; unused
    int getPlayerAttack() const;
    int getMaxHP() const;                    // without Gift::HitPoints and addMaxHP, which getMaxHp of the hero adds
};

// Builds the hero's base values and attribute tables anew from the player's growth and sums them up. It works without a
// battle: see HeroAttributes.
AttrGraph initGraph(HeroAttributes& hero);
AttrGraph summed(const HeroAttributes& hero);  // of what his tables hold now
