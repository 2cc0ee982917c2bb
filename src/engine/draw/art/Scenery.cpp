/*
 * Paints landscapes pixel by pixel and draws foreground scenery as vector shapes on a Sheet. A
 * Painting collects its layers from back to front: sky, disc, ridge and mist take their random
 * numbers and build their Noise when they are called, and add a function that paints one row.
 * done() then runs each row through these functions, on four threads for tall pictures. The order
 * of the calls therefore decides both what covers what and which shapes a seed gives.
 * homeLandscape() and homeForeground() choose colours from one table, so they need the same seed
 * to match.
 */
#include "engine/draw/art/Scenery.h"
#include "engine/base/Random.h"
#include <future>

namespace art {
namespace {

// ---- Noise ---------------------------------------------------------------------------------------------------------

float eased(float k) { return k * k * (3 - 2 * k); }

// Smooth noise in several finer and fainter layers, 0..1. It repeats at the edges, so that ridge() can shift a row around.
// Each layer has random values at knots, and what lies between is mixed from them. `stepX`, `stepY`: pixels from knot to knot in
// the coarsest layer, half as many in each next one. That has `fall` times the share in the sum.
class Noise {
public:
    // Takes its random numbers here, layer by layer, and none in row(). What else draws from
    // `random` afterwards depends on the size and number of layers.
    Noise(int width, int height, float stepX, float stepY, int layers, Random& random, float fall = 0.5f) : width(width) {
        float share = 1, whole = 0;
        for (int i = 0; i < layers; ++i, share *= fall, stepX /= 2, stepY /= 2) {
            // A whole number of knots must fit into the width, or the noise would not repeat at
            // its edge. So the step is rounded to fit: width 560 with stepX 90 gives 6 columns,
            // 93.3 pixels apart. Steps below 2 pixels count as 2.
            Layer layer{.columns = std::max(1, toInt(std::lround(float(width) / std::max(2.0f, stepX)))),
                        .rows = std::max(1, toInt(std::lround(float(height) / std::max(2.0f, stepY)))), .share = share};
            layer.stepX = float(width) / float(layer.columns);
            layer.stepY = float(height) / float(layer.rows);
            layer.knots.resize(size_t(layer.columns) * size_t(layer.rows));
            for (float& knot : layer.knots) knot = float(random.unit());
            layer.weights.resize(size_t(width));
            // Depends on x alone, so it is worked out once here and row() merely looks it up.
            for (int x = 0; x < width; ++x) layer.weights[size_t(x)] = eased(std::fmod(float(x) / layer.stepX, 1.0f));
            whole += share;
            all.push_back(std::move(layer));
        }
        // Brings the sum of the shares to 1, which keeps the noise within 0..1. Three layers with
        // fall 0.5 have 1, 0.5 and 0.25, in sum 1.75, and end at 0.57, 0.29 and 0.14.
        for (Layer& layer : all) layer.share /= whole;
    }

