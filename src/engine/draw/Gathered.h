#pragma once
#include "engine/draw/Batch.h"

// What the batch gathers of a frame: quads, four corners each, all for one draw call.
struct Vertex {
    Vec2 at;                           // pixels, y up
    uint16_t u, v;                     // shares of an atlas page, in 65536ths
    uint16_t page;
    uint16_t dissolve;                 // 0 whole .. 65535 gone
    uint32_t colour;                   // times the texel; red in the lowest byte, then green, blue, alpha
    uint32_t light;                    // times the texel's alpha, added to that
};

constexpr float kLeastWidth = 1280, kLeastHeight = 720;  // of every canvas, in its units

struct Gathered {
    std::vector<Vertex> vertices;
    bool dissolves = false;            // some of it is dissolving
    size_t blurred = 0;                // so many of the first vertices are blurred before the rest is drawn
    Vec2 screen{1600, 720};            // pixels
    float unit = 1;                    // of a canvas, in pixels
    int drawCalls = 0, quads = 0;      // of the frame drawn last

    Vec2 room() const { return screen / unit; }        // size of a canvas, in its units
    void clear() { vertices.clear(); dissolves = false; blurred = 0; }
};
Gathered& gathered();
