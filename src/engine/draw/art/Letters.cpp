#include "engine/draw/art/Letters.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/FontFile.h"
#include "engine/draw/art/Names.h"
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <mutex>

namespace art {
namespace {

constexpr float kUnit = 64;                            // FreeType counts in 64ths of a pixel
FT_Pos units(float pixels) { return FT_Pos(std::lround(pixels * kUnit)); }

// The brush face, opened at the first word. FreeType's objects serve one thread at a time: hold the lock.
struct Face {
    std::mutex lock;
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    FT_Stroker stroker = nullptr;

    Face() {
        if (FT_Init_FreeType(&library)) throw Failure("no FreeType");
        face = openFace(library, fileOfWords());
        if (!face) Log::error("the font LXGW WenKai is missing: pictures have no words");
        else FT_Stroker_New(library, &stroker);
    }
    static Face& get() {
        static Face one;
        return one;
    }
};

// How far the next character stands from this one. It also leaves this one in `face->glyph`.
float advance(FT_Face face, char32_t c) {
    return FT_Load_Char(face, c, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ? 0 : float(face->glyph->linearHoriAdvance) / 65536;
}

float lineWidth(FT_Face face, std::string_view words) {
    float width = 0;
    for (size_t at = 0; at < words.size();) width += advance(face, text::next(words, at));
    return width;
}

void lay(Pixels& on, const FT_BitmapGlyph glyph, Colour colour) {
    const float ink[3] = {colour.r * 255, colour.g * 255, colour.b * 255};
    const FT_Bitmap& map = glyph->bitmap;
    for (int row = 0; row < int(map.rows); ++row) {
        const int y = row - glyph->top;
        if (y < 0 || y >= on.height) continue;
        for (int column = 0; column < int(map.width); ++column) {
            const int x = column + glyph->left;
            const uint8_t cover = map.buffer[row * map.pitch + column];
            if (!cover || x < 0 || x >= on.width) continue;
            uint8_t* to = on.at(x, y);
            const float a = float(cover) / 255 * colour.a, under = float(to[3]) / 255 * (1 - a);
            for (int c = 0; c < 3; ++c) to[c] = uint8_t((ink[c] * a + float(to[c]) * under) / (a + under) + 0.5f);
            to[3] = uint8_t((a + under) * 255 + 0.5f);
        }
    }
}

}  // namespace

float widthOf(std::string_view words, const Writing& writing) {
    Face& font = Face::get();
    const std::lock_guard hold(font.lock);
    if (!font.face) return writing.size * float(text::length(words));
    FT_Set_Char_Size(font.face, 0, units(writing.size), 72, 72);  // at 72 dots an inch a point is a pixel
    return lineWidth(font.face, words);
}

void write(Pixels& on, std::string_view words, Vec2 middle, const Writing& writing) {
    Face& font = Face::get();
    const std::lock_guard hold(font.lock);
    if (!font.face || !font.stroker) return;
    FT_Set_Char_Size(font.face, 0, units(writing.size), 72, 72);
    const FT_Size_Metrics& metrics = font.face->size->metrics;
    const float ascent = float(metrics.ascender) / kUnit, height = ascent - float(metrics.descender) / kUnit;
    const float angle = -writing.turn * 0.0174533f;    // FreeType's y goes up
    const FT_Fixed c = FT_Fixed(std::cos(angle) * 65536), s = FT_Fixed(std::sin(angle) * 65536);
    const FT_Matrix turned{c, -s, s, c};
    FT_Stroker_Set(font.stroker, units(writing.rimWidth), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // All rims first, so that none covers its neighbour.
    for (const bool rim : {true, false}) {
        if (rim && (writing.rim.a <= 0 || writing.rimWidth <= 0)) continue;
        float x = -lineWidth(font.face, words) / 2;
        for (size_t at = 0; at < words.size();) {
            const char32_t character = text::next(words, at);
            const float step = advance(font.face, character);  // loads the glyph that is copied here
            FT_Glyph glyph = nullptr;
            if (FT_Get_Glyph(font.face->glyph, &glyph)) continue;  // it could not be loaded, and takes no room
            FT_Vector place{units(x), units(height / 2 - ascent)};
            FT_Vector_Transform(&place, &turned);
            place.x += units(middle.x);
            place.y -= units(middle.y);
            FT_Glyph_Transform(glyph, const_cast<FT_Matrix*>(&turned), &place);
            if (rim) FT_Glyph_StrokeBorder(&glyph, font.stroker, 0, 1);  // the outer border, in place of the glyph
            if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, 1))
                lay(on, FT_BitmapGlyph(glyph), rim ? writing.rim : writing.colour);
            FT_Done_Glyph(glyph);
            x += step;
        }
    }
}

}  // namespace art
