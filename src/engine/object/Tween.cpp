#include "engine/object/Tween.h"
#include "engine/base/Random.h"
#include "engine/object/Guard.h"
#include "engine/object/Time.h"
#include "engine/ui/Area.h"
#include <array>

// ---- Eases ------------------------------------------------------------------------------------------------------

namespace {

float inBack(float k) { return k * k * (2.70158f * k - 1.70158f); }  // first goes a tenth below its start
float inCirc(float k) { return 1 - std::sqrt(std::max(0.f, 1 - k * k)); }
float inExpo(float k) { return k <= 0 ? 0 : std::exp2(10 * (k - 1)); }
float power(float k, int of) {
    float product = k;
    while (--of > 0) product *= k;
    return product;
}
constexpr float kHalfTurn = 3.14159265f;  // radians

}  // namespace

float eased(Ease ease, float k) {
    if (k <= 0) return 0;
    if (k >= 1) return 1;
    switch (ease) {
        case Ease::Linear: return k;
        case Ease::InQuad: return k * k;
        case Ease::OutQuad: return 1 - power(1 - k, 2);
        case Ease::InOutQuad: return k < 0.5f ? 2 * k * k : 1 - 2 * power(1 - k, 2);
        case Ease::InCubic: return power(k, 3);
        case Ease::OutCubic: return 1 - power(1 - k, 3);
        case Ease::InQuint: return power(k, 5);
        case Ease::OutQuint: return 1 - power(1 - k, 5);
        case Ease::InSine: return 1 - std::cos(k * kHalfTurn / 2);
        case Ease::OutSine: return std::sin(k * kHalfTurn / 2);
        case Ease::InOutSine: return (1 - std::cos(k * kHalfTurn)) / 2;
        case Ease::InExpo: return inExpo(k);
        case Ease::OutExpo: return 1 - inExpo(1 - k);
        case Ease::InCirc: return inCirc(k);
        case Ease::OutCirc: return 1 - inCirc(1 - k);
        case Ease::InBack: return inBack(k);
        case Ease::OutBack: return 1 - inBack(1 - k);
    }
    return k;
}

// ---- What a tween changes ---------------------------------------------------------------------------------------

namespace {

enum class Value : uint8_t { WorldPlace, Place, Scale, Angle, Alpha, Number };  // Place: local
enum class Style : uint8_t { Glide, Shake, Punch };
using Numbers = std::array<float, 2>;  // x and y, or one number
constexpr uint8_t kX = 1, kY = 2, kBoth = kX | kY;  // State::parts: which of the numbers change

}  // namespace

struct alignas(64) Tween::State {
    // What each frame asks of every tween comes first: it lies in one line of the cache.
    Ref<Object> target;
    double clock = 0, age = 0;                           // clock: time of the last update; age: seconds since it was made
    float seconds = 0, delay = 0;                        // of one pass; before the first
    int passes = 1;                                      // -1 = endless
    Value value = Value::Place;
    Style style = Style::Glide;
    uint8_t parts = kBoth;
    bool back = false, real = false, begun = false, over = false;  // back: every second pass; real: in unscaled time

    Ease ease = Ease::OutQuad;
    Numbers from{}, to{};
    bool relative = false, shortest = false;             // relative: `to` counts from the start; shortest: an angle's way
    int jumps = 0;
    float height = 0;                                    // of its jumps
    std::function<void(float)> set;                      // of a Number
    std::function<float()> get;
    std::string name;

    Vec2 strength, applied;                              // applied: what a shake has added to the value just now
    float randomness = 0, heading = 0;                   // degrees: how far a swing may stray from straight back; where it goes
    float elasticity = 0;
    int swings = 0, swing = -1;                          // in all; the one under way, -1 = none yet
    Vec2 swingFrom, swingTo;                             // what is added at the swing's start and end

    std::function<void()> then;
    Pending ending;
    size_t bucket = 0;
    uint32_t serial = 1;                                 // raised at each reuse: older handles then know that theirs has ended

    double now() const { return real ? Time::real() : Time::now(); }
};

