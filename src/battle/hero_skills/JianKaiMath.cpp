/*
 * Each step the unwound angle grows by half of angularSpeed, and the place is worked out afresh
 * from it, so rounding errors in position don't pile up.
 */
#include "battle/hero_skills/JianKaiMath.h"
#include "engine/object/Time.h"

static const Registered<JianKaiMath> entry("JianKaiMath");

void JianKaiMath::begin(float degrees, float speed) {
    EulerZ = degrees;
    angularSpeed = speed;
    angled = 0;
    settle();
}

void JianKaiMath::step() {
    angled += angularSpeed * Time::delta() * 0.5f;
    angularSpeed -= Time::delta();
    settle();
}

void JianKaiMath::settle() {           // the involute of a circle
    const float cosine = std::cos(angled), sine = std::sin(angled);
    const Vec2 along = Vec2::towards(EulerZ), across{-along.y, along.x};
    // The distance from the parent is aroundRadius * sqrt(1 + angled * angled): with radius 2, 2
    // units at 0 and about 4.5 at 2 radians.
    const Vec2 at = (along * (cosine + angled * sine) + across * (sine - angled * cosine)) * aroundRadius;
    object().setLocalPosition(at);
    if (needRot) object().setRight({-at.y, at.x});
}