    // Changes nothing in the Noise, so several threads can ask one object for rows, each with its
    // own `out`.
    void row(int y, float* out) const {                // `out` has room for the width
        std::fill_n(out, width, 0.0f);
        for (const Layer& layer : all) {
            const float at = float(y) / layer.stepY;
            // Below the last row of knots comes the first again. With 3 rows 84 pixels apart, y =
            // 210 lies at 2.5: top is 2, foot is 0, and both count half.
            const int top = toInt(at) % layer.rows, foot = (top + 1) % layer.rows;
            const float k = eased(at - std::floor(at));
            // Mixes the upper and the lower knot first. What is left for the pixels of a row is a
            // mix between two numbers, left and right.
            const auto knot = [&](int column) {
                const int c = column % layer.columns;
                return mix(layer.knots[size_t(top * layer.columns + c)], layer.knots[size_t(foot * layer.columns + c)], k) * layer.share;
            };
            float left = knot(0);
            for (int column = 0, x = 0; column < layer.columns; ++column) {
                const float right = knot(column + 1), rise = right - left;
                // The last column ends at the width itself, so that rounding in stepX can't leave
                // pixels at the right edge without noise.
                const int end = column + 1 == layer.columns ? width : std::min(width, toInt(std::ceil(float(column + 1) * layer.stepX)));
                for (; x < end; ++x) out[x] += left + rise * layer.weights[size_t(x)];
                left = right;
            }
        }
    }

private:
    struct Layer {
        int columns, rows;
        float share, stepX = 0, stepY = 0;
        std::vector<float> knots;                      // row by row
        std::vector<float> weights;                    // for each x: how much the knot to its right counts
    };
    int width;
    std::vector<Layer> all;
};

// ---- A painting, row by row through all its layers --------------------------------------------------------------------

struct Row {
    // Channels as floats, 0..1 for usual colours. They become bytes after the last layer, so many
    // faint layers don't add up rounding errors.
    std::vector<float> r, g, b;
    explicit Row(int width) : r(size_t(width)), g(size_t(width)), b(size_t(width)) {}
    // k = 0 keeps what lies there, k = 1 replaces it. x is not checked against the width.
    void mixIn(size_t x, const Colour& colour, float k) {
        r[x] += (colour.r - r[x]) * k;
        g[x] += (colour.g - g[x]) * k;
        b[x] += (colour.b - b[x]) * k;
    }
};
using Layer = std::function<void(int y, Row& row)>;  // paints its part of row y over what lies there

void paintRows(Pixels& out, int from, int to, std::vector<Layer> layers) {  // a copy: layers keep a row's noise to themselves
    // Used for one row after the other without being cleared. The first layer must fill the whole
    // row, as sky() does, or the row above would shine through.
    Row row(out.width);
    for (int y = from; y < to; ++y) {
        for (const Layer& layer : layers) layer(y, row);
        uint8_t* pixel = out.at(0, y);
        for (size_t x = 0; x < size_t(out.width); ++x, pixel += 4) {
            // Clamped before the cast, as a float beyond the range of a byte has no defined result
            // there. The 0.5 rounds to the nearest value.
            pixel[0] = uint8_t(clamp(row.r[x], 0.0f, 1.0f) * 255 + 0.5f);
            pixel[1] = uint8_t(clamp(row.g[x], 0.0f, 1.0f) * 255 + 0.5f);
            pixel[2] = uint8_t(clamp(row.b[x], 0.0f, 1.0f) * 255 + 0.5f);
            pixel[3] = 255;
        }
    }
}

// A row's colours depend on y and the layers, not on the rows before it, so the picture is the
// same however it is divided. Height 722 gives the bands 0-180, 180-361, 361-541 and 541-722: they
// meet without gaps and no two threads write to the same row.
Pixels painted(int width, int height, const std::vector<Layer>& layers) {
    Pixels out(width, height);
    const int bands = height < 400 ? 1 : 4;            // each on a thread of its own
    // Declared after `out`, so destroyed before it: a future from std::async waits for its thread
    // in its destructor. Should the band on this thread throw, the others still finish while `out`
    // exists.
    std::vector<std::future<void>> others;
    for (int i = 1; i < bands; ++i)
        others.push_back(std::async(std::launch::async, [&, i] { paintRows(out, height * i / bands, height * (i + 1) / bands, layers); }));
    paintRows(out, 0, height / bands, layers);
    // Waits for the band and throws here what its thread has thrown.
    for (std::future<void>& other : others) other.get();
    return out;
}

Colour hex(std::string_view colour) { return Colour::parse(colour); }
Colour between(const Colour& a, const Colour& b, float k) { return {mix(a.r, b.r, k), mix(a.g, b.g, k), mix(a.b, b.b, k)}; }

// Places and sizes in canvas units, y down. Each call paints over what the earlier ones did. A number that is added to a seed only
// picks other shapes.
class Painting {
public:
    // The 0.01 takes away what float rounding adds: a product of 209.00001 gives 209 pixels, not
    // 210. At least one pixel remains each way.
    Painting(float width, float height, float scale, uint32_t seed)  // as many pixels as a Sheet of that size
        : width(std::max(1, toInt(std::ceil(width * scale - 0.01f)))), height(std::max(1, toInt(std::ceil(height * scale - 0.01f)))), scale(scale), random(seed) {}

