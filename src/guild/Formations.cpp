/*
 * Turns formation ids into changes of a fight's stats, and keeps a formation from standing in two
 * slots. HandleEffectFormation only appends modifiers, and GetValue sums them at each reading, so
 * formations may be applied in any order.
 */
#include "guild/Formations.h"
#include "config/Guild.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"

float FormationStat::GetValue() const {
    // A stat of 1 at 100% with a modifier (0, 20) gives 120 / 100 * 1 = 1.2. An element's stat
    // with (1, 15) gives 15 / 100 * 1 = 0.15.
    float value = float(baseValue), percent = float(basePercent);
    for (const FormationModify& modify : modifierList) value += float(modify.value), percent += float(modify.percentValue);
    return percent / 100 * value;
}

void FormationData::HandleEffectFormation(FormationType formationType) {
    using enum FormationType;
    // Has to come before the table is read: an empty slot's id is 0.
    if (formationType <= None || formationType > AttackEffect_lightning) return;
    // The values for Y and X in the formation's description, in this order; most have no X.
    const List<std::string> numbers = text::split(SD::guildFormationShop_dic.at(int(formationType)).effect_value, ',');
    const int y = toInt(Helper::numberOf(numbers[0]));
    // A function, so that numbers[1] is touched only in the cases that use a second number.
    const auto x = [&] { return toInt(Helper::numberOf(numbers[1])); };
    switch (formationType) {
        case AttackEffect_1: return attackFinalRatio.AddModify(0, y);
        case AttackEffect_2: return mingzuoTime.AddModify(y, 0);
        case AttackEffect_3: return dotRatio.AddModify(0, y), damageRatio.AddModify(0, -x());
        case AttackEffect_4: return dotComboChance.AddModify(0, y);
        case AttackEffect_5: return shenbingTime.AddModify(0, y), attackFinalRatio.AddModify(0, -x());
        case AttackEffect_6: return dotRatio.AddModify(0, -y), damageRatio.AddModify(0, x());
        // An element's ratio begins as 0% of 0. So its formation adds the amount, too: Y% of 1.
        case AttackEffect_sword: return swordRatio.AddModify(1, y);
        case AttackEffect_water: return waterRatio.AddModify(1, y);
        case AttackEffect_fire: return fireRatio.AddModify(1, y);
        case AttackEffect_wood: return woodRatio.AddModify(1, y);
        case AttackEffect_lightning: return lightningRatio.AddModify(1, y);
        case None: return;
    }
}

std::string placeFormation(FormationSlots& slots, int slot, int formation) {
    if (!slots[slot].status) return slot > 0 && !slots[slot - 1].status ? "请先解锁上一个阵盘槽位" : "请先解锁阵盘槽位";
    // Clears before it writes. Placing 5 into slot 0 of {3, 0, 5} gives {5, 0, 0}: the 3 is
    // dropped, not swapped.
    for (GuildActiveFormationSlotData& other : slots)
        if (other.BuffID == formation) other.BuffID = 0;
    slots[slot].BuffID = formation;
    return {};
}

List<int> formationIds(const FormationSlots& slots) {
    List<int> ids;
    for (const GuildActiveFormationSlotData& slot : slots) ids.add(slot.BuffID);
    return ids;
}
