/*
 * Builds a jagged line by halving a segment again and again, moving each middle aside, and draws
 * it as three strokes on top of each other. GenerateLightning() refills the points and picks the
 * frame. draw() and extent() only read them, so a shape stays until the next call.
 */
#include "battle/skills/BoltLine.h"

static const Registered<BoltLine> entry("BoltLine");

bool nameToValue(std::string_view text, LightningBoltMode& mode) {
    static constexpr std::string_view kNames[] = {"None", "Random", "Loop", "PingPong"};
    const auto at = std::find(std::begin(kNames), std::end(kNames), text);
    // An unknown name leaves mode as it was. The names must keep the order of the enum, since the
    // position is the value: "Loop" gives 2.
    if (at != std::end(kNames)) mode = LightningBoltMode(at - std::begin(kNames));
    return at != std::end(kNames);
}

void BoltLine::GenerateLightning(Vec3 startPoint, Vec3 endPoint) {
    constexpr int kMostPasses = 8;
    points.clear();
    points.add(startPoint.flat());
    // 6 passes make 64 pieces and 65 points; each further pass doubles that, hence the limit.
    split(startPoint, endPoint, segment > kMostPasses ? 0 : segment, (endPoint - startPoint).length() * chaosFactor);
    // A single frame never reaches the selection, whose PingPong step needs at least two.
    shownFrame = frames() > 1 ? SelectOffsetFromAnimationMode() : 0;
}

void BoltLine::split(Vec3 start, Vec3 end, int passes, float offsetAmount) {
    // Only the end is added: the start is already there as the end of the piece before.
    if (passes < 1) return void(points.add(end.flat()));
    const Vec3 middle = (start + end) * 0.5f + GetRandomVector(start, end, offsetAmount);
    // The left half goes first, which keeps the points in order. Offsets shrink with the pieces:
    // 1.6, 0.8, 0.4.
    split(start, middle, passes - 1, offsetAmount / 2);
    split(middle, end, passes - 1, offsetAmount / 2);
}

Vec3 BoltLine::GetRandomVector(Vec3 start, Vec3 end, float offsetAmount) {
    const Vec3 along = (end - start).unit();
    // The 0.1 keeps a small kink even when the draw is 0.
    const float length = (float(randomGenerator.unit()) + 0.1f) * offsetAmount;
    return GetPerpendicularVector(along).turned(along, float(randomGenerator.unit()) * 360) * length;
}

// Divides by a part of the direction that isn't 0.
Vec3 BoltLine::GetPerpendicularVector(Vec3 d) {
    if (d.dot(d) < 1e-10f) return {1, 0, 0};
    const float x = std::abs(d.x), y = std::abs(d.y), z = std::abs(d.z);
    // Makes the dot product 0: (3, 4, 0) gives (1, -0.75, 1) before scaling, and 3 - 3 + 0 = 0.
    if (x >= y && y >= z) return Vec3{-(d.y + d.z) / d.x, 1, 1}.unit();
    if (y >= z) return Vec3{1, -(d.x + d.z) / d.y, 1}.unit();
    return Vec3{1, 1, -(d.x + d.y) / d.z}.unit();
}

int BoltLine::SelectOffsetFromAnimationMode() {
    const int now = animationOffsetIndex;
    switch (animationMode) {
        case LightningBoltMode::None: return 0;
        case LightningBoltMode::Random: return randomGenerator.whole(0, frames() - 1);
        case LightningBoltMode::Loop: animationOffsetIndex = (now + 1) % frames(); break;
        case LightningBoltMode::PingPong:
            // Turns round at either end: three frames run 0, 1, 2, 1, 0.
            if (const int next = now + animationPingPongDir; next < 0 || next >= frames()) animationPingPongDir = -animationPingPongDir;
            animationOffsetIndex += animationPingPongDir;
    }
    return now;
}

void BoltLine::draw(Batch& batch) {
    // Of four frames the last is 0.625 of the full width.
    const float wide = width * (1 - 0.5f * float(shownFrame) / float(frames()));
    const auto stroke = [&](float share, Colour colour) { batch.line(points.data(), points.count(), wide * share, wide * share, {.tint = colour}); };
    stroke(1.8f, paint.tint.withAlpha(0.25f * paint.tint.a));  // the glow
    stroke(0.8f, paint.tint);
    stroke(0.3f, {1, 1, 1, paint.tint.a});                     // the core
}

Rect BoltLine::extent() const {
    Vec2 low = points.empty() ? Vec2{} : points[0], high = low;
    for (const Vec2 point : points) {
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    // The glow reaches 0.9 of width to each side, so a margin of one width holds it.
    return {low.x - width, low.y - width, high.x - low.x + 2 * width, high.y - low.y + 2 * width};
}
