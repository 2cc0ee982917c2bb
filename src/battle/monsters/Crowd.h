#pragma once
#include "engine/base/Basics.h"

class Collider;
class monsterStatus;

// All monsters on the field, and who of them stands in another's way. Asking costs little however many there are: where
// they stand is looked up once a frame, and only in frames that ask.
namespace Crowd {

void join(monsterStatus& unit);
void leave(monsterStatus& unit);

// Whether the unit meets another on that way that may hold it up: not frozen, no boss, and not a kind that never
// blocks.
bool blocks(const monsterStatus& unit, Vec2 from, Vec2 to);

bool crosses(const Collider& box, Vec2 from, Vec2 to);

}  // namespace Crowd
