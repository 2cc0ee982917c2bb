#pragma once
#include <cmath>
#include <cstdint>
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>

// An error ends one call, not the game: every hook, handler, task and reply runs under a guard that logs it.
struct Failure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float k) const { return {x * k, y * k}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(float k) const { return {x / k, y / k}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float k) { return *this = *this * k; }
    constexpr bool operator==(const Vec2&) const = default;

    constexpr float dot(Vec2 o) const { return x * o.x + y * o.y; }
    constexpr float cross(Vec2 o) const { return x * o.y - y * o.x; }
    constexpr float squared() const { return dot(*this); }  // the length's square
    float length() const { return std::sqrt(squared()); }
    Vec2 unit() const { const float l = length(); return l > 1e-6f ? *this / l : Vec2{}; }  // the zero vector stays zero
    float degrees() const { return std::atan2(y, x) * 57.29577951f; }  // of the direction, 0 = right, up = 90
    Vec2 turned(float degrees) const;    // counter-clockwise
    static Vec2 towards(float degrees);  // the unit vector of that direction
};

struct Rect {  // x, y = lower left corner
    float x = 0, y = 0, width = 0, height = 0;

    constexpr Vec2 low() const { return {x, y}; }
    constexpr Vec2 high() const { return {x + width, y + height}; }
    constexpr Vec2 centre() const { return {x + width / 2, y + height / 2}; }
    constexpr bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x <= x + width && p.y <= y + height; }
    constexpr bool overlaps(const Rect& o) const {
        return x <= o.x + o.width && o.x <= x + width && y <= o.y + o.height && o.y <= y + height;
    }
    constexpr bool operator==(const Rect&) const = default;
};

struct Colour {  // 0..1, not multiplied by alpha
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Colour operator*(const Colour& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Colour withAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr bool operator==(const Colour&) const = default;
    static constexpr Colour hex(uint32_t rgb, float alpha = 1) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
    static Colour parse(std::string_view text);  // "#RGB" or "#RRGGBB", also with alpha, or "red"...; else transparent black
};
constexpr Colour kWhite{1, 1, 1, 1};

// A placement in the plane: p -> (a x + c y + tx, b x + d y + ty).
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    constexpr Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // For a direction or a distance: turned and scaled, not moved.
    constexpr Vec2 direction(Vec2 v) const { return {a * v.x + c * v.y, b * v.x + d * v.y}; }
    constexpr Affine operator*(const Affine& o) const {  // first o, then this
        return {a * o.a + c * o.b, b * o.a + d * o.b, a * o.c + c * o.d, b * o.c + d * o.d,
                a * o.tx + c * o.ty + tx, b * o.tx + d * o.ty + ty};
    }
    constexpr float determinant() const { return a * d - b * c; }
    Affine inverse() const;  // one flattened to a line or point has none: then it only moves the origin back to 0
    static Affine of(Vec2 at, float degrees, Vec2 scale);
};

// ---- Numbers ----------------------------------------------------------------------------------------------------

// Cuts the fraction off; values outside the type's range stop at its ends, NaN gives 0.
template <class Int>
constexpr Int toWhole(double value) {
    if (value != value) return 0;
    if (value >= double(std::numeric_limits<Int>::max())) return std::numeric_limits<Int>::max();
    if (value <= double(std::numeric_limits<Int>::min())) return std::numeric_limits<Int>::min();
    return Int(value);
}
template <class Int>
constexpr Int narrow(int64_t value) {  // stops at the ends of the smaller type
    if (std::is_unsigned_v<Int> && value < 0) return 0;
    if constexpr (sizeof(Int) < sizeof(int64_t)) {
        if (value > int64_t(std::numeric_limits<Int>::max())) return std::numeric_limits<Int>::max();
        if (std::is_signed_v<Int> && value < int64_t(std::numeric_limits<Int>::min())) return std::numeric_limits<Int>::min();
    }
    return Int(value);
}
constexpr int toInt(double value) { return toWhole<int>(value); }
constexpr int64_t toLong(double value) { return toWhole<int64_t>(value); }

double roundEven(double value);  // halves to the even neighbour

template <class T>
constexpr T clamp(T value, T low, T high) { return value < low ? low : value > high ? high : value; }
constexpr float mix(float from, float to, float k) { return from + (to - from) * k; }  // k = 0: from, 1: to
