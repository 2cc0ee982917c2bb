#pragma once
#include "battle/skills/simpleButtleControll.h"

// A strike touches nobody before or after these seconds of its life. Without an end it stays sharp.
inline void strikeBetween(Object& bullet, float from, float to = 0) {
    Collider& reach = bullet.need<Collider>();
    simpleButtleControll& hit = bullet.need<simpleButtleControll>();
    reach.enable(from <= 0);
    if (from > 0) hit.after(from, [&reach] { reach.enable(true); });
    if (to > 0) hit.after(to, [&reach] { reach.enable(false); });
}
