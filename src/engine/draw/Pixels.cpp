#include "engine/draw/Pixels.h"
#include "engine/draw/art/Svg.h"
#include <SDL2/SDL_image.h>

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// The picture as red, green, blue and alpha; a colour that stands for "clear" becomes alpha, too.
Surface plainOf(SDL_Surface* loaded) {
    Surface surface(loaded, SDL_FreeSurface);
    if (loaded->format->format != SDL_PIXELFORMAT_RGBA32 || SDL_HasColorKey(loaded)) surface.reset(SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) throw Failure(SDL_GetError());
    return surface;
}

// `height` rows from `top` on. What the surface lacks stays clear: the reader keeps the aspect and may round one side.
Pixels rowsOf(const SDL_Surface& plain, int top, int width, int height) {
    Pixels out(width, height);
    for (int y = top; y < std::min(top + height, plain.h); ++y)
        std::copy_n(static_cast<const uint8_t*>(plain.pixels) + size_t(y) * size_t(plain.pitch), size_t(std::min(width, plain.w)) * 4, out.at(0, y - top));
    return out;
}

// The reader's radial gradients are always round, and would end at a flat ellipse with a hard edge. So the ellipse becomes a circle that
// is pressed flat together with its gradient; not one with an outline, as that would be pressed, too. Such an ellipse can't have a
// transform of its own: put it into a group.
std::string withOvalGradients(std::string_view svg) {
    constexpr std::string_view kOpen = "<ellipse ";
    std::string out;
    for (size_t at = 0;;) {
        const size_t from = svg.find(kOpen, at), end = svg.find_first_of("/>", from);
        if (end == std::string_view::npos) return out.append(svg.substr(at));
        const std::string_view tag = svg.substr(from, end - from);
        const auto number = [&](std::string_view name) { return std::strtof(std::string(art::attribute(tag, name)).c_str(), nullptr); };
        const float radius = number("rx"), flat = number("ry") / radius;
        out += svg.substr(at, from - at);
        if (art::attribute(tag, "fill").starts_with("url") && art::attribute(tag, "stroke").empty() && radius > 0)
            out += "<circle r=\"" + std::to_string(radius) + "\" " + std::string(tag.substr(kOpen.size())) + " transform=\"matrix(1 0 0 " + std::to_string(flat) + " 0 " +
                   std::to_string(number("cy") * (1 - flat)) + ")\"";
        else
            out += tag;
        at = end;
    }
}

// Averages by x by pixels, each colour by its alpha. (shrunk() in Kept.h is for colours that are multiplied by it already.)
Pixels averaged(const Pixels& image, int by) {
    Pixels out(image.width / by, image.height / by);
    for (int y = 0; y < out.height; ++y)
        for (int x = 0; x < out.width; ++x) {
            unsigned sum[3] = {}, alpha = 0;
            for (int j = 0; j < by; ++j)
                for (int i = 0; i < by; ++i) {
                    const uint8_t* p = image.at(x * by + i, y * by + j);
                    for (int c = 0; c < 3; ++c) sum[c] += unsigned(p[c]) * p[3];
                    alpha += p[3];
                }
            uint8_t* to = out.at(x, y);
            if (alpha)
                for (int c = 0; c < 3; ++c) to[c] = uint8_t((sum[c] + alpha / 2) / alpha);
            to[3] = uint8_t((alpha + unsigned(by * by) / 2) / unsigned(by * by));
        }
    return out;
}

}  // namespace

Pixels rasterSvg(std::string_view drawing, int width, int height, int finer) {
    const std::string svg = withOvalGradients(drawing);
    SDL_RWops* text = SDL_RWFromConstMem(svg.data(), int(svg.size()));
    SDL_Surface* drawn = IMG_LoadSizedSVG_RW(text, width * finer, height * finer);
    SDL_RWclose(text);
    if (!drawn) throw Failure(std::string("svg not read: ") + IMG_GetError());
    const Surface plain = plainOf(drawn);
    if (finer == 1) return rowsOf(*plain, 0, width, height);
    Pixels out(width, height);         // row by row: a second copy of a large scenery would be some 50 MB
    for (int y = 0; y < height; ++y) std::ranges::copy(averaged(rowsOf(*plain, y * finer, width * finer, finer), finer).rgba, out.at(0, y));
    return out;
}

void Pixels::lay(const Pixels& over, int x, int y) {
    for (int j = std::max(0, -y); j < std::min(over.height, height - y); ++j)
        for (int i = std::max(0, -x); i < std::min(over.width, width - x); ++i) {
            const uint8_t* from = over.at(i, j);
            if (!from[3]) continue;
            uint8_t* to = at(x + i, y + j);
            const float a = float(from[3]) / 255, under = float(to[3]) / 255 * (1 - a), whole = a + under;
            for (int c = 0; c < 3; ++c) to[c] = uint8_t((float(from[c]) * a + float(to[c]) * under) / whole + 0.5f);
            to[3] = uint8_t(whole * 255 + 0.5f);
        }
}

Pixels Pixels::load(const std::string& file) {
    SDL_Surface* loaded = IMG_Load(file.c_str());
    if (!loaded) throw Failure(file + ": " + IMG_GetError());
    const Surface plain = plainOf(loaded);
    return rowsOf(*plain, 0, plain->w, plain->h);
}

void Pixels::save(const std::string& file) const {
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(rgba.data()), width, height, 32, width * 4,
                                                             SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
    if (!surface || IMG_SavePNG(surface.get(), file.c_str())) throw Failure(file + ": " + IMG_GetError());
}
