#pragma once
#include "engine/draw/Picture.h"
#include <functional>

// How something is drawn. None of it costs a draw call of its own.
struct Paint {
    Colour tint{1, 1, 1, 1};           // times the picture's colours
    Colour flash{1, 1, 1, 0};          // takes the place of the picture's colours: alpha 0 = not at all, 1 = wholly
    Colour outline{1, 1, 1, 0};        // a rim around a picture's shape; alpha 0 = none. Fans, lines and texts never have one
    float dissolve = 0;                // 0 whole .. 1 gone
    bool add = false;                  // light: adds instead of covering

    Paint under(const Paint& parent) const;            // as a child's: tints multiply, the parent's flash and outline win
};

// Sizes are in units of the view that the text is drawn in.
struct TextStyle {
    float size = 24;                   // height of a line
    Colour colour{1, 1, 1, 1};
    Colour foot{1, 1, 1, 0};           // alpha > 0: the colour runs into this one downwards
    Colour rim{0, 0, 0, 0};
    float rimWidth = 0;
    bool numbers = false;              // the slanted face for digits
};

// Everything that is drawn goes through here, in order; a whole frame is one draw call, or two where a part is blurred.
// Units are those of the view set last (world or canvas), y up. `at` is where a thing's origin lies; `pivot` says which of
// its points that is: 0,0 the lower left corner, 1,1 the upper right.
class Batch {
public:
    void view(const Affine& toScreen);                 // from its units to -1..1, both ways; ends a clip
    // From now on only what lies in `area` is drawn; null = all. It grows pale over `fadeLow` at the left and lower edge,
    // over `fadeHigh` at the right and upper one.
    void clip(const Rect* area, Vec2 fadeLow = {}, Vec2 fadeHigh = {});

    void picture(const Picture& picture, const Affine& at, Vec2 size, Vec2 pivot = {0.5f, 0.5f}, const Paint& paint = {});
    // Only a part of it, in its place; `shown`: shares of the whole.
    void part(const Picture& picture, const Affine& at, Vec2 size, Vec2 pivot, Rect shown, const Paint& paint = {});
    // Stretched, except for the picture's margins.
    void sliced(const Picture& picture, const Affine& at, Vec2 size, Vec2 pivot = {0.5f, 0.5f}, const Paint& paint = {});
    // A sector, clockwise from an angle (90 = up); `share`: of a full turn, below 0 = the other way round.
    void fan(const Picture& picture, const Affine& at, Vec2 size, float fromDegrees, float share, const Paint& paint = {});
    // A picture is stretched along the whole line. `alphaFrom`: alpha at its start, a share of the tint's.
    void line(const Vec2* points, int count, float widthFrom, float widthTo, const Paint& paint = {}, const Picture& picture = {},
              float alphaFrom = 1);
    void shape(const Vec2* points, int count, const Colour& colour, const Affine& at = {});  // convex
    void text(std::string_view text, const Affine& at, Vec2 pivot, const TextStyle& style, const Paint& paint = {});  // one line, no tags
    static Vec2 measure(std::string_view text, const TextStyle& style);

    // Of the frame drawn last.
    int drawCalls() const;
    int quads() const;
};

// The window, or without one an image of the same size. Once open it is drawn by the loop.
class Screen {
public:
    static void open(int width, int height, bool window);   // throws when there is no way to draw
    static void close();
    static Vec2 size();                                 // pixels
    static void resize(int width, int height);          // the window has this size now, in pixels
    static void draw();                                 // the whole frame: world, canvases
    static void show();                                 // puts it into the window, and waits for the display's next refresh
    static void readyToStretch();                       // before the window's size jumps: the first stretched picture takes the driver long
    static void save(const std::string& png);           // what draw() drew last
    static Batch& batch();

    // What else is drawn in each frame, lower orders first, with the view set: from kWorld on the camera's, over the
    // world's drawables; from kCanvas on canvas units, with 0,0 in the middle.
    static constexpr int kWorld = 0, kCanvas = 100;
    static void add(int order, std::function<void(Batch&)> painter);
};
