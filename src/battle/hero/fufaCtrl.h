#pragma once
#include <cstdint>

class charStatus;
class fufaSkill;
class Object;
struct skillConfig;

// Bullets of talismans. Mind arts of the water count for them once hero 8 has its sixth constellation.
namespace fufaCtrl {

float getMoveSpeed(const skillConfig& row, const fufaSkill& talisman);  // units a second
int getBulletNum(const skillConfig& row, const fufaSkill& talisman);
int64_t getBulletHate(const charStatus& hero, const skillConfig& row, const fufaSkill& talisman);
void setBullet(Object& bullet, const skillConfig& row, const fufaSkill& talisman);

}  // namespace fufaCtrl
