#pragma once
#include "engine/object/Object.h"

class NpcStatus;
class monsterStatus;
struct monsterSkill;
struct npcSkill;
struct skillConfig;

// Rings and fans of bullets.
namespace Permutation {

// An angle for each bullet, in degrees from the middle. `width`: degrees in all. isSector: a fan with a bullet at either edge; false:
// each bullet has its share of the width, as in a ring of 360, and a single one flies anywhere. An odd number goes up from the least
// angle, an even one down from the greatest, and 0 gives one angle and an error in the log.
List<float> BulletPermutation360Data(int count, float width, bool isSector);

// Makes those bullets as children of the parent, ready to fly. isPlayer: of the hero's side.
void BulletPermutation360Instan(const skillConfig& skill, Object& parent, int count, float width, bool isSector, bool isPlayer);  // unused
void BulletPermutation360InstanNPC(NpcStatus& npc, const npcSkill& skill, Object& parent, int count, float width, bool isSector,
                                   bool isPlayer);     // changes nothing: the NPC's own side counts
void BulletPermutation360Instan_Monster(monsterStatus& monster, const monsterSkill& skill, Object& parent, int count, float width,
                                        bool isSector);

}  // namespace Permutation
