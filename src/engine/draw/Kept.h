#pragma once
#include "engine/draw/Pixels.h"

// A drawn picture made ready for the atlas: colours multiplied by alpha, empty edges cut off.
struct Ready {
    int width = 0, height = 0;         // of the whole picture, pixels
    int left = 0, top = 0;             // where `pixels` lies in it
    float density = 1;
    Picture::Margins margins;
    Pixels pixels;
};
Ready readyOf(Drawing drawing);
Pixels shrunk(const Pixels& premultiplied, int by);    // sides rounded up

// Ready pictures in a folder, so that the next start need not draw them again. For any thread. The folder stays below its
// size, whatever builds and screens the pictures were made for: those that were not used for longest go.
class Kept {
public:
    static void in(const std::string& folder, uintmax_t mostBytes = 300'000'000);
    static bool has(const std::string& key);
    static bool hasRoom();             // for pictures that nobody has asked for yet
    static std::optional<Ready> read(const std::string& key);
    static void write(const std::string& key, const Ready& ready);
};
