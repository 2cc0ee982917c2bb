#pragma once
#include "engine/draw/Pixels.h"

// A drawn picture made ready for the atlas: colours multiplied by alpha, empty edges cut off.
struct Ready {
    int width = 0, height = 0;         // of the whole picture with its empty edges, pixels
    int left = 0, top = 0;             // where `pixels` begins in it
    float density = 1;                 // pixels a canvas unit
    Picture::Margins margins;
    Pixels pixels;
};
Ready readyOf(Drawing drawing);
Pixels shrunk(const Pixels& premultiplied, int by);    // averages by x by pixels; sides rounded up

// Ready pictures in a folder of their own, so that the next start need not draw them again. For any thread. When the folder holds
// more than it may, the files that were not used for longest go, whatever they are: other builds' pictures, too. A key tells all that
// decides a picture's look but the program and its art: each build has a folder in that one.
class Kept {
public:
    static void in(const std::string& folder, uintmax_t mostBytes = 300'000'000);  // before any thread draws; "" = nothing is kept
    static bool has(const std::string& key);
    static bool hasRoom();             // also for pictures that may never be shown
    static std::optional<Ready> read(const std::string& key);  // nothing when it isn't there or damaged
    static void write(const std::string& key, const Ready& ready);
};
