#pragma once
#include "engine/object/Object.h"
#include "engine/object/Pending.h"

// In: starts slowly; Out: ends slowly. Back goes a little past its start or end.
enum class Ease : uint8_t {
    Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InQuint, OutQuint, InSine, OutSine, InOutSine,
    InExpo, OutExpo, InCirc, OutCirc, InBack, OutBack,
};
float eased(Ease ease, float k);  // the share of the way that is done after the share `k` of the time

// A change over time. It reads its start value at its first update (after the delay), runs on while its target is
// switched off and stops quietly when the target is destroyed or taken anew from its pool. Once it starts it replaces an
// older tween of the same value. It runs in scaled time with Ease::OutQuad, unless told otherwise.
class Tween {
public:
    struct State;

    Tween() = default;                                   // one that has ended
    explicit Tween(State& state);                        // for the functions below, which make tweens

    Tween& ease(Ease ease);
    Tween& delay(float seconds);
    Tween& realTime();                                   // its delay too: runs on while the game stands still
    Tween& loops(int count, bool backAndForth = true);   // passes in all, each way counts; -1 = endless
    Tween& then(std::function<void()> action);           // at the end, not when it is stopped or replaced
    void stop(bool toEnd = false);                       // toEnd: jumps to its end and runs its then() action
    bool running() const { return ending.isOpen(); }
    const Pending& pending() const { return ending; }
    operator const Pending&() const { return ending; }

private:
    State* state() const;                                // null once it has ended
    State* kept = nullptr;                               // states are reused, under a new serial
    uint32_t serial = 0;
    Pending ending;
};

// Places and heights in units, angles in degrees, alpha from 0 to 1.
Tween moveTo(Object& target, Vec2 world, float seconds);
Tween moveLocalTo(Object& target, Vec2 local, float seconds);   // on a canvas: the anchored position
Tween moveXTo(Object& target, float local, float seconds);
Tween moveYTo(Object& target, float local, float seconds);
Tween scaleTo(Object& target, Vec2 scale, float seconds);
Tween scaleXTo(Object& target, float scale, float seconds);
Tween scaleYTo(Object& target, float scale, float seconds);
Tween turnTo(Object& target, float degrees, float seconds);     // to this local angle, the shortest way
Tween turnBy(Object& target, float degrees, float seconds);     // also past a full turn
Tween jumpTo(Object& target, Vec2 world, float height, int jumps, float seconds);  // seconds: of all jumps together
Tween fadeTo(Object& target, float alpha, float seconds);       // its group's or its drawing's alpha
// Shakes and punches come on top of the other tweens, fade out and leave nothing behind; until then nobody else may set that value.
// strength: how far the first swing goes, in local units or added to the scale. vibrato: swings a second.
// randomness: degrees by which a shake's swing may stray from straight back.
// elasticity: how far a punch swings back past where it began, as a share of `strength`.
Tween shakePosition(Object& target, float seconds, float strength, int vibrato = 10, float randomness = 90);
Tween shakePosition(Object& target, float seconds, Vec2 strength, int vibrato = 10, float randomness = 90);
Tween shakeScale(Object& target, float seconds, float strength, int vibrato = 10, float randomness = 90);
Tween punchScale(Object& target, Vec2 strength, float seconds, int vibrato = 10, float elasticity = 1);
// Any number, by its setter; `name` tells it from the target's other tweens.
Tween numberTo(Object& target, std::string_view name, std::function<float()> from, float to, float seconds,
               std::function<void(float)> set);

void stopTweens(Object& target, bool toEnd = false);     // all of this target, as Tween::stop does

class Tweens {
public:
    static void advance();             // once a frame, by the loop

    // Where fadeTo finds an object's alpha; null when it has none of that kind. The layers that draw add theirs; the first
    // that answers is used.
    static void findAlpha(float* (*alphaOf)(Object&));
};
