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

int gift(Gift wanted);                 // its value, of the highest point that gives it: 1 where none is named; 0: he hasn't it
bool anyHeroGives(Gift wanted);        // also one who isn't played; of a point that gives just this
int playedMingZuoLv();
