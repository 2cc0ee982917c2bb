#pragma once
#include <cstdint>

class charStatus;
class fufaSkill;
class Object;
struct skillConfig;

// Bullets of talismans: `row` is the talisman's skill, and the runes of `talisman` raise its values. Mind arts of the water
// count for them, too, once hero 8 has its sixth constellation.
namespace fufaCtrl {

float getMoveSpeed(const skillConfig& row, const fufaSkill& talisman);  // units a second
int getBulletNum(const skillConfig& row, const fufaSkill& talisman);    // bullets of a cast
int64_t getBulletHate(const charStatus& hero, const skillConfig& row, const fufaSkill& talisman);  // damage of a hit
void setBullet(Object& bullet, const skillConfig& row, const fufaSkill& talisman);  // speed, size, damage and frost of one from the pool

}  // namespace fufaCtrl
