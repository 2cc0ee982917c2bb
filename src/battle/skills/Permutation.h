#pragma once
#include "engine/object/Object.h"

class NpcStatus;
class monsterStatus;
struct monsterSkill;
struct npcSkill;
struct skillConfig;

// Rings and fans of bullets.
namespace Permutation {

// Angles in degrees about the centre direction. A full ring: 360 and no sector. One bullet of a ring goes anywhere.
List<float> BulletPermutation360Data(int sumBulletNmber, float sectorBulletAngle, bool isSector);

// A bullet for each angle below the parent, ready to fly.
void BulletPermutation360Instan(const skillConfig& skill, Object& parent, int sumBulletNmberm, float sectorBulletAngle, bool isSector,
                                bool isPlayer);
void BulletPermutation360InstanNPC(NpcStatus& npcstatus, const npcSkill& skill, Object& parent, int sumBulletNmberm,
                                   float sectorBulletAngle, bool isSector, bool isPlayer);
void BulletPermutation360Instan_Monster(monsterStatus& monster, const monsterSkill& skill, Object& parent, int sumBulletNmberm,
                                        float sectorBulletAngle, bool isSector);

}  // namespace Permutation
