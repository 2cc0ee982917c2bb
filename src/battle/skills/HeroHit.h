#pragma once
#include "battle/hero/Attributes.h"
#include "config/Skills.h"
#include "engine/contact/Collider.h"

class NpcStatus;
class charStatus;
class monsterStatus;

// What bullets and zones share when they hit.

// A hit by the hero's side on its way to the target, which works out the damage.
struct HeroHit {
    int64_t hate = 1;                          // damage; with a skill its row decides
    const skillConfig* skill = nullptr;        // the row that struck: one of these three
    const shenbing_skillInfo* weapon = nullptr;
    const npcSkill* npc = nullptr;
    skillAtton element;                        // more damage for one element; XI::BUFF: for all
    bool area = false;                         // by a zone: some affixes of bosses answer only that, others never

    void deal(monsterStatus& monster, bool critical) const;
    void deal(NpcStatus& npc, bool critical) const;
};

charStatus* fightHero();                       // null outside a battle

// Chance of a critical hit in percent, for a zone. ofSwords: the chance that a skill of the sword element begins with.
int zoneCritical(const skillConfig* skill, int ofSwords);

// Heroes 4 and 8 have a gift by which some hits by water and by talismans come twice.
bool repeatsSome();                            // the hero has that gift
bool isWater(const skillConfig* skill);
bool isTalisman(const skillConfig* skill);

// Everyone whose collider is within a circle, in order of making. Hits may remove some of them and start other searches.
template <class Visit>
void eachWithin(Vec2 centre, float radius, Layer layer, Visit&& visit) {
    static std::vector<Ref<Object>> idle;      // a warm fight allocates none
    std::vector<Ref<Object>> found = std::exchange(idle, {});
    found.clear();
    for (Collider* collider : Contacts::inCircle(centre, radius, Layers::of({layer}))) found.emplace_back(collider->object());
    for (const Ref<Object>& one : found)
        if (one.sameUse()) visit(*one);
    idle = std::move(found);
}
