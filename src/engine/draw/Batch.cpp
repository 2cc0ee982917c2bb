#include "engine/draw/Batch.h"
#include "engine/base/Text.h"
#include "engine/draw/Font.h"
#include "engine/draw/Gathered.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Shown.h"

namespace {

// The view and clip set last.
struct Space {
    Affine toPixels;
    bool canvas = false;               // upright, at the screen's own density: letters sit on whole pixels
    bool clips = false;
    Rect clip;                         // pixels
    Vec2 fadeLow, fadeHigh;            // how deep its edges are soft, pixels

    float seenAt(Vec2 p) const {       // 0 at a soft edge .. 1
        const auto share = [](float distance, float depth) { return depth > 0 ? clamp(distance / depth, 0.f, 1.f) : 1; };
        const Vec2 low = p - clip.low(), high = clip.high() - p;
        return share(low.x, fadeLow.x) * share(low.y, fadeLow.y) * share(high.x, fadeHigh.x) * share(high.y, fadeHigh.y);
    }
} space;

uint32_t packed(float r, float g, float b, float a) {
    const auto byte = [](float v) { return uint32_t(clamp(v, 0.f, 1.f) * 255 + 0.5f); };
    return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
}

// The corner values that give a paint its look; see the shader in Screen.cpp.
struct Look {
    uint32_t colour = 0, light = 0;
    uint16_t dissolve = 0;

