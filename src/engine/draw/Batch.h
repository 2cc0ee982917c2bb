#pragma once
#include "engine/draw/Picture.h"
#include <functional>

// How something is drawn; the material values that game code sets by name end here, and cost no draw call.
struct Paint {
    Colour tint{1, 1, 1, 1};
    Colour flash{1, 1, 1, 0};          // its colour takes over by its alpha
    Colour outline{1, 1, 1, 0};        // a swollen shape behind; alpha 0 = none
    float dissolve = 0;                // 0 whole .. 1 gone
    bool add = false;                  // light: adds instead of covering

    Paint under(const Paint& parent) const;            // tints multiply, the parent's flash wins
    bool set(std::string_view material, float value);  // "Alpha", "_Slider", "OutLineSlider"; false when unknown
    bool set(std::string_view material, Colour value); // "OutLineColor", "_Color"
};

struct TextStyle {
    float size = 24;
    Colour colour{1, 1, 1, 1};
    Colour foot{1, 1, 1, 0};           // alpha > 0: the colour runs into this one downwards
    Colour rim{0, 0, 0, 0};
    float rimWidth = 0;
    bool numbers = false;              // the slanted face for digits
};

// Everything that is drawn goes through here, in order; a whole frame is one draw call.
// Units are those of the view set last (world or canvas), y up.
class Batch {
public:
    void view(const Affine& toScreen);                 // to -1..1
    void clip(const Rect* screen, Vec2 fadeLow = {}, Vec2 fadeHigh = {});  // in view units; null = all. Fades: how deep its edges are soft

    void picture(const Picture& picture, const Affine& at, Vec2 size, Vec2 pivot = {0.5f, 0.5f}, const Paint& paint = {});
    void part(const Picture& picture, const Affine& at, Vec2 size, Vec2 pivot, Rect shown, const Paint& paint = {});  // shown: 0..1
    void sliced(const Picture& picture, const Affine& at, Vec2 size, Vec2 pivot = {0.5f, 0.5f}, const Paint& paint = {});
    void fan(const Picture& picture, const Affine& at, Vec2 size, float fromDegrees, float share, const Paint& paint = {});
    void line(const Vec2* points, int count, float widthFrom, float widthTo, const Paint& paint = {}, const Picture& picture = {},
              float alphaFrom = 1);                    // at its start, a share of the tint's
    void shape(const Vec2* points, int count, const Colour& colour, const Affine& at = {});  // convex
    void text(std::string_view text, const Affine& at, Vec2 pivot, const TextStyle& style, const Paint& paint = {});  // one line
    static Vec2 measure(std::string_view text, const TextStyle& style);

    int drawCalls() const;
    int pictures() const;
};

// The window, or the picture it would show. Once open it is drawn by the loop.
class Screen {
public:
    static void open(int width, int height, bool window);   // throws when there is no way to draw
    static void close();
    static Vec2 size();                                 // pixels
    static void resize(int width, int height);
    static void draw();                                 // the whole frame: world, canvases
    static void show();                                 // waits for the next refresh where there is a window
    static void save(const std::string& png);           // what draw() drew last
    static Batch& batch();

    // What else is drawn in each frame, lower orders first, with the view set: from kWorld on the camera's, over the
    // world's drawables; from kCanvas on canvas units, with 0,0 in the middle.
    static constexpr int kWorld = 0, kCanvas = 100;
    static void add(int order, std::function<void(Batch&)> painter);
};
