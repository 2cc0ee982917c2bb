/*
 * Vector geometry about lines through the origin, plus nearest-target search, touch aiming and
 * trail tinting for skills. Only the last touch position outlives a call.
 */
#include "battle/skills/mathhelper.h"
#include "core/pure/Global.h"
#include "engine/contact/Collider.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/ui/Pointer.h"

Vec3 Vec3::turned(Vec3 axis, float degrees) const {
    const Vec3 about = axis.unit();
    // With a zero axis the formula below would leave just the cosine part, so 90 degrees would
    // wipe the vector out.
    if (about.dot(about) == 0) return *this;
    const Vec2 turn = Vec2::towards(degrees);
    // The part along the axis stays and the rest turns: (1, 0, 0) about z by 90 gives (0, 1, 0).
    return *this * turn.x + about.cross(*this) * turn.y + about * (about.dot(*this) * (1 - turn.x));
}

Vec3 Vec3::anyWay() {
    const float z = Global::RDFloat(-1, 1);
    // An even z with an even angle spreads directions evenly over the sphere.
    return {Vec2::towards(Global::RDFloat(0, 360)) * std::sqrt(1 - z * z), z};
}

Vec2 mathhelper::getCurMousePos() {
    static Vec2 pixels;
    if (!Pointer::touches().empty()) pixels = Pointer::touches()[0].at;
    return Camera::main() ? Camera::main()->fromScreen(pixels).unit() : Vec2{};
}

Object* mathhelper::getClosestTarget(const Object& center, std::string_view Tag, float radius, const Object* researchCenter,
                                     const List<Ref<Object>>& blockedList) {
    Object* best = nullptr;
    float least = 0;
    for (const Collider* collider : Contacts::inCircle((researchCenter ? *researchCenter : center).position(), radius, {})) {
        Object& one = collider->object();
        if (one.tag != Tag || blockedList.contains(Ref<Object>(one))) continue;
        // Measured from center, depth included, even when researchCenter places the circle.
        const float apart = (Vec3::placeOf(one) - Vec3::placeOf(center)).length();
        if (!best || apart < least) best = &one, least = apart;
    }
    return best;
}

void mathhelper::RandomizeTrailColors(Object& obj) {
    const Object* nail = obj.find("particle/Nail");
    const auto part = [] { return Global::RDFloat(0.3725f, 0.5294f); };
    if (Trail* trail = nail ? nail->get<Trail>() : nullptr) trail->paint.tint = {part(), part(), part(), 1};
}

Vec2 mathhelper::FindTangentPoint(Vec2 point, Vec2 lineDirection) {
    const Vec2 along = lineDirection.unit();
    // Twice the projection minus the point: (3, 1) across the x axis gives (3, -1).
    return along * (2 * point.dot(along)) - point;
}

Vec3 mathhelper::pointMoveToLine(Vec3 point, Vec3 lineDirection, float speed) {
    const Vec3 along = lineDirection.unit();
    // Only the offset from the line shrinks: (3, 4, 0), x axis, speed 0.25 gives (3, 3, 0).
    return point - (point - along * point.dot(along)) * speed;
}
