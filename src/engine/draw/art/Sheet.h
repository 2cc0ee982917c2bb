#pragma once
#include "engine/draw/art/Letters.h"
#include "engine/draw/art/Palette.h"
#include "engine/draw/art/Svg.h"

// A picture in the making: shapes, then words on them, then more shapes; everything in canvas units, y down.
namespace art {

// How a shape is painted. Colours are "#RRGGBB" or what a gradient gave.
struct Look {
    std::string fill = "none", stroke = "none";
    float line = 0, alpha = 1;
    bool round = false;                // ends and corners of the line
};
using Stops = std::initializer_list<std::string_view>;  // from top (or middle) to foot; "#RRGGBB/0.4" has an opacity

// A colour of the palette for a Look, and one with an opacity for Stops.
inline std::string text(std::string_view colour) { return std::string(colour); }
inline std::string faded(std::string_view colour, std::string_view alpha) { return text(colour) + "/" + text(alpha); }

class Sheet {
public:
    enum class Run { Down, Across, Slant };

    Sheet(float width, float height, float density = Art::density);
    const float width, height;

    std::string linear(Stops stops, Run run = Run::Down);
    std::string radial(Stops stops);

    void box(float x, float y, float width, float height, float round, const Look& look);
    void disc(float x, float y, float radius, const Look& look) { oval(x, y, radius, radius, look); }
    void oval(float x, float y, float radiusX, float radiusY, const Look& look);
    void shape(std::string_view path, const Look& look);
    void group(std::string_view transform, const std::function<void()>& draw);
    void icon(std::string_view name, float x, float y, float size, std::string_view fill, std::string_view rim = {}, float rimWidth = 22);
    void raw(std::string_view svgText, std::string_view defs = {});

    // Words lie on all that was drawn before them; their middle is at x, y.
    void words(float x, float y, std::string_view text, Writing writing);
    void lay(const Pixels& image, float x, float y, float alpha = 1);  // at the density of the sheet
    void cut(const Pixels& mask);                                      // keeps what the mask covers

    float density() const { return scale; }
    Drawing done(Picture::Margins margins = {});

private:
    void flush();
    std::string gradient(std::string_view kind, std::string_view place, Stops stops);

    float scale;                       // pixels a canvas unit
    Pixels pixels;
    bool blank = true;
    std::string defs, body;
    int gradients = 0;
    struct Waiting { Vec2 middle; std::string text; Writing writing; };
    std::vector<Waiting> waiting;      // words for the shapes since the last flush
};

}  // namespace art
