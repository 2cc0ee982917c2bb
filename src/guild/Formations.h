#pragma once
#include "online/web/GuildHunt.h"

// The guild's formations: what they add to a fight of the hunt, and how they are put into slots.

enum class FormationType {             // by id of the table guildFormationShop, which tells what each does
    None, AttackEffect_1, AttackEffect_2, AttackEffect_3, AttackEffect_4, AttackEffect_5, AttackEffect_6,
    AttackEffect_sword, AttackEffect_water, AttackEffect_fire, AttackEffect_wood, AttackEffect_lightning,
};

struct FormationModify {               // what one formation adds to a stat
    int value = 0, percentValue = 0;
};

// An amount and the percent of it that count. Modifiers add to both before GetValue() multiplies them.
struct FormationStat {
    int baseValue = 0, basePercent = 0;
    List<FormationModify> modifierList;

    void AddModify(int value, int percentValue) { modifierList.add({value, percentValue}); }
    float GetValue() const;
};

// What formations change in a fight. The values here are those without any formation.
struct FormationData {
    FormationStat attackFinalRatio{1, 100};            // factor of the score
    FormationStat damageRatio{1, 100}, dotRatio{1, 100};  // of hits, and of lasting damage
    FormationStat dotComboChance{1, 0};                // 0 to 1: that a tick of lasting damage counts twice
    FormationStat mingzuoTime{0, 100};                 // s that the battle clock is ahead from the start: some constellations grow by it
    FormationStat shenbingTime{1, 100};                // factor of the time for which the main divine weapon works
    FormationStat swordRatio, fireRatio, waterRatio, lightningRatio, woodRatio;  // added to the factor of that element's damage

    void HandleEffectFormation(FormationType formationType);  // adds what this formation does
};

using FormationSlots = List<GuildActiveFormationSlotData>;

// Moves the formation into that slot, counted from 0, out of any other. Returns why not; empty: done.
std::string placeFormation(FormationSlots& slots, int slot, int formation);
List<int> formationIds(const FormationSlots& slots);   // by slot; 0: none in it
