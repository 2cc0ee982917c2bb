/*
 * Turns a drag on its ground, or held keys, into a tilt at most 1 long. The drag events note where
 * the thumb is; frame() reads it and raises moved while the stick is tilted. The flag moving makes
 * released come once per tilt, whether it ends in frame() or in hidden().
 */
#include "battle/hero/Joystick.h"
#include "engine/object/Tween.h"
#include "engine/ui/Area.h"
#include "engine/ui/Canvas.h"
#include <SDL2/SDL_keycode.h>

static const Registered<Joystick> entry("Joystick");

void Joystick::made() {
    if (base) home = areaOf(*base).position;
    DragArea& ground = object().getOrAdd<DragArea>();
    ground.begun.listen(*this, "stick", [this](Vec2 thumb) {
        if (base) base->setPosition(object().needAbove<Canvas>().object().toWorld(thumb));
        thumbAt = landedAt = thumb;
        held = true;
    });
    ground.dragged.listen(*this, "stick", [this](Vec2 thumb) { thumbAt = thumb; });
    ground.ended.listen(*this, "stick", [this](Vec2) { letGo(); });
}

void Joystick::letGo() {
    held = false;
    if (base) moveLocalTo(*base, home, 0.12f).realTime();
}

static Vec2 byKeys() {
    const auto held = [](int arrow, int letter) { return Pointer::keyHeld(arrow) || Pointer::keyHeld(letter) ? 1.0f : 0.0f; };
    // Opposite keys cancel out, and right with up gives about (0.71, 0.71), no longer than one key
    // alone.
    return Vec2{held(SDLK_RIGHT, SDLK_d) - held(SDLK_LEFT, SDLK_a), held(SDLK_UP, SDLK_w) - held(SDLK_DOWN, SDLK_s)}.unit();
}

void Joystick::frame() {
    Vec2 stick = held ? (thumbAt - landedAt) / kReach : Vec2{};
    // A thumb 90 units from where it landed gives 1.5, cut to 1, so the knob stays within its
    // reach.
    if (stick.length() > 1) stick = stick.unit();
    if (const Vec2 keys = byKeys(); stick.length() < kAtRest && keys != Vec2{}) stick = keys;  // also while a finger rests there
    if (knob) knob->setLocalPosition(stick * kReach);
    if (stick.length() >= kAtRest) {
        moving = true;
        moved.raise(stick);
    } else if (std::exchange(moving, false)) {
        released.raise();
    }
}

void Joystick::hidden() {
    held = false;
    if (base) areaOf(*base).position = home, base->areaChanged();
    if (std::exchange(moving, false)) released.raise();
}
