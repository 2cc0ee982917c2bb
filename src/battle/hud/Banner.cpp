#include "battle/hud/Banner.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

static const Registered<Banner> entry("Banner");

void Banner::shown() { since = Time::now(); }

void Banner::bend(Affine& place, Paint& paint) const {
    constexpr float kOpens = 0.25f, kCloses = 0.3f;
    const float age = float(Time::now() - since), left = seconds - age;
    const float open = eased(Ease::OutBack, clamp(age / kOpens, 0.f, 1.f)), gone = clamp(left / kCloses, 0.f, 1.f);
    place = place * Affine{1, 0, 0, open, 0, 0};
    paint.tint.a *= Time::scale() > 0 ? gone : 0;      // unseen while a window holds the battle: it would hang over that
}
