#include "engine/object/Strides.h"
#include "engine/object/Time.h"
#include "engine/ui/Area.h"

namespace {

constexpr float kLeap = 1.5f, kFlip = 60;  // units and degrees in one step: nothing moves as fast
constexpr float kBurst = 0.5f;             // of scale in one step: what changes by more has turned round (a scale below 0)

struct Place {
    Object* object;
    Vec2 at, size;
    float turn;
};
std::vector<Object*> moved;                // in the last step
std::vector<Place> truePlaces;             // while all is drawn: where the rules left them
float late = 0;                            // share of a stride that is not drawn yet

}  // namespace

// ---- A step -----------------------------------------------------------------------------------------------------

void Strides::begin() {
    moved.clear();
    step = ++steps;
}

void Strides::remember(Object& object) {
    object.stride.by = object.stride.grown = {}, object.stride.turned = 0;
    object.stride.moved = steps;
    moved.push_back(&object);
}

void Strides::since(double seconds) { late = clamp(1 - float(seconds / Time::kStep), 0.f, 1.f); }

void Strides::forgetDead() {
    std::erase_if(moved, [](const Object* object) { return object->dead; });
}

// ---- What is seen -----------------------------------------------------------------------------------------------

// A leap counts as no stride. But what follows a leader has the leader's stride, however long that is in its own measure.
Vec2 Strides::last(const Object& object) {
    const auto& stride = object.stride;
    if (stride.moved != steps) return {};
    return stride.settled == steps || stride.by.squared() < kLeap * kLeap ? stride.by : Vec2{};
}

Vec2 Strides::inWorld(const Object& object) {
    Vec2 by;
    for (const Object* one = &object; one; one = one->above)
        if (const Vec2 own = last(*one); own != Vec2{}) by += one->above ? one->above->world().direction(own) : own;
    return by;
}
Vec2 Object::drawnPosition() const { return position() - Strides::inWorld(*this) * late; }

void Strides::follow(Object& object, const Object& leader, Vec2 lift) {
    object.setPosition(leader.position() + lift);
    const Vec2 by = inWorld(leader);
    if (object.stride.moved != steps) remember(object);
    object.stride.by = object.above ? object.above->world().inverse().direction(by) : by;
    object.stride.settled = steps;
}

Vec2& Strides::placeOf(Object& object) { return object.area ? object.area->position : object.at; }

static Vec2 growth(Vec2 grown) { return std::abs(grown.x) < kBurst && std::abs(grown.y) < kBurst ? grown : Vec2{}; }
static float turning(float turned) {
    if (turned != 0) turned = std::remainder(turned, 360.f);
    return std::abs(turned) < kFlip ? turned : 0;
}

Strides::Drawn::Drawn() {
    for (Object* one : moved) {
        Object& object = *one;
        const Vec2 by = last(object), grown = growth(object.stride.grown);
        const float turned = turning(object.stride.turned);
        if (!object.visible || (by == Vec2{} && grown == Vec2{} && turned == 0)) continue;
        truePlaces.push_back({&object, placeOf(object), object.size, object.turn});
        placeOf(object) -= by * late;
        object.size -= grown * late;
        object.turn -= turned * late;
        object.displaced();
    }
}

void Strides::Drawn::put(Object& object, Vec2 position) {
    truePlaces.push_back({&object, placeOf(object), object.size, object.turn});
    object.setPosition(position);
}

Strides::Drawn::~Drawn() {
    for (size_t i = truePlaces.size(); i-- > 0;) {  // backwards: one may have been put somewhere after it was moved
        Object& object = *truePlaces[i].object;
        placeOf(object) = truePlaces[i].at;
        object.size = truePlaces[i].size;
        object.turn = truePlaces[i].turn;
        object.displaced();
    }
    truePlaces.clear();
}
