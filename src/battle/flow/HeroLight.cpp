/*
 * Darkens the view around an object with 18 rings of 32 quads each, leaving the ground within half
 * the radius clear. Each ring is darker than the one inside it, which makes the fade.
 */
#include "battle/flow/HeroLight.h"
#include "engine/draw/Camera.h"

static const Registered<HeroLight> entry("HeroLight");

// Rings of growing darkness about the light, the last one beyond the edges of the view.
void HeroLight::draw(Batch& batch) {
    if (falloffIntensity <= 0) return;
    constexpr int kRings = 18, kSides = 32;
    constexpr float kDarkest = 0.85f, kFar = 200;
    const Vec2 middle = object().position();
    for (int ring = 0; ring < kRings; ++ring) {
        // With radius 12 the first ring runs from 6 to 6.33 and the last from 11.67 to 200.
        const float near = radius * (0.5f + 0.5f * float(ring) / kRings);
        const float far = ring + 1 < kRings ? radius * (0.5f + 0.5f * float(ring + 1) / kRings) : kFar;
        // At intensity 0.8 this climbs from 0.038 to 0.68.
        const float dark = std::min(1.0f, falloffIntensity) * kDarkest * float(ring + 1) / kRings;
        for (int side = 0; side < kSides; ++side) {
            const Vec2 from = Vec2::towards(360.0f * float(side) / kSides), to = Vec2::towards(360.0f * float(side + 1) / kSides);
            const Vec2 corners[] = {middle + from * near, middle + from * far, middle + to * far, middle + to * near};
            batch.shape(corners, 4, Colour{0.02f, 0.05f, 0.06f, dark});
        }
    }
}

// The whole view, since the darkness reaches far beyond the light's radius.
Rect HeroLight::extent() const {
    const Camera* camera = Camera::main();
    return camera ? camera->view() : Rect{};
}
