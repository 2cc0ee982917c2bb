/*
 * Keeps the list of shown drawables and draws those in view in a fixed order, and holds the
 * drawing of sprites, texts, lines, trails and particles. drawWorld() asks each for its extent,
 * drops what lies outside or on a canvas, sorts the rest by rank and calls draw(). An extent
 * therefore has to be large enough: whatever reaches beyond it vanishes at the edge of the view.
 * The frame() methods of trails and particles advance what their draw() then only reads.
 */
#include "engine/draw/Drawable.h"
#include "engine/base/Random.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/RichText.h"
#include "engine/draw/WorldLight.h"
#include "engine/object/Guard.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include <bit>

const Registered<Sprite> spriteEntry("Sprite");
const Registered<WorldText> worldTextEntry("WorldText");
const Registered<WorldLight> worldLightEntry("WorldLight");
const Registered<Line> lineEntry("Line");
const Registered<Trail> trailEntry("Trail");
const Registered<Particles> particlesEntry("Particles");

namespace {

constexpr float kUnit = 100;           // canvas units of one world unit

// In no particular order, as hidden() fills gaps from the end; rank() alone decides what covers
// what.
std::vector<Drawable*> shownOnes;

// Floats compare like whole numbers except for the sign: positive ones get the top bit, negative
// ones are turned round. 1 becomes 0xBF800000, -1 0x407FFFFF and -2 0x3FFFFFFF.
uint32_t rising(float value) {         // a whole number in the same order as `value`
    const uint32_t bits = std::bit_cast<uint32_t>(value + 0.f);  // makes -0 a 0
    return bits >> 31 ? ~bits : bits | 1u << 31;
}

Rect around(Vec2 low, Vec2 high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }
Rect boxOf(const Affine& at, Vec2 size, Vec2 pivot) {
    const Vec2 middle = at((Vec2{0.5f, 0.5f} - pivot) * size);
    // The upright box around a turned one: 4 x 2 turned by 90 degrees has the halves 1 and 2.
    const Vec2 half = Vec2{std::fabs(at.a * size.x) + std::fabs(at.c * size.y), std::fabs(at.b * size.x) + std::fabs(at.d * size.y)} / 2;
    return around(middle - half, middle + half);
}
// Around many things with a margin; `place` gives the position of one.
template <class Things, class Place = std::identity>
Rect boxOf(const Things& things, float margin, Place place = {}) {
    if (things.empty()) return {};
    Vec2 low = std::invoke(place, things[0]), high = low;
    for (const auto& thing : things) {
        const Vec2 at = std::invoke(place, thing);
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    return around(low - Vec2{margin, margin}, high + Vec2{margin, margin});
}

}  // namespace

// Null for what stands on a canvas: that fades as a whole, see Canvas.cpp.
static float* alphaOf(Object& object) {
    Drawable* drawing = object.area ? nullptr : object.get<Drawable>();
    return drawing ? &drawing->paint.tint.a : nullptr;
}

Drawable::Drawable() {
    static uint32_t last = 0;
    if (last == 0) Tweens::findAlpha(alphaOf);  // tells the tweens how to fade a drawable
    born = ++last;
}

void Drawable::shown() {
    listed = int(shownOnes.size());
    shownOnes.push_back(this);
}

// The last one takes the freed place and learns its new index, so nothing has to move up: of A, B,
// C without A, C, B remain. Needs `listed` from shown(), so the two must come in pairs.
void Drawable::hidden() {
    shownOnes[size_t(listed)] = shownOnes.back();
    shownOnes[size_t(listed)]->listed = listed;
    shownOnes.pop_back();
}

bool nameToValue(std::string_view text, Drawable::Band& band) {
    static constexpr std::string_view kNames[] = {"Ground", "Danger", "Drops", "Figures", "Shots", "Numbers", "Top"};
    const auto at = std::find(std::begin(kNames), std::end(kNames), text);
    if (at == std::end(kNames)) return false;
    // The index becomes the band, so the names must stand in the order of the enum's values.
    band = Drawable::Band(at - std::begin(kNames));
    return true;
}

// Asks all its parents: below one that was moved onto a canvas, objects have no area of their own.
bool Drawable::onCanvas() const {
    for (const Object* at = object().parent(); at; at = at->parent())
        if (at->area) return true;
    return false;
}

// The ~ turns an order round: what is deeper, or higher up, is drawn first.
Drawable::Rank Drawable::rank() const {
    // Clamped to 1..0xFFFFFF, which fills the 24 bits between the band and the depth; a larger
    // order would spill into the band.
    const uint64_t within = uint64_t(clamp(order, -0x7fffff, 0x7fffff) + 0x800000);
    // Compared from the left: band, order, depth, height, and last `born`, which differs for each
    // drawable. So equal ones don't swap places from frame to frame, and the older is drawn first.
    return {uint64_t(band) << 56 | within << 32 | ~rising(object().depth), uint64_t(~rising(object().position().y)) << 32 | born};
}

void drawWorld(Batch& batch, const Rect& view) {
    struct Entry {
        Drawable::Rank rank;
        Drawable* drawable;
        bool operator<(const Entry& o) const { return rank < o.rank; }
    };
    // Static to keep its memory from frame to frame.
    static std::vector<Entry> seen;
    seen.clear();
    for (Drawable* one : shownOnes) {
        if (one->paint.tint.a <= 0) continue;
        guarded(one->object(), "extent", [&] {
            // onCanvas() climbs through the parents, so it is asked last, only for what is in
            // view.
            if (!one->extent().overlaps(view) || one->onCanvas()) return;
            seen.push_back({one->rank(), one});
        });
    }
    std::sort(seen.begin(), seen.end());
    for (const Entry& entry : seen) {
        Drawable& one = *entry.drawable;
        const Colour own = one.paint.tint;
        const bool lit = WorldLight::current && one.band <= Drawable::Band::Figures && one.object().tag != "unlit";
        // The light goes into the drawable's own tint just for draw(). Left there, it would
        // multiply again in each frame: a light of 0.5 would give 0.5, then 0.25.
        if (lit) one.paint.tint = own * WorldLight::current->colour;
        guarded(one.object(), "draw", [&] { one.draw(batch); });
        if (lit) one.paint.tint = own;
    }
}

// ---- Sprite

static Vec2 sizeOf(const Sprite& sprite) { return sprite.size == Vec2{} ? sprite.picture.size() / kUnit : sprite.size; }

void Sprite::draw(Batch& batch) {
    if (!Pictures::ready(picture)) return;
    // Mirrored in the object's own axes, before its turn and place, so the pivot stays where it
    // is.
    const Affine at = flipX ? object().world() * Affine{-1} : object().world();
    // A partly filled sprite shows its left share in place, the right one when flipped; at 0 or
    // below nothing is drawn.
    if (fill >= 1) batch.picture(picture, at, sizeOf(*this), pivot, paint);
    else if (fill > 0) batch.part(picture, at, sizeOf(*this), pivot, {0, 0, fill, 1}, paint);
}

Rect Sprite::extent() const {
    if (!Pictures::ready(picture)) return {object().position().x, object().position().y, 0, 0};  // its size isn't known yet
    // Mirroring swaps the sides of the pivot: flipped at 0.25, the sprite covers what an unflipped
    // one at 0.75 would.
    return boxOf(object().world(), sizeOf(*this), flipX ? Vec2{1 - pivot.x, pivot.y} : pivot);
}

// ---- WorldText

void WorldText::draw(Batch& batch) {
    // The style is in canvas units, so a size of 24 is 0.24 world units high.
    drawTagged(batch, text, object().world() * Affine{flipX ? -1 / kUnit : 1 / kUnit, 0, 0, 1 / kUnit}, pivot, style, paint);
}

Rect WorldText::extent() const {
    const float most = float(text.size() + 1) * style.size / kUnit;  // no letter is wider than high, nor shorter than a byte
    // Centred on the object and reaching `most` to each side, so it holds the text for any pivot
    // from 0 to 1.
    return boxOf(object().world(), {2 * most, 2 * most}, {0.5f, 0.5f});
}

// ---- Line

void Line::draw(Batch& batch) {
    // Points that aren't local are in world units already.
    if (!local) return batch.line(points.data(), points.count(), widthFrom, widthTo, paint);
    static std::vector<Vec2> placed;
    placed.clear();
    for (const Vec2 point : points) placed.push_back(object().toWorld(point));
    batch.line(placed.data(), int(placed.size()), widthFrom, widthTo, paint);
}

Rect Line::extent() const {
    const float margin = std::max(widthFrom, widthTo);
    const Rect box = boxOf(points, margin);
    // The local box is moved to its own centre first, then placed by the object, so turning and
    // scaling count too.
    return local ? boxOf(object().world() * Affine{1, 0, 0, 1, box.centre().x, box.centre().y}, {box.width, box.height}, {0.5f, 0.5f}) : box;
}

// ---- Trail

void Trail::shown() {
    Drawable::shown();
    clear();
}

void Trail::frame() {
    const double now = Time::now();
    // Marks stand in order of time, the newest at the back.
    std::erase_if(marks, [&](const Mark& mark) { return now - mark.time > seconds; });
    const Vec2 at = object().drawnPosition();
    // While the object stands still the last mark keeps up with the time: the trail shrinks to a point.
    if (!marks.empty() && (marks.back().at - at).squared() < 1e-6f) marks.back().time = now;
    else marks.push_back({at, now});
}

void Trail::draw(Batch& batch) {
    static std::vector<Vec2> points;
    points.clear();
    for (const Mark& mark : marks) points.push_back(mark.at);
    // From the oldest mark, without width or alpha, to the newest at full width and the paint's
    // alpha.
    batch.line(points.data(), int(points.size()), 0, width, paint, {}, 0);
}

Rect Trail::extent() const { return boxOf(marks, width, &Mark::at); }

// ---- Particles

static float scaleOf(const Object& object) { return std::sqrt(std::fabs(object.world().determinant())); }

void Particles::shown() {
    Drawable::shown();
    play();
}

void Particles::play() {
    static Random chance(1);           // what is only seen leaves the game's own draws alone
    // Playing again drops the sparks still under way.
    live.clear();
    const Vec2 at = object().position();
    for (int i = 0; i < burst; ++i) {
        const Vec2 way = Vec2::towards(chance.real(-180, 180));
        // Sparks keep world positions, so they don't follow the object once they have left. Speed
        // varies from 60 to 100 percent, life from 70 to 100; at least 0.01 seconds, as draw()
        // divides by it.
        live.push_back({at, way * (speed * chance.real(0.6f, 1)), 0, std::max(life * chance.real(0.7f, 1), 0.01f)});
    }
}

void Particles::frame() {
    const float delta = Time::delta();
    for (Spark& spark : live) {
        spark.age += delta;
        spark.at += spark.velocity * delta;
    }
    // Removed as soon as the age reaches the life, so the share in draw() stays below 1.
    std::erase_if(live, [](const Spark& spark) { return spark.age >= spark.life; });
}

void Particles::draw(Batch& batch) {
    if (!Pictures::ready(picture)) return;
    const Vec2 whole = picture.size();
    const float scale = scaleOf(object());
    Paint own = paint;
    for (const Spark& spark : live) {
        const float k = spark.age / spark.life, width = mix(size, sizeEnd, k) * scale;
        // The spark's colour is multiplied by the paint's tint, so fading the drawable fades its
        // sparks.
        own.tint = Colour{mix(from.r, to.r, k), mix(from.g, to.g, k), mix(from.b, to.b, k), mix(from.a, to.a, k)} * paint.tint;
        // The height follows the picture's shape: 50 x 100 pixels at a width of 0.2 become 0.4
        // high.
        batch.picture(picture, {1, 0, 0, 1, spark.at.x, spark.at.y}, {width, width * whole.y / whole.x}, {0.5f, 0.5f}, own);
    }
}

// A whole width around each, not a half: the picture may be higher than wide.
Rect Particles::extent() const { return boxOf(live, std::max(size, sizeEnd) * scaleOf(object()), &Spark::at); }
