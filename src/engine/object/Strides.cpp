#include "engine/object/Strides.h"
#include "engine/object/Time.h"
#include "engine/ui/Area.h"

namespace {

// Changes in one step from which on a thing isn't drawn on its way: nothing moves as fast, so it was put there.
constexpr float kLeap = 1.5f, kFlip = 60;  // units, degrees
constexpr float kBurst = 0.5f;             // of scale: what turns round has its scale go from 1 to -1

struct Place {
    Object* object;
    Vec2 at, size;                         // local position and scale
    float turn;
};
std::vector<Object*> moved;                // by the last step, or by follow() since
std::vector<Place> truePlaces;             // while a Drawn exists: where the rules left what it moved
float late = 0;                            // share of the last step's changes that this frame does not show yet

}  // namespace

// ---- A step -----------------------------------------------------------------------------------------------------

void Strides::begin() {
    moved.clear();
    stepNow = ++lastStep;
}

void Strides::beginStride(Object& object) {
    object.stride.by = object.stride.grown = {}, object.stride.turned = 0;
    object.stride.moved = lastStep;
    moved.push_back(&object);
}

void Strides::since(double seconds) { late = clamp(1 - float(seconds / Time::kStep), 0.f, 1.f); }

void Strides::forgetDead() {
    std::erase_if(moved, [](const Object* object) { return object->dead; });
}

// ---- What is seen -----------------------------------------------------------------------------------------------

// A leap counts as no move. But what follow() placed (settled, and yet with a move) moves as its leader does, however far that is
// in its own parent's measure.
Vec2 Strides::moveOf(const Object& object) {
    const auto& stride = object.stride;
    if (stride.moved != lastStep) return {};
    return stride.settled == lastStep || stride.by.squared() < kLeap * kLeap ? stride.by : Vec2{};
}

Vec2 Strides::moveInWorld(const Object& object) {
    Vec2 by;
    for (const Object* one = &object; one; one = one->above)
        if (const Vec2 own = moveOf(*one); own != Vec2{}) by += one->above ? one->above->world().direction(own) : own;
    return by;
}
Vec2 Object::drawnPosition() const { return position() - Strides::moveInWorld(*this) * late; }

void Strides::follow(Object& object, const Object& leader, Vec2 lift) {
    object.setPosition(leader.position() + lift);
    const Vec2 by = moveInWorld(leader);
    if (object.stride.moved != lastStep) beginStride(object);
    object.stride.by = object.above ? object.above->world().inverse().direction(by) : by;
    object.stride.settled = lastStep;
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
        const Vec2 by = moveOf(object), grown = growth(object.stride.grown);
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
