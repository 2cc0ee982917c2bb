#pragma once
#include "battle/flow/FightCtrl.h"
#include "battle/monsters/monsterStatus.h"

// What all ways to put a monster on the field share.
namespace MonsterMaking {

// A unit from the pool, below the controller, without what its last use left on it. `pre` is its template: null when there
// is none of that name. `target` is whom it chases.
monsterStatus* take(FightCtrl& fight, const monsterInfo& row, std::string_view pre, Vec2 pos, Object* target);

double hitPoints(const monsterInfo& row);                  // with the row's multipliers
double raisedHP(double hitPoints, double percent);         // by so many percent, to whole points; never lowered
int raisedDamage(int damage, int percent);                 // the same

void setHP(monsterStatus& unit, double points);            // its most, and now
void setSpeed(monsterStatus& unit, float speed);           // units a second
// Its figure stands, or runs if its row says that it moves. `returns`: it goes back to that after each motion; other figures do so only
// after their unit's first skill.
void enliven(monsterStatus& unit, bool returns);

}  // namespace MonsterMaking
