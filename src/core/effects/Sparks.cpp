#include "core/effects/Sparks.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Time.h"

static const Registered<Sparks> entry("Sparks");

static std::array<Ref<Sparks>, 3> ofKind;

static float shareOfLife(const Spark& spark) { return float(Time::now() - spark.born) / spark.life; }
static bool over(const Spark& spark) { return !spark.picture || shareOfLife(spark) >= 1; }

bool nameToValue(std::string_view text, Sparks::Kind& kind) {
    kind = text == "marks" ? Sparks::Marks : text == "impacts" ? Sparks::Impacts : Sparks::Motes;
    return kind != Sparks::Motes || text == "motes";
}

float heightOf(const Picture& picture, float width) {
    if (!Pictures::ready(picture)) return 0;
    const Vec2 own = picture.size();
    return width * own.y / own.x;
}

void Sparks::shown() {
    Drawable::shown();
    ring.assign(size_t(std::max(1, most)), {});
    oldest = 0;
    ofKind[kind] = this;
}

void Sparks::add(Kind kind, const Spark& spark) {
    Sparks* sparks = ofKind[kind].get();
    if (!sparks || !spark.picture) return;
    Spark& slot = sparks->ring[sparks->oldest];
    if (!over(slot)) return;           // later places may be free already, but wait for the oldest
    slot = spark;
    slot.born = Time::now();
    sparks->oldest = (sparks->oldest + 1) % sparks->ring.size();
}

int Sparks::alive() const { return int(ring.size()) - int(std::count_if(ring.begin(), ring.end(), over)); }

void Sparks::draw(Batch& batch) {
    for (size_t i = 0; i < ring.size(); ++i) {
        const Spark& spark = ring[(oldest + i) % ring.size()];
        if (over(spark)) continue;
        const float k = shareOfLife(spark), eased = 1 - (1 - k) * (1 - k) * (1 - k);
        // `eased` begins three times as fast as time, so by a third of it the spark sets out at its own velocity.
        const Vec2 at = spark.at + spark.velocity * (spark.life * eased / 3) + Vec2{0, spark.rise * k * k};
        // One that grows does so fast at first; one that shrinks, evenly.
        const float width = mix(spark.from, spark.to, spark.to > spark.from ? eased : k);
        const Affine place = Affine{1, 0, 0, spark.lies ? kLying : 1, at.x, at.y} * Affine::of({}, spark.angle + spark.spin * k, {1, 1});
        const Paint look{.tint = spark.tint.withAlpha(spark.tint.a * std::min(1.f, 2 * (1 - k)))};
        batch.picture(spark.picture, place, {width, heightOf(spark.picture, width)}, {0.5f, 0.5f}, look);
    }
}

Rect Sparks::extent() const { return {-1e6f, -1e6f, 2e6f, 2e6f}; }  // the batch leaves out those off the screen
