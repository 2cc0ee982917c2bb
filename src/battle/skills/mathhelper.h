#pragma once
#include "engine/object/Task.h"

// A point or direction with depth, for what turns out of the field's plane. Greater z lies farther behind.
struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 flat, float z = 0) : x(flat.x), y(flat.y), z(z) {}
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
    constexpr float dot(Vec3 o) const { return x * o.x + y * o.y + z * o.z; }
    constexpr Vec3 cross(Vec3 o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
    constexpr Vec2 flat() const { return {x, y}; }
    float length() const { return std::sqrt(dot(*this)); }
    Vec3 unit() const { return length() > 1e-5f ? *this * (1 / length()) : Vec3{}; }
    Vec3 turned(Vec3 axis, float degrees) const;       // an axis of length 0 turns nothing

    static Vec3 placeOf(const Object& object) { return {object.position(), object.depth}; }
    void put(Object& object) const { object.setPosition(flat()), object.depth = z; }
    static Vec3 anyWay();                              // of length 1
};

// Angles, points and lines. Degrees, 0 = right, up = 90; lines go through the origin.
namespace mathhelper {

inline Vec2 AngleToVector3(float angleInDegrees) { return Vec2::towards(angleInDegrees); }
inline float Vector3ToAngle(Vec2 direction) { return direction.degrees(); }
Vec2 getCurMousePos();                                 // direction from the origin to the last touch, of length 1; 0 without a camera

// The tagged object nearest to `center` among those whose collider is within the radius of `researchCenter`, or of `center` without
// one. Never one of blockedList; null: there is none.
Object* getClosestTarget(const Object& center, std::string_view Tag, float radius, const Object* researchCenter = nullptr,
                         const List<Ref<Object>>& blockedList = {});
void RandomizeTrailColors(Object& obj);                // some greyish colour for its trail "particle/Nail"

Vec2 FindTangentPoint(Vec2 point, Vec2 lineDirection); // the point's mirror image beyond the line
inline Vec2 pointRotateWithPoint(Vec2 point, Vec2 center, float angle) { return center + (point - center).turned(angle); }
inline Vec3 pointRotateAroundLine(Vec3 pointA, Vec3 linePointB, float angleDegrees) { return pointA.turned(linePointB, angleDegrees); }
Vec3 pointMoveToLine(Vec3 point, Vec3 lineDirection, float speed);  // speed: share of the way to the line, 0 to 1

inline void delay(Component& owner, std::function<void()> action, float seconds) { owner.after(seconds, std::move(action)); }

}  // namespace mathhelper
