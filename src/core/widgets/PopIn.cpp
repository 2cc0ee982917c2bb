/*
 * Plays entrances in real time: `shown` notes the start, from which `bend` works out the look at
 * each call, while `growIn` leaves it to tweens.
 */
#include "core/widgets/PopIn.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

static const Registered<PopIn> entry("PopIn");

void PopIn::shown() { since = Time::real(); }

void PopIn::bend(Affine& place, Paint& paint) const {
    const float k = (float(Time::real() - since) - delay) / seconds;
    if (k >= 1) return;
    const float come = eased(Ease::OutBack, std::max(k, 0.f)), size = mix(scale, 1, come);
    const Vec2 away = from * (1 - come);
    place = place * Affine{size, 0, 0, size, away.x, away.y};
    // Unseen during the delay, where k is negative, and opaque from half the time on, k = 0.5.
    paint.tint.a *= clamp(2 * k, 0.f, 1.f);
}

void growIn(Object& frame) {
    constexpr float kSmall = 0.9f, kGrow = 0.3f, kFaded = 0.1f, kFade = 0.2f;
    frame.setLocalScale(kSmall);
    frame.getOrAdd<Group>().alpha = kFaded;
    fadeTo(frame, 1, kFade).realTime();
    scaleTo(frame, {1, 1}, kGrow).ease(Ease::OutExpo).realTime();
}
