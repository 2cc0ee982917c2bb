/*
 * Swings an object about the pose it had when switched on: frame() counts time and swings, and
 * swing() sets the offset from that pose.
 */
#include "story/board/ShakeCamera.h"
#include "engine/object/Time.h"

static const Registered<ShakeCamera> entry("ShakeCamera");

void ShakeCamera::Restart() {
    // Switching off first puts the object back to rest, or shown() would record a pose in
    // mid-swing as the new start.
    enable(false);
    enable(true);
}

void ShakeCamera::shown() {
    currentTime = 0, curCycle = 0;
    startPosition = object().localPosition();
    startAngles = object().localAngle();
    if (fCycleCount > 0) cycleCount = int(std::nearbyint(fCycleCount));
}

void ShakeCamera::frame() {
    if (curCycle >= cycleCount) return enable(!autoDisable);
    // The remainder carries over: with a cycleTime of 0.2, a frame of 0.5 s counts two swings and
    // leaves 0.1.
    for (currentTime += unscaleTime ? Time::realDelta() : Time::delta(); currentTime >= cycleTime; currentTime -= cycleTime)
        if (++curCycle >= cycleCount) return swing(0);
    // Six swings fade from 1 through 5/6 down to 1/6.
    const float strength = fixShake ? 1 : float(cycleCount - curCycle) / float(cycleCount);
    swing(strength * Vec2::towards(currentTime / cycleTime * (bothDir ? 360 : 180)).y);
}

void ShakeCamera::swing(float share) {
    object().setLocalPosition(startPosition + positionShake * share);
    object().setLocalAngle(startAngles + angleShake * share);
}