    Look(const Colour& tint, const Colour& flash, float gone, bool add) : dissolve(gonePart(gone)) {
        const float alpha = clamp(tint.a, 0.f, 1.f), own = alpha * (1 - flash.a), other = alpha * flash.a;
        colour = packed(tint.r * own, tint.g * own, tint.b * own, add ? 0 : alpha);
        if (other > 0) light = packed(flash.r * other, flash.g * other, flash.b * other, 0);
    }
    explicit Look(const Paint& paint) : Look(paint.tint, paint.flash, paint.dissolve, paint.add) {}
    // For letters with a rim: `light` is the rim's colour everywhere, `colour` what the letter's colour adds to it.
    Look(const Colour& letter, const Colour& rim, const Paint& paint) : dissolve(gonePart(paint.dissolve)) {
        const float alpha = clamp(letter.a, 0.f, 1.f);
        colour = packed((letter.r - rim.r) * alpha, (letter.g - rim.g) * alpha, (letter.b - rim.b) * alpha, paint.add ? 0 : alpha);
        light = packed(rim.r * alpha, rim.g * alpha, rim.b * alpha, 0);
    }

private:
    static uint16_t gonePart(float gone) {
        if (gone > 0) gathered().dissolves = true;
        return uint16_t(clamp(gone, 0.f, 1.f) * 65535);
    }
};

// A letter's colour under a paint.
Colour painted(const Colour& colour, const Paint& paint) {
    const Colour own = colour * paint.tint;
    const float k = paint.flash.a;
    return {mix(own.r, paint.flash.r, k), mix(own.g, paint.flash.g, k), mix(own.b, paint.flash.b, k), own.a};
}
bool invisible(const Paint& paint) { return paint.tint.a <= 0 || paint.dissolve >= 1; }

// ---- Convex polygons cut at a rectangle

Vec2& placeOf(Vec2& p) { return p; }
Vec2& placeOf(Vertex& v) { return v.at; }
Vec2 between(Vec2 a, Vec2 b, float k) { return a + (b - a) * k; }
uint32_t blended(uint32_t from, uint32_t to, float k) {
    uint32_t out = 0;
    for (int shift = 0; shift < 32; shift += 8)
        out |= uint32_t(mix(float(from >> shift & 255), float(to >> shift & 255), k) + 0.5f) << shift;
    return out;
}
Vertex between(const Vertex& a, const Vertex& b, float k) {
    return {between(a.at, b.at, k), uint16_t(mix(a.u, b.u, k) + 0.5f), uint16_t(mix(a.v, b.v, k) + 0.5f), a.page, a.dissolve,
            blended(a.colour, b.colour, k), blended(a.light, b.light, k)};
}

constexpr int kMostCorners = 12;       // each side cut off adds one, so a quad comes to 8; rounding may add more
template <class Point>
int cut(Point* points, int count, const Rect& to) {
    const auto half = [&](auto distance) {  // keeps what has a distance of 0 or more
        Point out[kMostCorners];
        int kept = 0;
        for (int i = 0; i < count; ++i) {
            Point &a = points[i], &b = points[(i + 1) % count];
            const float da = distance(placeOf(a)), db = distance(placeOf(b));
            if (da >= 0 && kept < kMostCorners) out[kept++] = a;
            if ((da < 0) != (db < 0) && kept < kMostCorners) out[kept++] = between(a, b, da / (da - db));
        }
        std::copy_n(out, count = kept, points);
    };
    half([&](Vec2 p) { return p.x - to.x; });
    half([&](Vec2 p) { return to.x + to.width - p.x; });
    half([&](Vec2 p) { return p.y - to.y; });
    half([&](Vec2 p) { return to.y + to.height - p.y; });
    return count;
}

// ---- Into the frame

void push(const Vertex* corners, int count) {  // convex; a last triangle is a quad with one corner twice
    std::vector<Vertex>& all = gathered().vertices;
    for (int i = 1; i + 1 < count; i += 2)
        all.insert(all.end(), {corners[0], corners[i], corners[i + 1], corners[std::min(i + 2, count - 1)]});
}

// What lies between `low` and `high`, paler towards the clip's soft edges.
void pushFaded(const Vertex (&corners)[4], Vec2 low, Vec2 high) {
    if (low.x >= high.x || low.y >= high.y) return;
    Vertex some[kMostCorners];
    std::copy_n(corners, 4, some);
    const int count = cut(some, 4, {low.x, low.y, high.x - low.x, high.y - low.y});
    for (Vertex& corner : std::span(some, size_t(count))) {
        const float seen = space.seenAt(corner.at);
        corner.colour = blended(0, corner.colour, seen);
        corner.light = blended(0, corner.light, seen);
    }
    push(some, count);
}

// Convex, cut at the clip.
void quad(const Vertex (&corners)[4]) {
    Vec2 low = corners[0].at, high = low;
    for (int i = 1; i < 4; ++i) {
        const Vec2 p = corners[i].at;
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    const Rect all{0, 0, gathered().screen.x, gathered().screen.y};
    const Rect& seen = space.clips ? space.clip : all;
    const Vec2 end = seen.high(), whole = seen.low() + space.fadeLow, wholeEnd = end - space.fadeHigh;  // between the soft edges
    if (!(low.x < end.x && low.y < end.y && high.x > seen.x && high.y > seen.y)) return;
    if (!space.clips || (low.x >= whole.x && low.y >= whole.y && high.x <= wholeEnd.x && high.y <= wholeEnd.y)) {
        gathered().vertices.insert(gathered().vertices.end(), corners, corners + 4);
        return;
    }
    const float columns[] = {seen.x, whole.x, wholeEnd.x, end.x}, rows[] = {seen.y, whole.y, wholeEnd.y, end.y};
    for (int x = 0; x < 3; ++x)
        for (int y = 0; y < 3; ++y) pushFaded(corners, {columns[x], rows[y]}, {columns[x + 1], rows[y + 1]});
}

void polygon(const Vertex* corners, int count) {  // convex, as in push()
    for (int i = 1; i + 1 < count; i += 2) quad({corners[0], corners[i], corners[i + 1], corners[std::min(i + 2, count - 1)]});
}

// From shares of a picture, y up, to the atlas.
class Source {
public:
    explicit Source(const Shown& shown) : solid(shown.solid), opaque(shown.opaque), place(shown.place) {
        const float unit = 65536.f / float(Atlas::side());
        scale = {shown.texels.x / solid.width * unit, shown.texels.y / solid.height * unit};
        origin = {float(place.x) * unit - solid.x * scale.x, float(place.y) * unit + (solid.y + solid.height) * scale.y};
    }
    Vertex operator()(Vec2 at, Vec2 share, const Look& look) const {
        return {at, uint16_t(origin.x + share.x * scale.x + 0.5f), uint16_t(origin.y - share.y * scale.y + 0.5f), place.page,
                look.dissolve, look.colour, look.light};
    }
    const Rect solid;
    const bool opaque;

private:
    const Atlas::Place place;
    Vec2 scale, origin;
};

// The frame of a picture: from its shares to pixels.
struct Frame {
    Vec2 origin, right, up;

    Frame(const Affine& at, Vec2 size, Vec2 pivot) {
        const Affine m = space.toPixels * at;
        origin = m(-(pivot * size));
        right = m.direction({size.x, 0});
        up = m.direction({0, size.y});
    }
    Vec2 operator()(Vec2 share) const { return origin + right * share.x + up * share.y; }
    const Shown& shown(const Picture& picture) const { return shownOf(picture, right.length(), up.length()); }
    bool seen() const {  // roughly: with 16 pixels around it for outlines and rims
        const Vec2 middle = (*this)({0.5f, 0.5f}), screen = gathered().screen;
        const float reach = (std::fabs(right.x) + std::fabs(right.y) + std::fabs(up.x) + std::fabs(up.y)) / 2 + 16;
        return middle.x > -reach && middle.y > -reach && middle.x < screen.x + reach && middle.y < screen.y + reach;
    }
};

// What fills the whole screen leaves nothing to see of all before it: that need not be drawn.
void forgetHidden(Vec2 low, Vec2 high) {
    constexpr float kEdge = 0.5f;
    Gathered& all = gathered();
    if (!space.clips && low.x < kEdge && low.y < kEdge && high.x > all.screen.x - kEdge && high.y > all.screen.y - kEdge) all.clear();
}

// The share `from` of a picture onto the share `to` of its frame.
void piece(const Frame& frame, const Source& source, Rect from, Rect to, const Look& look) {
    const Rect& solid = source.solid;
    const Vec2 low{std::max(from.x, solid.x), std::max(from.y, solid.y)};
    const Vec2 high{std::min(from.x + from.width, solid.x + solid.width), std::min(from.y + from.height, solid.y + solid.height)};
    if (!(low.x < high.x && low.y < high.y)) return;
    const auto place = [&](Vec2 share) {
        return frame({to.x + (share.x - from.x) / from.width * to.width, to.y + (share.y - from.y) / from.height * to.height});
    };
    const auto corner = [&](Vec2 share) { return source(place(share), share, look); };
    if (source.opaque && look.colour >> 24 == 255 && look.dissolve == 0 && frame.right.y == 0 && frame.up.x == 0) forgetHidden(place(low), place(high));
    quad({corner(low), corner({high.x, low.y}), corner(high), corner({low.x, high.y})});
}

constexpr Rect kWhole{0, 0, 1, 1};

// A swollen shape behind: the picture's own, in one colour, moved a little to all sides.
template <class Draw>
void outlined(const Frame& frame, const Paint& paint, Draw&& draw) {
    if (paint.outline.a > 0) {
        const Look look({0, 0, 0, paint.tint.a * std::min(paint.outline.a, 1.f)}, paint.outline.withAlpha(1), paint.dissolve, paint.add);
        const float width = 2.5f * Art::density;  // some 2.5 canvas units, but never less than 2.5 pixels
        for (int i = 0; i < 12; ++i) {
            Frame moved = frame;
            moved.origin += Vec2::towards(float(i) * 30) * width;
            draw(moved, look);
        }
    }
    draw(frame, Look(paint));
}

Source plain() {  // one white texel, wherever one looks
    return Source(Shown{.place = Atlas::white(), .solid = kWhole, .texels = {}, .opaque = true});
}

}  // namespace

Gathered& gathered() {
    static Gathered all;
    return all;
}

// ---- Paint

Paint Paint::under(const Paint& parent) const {
    Paint out = *this;
    out.tint = tint * parent.tint;
    if (parent.flash.a > 0) out.flash = parent.flash;
    if (parent.outline.a > 0) out.outline = parent.outline;
    out.dissolve = std::max(dissolve, parent.dissolve);
    out.add = add || parent.add;
    return out;
}

// ---- Batch

void Batch::view(const Affine& toScreen) {
    const Vec2 half = gathered().screen * 0.5f;
    space.toPixels = Affine{half.x, 0, 0, half.y, half.x, half.y} * toScreen;
    const Affine& m = space.toPixels;
    const float density = gathered().unit;
    space.canvas = m.b == 0 && m.c == 0 && std::fabs(m.a - density) < 0.001f * density && std::fabs(m.d - density) < 0.001f * density;
    space.clips = false;
}

void Batch::clip(const Rect* area, Vec2 fadeLow, Vec2 fadeHigh) {
    space.clips = area;
    if (!area) return;
    const Vec2 a = space.toPixels(area->low()), b = space.toPixels(area->high());
    const Vec2 low{std::max(0.f, std::min(a.x, b.x)), std::max(0.f, std::min(a.y, b.y))};
    const Vec2 high{std::min(gathered().screen.x, std::max(a.x, b.x)), std::min(gathered().screen.y, std::max(a.y, b.y))};
    space.clip = {low.x, low.y, high.x - low.x, high.y - low.y};
    const Vec2 scale{std::fabs(space.toPixels.a), std::fabs(space.toPixels.d)}, half{space.clip.width / 2, space.clip.height / 2};
    const auto depth = [&](Vec2 fade) { return Vec2{std::min(fade.x * scale.x, half.x), std::min(fade.y * scale.y, half.y)}; };
    space.fadeLow = depth(fadeLow);
    space.fadeHigh = depth(fadeHigh);
}

void Batch::picture(const Picture& picture, const Affine& at, Vec2 size, Vec2 pivot, const Paint& paint) {
    part(picture, at, size, pivot, kWhole, paint);
}

void Batch::part(const Picture& picture, const Affine& at, Vec2 size, Vec2 pivot, Rect shown, const Paint& paint) {
    if (!Pictures::ready(picture) || invisible(paint)) return;
    Frame frame(at, size, pivot);
    if (!frame.seen()) return;
    const Shown& image = frame.shown(picture);
    const bool upright = frame.right.y == 0 && frame.up.x == 0 && frame.right.x > 0 && frame.up.y > 0;
    // At its own size it lies on whole pixels: each of its pixels stays one.
    if (space.canvas && upright && std::fabs(frame.right.x * image.solid.width - image.texels.x) < 0.05f)
        frame.origin = {std::round(frame.origin.x), std::round(frame.origin.y)};
    const Source source(image);
    outlined(frame, paint, [&](const Frame& frame, const Look& look) { piece(frame, source, shown, shown, look); });
}

void Batch::sliced(const Picture& picture, const Affine& at, Vec2 size, Vec2 pivot, const Paint& paint) {
    if (!Pictures::ready(picture)) return;
    const Picture::Margins margins = picture.margins();
    if (margins.left + margins.right + margins.top + margins.bottom <= 0) return this->picture(picture, at, size, pivot, paint);
    if (invisible(paint) || size.x <= 0 || size.y <= 0) return;

    // Where the picture's pieces begin: three columns, three rows. A side too short for both margins shrinks them.
    const auto cuts = [](float low, float high, float whole, float wanted, float (&from)[4], float (&to)[4]) {
        const float fit = std::min(1.f, wanted / std::max(low + high, 0.001f));
        from[0] = to[0] = 0, from[3] = to[3] = 1;
        from[1] = low / whole, from[2] = 1 - high / whole;
        to[1] = low * fit / wanted, to[2] = 1 - high * fit / wanted;
    };
    const Vec2 whole = picture.size();
    float fromX[4], toX[4], fromY[4], toY[4];
    cuts(margins.left, margins.right, whole.x, size.x, fromX, toX);
    cuts(margins.bottom, margins.top, whole.y, size.y, fromY, toY);

    Frame frame(at, size, pivot);
    if (!frame.seen()) return;
    if (space.canvas && at.b == 0 && at.c == 0) {  // its thin lines stay sharp
        const Vec2 low{std::round(frame.origin.x), std::round(frame.origin.y)};
        const Vec2 high = frame({1, 1});
        frame.origin = low;
        frame.right.x = std::round(high.x) - low.x;
        frame.up.y = std::round(high.y) - low.y;
    }
    const float scale = frame.up.length() / size.y;
    const Source source(shownOf(picture, whole.x * scale, whole.y * scale));
    outlined(frame, paint, [&](const Frame& frame, const Look& look) {
        for (int y = 0; y < 3; ++y)
            for (int x = 0; x < 3; ++x)
                piece(frame, source, {fromX[x], fromY[y], fromX[x + 1] - fromX[x], fromY[y + 1] - fromY[y]},
                      {toX[x], toY[y], toX[x + 1] - toX[x], toY[y + 1] - toY[y]}, look);
    });
}

void Batch::fan(const Picture& picture, const Affine& at, Vec2 size, float fromDegrees, float share, const Paint& paint) {
    if (!Pictures::ready(picture) || invisible(paint) || share == 0) return;
    if (std::fabs(share) >= 1) return this->picture(picture, at, size, {0.5f, 0.5f}, paint);
    const Frame frame(at, size, {0.5f, 0.5f});
    if (!frame.seen()) return;
    const Source source(frame.shown(picture));
    const Look look(paint);
    // Wedges of at most an eighth, out to the picture's border; clockwise, backwards for a share below 0.
    const auto border = [](float degrees) {
        const Vec2 way = Vec2::towards(degrees);
        return Vec2{0.5f, 0.5f} + way * (0.5f / std::max(std::fabs(way.x), std::fabs(way.y)));
    };
    const float end = fromDegrees - share * 360, turn = share > 0 ? -1 : 1;
    for (float from = fromDegrees; (end - from) * turn > 0.001f;) {
        // Corners of the square lie between wedges.
        const float eighth = (std::floor(from * turn / 45 + 0.0001f) + 1) * 45 * turn;
        const float to = (end - eighth) * turn < 0 ? end : eighth;
        Vec2 shares[kMostCorners] = {{0.5f, 0.5f}, border(from), border(to)};
        const int count = cut(shares, 3, source.solid);
        Vertex corners[kMostCorners];
        for (int i = 0; i < count; ++i) corners[i] = source(frame(shares[i]), shares[i], look);
        polygon(corners, count);
        from = to;
    }
}

namespace {

// A point of a line on the screen.
struct Bend {
    Vec2 at;
    float along = 0;                   // the line's length up to here, as a share of all
    Vec2 across = {};                  // where the pieces before and after it meet: on the line that halves their angle
};

// How wide a line is, in pixels, and how it looks on its way.
struct Stroke {
    float widthFrom, widthTo, alphaFrom;
    const Paint& paint;

