#include "battle/hero/MingZuo.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "state/Player.h"

const GiftName& nameOf(Gift gift) {
    static constexpr GiftName kNames[] = {
        {"None", ""},
#define GIFT(name, ...) {#name, "" __VA_ARGS__},  // "" alone where no card tells of it
#include "battle/hero/Gifts.inc"
#undef GIFT
    };
    return kNames[size_t(gift)];
}

List<std::pair<Gift, int>> giftsOf(const mingZuo& point) {
    static const std::map<std::string, Gift> kByName = [] {
        std::map<std::string, Gift> gifts;
        for (int gift = 1; gift < int(Gift::Count); ++gift) gifts[nameOf(Gift(gift)).name] = Gift(gift);
        return gifts;
    }();
    List<std::pair<Gift, int>> gifts;
    if (point.gives.empty()) return gifts;
    for (const std::string& given : text::split(point.gives, ',')) {
        const List<std::string> parts = text::split(given, ':');
        const auto gift = kByName.find(parts[0]);
        if (gift == kByName.end()) throw Failure("the constellation point " + point.name + " gives " + parts[0] + ", which no rule knows");
        gifts.add({gift->second, parts.count() > 1 ? Helper::wholeOf(parts[1]) : 1});
    }
    return gifts;
}

// Whether a hero is unlocked stands in a text that is long to read; it is read again when the text has changed.
int playedMingZuoLv() {
    static int hero = 0;
    static std::string heroes;
    static bool unlocked = false;
    if (!game.curHero) return 0;
    if (hero != game.curHero->id || heroes != game.strOpenHero) {
        hero = game.curHero->id;
        heroes = game.strOpenHero;
        unlocked = isHerounLock(game, hero);
    }
    return unlocked ? std::max(game.dicHeroMingZuo.get(hero, 0), 1) : 0;
}

// Formulas ask this many times a hit: it is worked out anew only for another hero, level or table.
int gift(Gift wanted) {
    static int hero = 0, level = 0, points = 0;
    static std::array<int, size_t(Gift::Count)> values{};
    const int levelNow = playedMingZuoLv(), heroNow = game.curHero ? game.curHero->id : 0;
    if (hero != heroNow || level != levelNow || points != SD::mingZuo.count()) {
        hero = heroNow, level = levelNow, points = SD::mingZuo.count();
        values.fill(0);
        for (int point = 1; point <= level; ++point)
            if (const mingZuo* row = SD::mingZuo.find(hero * 10 + point))
                for (const auto& [given, value] : giftsOf(*row)) values[size_t(given)] = value;
    }
    return values[size_t(wanted)];
}

bool anyHeroGives(Gift wanted) {
    for (const auto& [id, point] : SD::mingZuo)
        if (point.gives == nameOf(wanted).name && getIsUnLockHeroMingZuo(game, id / 10, id % 10)) return true;
    return false;
}