    struct Stop { float at; std::string_view colour; };  // at: share of the height, from the top
    // Needs two stops or more, in rising order. The layer keeps `this` for the height, so the
    // Painting must stay where it is until done() has returned.
    void sky(std::vector<Stop> stops) {
        layers.push_back([this, stops = std::move(stops)](int y, Row& row) {
            const float at = float(y) / float(std::max(1, height - 1));
            size_t i = 1;
            while (i + 1 < stops.size() && stops[i].at < at) ++i;
            // The loop stopped at the lower of the two stops around this row. With stops at 0, 0.6
            // and 1, a row at 0.8 lies between the second and third, and (0.8 - 0.6) / 0.4 mixes
            // them half and half.
            const Colour colour = between(hex(stops[i - 1].colour), hex(stops[i].colour), clamp((at - stops[i - 1].at) / (stops[i].at - stops[i - 1].at), 0.0f, 1.0f));
            std::fill(row.r.begin(), row.r.end(), colour.r);
            std::fill(row.g.begin(), row.g.end(), colour.g);
            std::fill(row.b.begin(), row.b.end(), colour.b);
        });
    }

    // Sun or moon with its halo; its middle must lie within the picture. `spots`: how dark the spots on it are, 0 to 1.
    void disc(float x, float y, float radius, std::string_view colour, std::string_view halo, float haloAlpha, float spots = 1) {
        x *= scale, y *= scale, radius *= scale;
        // Indexed by whole pixels of distance. With the middle inside the picture no pixel is
        // farther away than the diagonal, so the index fits; a middle outside could read past the
        // end.
        std::vector<float> light(size_t(std::hypot(width, height)) + 2);  // of the halo, by distance
        // Full strength up to the rim, then falling by a factor of e for every 0.75 radii. With
        // radius 60 and haloAlpha 0.5, a pixel 105 away, 45 beyond the rim, has about 0.18.
        for (size_t d = 0; d < light.size(); ++d) light[d] = std::exp(-std::max(float(d) - radius, 0.0f) / (radius * 0.75f)) * haloAlpha;
        // Built even if `spots` is 0, so that the value of `spots` doesn't change the shapes of
        // later layers.
        const Noise clouds(width, height, 90 * scale, 90 * scale, 4, random);
        layers.push_back([=, body = hex(colour), glow = hex(halo), dark = std::vector<float>(size_t(width))](int row, Row& to) mutable {
            const float dy = float(row) - y;
            const bool through = std::abs(dy) < radius + 1;
            // Noise is costly, so rows that miss the disc get the halo alone. `dark` then holds an
            // older row, which the test of `through` below keeps from being used.
            if (through) clouds.row(row, dark.data());
            for (size_t i = 0; i < to.r.size(); ++i) {
                const float dx = float(i) - x, distance = std::sqrt(dx * dx + dy * dy);
                to.mixIn(i, glow, light[size_t(distance)]);
                if (!through || distance > radius + 0.5f) continue;
                // Noise up to 0.48 leaves the colour as it is; from 0.68 on it is darkened in
                // full, by 10 percent with spots = 1.
                const float shade = 1 - 0.10f * spots * clamp((dark[i] - 0.48f) * 5, 0.0f, 1.0f);
                // The rim fades over one pixel, which keeps the edge from looking jagged.
                to.mixIn(i, {body.r * shade, body.g * shade, body.b * shade}, clamp(radius - distance + 0.5f, 0.0f, 1.0f));
            }
        });
    }

