#include "engine/draw/Pixels.h"
#include <SDL2/SDL_image.h>

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Pixels pixelsOf(SDL_Surface* loaded, int width, int height) {
    const Surface given(loaded, SDL_FreeSurface);
    const Surface plain(SDL_ConvertSurfaceFormat(given.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!plain) throw Failure(SDL_GetError());
    Pixels out(width ? width : plain->w, height ? height : plain->h);  // the reader keeps the aspect and may round one side
    const int rows = std::min(out.height, plain->h), columns = std::min(out.width, plain->w);
    for (int y = 0; y < rows; ++y)
        std::copy_n(static_cast<const uint8_t*>(plain->pixels) + size_t(y) * size_t(plain->pitch), size_t(columns) * 4, out.at(0, y));
    return out;
}

}  // namespace

Pixels rasterSvg(std::string_view svg, int width, int height, int finer) {
    SDL_RWops* text = SDL_RWFromConstMem(svg.data(), int(svg.size()));
    SDL_Surface* drawn = IMG_LoadSizedSVG_RW(text, width * finer, height * finer);
    SDL_RWclose(text);
    if (!drawn) throw Failure(std::string("svg not read: ") + IMG_GetError());
    Pixels out = pixelsOf(drawn, width * finer, height * finer);
    return finer > 1 ? out.shrunk(finer) : out;
}

Pixels Pixels::shrunk(int by) const {
    Pixels out(width / by, height / by);
    for (int y = 0; y < out.height; ++y)
        for (int x = 0; x < out.width; ++x) {
            unsigned sum[3] = {}, alpha = 0;
            for (int j = 0; j < by; ++j)
                for (int i = 0; i < by; ++i) {
                    const uint8_t* p = at(x * by + i, y * by + j);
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

void Pixels::lay(const Pixels& over, int x, int y, float alpha) {
    for (int j = std::max(0, -y); j < std::min(over.height, height - y); ++j)
        for (int i = std::max(0, -x); i < std::min(over.width, width - x); ++i) {
            const uint8_t* from = over.at(i, j);
            if (!from[3]) continue;
            uint8_t* to = at(x + i, y + j);
            const float a = float(from[3]) / 255 * alpha, under = float(to[3]) / 255 * (1 - a), whole = a + under;
            if (whole <= 0) continue;
            for (int c = 0; c < 3; ++c) to[c] = uint8_t((float(from[c]) * a + float(to[c]) * under) / whole + 0.5f);
            to[3] = uint8_t(whole * 255 + 0.5f);
        }
}

Pixels Pixels::load(const std::string& file) {
    SDL_Surface* loaded = IMG_Load(file.c_str());
    if (!loaded) throw Failure(file + ": " + IMG_GetError());
    return pixelsOf(loaded, 0, 0);
}

void Pixels::save(const std::string& file) const {
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(rgba.data()), width, height, 32, width * 4,
                                                             SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
    if (!surface || IMG_SavePNG(surface.get(), file.c_str())) throw Failure(file + ": " + IMG_GetError());
}
