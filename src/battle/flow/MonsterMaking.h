#pragma once
#include "battle/flow/FightCtrl.h"
#include "battle/monsters/monsterStatus.h"

// What all ways to put a monster on the field share.
namespace MonsterMaking {

// A unit of that template from the pool, below the controller, without what its last use left on it. None when there is
// no such template.
monsterStatus* take(FightCtrl& fight, const monsterInfo& row, std::string_view pre, Vec2 pos, Object* target);

double hitPoints(const monsterInfo& row);                  // with the row's multipliers
double raisedHP(double hitPoints, double percent);           // whole points; percents below 0 count as 0
int raisedDamage(int damage, int percent);

void setHP(monsterStatus& unit, double points);            // all of them
void setSpeed(monsterStatus& unit, float speed);
void enliven(monsterStatus& unit, bool back);              // stands or runs; back: after an attack it does so again

}  // namespace MonsterMaking