namespace {

using State = Tween::State;

// Never destroyed: handles may outlive the end of the program.
std::vector<State*>& running = *new std::vector<State*>;  // in order of making
std::vector<State*>& shakes = *new std::vector<State*>;   // those among them that shake or punch
std::vector<State*>& idle = *new std::vector<State*>;     // ended, to be used again
// The running ones again, by the address of their target: a new one need not look at all others.
constexpr size_t kBuckets = 1021;
std::vector<State*>* const buckets = new std::vector<State*>[kBuckets];
size_t bucketOf(const Object& target) { return reinterpret_cast<uintptr_t>(&target) % kBuckets; }

std::vector<float* (*)(Object&)> alphaFinders;

float* alphaOf(Object& object) {
    for (const auto find : alphaFinders)
        if (float* found = find(object)) return found;
    return nullptr;
}

Numbers of(Vec2 v) { return {v.x, v.y}; }

Numbers read(const State& s) {
    Object& target = *s.target;
    switch (s.value) {
        case Value::WorldPlace: return of(target.position());
        case Value::Place: return of(target.area ? target.area->position : target.localPosition());
        case Value::Scale: return of(target.localScale());
        case Value::Angle: return {target.localAngle()};
        case Value::Alpha: {
            const float* alpha = alphaOf(target);
            return {alpha ? *alpha : 1};
        }
        case Value::Number: return {s.get()};
    }
    return {};
}

void write(const State& s, const Numbers& v) {
    Object& target = *s.target;
    const Vec2 pair{v[0], v[1]};
    switch (s.value) {
        case Value::WorldPlace: return target.setPosition(pair);
        case Value::Place:
            if (!target.area) return target.setLocalPosition(pair);
            target.area->position = pair;
            return target.areaChanged();
        case Value::Scale: return target.setLocalScale(pair);
        case Value::Angle: return target.setLocalAngle(v[0]);
        case Value::Alpha:
            if (float* alpha = alphaOf(target)) *alpha = v[0];
            return;
        case Value::Number: return s.set(v[0]);
    }
}

bool sameValue(const State& a, const State& b) {
    const auto kind = [](Value v) { return v == Value::WorldPlace ? Value::Place : v; };
    return a.target == b.target && kind(a.value) == kind(b.value) && a.name == b.name;
}

// ---- The course of a tween --------------------------------------------------------------------------------------

void end(State& s, bool done) {
    if (s.over) return;
    s.over = true;
    // A shake that is cut short takes back what it has added. A pool that handed the object out again has placed it anew, but
    // left its scale.
    if (s.style != Style::Glide && s.target && (s.value == Value::Scale || s.target.sameUse())) {
        const Numbers v = read(s);
        write(s, {v[0] - s.applied.x, v[1] - s.applied.y});
    }
    done ? s.ending.finish() : s.ending.cut();
    if (done && s.then && s.target) guarded(*s.target, "the end of a tween", s.then);
}

// The older tweens of the same value end, or leave this one their x or y.
void replaceOlder(State& s) {
    const std::vector<State*>& near = buckets[s.bucket];
    for (size_t i = 0; i < near.size(); ++i) {
        State& other = *near[i];
        if (&other == &s || other.over || !other.begun || !sameValue(s, other)) continue;
        if ((other.style == Style::Glide) != (s.style == Style::Glide)) continue;  // a shake comes on top of a glide
        other.parts &= uint8_t(~s.parts);
        if (!other.parts) end(other, false);
    }
}

void begin(State& s) {
    s.begun = true;
    replaceOlder(s);
    if (s.style != Style::Glide) return;
    s.from = read(s);
    for (size_t i = 0; i < s.to.size(); ++i)
        if (s.relative) s.to[i] += s.from[i];
    if (s.shortest) s.to[0] = s.from[0] + std::remainder(s.to[0] - s.from[0], 360.f);
}

// Where the next swing of a shake or punch goes; the last one ends where it began.
Vec2 nextSwing(State& s) {
    if (++s.swing >= s.swings - 1) return {};
    const float fading = 1 - float(s.swing) / float(s.swings);
    if (s.style == Style::Punch) return s.strength * (s.swing % 2 ? -s.elasticity * fading : fading);
    static Random dice(1);  // its own: what is only seen draws nothing from the game's numbers
    s.heading = s.swing ? s.heading + 180 + dice.real(-s.randomness, s.randomness) : dice.real(0, 360);
    return s.strength * Vec2::towards(s.heading) * fading;
}

void swing(State& s, float k) {        // k: share of the pass that is over; here and below
    const float at = k * float(s.swings);
    if (int(at) < s.swing) s.swing = -1, s.swingFrom = s.swingTo = {};  // the next pass
    while (s.swing < std::min(int(at), s.swings - 1)) {
        s.swingFrom = s.swingTo;
        s.swingTo = nextSwing(s);
    }
    const float share = std::min(1.f, at - float(s.swing));
    const Vec2 added = s.swingFrom + (s.swingTo - s.swingFrom) * share;
    const Numbers v = read(s);
    write(s, {v[0] + added.x - s.applied.x, v[1] + added.y - s.applied.y});
    s.applied = added;
}

void glide(State& s, float k) {
    const float share = eased(s.ease, k);
    Numbers v = s.parts == kBoth ? s.to : read(s);        // what it doesn't change stays as it is
    for (size_t i = 0; i < v.size(); ++i)
        if (s.parts >> i & 1) v[i] = share == 1 ? s.to[i] : mix(s.from[i], s.to[i], share);
    if (s.jumps && s.parts & kY) {
        const float jump = share * float(s.jumps), rise = jump - std::floor(jump);
        v[1] += s.height * 4 * rise * (1 - rise);        // a curve that reaches the height halfway
    }
    write(s, v);
    for (State* shake : shakes)  // what it had added is written over, on the axes that change
        if (sameValue(s, *shake)) shake->applied = {s.parts & kX ? 0 : shake->applied.x, s.parts & kY ? 0 : shake->applied.y};
}

void show(State& s, float k) { s.style == Style::Glide ? glide(s, k) : swing(s, k); }

void complete(State& s) {
    if (!s.begun) begin(s);
    show(s, s.back && s.passes % 2 == 0 ? 0 : 1);        // after as many ways back as forth it is where it began
    end(s, true);
}

void advance(State& s) {
    const double now = s.now();
    s.age += now - std::exchange(s.clock, now);
    const double time = s.age - s.delay;
    if (time < 0) return;
    if (!s.begun) begin(s);
    if (s.seconds <= 0) return complete(s);
    const double passed = time / s.seconds;
    if (s.passes >= 0 && passed >= s.passes - 1e-6) return complete(s);
    const double whole = std::floor(passed);
    const float k = float(passed - whole);
    show(s, s.back && std::fmod(whole, 2) == 1 ? 1 - k : k);
}

// An error ends only this tween.
template <class Call>
void attempt(State& s, Call&& call) {
    if (s.over) return;
    if (!s.target.sameUse() || !guarded(*s.target, "a tween", call)) end(s, false);
}

State& add(Object& target, Value value, uint8_t parts, const Numbers& to, float seconds) {
    if (idle.empty()) idle.push_back(new State);
    State& s = *idle.back();
    idle.pop_back();
    running.push_back(&s);
    s.bucket = bucketOf(target);
    buckets[s.bucket].push_back(&s);
    s.target = target;
    s.value = value;
    s.parts = parts;
    s.to = to;
    s.seconds = seconds;
    s.clock = s.now();
    s.ending = Pending::open();
    return s;
}

Tween wobble(Object& target, Value value, Style style, Vec2 strength, float seconds, int vibrato, float randomness, float elasticity) {
    State& s = add(target, value, kBoth, {}, seconds);
    shakes.push_back(&s);
    s.style = style;
    s.strength = strength;
    s.swings = std::max(2, int(float(vibrato) * seconds));  // at least there and back
    s.randomness = randomness;
    s.elasticity = elasticity;
    return Tween(s);
}

}  // namespace

