#pragma once
#include "engine/draw/Picture.h"
#include <atomic>
#include <functional>

// An image in memory: rows from the top, red green blue alpha, colour not multiplied by alpha unless it is said.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;

    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), rgba(size_t(width) * size_t(height) * 4) {}
    uint8_t* at(int x, int y) { return &rgba[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
    const uint8_t* at(int x, int y) const { return const_cast<Pixels*>(this)->at(x, y); }
    void lay(const Pixels& over, int x, int y);                    // draws `over` onto this, its upper left corner at x, y

    static Pixels load(const std::string& file);                   // PNG; throws with file and reason
    void save(const std::string& file) const;
};

// Draws a whole <svg> text into width x height pixels; `finer` draws it that many times larger and averages down.
// Gradients stand before their use with coordinates in %; no text, clip, mask or use. Throws when it can't be read.
Pixels rasterSvg(std::string_view svg, int width, int height, int finer = 2);

struct Drawing {
    Pixels pixels;
    float density = 1;                 // pixels a canvas unit
    Picture::Margins margins;
};

// Draws pictures by their names, on any thread.
class Art {
public:
    static inline std::atomic<float> density{1};                   // pixels a canvas unit that the screen shows: draw at that
    static void open(const std::string& folder);                   // assets/art: its words.txt says what names stand for
    static Drawing draw(std::string_view name);                    // a file of that name, else by rule; never blank
    // See Picture::describe().
    static void describe(std::string_view name, std::string_view chineseName, int quality);
    static bool byRule(std::string_view name);                     // has no file, and isn't another name for a picture (icons/same.txt)
};