    float width(float along) const { return mix(widthFrom, widthTo, along); }
    Look look(float along, float strength = 1) const {
        return {paint.tint.withAlpha(std::min(paint.tint.a, 1.f) * mix(alphaFrom, 1, along) * strength), paint.flash, paint.dissolve, paint.add};
    }
};

// Returns the line's length. Points that lie on each other are left out.
float follow(const Vec2* points, int count, std::vector<Bend>& bends) {
    bends.clear();
    float length = 0;
    for (int i = 0; i < count; ++i) {
        const Vec2 at = space.toPixels(points[i]);
        const float step = bends.empty() ? 0 : (at - bends.back().at).length();
        if (bends.empty() || step >= 0.01f) bends.push_back({at, length += step});
    }
    for (size_t i = 0; i < bends.size(); ++i) {
        const Vec2 before = i ? (bends[i].at - bends[i - 1].at).unit() : Vec2{};
        const Vec2 after = i + 1 < bends.size() ? (bends[i + 1].at - bends[i].at).unit() : before;
        const Vec2 across{-after.y, after.x}, way = (before + after).unit(), half{-way.y, way.x};
        // The sharper the bend, the further its corner lies out: at most 2.5 times. A line that turns back has none.
        bends[i].across = way == Vec2{} ? across : half / std::max(half.dot(across), 0.4f);
        if (length > 0) bends[i].along /= length;
    }
    return length;
}

void picturedPiece(const Bend& from, const Bend& to, const Stroke& stroke, const Source& source) {
    const Rect& solid = source.solid;
    const float low = std::max(from.along, solid.x), high = std::min(to.along, solid.x + solid.width);
    if (low >= high) return;
    const auto corner = [&](float along, float up) {
        const float k = (along - from.along) / (to.along - from.along);
        const Vec2 side = between(from.across, to.across, k) * (stroke.width(along) * (up - 0.5f));
        return source(between(from.at, to.at, k) + side, {along, up}, stroke.look(along));
    };
    const float under = solid.y, over = solid.y + solid.height;
    quad({corner(low, under), corner(high, under), corner(high, over), corner(low, over)});
}

// Both rims fade over a pixel. A line thinner than that is one pixel wide, and fainter.
void plainPiece(const Bend& from, const Bend& to, const Stroke& stroke, const Source& source) {
    struct Rail { float side, outside, strength; };
    static constexpr Rail kRails[] = {{-1, 1, 0}, {-1, 0, 1}, {1, 0, 1}, {1, 1, 0}};
    const auto corner = [&](const Bend& bend, const Rail& rail) {
        const float width = stroke.width(bend.along), reach = std::max(0.f, width / 2 - 0.5f) + rail.outside;
        return source(bend.at + bend.across * (rail.side * reach), {}, stroke.look(bend.along, rail.strength * std::min(1.f, width)));
    };
    for (const Rail* rail = kRails; rail < kRails + 3; ++rail)
        quad({corner(from, rail[0]), corner(to, rail[0]), corner(to, rail[1]), corner(from, rail[1])});
}

}  // namespace

void Batch::line(const Vec2* points, int count, float widthFrom, float widthTo, const Paint& paint, const Picture& picture, float alphaFrom) {
    if (count < 2 || invisible(paint) || (picture && !Pictures::ready(picture))) return;
    static std::vector<Bend> bends;
    const float length = follow(points, count, bends), scale = std::sqrt(std::fabs(space.toPixels.determinant()));
    const Stroke stroke{widthFrom * scale, widthTo * scale, alphaFrom, paint};
    const Source source = picture ? Source(shownOf(picture, length, std::max(stroke.widthFrom, stroke.widthTo))) : plain();
    for (size_t i = 0; i + 1 < bends.size(); ++i) (picture ? picturedPiece : plainPiece)(bends[i], bends[i + 1], stroke, source);
}

void Batch::shape(const Vec2* points, int count, const Colour& colour, const Affine& at) {
    if (count < 3 || colour.a <= 0) return;
    const Affine m = space.toPixels * at;
    const Source source = plain();
    const Look full(colour, {0, 0, 0, 0}, 0, false), none({0, 0, 0, 0}, {0, 0, 0, 0}, 0, false);
    static std::vector<Vec2> inner, outer;
    inner.clear();
    outer.clear();
    float area = 0;
    for (int i = 0; i < count; ++i) area += m(points[i]).cross(m(points[(i + 1) % count]));
    // The rim fades over one pixel, half of it inside.
    for (int i = 0; i < count; ++i) {
        const Vec2 p = m(points[i]), before = (p - m(points[(i + count - 1) % count])).unit(), after = (m(points[(i + 1) % count]) - p).unit();
        const Vec2 out = Vec2{before.y, -before.x} + Vec2{after.y, -after.x};
        const Vec2 half = out * ((area > 0 ? 0.5f : -0.5f) / std::max(out.squared() / 2, 0.5f));
        inner.push_back(p - half);
        outer.push_back(p + half);
    }
    const auto corner = [&](Vec2 p, const Look& look) { return source(p, {}, look); };
    for (size_t i = 1; i + 1 < inner.size(); i += 2)
        quad({corner(inner[0], full), corner(inner[i], full), corner(inner[i + 1], full), corner(inner[std::min(i + 2, inner.size() - 1)], full)});
    for (size_t i = 0; i < inner.size(); ++i) {
        const size_t next = (i + 1) % inner.size();
        quad({corner(inner[i], full), corner(inner[next], full), corner(outer[next], none), corner(outer[i], none)});
    }
}

// ---- Text

Vec2 Batch::measure(std::string_view text, const TextStyle& style) {
    float width = 0;
    for (size_t i = 0; i < text.size();) width += Font::advance(text::next(text, i), style.numbers);
    return {width * style.size, style.size};
}

namespace {

// Letters are drawn at a few sizes only: while something grows or shrinks, the nearest size above, or one up to 3% below, is scaled.
float letterScale(float wanted) {
    // 0.88 is for what always stands at that size or at 0.9, as the rewards in a row: scaled down from 1 it would blur.
    static constexpr float kSteps[] = {0.125f, 0.25f, 0.35f, 0.5f, 0.595f, 0.707f, 0.84f, 0.88f, 1, 1.19f, 1.414f, 1.68f, 2, 2.83f, 4};
    for (const float step : kSteps)
        if (step >= wanted * 0.97f) return step;
    return 4;
}

// A line of letters at its place on the screen.
struct Letters {
    struct Pen { char32_t letter; float x; };          // letter heights from the line's beginning
    const std::vector<Pen>& pens;
    const Vec2 origin;
    const Affine& toPixels;
    const TextStyle& style;
    const int size;                    // of the letters' images, in quarters of a pixel
    const bool upright;                // each pixel of an image is one of the screen

