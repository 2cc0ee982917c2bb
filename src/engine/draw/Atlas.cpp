#include "engine/draw/Atlas.h"
#include <GLES3/gl3.h>

namespace {

constexpr int kEnough = 8;         // pages, 16 MB each. Old ones are given up before more are made: that takes long
constexpr int kMost = 32;
constexpr int kBig = 400;          // texels; large pictures have pages of their own, so that old scenery goes together

struct Shelf { int y, height, end; };
struct Page {
    bool big = false;
    uint32_t life = 1;
    uint64_t used = 0;             // frame
    int top = 0;
    std::vector<Shelf> shelves;
};

struct {
    unsigned texture = 0;
    int side = 0, columns = 0, rows = 0;
    uint64_t frame = 1;
    uint32_t lives = 1;            // never starts over: a place from before a re-opening stays invalid
    std::vector<Page> pages;
    Atlas::Place white;
    std::vector<uint8_t> bordered;
} atlas;

unsigned makeFrame(unsigned texture, GLenum use) {
    unsigned frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(use, frame);
    glFramebufferTexture2D(use, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    return frame;
}

// Pages lie one below the other, in a second column when the texture can't be higher.
void grow(int capacity) {
    int longest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &longest);
    const int oldRows = atlas.rows, columns = (capacity - 1) / (longest / atlas.side) + 1, rows = (capacity - 1) / columns + 1;
    unsigned texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, columns * atlas.side, rows * atlas.side);
    for (const auto& [name, value] : {std::pair{GL_TEXTURE_MIN_FILTER, GL_LINEAR}, {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                                      {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE}, {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE}})
        glTexParameteri(GL_TEXTURE_2D, GLenum(name), value);
    if (glGetError() != GL_NO_ERROR) throw Failure("no graphics memory for " + std::to_string(capacity) + " pages of pictures");

    if (atlas.texture) {
        const unsigned from = makeFrame(atlas.texture, GL_READ_FRAMEBUFFER), to = makeFrame(texture, GL_DRAW_FRAMEBUFFER);
        for (int i = 0; i < int(atlas.pages.size()); ++i) {
            const int x = i / oldRows * atlas.side, y = i % oldRows * atlas.side, newX = i / rows * atlas.side, newY = i % rows * atlas.side;
            glBlitFramebuffer(x, y, x + atlas.side, y + atlas.side, newX, newY, newX + atlas.side, newY + atlas.side, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        }
        glDeleteFramebuffers(1, &from);
        glDeleteFramebuffers(1, &to);
        glDeleteTextures(1, &atlas.texture);
    }
    atlas.texture = texture;
    atlas.columns = columns;
    atlas.rows = rows;
}

bool fit(Page& page, int width, int height, int& x, int& y) {
    Shelf* best = nullptr;
    for (Shelf& shelf : page.shelves)
        if (shelf.height >= height && shelf.end + width <= atlas.side && (!best || shelf.height < best->height)) best = &shelf;
    const bool wasteful = !best || best->height > height + height / 4 + 4;
    if (wasteful && page.top + height <= atlas.side) {
        best = &page.shelves.emplace_back(Shelf{page.top, height, 0});
        page.top += height;
    }
    if (!best) return false;
    x = best->end;
    y = best->y;
    best->end += width;
    return true;
}

int freshPage(bool big) {
    const auto oldest = std::min_element(atlas.pages.begin(), atlas.pages.end(), [](auto& a, auto& b) { return a.used < b.used; });
    if (int(atlas.pages.size()) >= kEnough && oldest->used < atlas.frame) {
        *oldest = {.big = big, .life = ++atlas.lives};
        return int(oldest - atlas.pages.begin());
    }
    if (int(atlas.pages.size()) == kMost) throw Failure("more pictures in one frame than the graphics memory holds");
    const int capacity = atlas.rows * atlas.columns;
    if (int(atlas.pages.size()) == capacity) grow(capacity + 2);
    atlas.pages.push_back({.big = big, .life = ++atlas.lives});
    return int(atlas.pages.size()) - 1;
}

}  // namespace

void Atlas::open(int side) {
    close();
    atlas.side = side;
    grow(kEnough);
}

void Atlas::close() {
    if (atlas.texture) glDeleteTextures(1, &atlas.texture);
    atlas.texture = 0;
    atlas.pages.clear();
}

bool Atlas::isOpen() { return atlas.texture != 0; }
int Atlas::side() { return atlas.side; }
int Atlas::pages() { return int(atlas.pages.size()); }
Vec2 Atlas::grid() { return {float(atlas.columns), float(atlas.rows)}; }
unsigned Atlas::texture() { return atlas.texture; }
void Atlas::nextFrame() { ++atlas.frame; }

Atlas::Place Atlas::put(const Pixels& image) {
    if (!isOpen()) throw Failure("pictures can't be drawn before the screen is open");
    const int width = image.width + 2, height = image.height + 2;
    if (width > atlas.side || height > atlas.side || image.width < 1 || image.height < 1)
        throw Failure("picture of " + std::to_string(image.width) + " x " + std::to_string(image.height) + " pixels");

    const bool big = std::max(width, height) > kBig;
    int number = -1, x = 0, y = 0;
    for (int i = 0; i < int(atlas.pages.size()) && number < 0; ++i)
        if (atlas.pages[size_t(i)].big == big && fit(atlas.pages[size_t(i)], width, height, x, y)) number = i;
    if (number < 0) {
        number = freshPage(big);
        fit(atlas.pages[size_t(number)], width, height, x, y);
    }

    // Its edge once more all around: what is smoothed at the edge never reaches into a neighbour.
    atlas.bordered.resize(size_t(width) * size_t(height) * 4);
    for (int j = 0; j < height; ++j) {
        const uint8_t* row = image.at(0, clamp(j - 1, 0, image.height - 1));
        uint8_t* to = &atlas.bordered[size_t(j) * size_t(width) * 4];
        std::copy_n(row, 4, to);
        std::copy_n(row, size_t(image.width) * 4, to + 4);
        std::copy_n(row + size_t(image.width - 1) * 4, 4, to + size_t(width - 1) * 4);
    }
    glBindTexture(GL_TEXTURE_2D, atlas.texture);
    glTexSubImage2D(GL_TEXTURE_2D, 0, number / atlas.rows * atlas.side + x, number % atlas.rows * atlas.side + y, width, height, GL_RGBA,
                    GL_UNSIGNED_BYTE, atlas.bordered.data());

    Page& page = atlas.pages[size_t(number)];
    page.used = atlas.frame;
    return {uint16_t(x + 1), uint16_t(y + 1), uint16_t(number), page.life};
}

bool Atlas::holds(const Place& place) {
    if (place.page >= atlas.pages.size()) return false;
    Page& page = atlas.pages[place.page];
    if (page.life != place.life) return false;
    page.used = atlas.frame;
    return true;
}

Atlas::Place Atlas::white() {
    if (!holds(atlas.white)) {
        Pixels one(1, 1);
        one.rgba.assign(4, 255);
        atlas.white = put(one);
    }
    return atlas.white;
}