    // One range of mountains: a hard crest, its colour dying into mist below, with dry-brush streaks. Its valleys lie at `base`, its peaks
    // `rise` higher, some `step` apart; `fade` below the crest all is mist. The larger `sharp`, the fewer high peaks. `trees`: height of
    // the tallest fir on the crest.
    struct Range { float base, rise, fade, step = 260, sharp = 1.6f, trees = 0; };
    // Later ranges stand in front of earlier ones. `mist` should be near the colour of what lies
    // behind, because the foot of the range ends in it.
    void ridge(const Range& range, std::string_view colour, std::string_view mist) {
        std::vector<float> crest(size_t(width), 0.0f);
        // The crest is a single row of noise, one value for each x, as Noise of height 1.
        Noise(width, 1, range.step * scale, 1, 6, random, 0.52f).row(0, crest.data());
        const auto [low, high] = std::minmax_element(crest.begin(), crest.end());
        // Read before the loop below overwrites the crest that `low` and `high` point into. The
        // smallest span avoids a division by zero if the crest is flat, as in a picture one pixel
        // wide.
        const float from = *low, span = std::max(*high - *low, 1e-3f);
        // The noise is stretched to 0..1 first, so the deepest valley lies exactly at `base` and
        // the highest peak exactly `rise` above it. The power pulls middling heights down: with
        // base 520, rise 330 and sharp 1.5, half height becomes 0.35, so y is about 403.
        for (float& y : crest) y = (range.base - range.rise * std::pow((y - from) / span, range.sharp)) * scale;
        if (range.trees > 0) plant(crest, range.trees);
        // Taken after planting, as firs raise the crest and the layer skips rows above `top`.
        const float top = *std::min_element(crest.begin(), crest.end()), fade = range.fade * scale;
        // Knots are far closer across than down, which draws the noise out into upright strokes.
        const Noise brush(width, height, 26 * scale, 120 * scale, 4, random);
        layers.push_back([=, crest = std::move(crest), near = hex(colour), far = hex(mist), streak = std::vector<float>(size_t(width))](int y, Row& row) mutable {
            if (float(y) + 1 < top) return;
            brush.row(y, streak.data());
            // Strokes lean: upright ones would look like cloth where they cross the mist.
            std::ranges::rotate(streak, streak.begin() + y * 2 / 3 % int(streak.size()));
            for (size_t x = 0; x < crest.size(); ++x) {
                // y runs down, so `below` is positive inside the mountain. `cover` softens the
                // crest over one pixel.
                const float below = float(y) - crest[x], cover = clamp(below + 0.5f, 0.0f, 1.0f);
                if (cover <= 0) continue;
                const float depth = clamp(below / fade, 0.0f, 1.0f);
                // The root makes streaks vanish at the crest, the last factor where the mist is
                // full; they are strongest a third of the way down. There a streak of 0.7 adds 0.2
                // * 1.2 * 0.385 = 0.09 to the depth of 0.33.
                const float rough = (streak[x] - 0.5f) * 1.2f * std::sqrt(depth) * (1 - depth);  // on rock, not in mist
                row.mixIn(x, between(near, far, clamp(depth + rough, 0.0f, 1.0f)), cover);
            }
        });
    }

    // A band of drifting mist about the height y.
    void mist(float y, float thick, std::string_view colour, float alpha) {
        y *= scale, thick *= scale;
        const Noise drift(width, height, 420 * scale, 46 * scale, 4, random);
        layers.push_back([=, white = hex(colour), k = std::vector<float>(size_t(width))](int row, Row& to) mutable {
            // A bell curve: full at y, 37 percent at a distance of `thick`.
            const float off = (float(row) - y) / thick, band = std::exp(-off * off) * alpha;
            // Less than about one step of a byte can't be seen, so the noise is spared. With alpha
            // 0.8 and thick 60 this holds from about 138 units off the middle.
            if (band < 0.004f) return;
            drift.row(row, k.data());
            // Noise below 0.30 leaves holes in the band, and from about 0.75 on it is as dense as
            // the band allows.
            for (size_t x = 0; x < k.size(); ++x) to.mixIn(x, white, clamp((k[x] - 0.30f) * 2.2f, 0.0f, 1.0f) * band);
        });
    }

