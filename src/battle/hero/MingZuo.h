#pragma once
#include "config/Heroes.h"

// What the constellation of the hero played gives him. Each point's gifts stand in the table mingZuo, beside its card.
enum class Gift : uint16_t {
    None,
#define GIFT(name, ...) name,
#include "battle/hero/Gifts.inc"
#undef GIFT
    Count
};

struct GiftName {
    const char *name, *cards;          // how cards tell of it, joined by "|"; empty: none does
};
const GiftName& nameOf(Gift gift);
List<std::pair<Gift, int>> giftsOf(const mingZuo& point);  // with their values

int gift(Gift wanted);                 // its value at the highest point that gives it, 1 where the table names none; 0: the hero lacks it
// Whether any hero has it, played or not. Only points that give nothing else count: so it is quick, and shops may ask each frame.
bool anyHeroGives(Gift wanted);
int playedMingZuoLv();                 // his getMingZuoLv, quick enough for formulas: at least 1; 0: he isn't unlocked