void Tweens::advance() {
    // Shakes last: they come on top of what the others write. New ones wait for the next frame.
    const size_t count = running.size(), shakeCount = shakes.size();
    const auto goOn = [](State& s) { attempt(s, [&] { ::advance(s); }); };
    for (size_t i = 0; i < count; ++i)
        if (running[i]->style == Style::Glide) goOn(*running[i]);
    for (size_t i = 0; i < shakeCount; ++i) goOn(*shakes[i]);
    std::erase_if(shakes, [](State* s) { return s->over; });
    std::erase_if(running, [](State* s) {
        if (!s->over) return false;
        std::erase(buckets[s->bucket], s);
        const uint32_t serial = s->serial;
        *s = State{};
        s->serial = serial + 1;
        idle.push_back(s);
        return true;
    });
}

void Tweens::findAlpha(float* (*alphaOf)(Object&)) { alphaFinders.push_back(alphaOf); }

void stopTweens(Object& target, bool toEnd) {
    const std::vector<State*>& near = buckets[bucketOf(target)];
    const size_t count = near.size();
    for (size_t i = 0; i < count; ++i) {
        State& s = *near[i];
        if (s.over || !(s.target == &target)) continue;
        if (toEnd) attempt(s, [&] { complete(s); });
        else end(s, false);
    }
}

