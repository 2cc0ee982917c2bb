#include "engine/object/Strides.h"
#include "engine/object/Time.h"
#include "engine/ui/Area.h"

namespace {

constexpr float kLeap = 1.5f, kFlip = 60;  // units and degrees in one step: nothing moves as fast
constexpr float kBurst = 0.5f;             // nor grows so much; a scale below 0 looks the other way

struct Place {
    Object* object;
    Vec2 at, size;
    float turn;
    Vec2 grown = {};                       // to that size, in the step
};
std::vector<Place> moved;                  // in the last step, and from where
std::vector<Place> rules;                  // while all is drawn: where the rules left them
float late = 0;                            // share of a stride that is not drawn yet
uint32_t steps = 0;

}  // namespace

// ---- A step -----------------------------------------------------------------------------------------------------

void Strides::begin() {
    moved.clear();
    step = ++steps;
}

void Strides::remember(Object& object) {
    object.stride.by = {}, object.stride.turned = 0;
    object.stride.moved = steps;
    moved.push_back({&object, object.at, object.size, object.turn});
}

void Strides::end() {
    for (Place& from : moved) {
        Object& object = *from.object;
        if (object.stride.settled == step) continue;
        if (const Vec2 by = object.at - from.at; by.squared() < kLeap * kLeap) object.stride.by = by;
        if (object.turn != from.turn)
            if (const float turned = std::remainder(object.turn - from.turn, 360.f); std::abs(turned) < kFlip) object.stride.turned = turned;
        if (object.size == from.size) continue;
        const Vec2 grown = object.size - std::exchange(from.size, object.size);
        if (std::abs(grown.x) < kBurst && std::abs(grown.y) < kBurst) from.grown = grown;
    }
    step = 0;
}

void Strides::since(double seconds) { late = clamp(1 - float(seconds / Time::kStep), 0.f, 1.f); }

void Strides::forgetDead() {
    std::erase_if(moved, [](const Place& from) { return from.object->dead; });
}

// ---- What is seen -----------------------------------------------------------------------------------------------

Vec2 Strides::inWorld(const Object& object) {
    Vec2 by;
    for (const Object* one = &object; one; one = one->above) {
        if (one->stride.moved != steps || one->stride.by == Vec2{}) continue;
        by += one->above ? one->above->world().direction(one->stride.by) : one->stride.by;
    }
    return by;
}
Vec2 Object::drawnPosition() const { return position() - Strides::inWorld(*this) * late; }

void Strides::follow(Object& object, const Object& leader, Vec2 lift) {
    object.setPosition(leader.position() + lift);
    const Vec2 by = inWorld(leader);
    if (object.stride.moved != steps) remember(object);
    object.stride.by = object.above ? object.above->world().inverse().direction(by) : by;
}

Vec2& Strides::placeOf(Object& object) { return object.area ? object.area->position : object.at; }

Strides::Drawn::Drawn() {
    for (const Place& from : moved) {
        Object& object = *from.object;
        const Vec2 grown = object.size == from.size ? from.grown : Vec2{};  // else it was changed since
        if (!object.visible || (object.stride.by == Vec2{} && grown == Vec2{} && object.stride.turned == 0)) continue;
        rules.push_back({&object, placeOf(object), object.size, object.turn});
        placeOf(object) -= object.stride.by * late;
        object.size -= grown * late;
        object.turn -= object.stride.turned * late;
        object.displaced();
    }
}

void Strides::Drawn::put(Object& object, Vec2 position) {
    rules.push_back({&object, placeOf(object), object.size, object.turn});
    object.setPosition(position);
}

Strides::Drawn::~Drawn() {
    for (size_t i = rules.size(); i-- > 0;) {  // backwards: one may have been put somewhere after it was moved
        Object& object = *rules[i].object;
        placeOf(object) = rules[i].at;
        object.size = rules[i].size;
        object.turn = rules[i].turn;
        object.displaced();
    }
    rules.clear();
}
