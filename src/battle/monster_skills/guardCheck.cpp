/*
 * Tests on request whether the hero's position lies in a zone, and separately polls a stream's
 * collider to hurt him at intervals while they overlap.
 */
#include "battle/monster_skills/guardCheck.h"
#include "battle/flow/FightCtrl.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "engine/object/Time.h"

static const Registered<guardCheck> guardEntry("guardCheck");
static const Registered<FartparticleCollision> streamEntry("FartparticleCollision");

static bool isHero(const Touch& touch) { return touch.object().name() == "Player"; }

std::pair<bool, Rect> guardCheck::isHeroIn() const {
    // Only his position counts, so he can touch the zone's edge and still be outside.
    const Rect bounds = box->bounds();
    return {bounds.contains(game.fightCtrl->player->position()), bounds};
}

// Other objects leave the flag as it was.
void guardCheck::touched(const Touch& touch) { isHeroStaIn |= isHero(touch); }
void guardCheck::parted(const Touch& touch) { isHeroStaIn &= !isHero(touch); }

void FartparticleCollision::step() {
    constexpr double kBetweenHits = 0.3;  // s
    if (!game.fightCtrl || Time::now() - lastHateTick < kBetweenHits) return;
    const Collider& stream = object().need<Collider>();
    if (!stream.enabled() || !stream.overlaps(game.fightCtrl->player->need<Collider>())) return;
    // Set only by a hit, so time spent outside counts too: hit at 10.0 s, back at 10.4 s, he is
    // hurt at once.
    lastHateTick = Time::now();
    hurtHero(hate, ownerMonster);
}