    Pixels done() { return painted(width, height, layers); }
    // A number taken here shifts those that later layers get, so an added or removed draw changes
    // their shapes too.
    Random& dice() { return random; }                  // the one that the painting itself draws from

private:
    // Changes the crest in place, in pixels. Heights are gathered in `trees` first, so that a fir
    // stands on the bare crest and not on its neighbour.
    void plant(std::vector<float>& crest, float tallest) {  // fir tops along the crest
        std::vector<float> trees(crest.size());
        for (float x = 0; x < float(width);) {
            x += random.real(3, 15) * scale;
            const int wide = std::max(1, toInt(random.real(3, 8) * scale)), middle = toInt(x);
            const float tall = random.real(0.4f, 1) * tallest * scale;
            // Leaves out about a third of the firs. It comes after the draws for size, so a gap
            // uses as many numbers as a tree.
            if (random.unit() > 0.65) continue;        // a gap
            for (int d = -wide; d <= wide; ++d)
                if (middle + d >= 0 && middle + d < width) {
                    float& here = trees[size_t(middle + d)];
                    // A triangle: with tall 10 and wide 4 it is 10 high in the middle, 5 at d = 2
                    // and 0 at d = 4. Where firs overlap the higher one counts, so they don't pile
                    // up.
                    here = std::max(here, tall * (1 - float(std::abs(d)) / float(wide)));
                }
        }
        // Subtracted because y runs down.
        for (size_t x = 0; x < crest.size(); ++x) crest[x] -= trees[x];
    }

