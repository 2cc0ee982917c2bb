#pragma once
#include "engine/base/Basics.h"

class Collider;
class monsterStatus;

// All monsters on the field, and who of them stands in another's way. Asking costs little however many there are: where
// they stand is looked up once a frame, and only in frames that ask.
namespace Crowd {

void join(monsterStatus& unit);
void leave(monsterStatus& unit);

// Another monster stands on that way of the unit and holds it up. Frozen ones, bosses and kinds with `noBlock` never do.
bool blocks(const monsterStatus& unit, Vec2 from, Vec2 to);

bool crosses(const Collider& box, Vec2 from, Vec2 to);     // the straight way touches the box

}  // namespace Crowd
