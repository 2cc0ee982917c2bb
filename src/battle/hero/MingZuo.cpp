#include "battle/hero/MingZuo.h"
#include "state/Player.h"

// Whether a hero is unlocked stands in a text that is long to read; it is read again when the text has changed.
int playedMingZuoLv() {
    static int hero = 0;
    static std::string heroes;
    static bool unlocked = false;
    if (hero != game.curHero->id || heroes != game.strOpenHero) {
        hero = game.curHero->id;
        heroes = game.strOpenHero;
        unlocked = isHerounLock(game, hero);
    }
    return unlocked ? std::max(game.dicHeroMingZuo.get(hero, 0), 1) : 0;
}

bool reachesAny(std::initializer_list<HeroLevel> levels) {
    const int played = game.curHero ? game.curHero->id : 0;
    for (const auto& [hero, level] : levels)
        if (hero == played && getMingZuoLv(hero) >= level) return true;
    return false;
}