    int width, height;
    float scale;
    Random random;
    std::vector<Layer> layers;
};

}  // namespace

// ---- Landscapes ------------------------------------------------------------------------------------------------------

Pixels landscape(float w, float h, float scale, uint32_t seed) {
    struct Hour { std::string_view high, middle, low, far, near; };  // of the sky from the top down; of the mountains
    static constexpr Hour kHours[] = {{"#0E2A33", "#6FA798", "#E9E6CE", "#4E8A86", "#174349"}, {"#2B1E3C", "#9A6E94", "#F6D8C0", "#7A5A88", "#33234A"},
                                      {"#3A2018", "#C8804A", "#F8E2B0", "#A8643E", "#4A2A20"}, {"#12263E", "#5E8CB8", "#E0EEF2", "#4A78A4", "#1A3350"}};
    // The seed picks the colours as well as the shapes. The 4 must match the rows of the table.
    const Hour& hour = kHours[seed % 4];
    Painting all(w, h, scale, seed);
    all.sky({{0, hour.high}, {0.6f, hour.middle}, {1, hour.low}});
    // Between 0.2 and 0.8 of the width, the middle stays inside the picture as disc() requires.
    all.disc(w * all.dice().real(0.2f, 0.8f), h * 0.32f, h * 0.16f, "#FFF3D6", hour.low, 0.6f);
    // Peaks stand about a fifth of the width apart, but no closer than 40 units: 560 wide gives
    // 112, 190 wide gives 40 instead of 38.
    const float step = std::max(40.0f, w / 5);
    all.ridge({.base = h * 0.8f, .rise = h * 0.5f, .fade = h * 0.5f, .step = step, .sharp = 1.5f}, hour.far, hour.middle);
    // Its mist has the colour of the range behind, so the two run into each other. Firs grow with
    // the picture up to 12 units: a height of 250 gives 8.25.
    all.ridge({.base = h, .rise = h * 0.42f, .fade = h * 0.5f, .step = step, .sharp = 1.8f, .trees = std::min(12.0f, h / 40 + 2)}, hour.near, hour.far);
    return all.done();
}

namespace {

// Of two colours the first is the upper one.
struct HomeHour { std::string_view sky[5], disc, halo, far[2], middle[2], near[2], mist, rock[2], grass[2]; };
// One row holds the colours of the sky, the mountains and the ground together, so rock and grass
// suit the light behind them. Both users take seed % 4, which must match the number of rows.
constexpr HomeHour kHomeHours[] = {
    {{"#0E2A33", "#1F5558", "#6FA798", "#CFE0C6", "#E9E6CE"}, "#FFF6DA", "#E8F2D8", {"#4E8A86", "#A9CBB9"}, {"#2C6468", "#8FBBAA"}, {"#174349", "#5E9488"}, "#CFE5D6",
     {"#2C5A56", "#0F2A2E"}, {"#8FC7A8", "#4A8A78"}},
    {{"#1C1B3A", "#4A3F70", "#A47C9C", "#F0C8B0", "#FBE6C8"}, "#FFE9D0", "#FBD8C8", {"#7C6A98", "#D8B4BC"}, {"#54477C", "#B08CA8"}, {"#2C2852", "#7C6490"}, "#F0D8D0",
     {"#453C66", "#1A1836"}, {"#A493BC", "#62568A"}},
    {{"#10243C", "#2E5C84", "#86B0C8", "#D8E8E8", "#F0F0E0"}, "#FFFFFF", "#E8F4FA", {"#6C98B4", "#BCD8E0"}, {"#3C6C90", "#98BCCC"}, {"#1C4264", "#6490A8"}, "#E0EEF2",
     {"#345C7C", "#10283E"}, {"#B4D2DC", "#6290AC"}},
    {{"#38201C", "#7C4430", "#D08C54", "#F4D49C", "#FBEBC8"}, "#FFF0C4", "#FFE0A8", {"#A8704C", "#E4BC90"}, {"#744432", "#C08C68"}, {"#42261E", "#8C5C44"}, "#F4DCB8",
     {"#5C3A2A", "#281612"}, {"#D0A468", "#94623E"}}};

}  // namespace

// Ranges and mist take turns: each band veils the lower slopes of the range before it, and the
// next range is painted over the band. That is what sets the three ranges apart in depth.
Pixels homeLandscape(float scale, uint32_t seed) {
    const HomeHour& hour = kHomeHours[seed % 4];
    Painting all(kBackWidth, kBackHeight, scale, seed + 11);
    all.sky({{0, hour.sky[0]}, {0.35f, hour.sky[1]}, {0.62f, hour.sky[2]}, {0.8f, hour.sky[3]}, {1, hour.sky[4]}});
    all.disc(530, 250, 150, hour.disc, hour.halo, 0.75f);
    all.ridge({.base = 520, .rise = 330, .fade = 300, .step = 330, .sharp = 1.5f}, hour.far[0], hour.far[1]);
    all.mist(430, 60, hour.mist, 0.8f);
    all.ridge({.base = 600, .rise = 330, .fade = 260, .step = 260, .sharp = 1.7f, .trees = 5}, hour.middle[0], hour.middle[1]);
    all.mist(520, 60, hour.mist, 0.85f);
    all.ridge({.base = 690, .rise = 250, .fade = 230, .step = 300, .sharp = 1.9f, .trees = 12}, hour.near[0], hour.near[1]);
    all.mist(620, 55, hour.mist, 0.8f);
    return all.done();
}

// The seed is fixed, so the garden looks the same each time at a given scale. The disc has no
// spots.
Pixels gardenLandscape(float scale) {
    Painting all(kBackWidth, kBackHeight, scale, 11);
    all.sky({{0, "#BFDCCB"}, {0.4f, "#EAF0DC"}, {1, "#A9CDBB"}});
    all.disc(880, 190, 60, "#F2A07A", "#FBE2C8", 0.5f, 0);
    all.ridge({.base = 420, .rise = 260, .fade = 220, .step = 260, .sharp = 1.5f}, "#7FB3A8", "#DCEBDD");
    all.ridge({.base = 520, .rise = 240, .fade = 200, .step = 240, .sharp = 1.7f, .trees = 8}, "#3F8580", "#B5D6C6");
    all.mist(440, 50, "#EAF3E6", 0.8f);
    return all.done();
}

// ---- Paper -------------------------------------------------------------------------------------------------------------

void grain(Pixels& on, Rect where, float scale) {
    // Noise of 0.5 leaves a colour unchanged. A channel of 200 goes down to 186 at noise 0 and up
    // to 214 at noise 1.
    constexpr float kStrength = 0.07f;                 // how much darker or lighter, as a share
    const int left = std::max(0, toInt(where.x * scale)), top = std::max(0, toInt(where.y * scale));
    const int width = std::min(on.width - left, toInt(where.width * scale)), height = std::min(on.height - top, toInt(where.height * scale));
    // Must come before the vectors below: a negative width turned into size_t would ask for a huge
    // size.
    if (width <= 0 || height <= 0) return;
    // A fixed seed, so the same rectangle at the same scale gets the same grain whenever it is
    // drawn.
    Random random(9);
    // The fibres lie flat, longer than high, and grow with the scale. The dust has its step in
    // pixels and stays equally fine at each scale.
    const Noise fibres(width, height, 90 * scale, 14 * scale, 4, random), dust(width, height, 3, 3, 2, random);
    std::vector<float> a(size_t(width), 0.0f), b(size_t(width), 0.0f);
    for (int y = 0; y < height; ++y) {
        fibres.row(y, a.data());
        dust.row(y, b.data());
        uint8_t* to = on.at(left, top + y);
        for (int x = 0; x < width; ++x, to += 4) {
            const float k = 1 - kStrength + 2 * kStrength * (a[size_t(x)] * 0.6f + b[size_t(x)] * 0.4f);
            // Alpha is left alone. The upper limit is needed for light paper: 250 * 1.07 is beyond
            // a byte.
            for (int c = 0; c < 3; ++c) to[c] = uint8_t(std::min(255.0f, float(to[c]) * k + 0.5f));
        }
    }
}

// ---- Drawn scenery ---------------------------------------------------------------------------------------------------

namespace {

// x, y is the origin of the paths, inside the body. They reach from -96 to 106, so size 0.5 is
// about 101 units wide.
void crane(Sheet& on, float x, float y, float size) {
    on.group(markup("translate(", x, ' ', y, ") scale(", size, ')'), [&] {
        on.shape("M0 0C-20 -30 -60 -44 -96 -40C-70 -28 -50 -10 -30 6C-10 14 10 14 24 8C40 -2 60 -12 92 -10L60 -2C50 4 40 10 30 16C10 26 -20 20 -60 30C-40 14 -30 10 -20 6z",
                 {.fill = "#FFFFFF", .alpha = 0.92f});
        on.shape("M-96 -40C-80 -30 -72 -26 -60 -20L-66 -34z", {.fill = "#1B2E30"});
        on.shape("M88 -10l18 3l-16 2z", {.fill = "#E2533F"});
    });
}

void bamboo(Sheet& on, float x, float y, float size) {  // x, y: its foot; size 1 = 260 high
    constexpr std::string_view kLine = "#14262B";
    on.group(markup("translate(", x, ' ', y, ") scale(", size, ')'), [&] {
        // `lean` is in degrees about the stem's own foot, positive to the right.
        struct Stem { float x, tall, lean; };
        for (const Stem stem : {Stem{-26, 210, -3}, Stem{4, 260, 2}, Stem{30, 180, 6}})
            on.group(markup("rotate(", stem.lean, ' ', stem.x, " 0)"), [&] {
                on.shape(path("M", stem.x - 6, 0, "V", -stem.tall, "H", stem.x + 6, "V 0 z"),
                         {.fill = on.linear({"#9AD08A", "#3D7A5C"}, Sheet::Run::Across), .stroke = text(kLine), .line = 4});
                // Knots start 40 above the foot and follow every 46 up to the tip: a stem of 180
                // has four, at 40, 86, 132 and 178.
                for (float knot = 40; knot < stem.tall; knot += 46) on.shape(path("M", stem.x - 8, -knot, "h 16"), {.stroke = "#1F4A3C", .line = 4});
                struct Leaf { float side, below; };    // side: 1 = right, -1 = left; below: under the stem's tip
                for (const auto [d, below] : {Leaf{1, 0}, Leaf{-1, 30}, Leaf{1, 60}, Leaf{-1, 10}})
                    on.shape(path("M", stem.x, below - stem.tall, "q", 24 * d, -16, 58 * d, 6, "q", -26 * d, 14, -58 * d, -6, "z"), {.fill = "#4F9A68", .stroke = text(kLine), .line = 3});
            });
    });
}

// x, y is the middle of the body; the cord begins 140 above it, before scaling. The glow comes
// before the body, so it shows around it and not over it.
void lampion(Sheet& on, float x, float y, float size) {
    on.group(markup("translate(", x, ' ', y, ") scale(", size, ')'), [&] {
        on.shape("M0 -140V-50", {.stroke = "#0B1418", .line = 5});
        on.disc(0, 0, 120, {.fill = on.radial({"#FFC46A/0.45", "#FFB04A/0"})});
        on.shape("M-30 -46C-66 -36 -66 36 -30 46H30C66 36 66 -36 30 -46z", {.fill = on.linear({"#C8382E", "#FF8A4A", "#C8382E"}, Sheet::Run::Across), .stroke = "#14100F", .line = 4});
        on.shape("M-14 -46C-30 -30 -30 30 -14 46M14 -46C30 -30 30 30 14 46", {.stroke = "#8C2320", .line = 3});
        on.shape("M-32 -54h64v10h-64zM-32 44h64v10h-64z", {.fill = std::string(kGold4), .stroke = "#14100F", .line = 3});
        on.shape("M-10 54h20l-4 44h-12z", {.fill = "#D8402F"});
    });
}

}  // namespace

// Laid over homeLandscape(). Its upper edge lies above the foot of the nearest range and hides it.
// The grass follows the same edge as the rock up to x = 780, so the two curves must be changed
// together.
void homeForeground(Sheet& on, uint32_t seed) {
    const HomeHour& hour = kHomeHours[seed % 4];
    on.shape("M0 560C80 540 150 566 220 572C300 590 420 566 520 578C640 586 700 572 780 596C860 612 900 650 960 720H0z", {.fill = on.linear({hour.rock[0], hour.rock[1]})});
    on.shape("M0 560C80 540 150 566 220 572C300 590 420 566 520 578C640 586 700 572 780 596C740 600 690 596 640 604C560 610 470 594 380 606C260 610 110 588 0 590z",
             {.fill = on.linear({hour.grass[0], hour.grass[1]})});
    on.shape("M120 600q20 40 6 90M320 612q24 30 12 80M560 610q-14 40 8 90M720 602q20 30 30 90", {.stroke = std::string(hour.rock[1]), .line = 4, .alpha = 0.6f});
}

void cranes(Sheet& on) {
    crane(on, 720, 200, 0.5f);
    crane(on, 800, 160, 0.36f);
    crane(on, 150, 240, 0.34f);
}

// Places are measured from the middle, so a wider sheet shows more wall on both sides while the
// round opening stays centred.
void hall(Sheet& on) {
    const float w = on.width, middle = w / 2, r = 268, y = 262;
    // Drawn before the wall, which hides their feet: 170 beside the middle the opening ends at
    // about y = 469, above the feet at 500.
    bamboo(on, middle - 170, 500, 0.95f);
    bamboo(on, middle + 190, 500, 0.8f);
    // Rectangle and circle are one path, and the even-odd rule turns the circle into a hole. It
    // takes two half arcs, since an SVG arc that ends where it starts draws nothing.
    on.raw(markup("<path fill-rule=\"evenodd\" d=\"M0 0H", w, 'V', on.height, "H0z M", middle - r, ' ', y, 'A', r, ' ', r, " 0 0 0 ", middle + r, ' ', y, 'A', r, ' ', r,
                  " 0 0 0 ", middle - r, ' ', y, "z\" fill=\"", on.linear({"#1B3038", "#0E1C22"}), "\"/>"));
    on.disc(middle, y, r + 2, {.stroke = "#0A1317", .line = 22});
    // Narrower than the dark ring beneath it, of which 3.5 units remain visible on either side as
    // an outline.
    on.disc(middle, y, r + 2, {.stroke = "#7A4E34", .line = 15});
    on.disc(middle, y, r - 3, {.stroke = "#C78B58", .line = 4});
    for (const float x : {middle - 610, middle - 440, middle + 440, middle + 610})
        on.shape(path("M", x - 26, 0, "H", x + 26, "V 600 H", x - 26, "z"), {.fill = on.linear({"#5A2C28", "#A24A3A", "#4A2220"}, Sheet::Run::Across), .stroke = "#0A1317", .line = 5});
    // Comes after the ring and the pillars, as it covers their upper ends.
    on.shape(path("M 0 0 H", w, "V 44 H 0 z"), {.fill = on.linear({"#6A3A2C", "#3A1E1A"}), .stroke = "#0A1317", .line = 5});
    for (float x = 10; x < w; x += 60) on.shape(path("M", x, "12 h34v20h-34zM", x + 8, "18h18v8h-18z"), {.stroke = "#C78B58", .line = 2.5f});
    // Halfway between the pillars at 440 and 610.
    lampion(on, middle - 525, 170, 0.8f);
    lampion(on, middle + 525, 170, 0.8f);
}

}  // namespace art
