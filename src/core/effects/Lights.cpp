/*
 * Drives a beam whose width is animated by a task, and draws a slanted band of light that sweeps
 * over an image. The beam keeps its length in `value`, from which its points are set both when it
 * is shown and when it gets a new target. The band is worked out afresh from the clock at each
 * drawing and cut to the image's sides.
 */
#include "core/effects/Lights.h"
#include "engine/object/Time.h"

static const Registered<LaserLightController> laserEntry("LaserLightController");
static const Registered<SetFlowTexMaterial> flowEntry("SetFlowTexMaterial");

// ---- Beam -------------------------------------------------------------------------------------------------------

void LaserLightController::made() {
    if (!beam) beam = object().getBelow<Line>();
    if (!beam) beam = object().add<Line>();
    beam->local = true;
    // Read before widen() first overwrites it; later it could be a half-open width.
    width = beam->widthFrom;
    startFX = object().findBelow("Corestart");
    endFx = object().findBelow("Point_end");
}

Task LaserLightController::widen(float from, float to, float seconds) {
    for (float elapsed = 0;; elapsed += Time::delta()) {
        // Set before the test for the end, so the last step lands exactly on `to`.
        beam->widthFrom = beam->widthTo = width * mix(from, to, std::min(1.f, elapsed / seconds));
        if (elapsed >= seconds) co_return;
        co_await nextFrame();
    }
}

void LaserLightController::shown() {
    if (startFX) startFX->activate(true);
    beam->points = {{0, 0}, {value * kFull, 0}};
    // A closing still under way would otherwise set the width against this opening.
    stopTasks();
    widen(0, 1, 0.5f);
}

void LaserLightController::SetEndPostion(Vec2 targetPos) {
    const Vec2 way = targetPos - object().position();
    // A target 4 units away gives 0.4 and a beam of 4 units; one 25 away gives 1 and 10 units.
    value = std::min(1.f, way.length() / kFull);
    // A target on the object itself gives no direction, so the old one stays.
    if (way.length() >= 1e-5f) object().setRight(way);
    enable(true);
    beam->points = {{0, 0}, {value * kFull, 0}};
    if (!endFx) return;
    endFx->activate(true);
    constexpr float kBeyond = 0.2f;                    // units from the beam's end to its sparks
    // Needs the turn made above, as right() is the beam's new direction.
    endFx->setPosition(object().position() + object().right() * (value * kFull + kBeyond));
}

void LaserLightController::hidden() {
    if (endFx) endFx->activate(false);
    if (startFX) startFX->activate(false);
    stopTasks();
    // Begins at one and a half times the width, which makes the flash. It must come after
    // stopTasks(), which would end it.
    if (object().shown()) widen(1.5f, 0, 0.25f);       // the object stays: only this part of it was switched off
}

// ---- Sweep ------------------------------------------------------------------------------------------------------

// What of a convex shape lies on the side of x where `sign` points.
static std::vector<Vec2> cut(const std::vector<Vec2>& shape, float x, float sign) {
    std::vector<Vec2> left;
    for (size_t i = 0; i < shape.size(); ++i) {
        const Vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
        const float fromA = (a.x - x) * sign, fromB = (b.x - x) * sign;
        if (fromA >= 0) left.push_back(a);
        // The edge crosses the line, so the crossing becomes a corner. From a.x = -2 to b.x = 6
        // with x = 0 and sign 1, the share is -2 / -8 = 0.25, which is x = 0. The signs differ, so
        // the divisor is not 0.
        if ((fromA < 0) != (fromB < 0)) left.push_back(a + (b - a) * (fromA / (fromA - fromB)));
    }
    return left;
}

void SetFlowTexMaterial::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    const Vec2 half = size / 2 - Vec2{5, 5};           // within round corners and lines
    const float lean = size.y * 0.4f, light = size.x * width / 5, run = size.x + light + lean;
    const double share = speed > 0 ? std::fmod(Time::real() / speed, 1.0) : 0;
    // For a size of 200 by 100 and width 1, x runs from -175, where the band just touches the left
    // side, to 385. Past 95 it is out of sight. With a speed of 0 or less it rests at the start.
    const float x = -half.x - light - lean + 2 * run * float(share);  // half of the time nothing is seen
    if (x > half.x) return;
    const std::vector<Vec2> band = {{x, -half.y}, {x + light, -half.y}, {x + light + lean, half.y}, {x + lean, half.y}};
    const std::vector<Vec2> seen = cut(cut(band, -half.x, 1), half.x, -1);
    if (seen.size() > 2) batch.shape(seen.data(), int(seen.size()), tintCol.withAlpha(tintCol.a * inherited.tint.a), at);
}
