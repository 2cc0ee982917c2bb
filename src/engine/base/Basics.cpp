/*
 * Holds the trigonometry, the inverse of placements and the reading of colours from text. Angles
 * are degrees, and turning and placing both go through Vec2::towards(), so they agree on the
 * direction. Bad input doesn't throw here: it ends in a fallback value.
 */
#include "engine/base/Basics.h"
#include <array>

namespace {

constexpr float kRadians = 0.01745329252f;  // of one degree

struct NamedColour {
    std::string_view name;
    uint32_t rgb;
};
constexpr NamedColour kNames[] = {  // for templates, and for <color=NAME> in texts
    {"white", 0xFFFFFF}, {"black", 0x000000},  {"red", 0xFF0000},    {"green", 0x008000},     {"blue", 0x0000FF},
    {"yellow", 0xFFFF00}, {"orange", 0xFFA500}, {"grey", 0x808080},   {"gray", 0x808080},      {"silver", 0xC0C0C0},
    {"cyan", 0x00FFFF},  {"aqua", 0x00FFFF},   {"magenta", 0xFF00FF}, {"fuchsia", 0xFF00FF},  {"purple", 0x800080},
    {"lime", 0x00FF00},  {"olive", 0x808000},  {"maroon", 0x800000},  {"brown", 0xA52A2A},    {"navy", 0x000080},
    {"teal", 0x008080},  {"pink", 0xFFC0CB},   {"gold", 0xFFD700},    {"darkblue", 0x0000A0}, {"lightblue", 0xADD8E6},
};

int digit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    c |= 32;                           // lower case
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

bool sameName(std::string_view text, std::string_view name) {  // `text` in any case, `name` in lower case
    return text.size() == name.size() &&
           std::equal(text.begin(), text.end(), name.begin(), [](char a, char b) { return (a | 32) == b; });
}

}  // namespace

Vec2 Vec2::towards(float degrees) { return {std::cos(degrees * kRadians), std::sin(degrees * kRadians)}; }

Vec2 Vec2::turned(float degrees) const {
    const Vec2 to = towards(degrees);
    return {x * to.x - y * to.y, x * to.y + y * to.x};
}

Affine Affine::of(Vec2 at, float degrees, Vec2 scale) {
    // Without a turn the zeros are exact and no sine or cosine is needed.
    if (degrees == 0) return {scale.x, 0, 0, scale.y, at.x, at.y};
    const Vec2 to = Vec2::towards(degrees);
    // The two columns are the turned axes, each times its own scale: 90 degrees with scale (2, 3)
    // sends (1, 0) to about (0, 2), before the move.
    return {to.x * scale.x, to.y * scale.x, -to.y * scale.y, to.x * scale.y, at.x, at.y};
}

Affine Affine::inverse() const {
    const float k = 1 / determinant();
    // A determinant of 0, or one so small that its reciprocal overflows, ends here.
    if (!std::isfinite(k)) return {1, 0, 0, 1, -tx, -ty};
    // The move is undone in the inverted axes: scale 2 with tx = 10 gives a = 0.5 and tx = -5, so
    // 12 goes back to 1.
    return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
}

Colour Colour::parse(std::string_view text) {
    constexpr Colour kNone{0, 0, 0, 0};
    if (!text.starts_with('#')) {
        for (const NamedColour& colour : kNames)
            if (sameName(text, colour.name)) return hex(colour.rgb);
        return kNone;
    }
    text.remove_prefix(1);
    const size_t width = text.size() <= 4 ? 1 : 2;  // digits of each channel
    const size_t channels = text.size() / width;
    // Lengths 3, 4, 6 and 8 pass; 5 and 7 leave a remainder, the others give too few or too many
    // channels.
    if (text.size() % width != 0 || channels < 3 || channels > 4) return kNone;

    std::array<float, 4> levels{0, 0, 0, 1};
    for (size_t i = 0; i < channels; ++i) {
        // With one digit per channel both indices meet, which doubles it: F gives 255, 8 gives
        // 136.
        const int high = digit(text[i * width]), low = digit(text[i * width + width - 1]);
        if (high < 0 || low < 0) return kNone;
        levels[i] = float(high * 16 + low) / 255;
    }
    return {levels[0], levels[1], levels[2], levels[3]};
}

// Relies on the default rounding mode of the thread: 2.5 gives 2, 3.5 gives 4.
double roundEven(double value) { return std::nearbyint(value); }
