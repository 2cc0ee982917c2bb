/*
 * Finds what kind of panel lies behind an object and gives words colours that can be read on it.
 * Pictures are sorted by their margins and the brightness of their tone; groundUnder() searches
 * outwards from the object until something is not Scenery. The colour functions then take only
 * that Ground: they measure contrast against one fixed paper or ink colour, not against the actual
 * picture.
 */
#include "engine/ui/Ground.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/art/Surfaces.h"
#include "engine/ui/Controls.h"

namespace {

// Of art/Palette.h: kPaper2, kInk7, kInk9.
constexpr Colour kPaper = Colour::hex(0xEBDFC6), kInk = Colour::hex(0x1F353E), kRim = Colour::hex(0x0D181D);

float light(const Colour& colour) {    // 0 black .. 1 white, as the eye weighs it
    // Channels are gamma-coded as in sRGB and must be made linear before they are weighed: a grey
    // of 0.5 gives about 0.21.
    const auto linear = [](float v) { return v <= 0.03928f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f); };
    return 0.2126f * linear(colour.r) + 0.7152f * linear(colour.g) + 0.0722f * linear(colour.b);
}

float contrast(const Colour& a, const Colour& b) {  // 1 = none, 21 = black on white; small letters want 4.5
    const float x = light(a) + 0.05f, y = light(b) + 0.05f;
    return x > y ? x / y : y / x;
}

// Hue and saturation stay; lightness is set.
Colour withLightness(const Colour& colour, float lightness) {
    const float high = std::max({colour.r, colour.g, colour.b}), low = std::min({colour.r, colour.g, colour.b});
    const float spread = high - low, middle = (high + low) / 2;
    const float saturation = spread < 1e-5f ? 0 : spread / (1 - std::abs(2 * middle - 1) + 1e-6f);
    // The spread shrinks towards black and white. For (0.2, 0.4, 0.6) the saturation is 0.5; at
    // lightness 0.7 the new spread is 0.3, which gives (0.55, 0.7, 0.85).
    const float newSpread = std::min(1.f, saturation) * (1 - std::abs(2 * lightness - 1));
    const auto channel = [&](float v) {
        return clamp(lightness + (spread < 1e-5f ? 0 : (v - middle) / spread * newSpread), 0.f, 1.f);
    };
    return {channel(colour.r), channel(colour.g), channel(colour.b), colour.a};
}

Ground groundOf(const Object& object) {
    // A button's surface decides before any Image on the same object, and never gives Ink.
    if (const Button* button = object.get<Button>(); button && !button->surface.empty())
        return art::buttonColours(button->surface).inkWords ? Ground::Paper : Ground::Vivid;
    const Image* image = object.get<Image>();
    return image && image->enabled() ? groundOf(image->picture) : Ground::Scenery;
}

}  // namespace

Ground groundOf(const Picture& picture) {
    // Until the picture is ready it counts as no panel, so the answer may change later.
    if (!Pictures::ready(picture)) return Ground::Scenery;
    const Colour tone = picture.tone();
    if (tone.a < 0.5f || picture.margins() == Picture::Margins{}) return Ground::Scenery;  // panels keep their edges when stretched
    const float shine = light(tone);
    // The limits apply to linear light: a grey is Paper above about 0.67 and Ink below about 0.43,
    // counted in its channel value.
    return shine > 0.4f ? Ground::Paper : shine > 0.16f ? Ground::Vivid : Ground::Ink;
}

bool isBackdrop(const Picture& picture) {
    if (!Pictures::ready(picture)) return false;
    const Vec2 size = picture.size();
    return picture.tone().a >= 0.5f && (picture.margins() != Picture::Margins{} || size.x * size.y >= 400 * 300);
}

bool isScenery(const Picture& picture) {
    if (!Pictures::ready(picture)) return false;
    const Vec2 size = picture.size();
    return size.x >= size.y * 1.5f && picture.margins() == Picture::Margins{} && isBackdrop(picture);
}

Ground groundUnder(const Object& object) {
    constexpr int kLook = 12;          // so many siblings behind it are looked at, for speed
    const Vec2 middle = cornerOf(object, {0.5f, 0.5f});
    const Object* at = &object;
    for (Object* parent = at->parent(); parent; at = parent, parent = parent->parent()) {
        if (!parent->get<Layout>()) {  // there they lie side by side
            const int index = at->index();
            // From the nearest sibling backwards: at index 15 it looks at 14 down to 3. One that
            // gives Scenery doesn't end the search.
            for (int i = index - 1; i >= std::max(0, index - kLook); --i) {
                const Object& sibling = *parent->child(i);
                if (!sibling.active()) continue;
                if (const Ground ground = groundOf(sibling); ground != Ground::Scenery && rectOf(sibling).contains(middle)) return ground;
            }
        }
        // The parent comes after the siblings, as it lies behind them. Its rectangle isn't tested
        // against the middle.
        if (const Ground ground = groundOf(*parent); ground != Ground::Scenery) return ground;
    }
    return Ground::Scenery;
}

Colour legible(Colour colour, Ground ground) {
    const Colour& behind = ground == Ground::Paper ? kPaper : kInk;  // everywhere but on paper words are light
    const float step = ground == Ground::Paper ? -0.015f : 0.015f;
    float lightness = (std::max({colour.r, colour.g, colour.b}) + std::min({colour.r, colour.g, colour.b})) / 2;
    // Each step starts from the given colour, not from the last try, so rounding doesn't add up. A
    // colour that reads well already comes back unchanged. Lightness stays between 0 and 1, so the
    // last try is returned even if it falls short of 4.5.
    Colour found = colour;
    while (contrast(found, behind) < 4.5f && lightness + step > 0 && lightness + step < 1) found = withLightness(colour, lightness += step);
    return found;
}

bool isLegible(const TextStyle& style, Ground ground) {
    if (ground != Ground::Paper && ground != Ground::Ink) return true;
    // A rim in the colour of the letters counts as none.
    const bool rimmed = style.rimWidth > 0 && style.rim != style.colour;
    constexpr float kLeast = 2;        // less than legible() gives: only a plain mistake is told
    return !rimmed && contrast(style.colour, ground == Ground::Paper ? kPaper : kInk) >= kLeast;
}

void setWordColour(TextStyle& style, Ground ground) {
    style.colour = Colour::hex(ground == Ground::Paper ? 0x22303A : 0xF6EFDD, style.colour.a);  // the palette's kText and kIvory
    // A rim that the style already has is kept, on every ground.
    if (ground == Ground::Paper || ground == Ground::Ink || style.rimWidth > 0) return;
    style.rim = kRim;
    style.rimWidth = ground == Ground::Vivid ? 1.5f : style.size < 22 ? 2 : 3;
}
