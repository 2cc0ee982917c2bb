#pragma once
#include "engine/draw/Picture.h"
#include <atomic>
#include <functional>

// An image in memory: rows from the top, red green blue alpha, colour not multiplied by alpha.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;

    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), rgba(size_t(width) * size_t(height) * 4) {}
    uint8_t* at(int x, int y) { return &rgba[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
    const uint8_t* at(int x, int y) const { return const_cast<Pixels*>(this)->at(x, y); }
    void lay(const Pixels& over, int x, int y, float alpha = 1);   // covers, clipped to this one
    Pixels shrunk(int by) const;                                   // averages by x by pixels

    static Pixels load(const std::string& file);                   // PNG; throws with file and reason
    void save(const std::string& file) const;
};

// Draws a whole <svg> text into width x height; `finer` draws it that many times larger and averages down.
// Gradients stand before their use with coordinates in %; no text, clip, mask or use. Throws when it can't be read.
Pixels rasterSvg(std::string_view svg, int width, int height, int finer = 2);

// What a picture's name becomes. Runs on worker threads too.
struct Drawing {
    Pixels pixels;
    float density = 1;                 // pixels a canvas unit
    Picture::Margins margins;
};
class Art {
public:
    static inline std::atomic<float> density{1};                   // pixels a canvas unit that the screen shows: draw at that
    static void open(const std::string& folder);                   // assets/art: words, icons, figures
    static Drawing draw(std::string_view name);                    // a file of that name, else by rule; never blank
    // The Chinese name and quality of what a name stands for, from the tables; picks icon and tint.
    static void describe(std::string_view name, std::string_view chineseName, int quality);
    static bool byRule(std::string_view name);                     // no file of its own: for the list of made art
};