// ---- The handle -------------------------------------------------------------------------------------------------

Tween::Tween(State& state) : kept(&state), serial(state.serial), ending(state.ending) {}

Tween::State* Tween::state() const { return kept && kept->serial == serial && !kept->over ? kept : nullptr; }

Tween& Tween::ease(Ease ease) {
    if (State* s = state()) s->ease = ease;
    return *this;
}
Tween& Tween::delay(float seconds) {
    if (State* s = state()) s->delay = seconds;
    return *this;
}
Tween& Tween::realTime() {
    if (State* s = state()) s->real = true, s->clock = s->now();
    return *this;
}
Tween& Tween::loops(int count, bool backAndForth) {
    if (State* s = state()) s->passes = count, s->back = backAndForth;
    return *this;
}
Tween& Tween::then(std::function<void()> action) {
    State* s = state();
    if (!s) return *this;
    if (!s->then) s->then = std::move(action);
    else s->then = [first = std::move(s->then), second = std::move(action)] { first(), second(); };
    return *this;
}
void Tween::stop(bool toEnd) {
    State* s = state();
    if (!s) return;
    if (toEnd) attempt(*s, [&] { complete(*s); });
    else end(*s, false);
}

// ---- Kinds ------------------------------------------------------------------------------------------------------

Tween moveTo(Object& target, Vec2 world, float seconds) { return Tween(add(target, Value::WorldPlace, kBoth, of(world), seconds)); }
Tween moveLocalTo(Object& target, Vec2 local, float seconds) { return Tween(add(target, Value::Place, kBoth, of(local), seconds)); }
Tween moveXTo(Object& target, float local, float seconds) { return Tween(add(target, Value::Place, kX, {local}, seconds)); }
Tween moveYTo(Object& target, float local, float seconds) { return Tween(add(target, Value::Place, kY, {0, local}, seconds)); }
Tween scaleTo(Object& target, Vec2 scale, float seconds) { return Tween(add(target, Value::Scale, kBoth, of(scale), seconds)); }
Tween scaleXTo(Object& target, float scale, float seconds) { return Tween(add(target, Value::Scale, kX, {scale}, seconds)); }
Tween scaleYTo(Object& target, float scale, float seconds) { return Tween(add(target, Value::Scale, kY, {0, scale}, seconds)); }
Tween fadeTo(Object& target, float alpha, float seconds) { return Tween(add(target, Value::Alpha, kBoth, {alpha}, seconds)); }

Tween turnTo(Object& target, float degrees, float seconds) {
    State& s = add(target, Value::Angle, kBoth, {degrees}, seconds);
    s.shortest = true;
    return Tween(s);
}
Tween turnBy(Object& target, float degrees, float seconds) {
    State& s = add(target, Value::Angle, kBoth, {degrees}, seconds);
    s.relative = true;
    return Tween(s);
}
Tween jumpTo(Object& target, Vec2 world, float height, int jumps, float seconds) {
    State& s = add(target, Value::WorldPlace, kBoth, of(world), seconds);
    s.height = height;
    s.jumps = std::max(1, jumps);
    return Tween(s);
}

Tween shakePosition(Object& target, float seconds, Vec2 strength, int vibrato, float randomness) {
    return wobble(target, Value::Place, Style::Shake, strength, seconds, vibrato, randomness, 0);
}
Tween shakePosition(Object& target, float seconds, float strength, int vibrato, float randomness) {
    return shakePosition(target, seconds, Vec2{strength, strength}, vibrato, randomness);
}
Tween shakeScale(Object& target, float seconds, float strength, int vibrato, float randomness) {
    return wobble(target, Value::Scale, Style::Shake, {strength, strength}, seconds, vibrato, randomness, 0);
}
Tween punchScale(Object& target, Vec2 strength, float seconds, int vibrato, float elasticity) {
    return wobble(target, Value::Scale, Style::Punch, strength, seconds, vibrato, 0, elasticity);
}

Tween numberTo(Object& target, std::string_view name, std::function<float()> from, float to, float seconds,
               std::function<void(float)> set) {
    State& s = add(target, Value::Number, kBoth, {to}, seconds);
    s.name = name;
    s.get = std::move(from);
    s.set = std::move(set);
    return Tween(s);
}