    void draw(int rim, const Look& above, const Look& below) const {
        const float pixel = style.size * 4 / float(size);
        const Vec2 right = upright ? Vec2{1, 0} : toPixels.direction({pixel, 0}), up = upright ? Vec2{0, 1} : toPixels.direction({0, pixel});
        for (const Pen& pen : pens) {
            Vec2 foot = origin + toPixels.direction(Vec2{pen.x, Font::kFoot} * style.size);
            int quarters = 0;
            if (upright) {  // on a whole pixel; narrow letters keep their distance to a quarter of one
                quarters = pen.letter < 0x2000 ? int(std::floor(foot.x * 4 + 0.5f)) : int(std::floor(foot.x + 0.5f)) * 4;
                foot = {float(quarters >> 2), std::round(foot.y)};
            }
            const Font::Glyph& glyph = Font::glyph(pen.letter, style.numbers, size, rim, quarters & 3);
            if (!glyph.width) continue;
            const Vec2 texels{float(glyph.width), float(glyph.height)}, across = right * texels.x, rise = up * texels.y;
            const Vec2 corner = foot + right * float(glyph.left) + up * float(glyph.bottom);
            const Source source(Shown{.place = glyph.place, .solid = kWhole, .texels = texels});
            const Look low = lookAt(float(glyph.bottom), above, below), high = lookAt(float(glyph.bottom) + texels.y, above, below);
            quad({source(corner, {0, 0}, low), source(corner + across, {1, 0}, low), source(corner + across + rise, {1, 1}, high),
                  source(corner + rise, {0, 1}, high)});
        }
    }

private:
    // One look runs into the other over the middle of the letters' height; y: in pixels of their images.
    Look lookAt(float y, const Look& above, const Look& below) const {
        Look look = above;
        if (above.colour == below.colour && above.light == below.light) return look;
        const float k = clamp((y * 4 / float(size) + Font::kFoot - 0.2f) / 0.6f, 0.f, 1.f);
        look.colour = blended(below.colour, above.colour, k);
        look.light = blended(below.light, above.light, k);
        return look;
    }
};

}  // namespace

void Batch::text(std::string_view text, const Affine& at, Vec2 pivot, const TextStyle& style, const Paint& paint) {
    if (text.empty() || invisible(paint) || style.size <= 0) return;
    static std::vector<Letters::Pen> pens;
    pens.clear();
    float width = 0;  // letter heights
    for (size_t i = 0; i < text.size();) {
        const char32_t letter = text::next(text, i);
        pens.push_back({letter, width});
        width += Font::advance(letter, style.numbers);
    }
    const Frame frame(at, {width * style.size, style.size}, pivot);
    if (!frame.seen()) return;

    const Affine m = space.toPixels * at;
    const float height = m.direction({0, style.size}).length();        // of a letter, on the screen
    const float usual = style.size * gathered().unit;                  // on a canvas at scale 1
    const int size = int(std::lround(clamp(usual * letterScale(height / usual), 4.f, 200.f) * 4));
    const bool upright = space.canvas && m.b == 0 && m.c == 0 && m.a > 0 && m.d > 0 && std::fabs(m.a - m.d) < 0.001f &&
                         std::fabs(height - float(size) / 4) < 0.5f;
    const Letters letters{pens, frame.origin, m, style, size, upright};

    const int rim = style.rimWidth > 0 && style.rim.a > 0 ? std::max(1, int(std::lround(style.rimWidth * float(size) / style.size))) : 0;
    const Colour top = painted(style.colour, paint), foot = style.foot.a > 0 ? painted(style.foot, paint) : top, edge = painted(style.rim, paint);
    // Letters that only add light to the rim's colour go with it in one pass; else the rim is drawn first.
    const auto brighter = [&](const Colour& c) { return c.r >= edge.r && c.g >= edge.g && c.b >= edge.b && c.a == edge.a; };
    if (rim && brighter(top) && brighter(foot)) return letters.draw(rim, {top, edge, paint}, {foot, edge, paint});
    if (rim) letters.draw(rim, {edge, edge, paint}, {edge, edge, paint});
    const Colour none{0, 0, 0, 0};
    letters.draw(0, {top, none, paint.dissolve, paint.add}, {foot, none, paint.dissolve, paint.add});
}

int Batch::drawCalls() const { return gathered().drawCalls; }
int Batch::quads() const { return gathered().quads; }
