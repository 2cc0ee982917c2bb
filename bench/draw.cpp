// How long a full frame takes: 2,000 turning sprites, each with a picture of its own, and 300 numbers with rims, at
// 1600 x 720, offscreen. The best of several medians: other programs may be running.
#include "engine/base/Random.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Pictures.h"
#include <GLES3/gl3.h>
#include <chrono>
#include <cstdio>

namespace {

constexpr int kSprites = 2000, kTexts = 300, kFrames = 40, kRuns = 9;

Drawing blade(std::string_view name) {  // 60 x 60, an own colour for each name
    // The low 24 bits of the hash, which the six hex digits of the fill below can hold.
    const uint32_t colour = uint32_t(std::hash<std::string_view>()(name)) & 0xffffff;
    char svg[300];
    std::snprintf(svg, sizeof svg, "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 60 60'><path d='M30 3L56 30L30 57L4 30z' "
                                   "fill='#%06x' stroke='#0D181D' stroke-width='4'/></svg>", unsigned(colour));
    return {.pixels = rasterSvg(svg, 60, 60, 1)};
}

// Counted from the steady clock's own beginning, so only the difference of two calls means
// anything.
double milliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

int main() {
    Screen::open(1600, 720, false);
    Pictures::source("blade", blade);
    Object::make("camera").add<Camera>();
    // A fixed seed, so that every run of the program draws the same scene.
    Random random(7);
    std::vector<Object*> sprites;
    for (int i = 0; i < kSprites; ++i) {
        Object& object = Object::make("sprite");
        object.setPosition({random.real(-15, 15), random.real(-7, 7)});
        object.add<Sprite>().picture = Picture("blade" + std::to_string(i));
        // Every tenth sprite, 200 of the 2,000, also has a red flash, so the frame mixes paints.
        if (i % 10 == 0) object.need<Sprite>().paint.flash = {1, 0, 0, 0.5f};
        sprites.push_back(&object);
    }
    for (int i = 0; i < kTexts; ++i) {
        Object& object = Object::make("text");
        object.setPosition({random.real(-15, 15), random.real(-7, 7)});
        WorldText& text = object.add<WorldText>();
        text.band = Drawable::Band::Numbers;
        // Three to five digits, so the texts differ in length.
        text.text = std::to_string(random.whole(100, 99999));
        text.style = {.size = 50, .rim = Colour::hex(0x0D181D), .rimWidth = 4, .numbers = true};
    }

    // Higher than any real median, so the first run replaces both.
    double bestWhole = 1e9, bestOwn = 1e9;             // ms a frame; own: without filling the pixels
    for (int run = 0; run < kRuns; ++run) {
        std::vector<double> whole, own;
        for (int frame = 0; frame < kFrames; ++frame) {
            // A new angle for every sprite before each frame, so no frame repeats the one before
            // it. Setting the angles is outside the measured time.
            for (Object* sprite : sprites) sprite->setAngle(float(frame));
            const double start = milliseconds();
            Screen::draw();
            const double gathered = milliseconds();
            // Waits until the driver has carried out all commands. Without it, whole would leave
            // out work that is still queued, and that work could slow the next frame.
            glFinish();
            whole.push_back(milliseconds() - start);
            own.push_back(gathered - start);
        }
        // Both lists get the same treatment, through pointers so that the results land in
        // bestWhole and bestOwn. nth_element sorts only as far as needed to put the right value at
        // index 20 of 40. A few slow frames, such as the first, don't move that median. The two
        // bests are kept apart and may come from different runs.
        for (auto [times, best] : {std::pair{&whole, &bestWhole}, {&own, &bestOwn}}) {
            std::nth_element(times->begin(), times->begin() + kFrames / 2, times->end());
            *best = std::min(*best, (*times)[kFrames / 2]);
        }
    }
    std::printf("%d sprites, %d texts: %.2f ms a frame (%.2f ms before the pixels are filled), %d pictures, draw calls: %d\n",
                kSprites, kTexts, bestWhole, bestOwn, Screen::batch().quads(), Screen::batch().drawCalls());
    Screen::close();
}
