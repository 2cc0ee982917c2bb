#include "engine/base/Log.h"
#include "engine/draw/art/Files.h"
#include "engine/draw/art/Rules.h"
#include "engine/draw/art/Sheet.h"
#include "engine/draw/art/Svg.h"

namespace {

// Leaves out what lies outside of the outline, an SVG path.
Drawing cutTo(std::string_view outline, const Drawing& whole, Vec2 size) {
    // Both sheets have the picture's size and density, so that the mask's pixels lie exactly over
    // those they keep.
    art::Sheet on(size.x, size.y, whole.density), mask(size.x, size.y, whole.density);
    on.lay(whole.pixels, 0, 0);
    mask.shape(outline, {.fill = "#FFFFFF"});
    on.cut(mask.done().pixels);
    return on.done();
}

Drawing fromFile(const std::string& file) {
    if (file.ends_with(".png")) return {Pixels::load(file), 1, {}};
    const std::string text = art::fileText(file);
    const float density = Art::density;
    const Vec2 size = art::svgSize(text, file), pixels = size * density;
    // A side of 100 at density 1.5 gives 150 pixels; one that would round to 0 still gets a single
    // pixel.
    Drawing whole{rasterSvg(text, std::max(1, toInt(pixels.x)), std::max(1, toInt(pixels.y))), density, {}};
    // Searched only up to the first '>', so data-cut counts in the file's first tag alone.
    const std::string_view outline = art::attribute(std::string_view(text).substr(0, text.find('>')), "data-cut");
    return outline.empty() ? std::move(whole) : cutTo(outline, whole, size);
}

}  // namespace

void Art::open(const std::string& folder) { art::openWords(folder); }

Drawing Art::draw(std::string_view name) {
    if (const std::string file = art::fileOf(name); !file.empty()) {
        try {
            return fromFile(file);
        } catch (const std::exception& failure) {
            Log::once(Log::Level::Error, std::string("picture made by rule instead: ") + failure.what());
        }
    }
    try {
        return art::drawByRule(art::Name(art::firstName(name)));
    } catch (const std::exception& failure) {
        Log::once(Log::Level::Error, "picture " + std::string(name) + " can't be drawn: " + failure.what());
        return art::standIn(name);
    }
}

void Art::describe(std::string_view name, std::string_view chineseName, int quality) { art::describe(name, chineseName, quality); }
bool Art::byRule(std::string_view name) { return art::fileOf(name).empty() && art::firstName(name) == name; }
