#pragma once
#include "online/web/GuildHunt.h"

// The guild's formations: what they add to a fight of the hunt, and how they are put into slots.

enum class FormationType {             // rows of guildFormationShop
    None, AttackEffect_1, AttackEffect_2, AttackEffect_3, AttackEffect_4, AttackEffect_5, AttackEffect_6,
    AttackEffect_sword, AttackEffect_water, AttackEffect_fire, AttackEffect_wood, AttackEffect_lightning,
};

struct FormationModify {
    int value = 0, percentValue = 0;
};

// So many percent of an amount; modifiers add to both.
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
    FormationStat dotComboChance{1, 0};                // that lasting damage hurts once more
    FormationStat mingzuoTime{0, 100};                 // s put on the battle clock, by which constellations grow
    FormationStat shenbingTime{1, 100};                // factor of the main divine weapon's time
    FormationStat swordRatio, fireRatio, waterRatio, lightningRatio, woodRatio;  // added to an element's factor

    void HandleEffectFormation(FormationType formationType);
};

using FormationSlots = List<GuildActiveFormationSlotData>;

// Moves the formation into that slot from wherever it stands. Returns the words of a refusal, or none.
std::string placeFormation(FormationSlots& slots, int slot, int formation);
List<int> formationIds(const FormationSlots& slots);
