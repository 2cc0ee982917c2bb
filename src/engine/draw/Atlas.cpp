#include "engine/draw/Atlas.h"
#include <GLES3/gl3.h>

namespace {

constexpr int kFirstLayers = 4;    // 16 MB each
constexpr int kSoftLimit = 20;     // from here on old layers are given up before new ones are made
constexpr int kHardLimit = 255;
constexpr int kBig = 400;          // texels; large pictures have layers of their own, so that old scenery goes together

struct Shelf { int y, height, end; };
struct Sheet {
    bool big = false;
    uint32_t life = 1;
    uint64_t used = 0;             // frame
    int top = 0;
    std::vector<Shelf> shelves;
};

struct {
    unsigned texture = 0;
    int side = 0, capacity = 0;
    uint64_t frame = 1;
    uint32_t lives = 1;            // never starts over: a place from before a re-opening stays invalid
    std::vector<Sheet> sheets;
    Atlas::Place white;
    std::vector<uint8_t> bordered;
} atlas;

unsigned makeTexture(int layers) {
    unsigned texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, atlas.side, atlas.side, layers);
    for (const auto& [name, value] : {std::pair{GL_TEXTURE_MIN_FILTER, GL_LINEAR}, {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                                      {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE}, {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE}})
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GLenum(name), value);
    if (glGetError() == GL_OUT_OF_MEMORY) throw Failure("no graphics memory for " + std::to_string(layers) + " picture layers");
    return texture;
}

void grow(int capacity) {
    const unsigned old = atlas.texture;
    atlas.texture = makeTexture(capacity);
    if (old) {
        int bound = 0;
        glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &bound);
        unsigned from = 0;
        glGenFramebuffers(1, &from);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
        for (int layer = 0; layer < int(atlas.sheets.size()); ++layer) {
            glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, old, 0, layer);
            glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, atlas.side, atlas.side);
        }
        glBindFramebuffer(GL_READ_FRAMEBUFFER, unsigned(bound));
        glDeleteFramebuffers(1, &from);
        glDeleteTextures(1, &old);
    }
    atlas.capacity = capacity;
}

bool fit(Sheet& sheet, int width, int height, int& x, int& y) {
    Shelf* best = nullptr;
    for (Shelf& shelf : sheet.shelves)
        if (shelf.height >= height && shelf.end + width <= atlas.side && (!best || shelf.height < best->height)) best = &shelf;
    const bool wasteful = !best || best->height > height + height / 4 + 4;
    if (wasteful && sheet.top + height <= atlas.side) {
        best = &sheet.shelves.emplace_back(Shelf{sheet.top, height, 0});
        sheet.top += height;
    }
    if (!best) return false;
    x = best->end;
    y = best->y;
    best->end += width;
    return true;
}

int freshSheet(bool big) {
    const auto oldest = std::min_element(atlas.sheets.begin(), atlas.sheets.end(), [](auto& a, auto& b) { return a.used < b.used; });
    if (int(atlas.sheets.size()) >= kSoftLimit && oldest->used + 1 < atlas.frame) {
        *oldest = {.big = big, .life = ++atlas.lives};
        return int(oldest - atlas.sheets.begin());
    }
    if (int(atlas.sheets.size()) == kHardLimit) throw Failure("more pictures in one frame than the graphics memory holds");
    if (int(atlas.sheets.size()) == atlas.capacity) grow(std::min(kHardLimit, std::max(kFirstLayers, atlas.capacity * 2)));
    atlas.sheets.push_back({.big = big, .life = ++atlas.lives});
    return int(atlas.sheets.size()) - 1;
}

}  // namespace

void Atlas::open(int side) {
    close();
    atlas.side = side;
    grow(kFirstLayers);
}

void Atlas::close() {
    if (atlas.texture) glDeleteTextures(1, &atlas.texture);
    atlas.texture = 0;
    atlas.capacity = 0;
    atlas.sheets.clear();
}

bool Atlas::isOpen() { return atlas.texture != 0; }
int Atlas::side() { return atlas.side; }
int Atlas::layers() { return int(atlas.sheets.size()); }
unsigned Atlas::texture() { return atlas.texture; }
void Atlas::nextFrame() { ++atlas.frame; }

Atlas::Place Atlas::put(const Pixels& image) {
    if (!isOpen()) throw Failure("pictures can't be drawn before the screen is open");
    const int width = image.width + 2, height = image.height + 2;
    if (width > atlas.side || height > atlas.side || image.width < 1 || image.height < 1)
        throw Failure("picture of " + std::to_string(image.width) + " x " + std::to_string(image.height) + " pixels");

    const bool big = std::max(width, height) > kBig;
    int layer = -1, x = 0, y = 0;
    for (int i = 0; i < int(atlas.sheets.size()) && layer < 0; ++i)
        if (atlas.sheets[size_t(i)].big == big && fit(atlas.sheets[size_t(i)], width, height, x, y)) layer = i;
    if (layer < 0) {
        layer = freshSheet(big);
        fit(atlas.sheets[size_t(layer)], width, height, x, y);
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
    glBindTexture(GL_TEXTURE_2D_ARRAY, atlas.texture);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, layer, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE, atlas.bordered.data());

    Sheet& sheet = atlas.sheets[size_t(layer)];
    sheet.used = atlas.frame;
    return {uint16_t(x + 1), uint16_t(y + 1), uint16_t(layer), sheet.life};
}

bool Atlas::holds(const Place& place) {
    if (place.layer >= atlas.sheets.size()) return false;
    Sheet& sheet = atlas.sheets[place.layer];
    if (sheet.life != place.life) return false;
    sheet.used = atlas.frame;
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
