#pragma once
#include "engine/draw/art/Letters.h"
#include "engine/draw/art/Palette.h"
#include "engine/draw/art/Svg.h"

// A picture in the making: shapes, words on them, and images between; everything in canvas units, y down.
namespace art {

// How a shape is painted. Colours are "#RRGGBB" or what a gradient gave.
struct Look {
    std::string fill = "none", stroke = "none";  // inside, and outline
    float line = 0;                    // width of the outline; 0 = none
    float alpha = 1;                   // of both
    bool round = false;                // ends and corners of the outline
};
using Stops = std::initializer_list<std::string_view>;  // colours at equal distances; "#RRGGBB/0.4" has an opacity

// A colour of the palette for a Look, and one with an opacity for Stops.
inline std::string text(std::string_view colour) { return std::string(colour); }
inline std::string faded(std::string_view colour, std::string_view alpha) { return text(colour) + "/" + text(alpha); }

class Sheet {
public:
    enum class Run { Down, Across, Slant };                            // Across: from the left; Slant: from the upper left

    Sheet(float width, float height, float density = Art::density);    // density: pixels a canvas unit
    const float width, height;

    // Gradients for a Look's fill or stroke; they span the shape that is painted.
    std::string linear(Stops stops, Run run = Run::Down);
    std::string radial(Stops stops);                                   // from the middle outwards

    // x, y: upper left corner of a box, middle of all else. `round`: radius of its corners.
    void box(float x, float y, float width, float height, float round, const Look& look);
    void disc(float x, float y, float radius, const Look& look) { oval(x, y, radius, radius, look); }
    void oval(float x, float y, float radiusX, float radiusY, const Look& look);
    void shape(std::string_view path, const Look& look);               // an SVG path
    void group(std::string_view transform, const std::function<void()>& draw);  // what `draw` adds is moved by an SVG transform
    // One of Icons.h, `size` wide and high. The rim's width is in units of the icon, which is 512 wide; no rim colour = no rim.
    void icon(std::string_view name, float x, float y, float size, std::string_view fill, std::string_view rim = {}, float rimWidth = 22);
    void raw(std::string_view svgText);

    // Their middle is at x, y. Words lie on all shapes, also on those that follow before the next lay() or cut().
    void words(float x, float y, std::string_view text, Writing writing);
    void lay(const Pixels& image, float x, float y);                   // upper left corner; the image has the sheet's density
    void cut(const Pixels& mask);                                      // keeps what the mask covers

    float density() const { return scale; }
    Drawing done(Picture::Margins margins = {});                       // the picture; the sheet is empty then

private:
    void flush();                      // paints the shapes and words that wait
    std::string gradient(std::string_view kind, std::string_view place, Stops stops);

    float scale;                       // pixels a canvas unit
    Pixels pixels;
    bool blank = true;                 // nothing is painted on `pixels` yet
    std::string defs, body;            // SVG text: all gradients, and the shapes since the last flush
    int gradients = 0;                 // how many there are, for their ids
    struct Waiting { Vec2 middle; std::string text; Writing writing; };
    std::vector<Waiting> waiting;      // words since the last flush, in pixels
};

}  // namespace art
