#include "config/Amounts.h"
#include "config/Perks.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "engine/base/Text.h"

double shownAmount(int attribute, double amount) {
    // All attributes of cooldown that a text tells by Y or {0}, and the mind art 41211. Other texts halve the amount themselves.
    static const List<int> kCooldown = {14, 9005, 9031, 739914, 739915, 41211};
    return kCooldown.contains(attribute) ? amount / 2 : amount;
}

int gainOf(const entries& perk, int times) {
    const List<int> gains = Helper::getSplitArray(perk.param1);
    int sum = 0;
    for (int i = 0; i < std::min(times, gains.count()); ++i) sum += gains[i];
    return sum;
}

std::string wordsOf(const entries& perk, int times, std::string_view colour) {
    // upSkill is a list, but each perk that improves a skill names one attribute: {0} can tell no more.
    const int attribute = perk.type == PerkKind::ImprovesSkill ? Helper::wholeOf(perk.upSkill) : perk.Herosubtype;
    const std::string amount = Helper::figure(shownAmount(attribute, gainOf(perk, times)));
    return text::replaced(perk.desc, "{0}", colour.empty() ? amount : Helper::getColorName(amount, colour));
}
