#include "engine/draw/Atlas.h"
#include <GLES3/gl3.h>

namespace {

constexpr int kEnough = 8;         // pages, 16 MB each. More are made when a single frame shows more, which takes long
constexpr int kMost = 32;          // pages

// Texels by which a shelf may be higher than a picture of that height: so little isn't worth a shelf of its own.
int slack(int height) { return height / 4 + 4; }

// Pictures stand on shelves. Those of a page fill it from top to bottom; what is free is an empty shelf.
struct Shelf {
    int page = 0, y = 0, height = 0;
    int end = 0;                   // texels taken, from the left
    uint32_t life = 0;             // a new number for each shelf made: a place on a former one of this index is void
    uint64_t used = 0;             // the frame that it was last drawn in; 0 = it is empty
};

struct {
    unsigned texture = 0;
    int side = 0;                  // texels of a page
    uint64_t frame = 1;
    uint64_t crowded = 0;          // the last frame in which something gave way
    int tries = 0;                 // such frames, one soon after the other
    uint32_t lives = 1;            // the last Shelf::life; never starts over: a place from before a re-opening stays invalid
    std::vector<Shelf> shelves;    // by the number that a place carries
    std::vector<uint16_t> spare;   // numbers without a shelf
    std::vector<std::vector<uint16_t>> pages;  // the numbers of their shelves, from top to bottom
    Atlas::Place white;
    std::vector<uint8_t> bordered; // room for put()
} atlas;

// Each page is a layer of the texture: one that held them side by side would be too long for some graphics chips.
void grow(int capacity) {
    unsigned texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, atlas.side, atlas.side, capacity);
    for (const auto& [name, value] : {std::pair{GL_TEXTURE_MIN_FILTER, GL_LINEAR}, {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                                      {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE}, {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE}})
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GLenum(name), value);
    if (glGetError() != GL_NO_ERROR) throw Failure("no graphics memory for " + std::to_string(capacity) + " pages of pictures");

    if (atlas.texture) {
        unsigned from = 0;
        glGenFramebuffers(1, &from);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
        for (int i = 0; i < int(atlas.pages.size()); ++i) {
            if (atlas.pages[size_t(i)].size() == 1 && !atlas.shelves[atlas.pages[size_t(i)][0]].used) continue;  // empty
            glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, atlas.texture, 0, i);
            glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, i, 0, 0, atlas.side, atlas.side);
        }
        glDeleteFramebuffers(1, &from);
        glDeleteTextures(1, &atlas.texture);
    }
    atlas.texture = texture;
}

uint16_t makeShelf(int page, int y, int height) {
    if (atlas.spare.empty()) {
        atlas.spare.push_back(uint16_t(atlas.shelves.size()));
        atlas.shelves.emplace_back();
    }
    const uint16_t number = atlas.spare.back();
    atlas.spare.pop_back();
    atlas.shelves[number] = {.page = page, .y = y, .height = height, .life = ++atlas.lives};
    return number;
}

void growTo(int pages) {
    if (pages > kMost) throw Failure("more pictures in one frame than the graphics memory holds");
    grow(pages);
    for (int page = int(atlas.pages.size()); page < pages; ++page) atlas.pages.push_back({makeShelf(page, 0, atlas.side)});
}

// The least high shelf that has room and suits that height; -1 = none.
int shelfWithRoom(int width, int height) {
    int best = -1;
    for (size_t i = 0; i < atlas.shelves.size(); ++i) {
        const Shelf& shelf = atlas.shelves[i];
        if (!shelf.used || shelf.height < height || shelf.height > height + slack(height) || shelf.end + width > atlas.side) continue;
        if (best < 0 || shelf.height < atlas.shelves[size_t(best)].height) best = int(i);
    }
    return best;
}

// Neighbouring shelves of a page that together are high enough.
struct Run {
    int page = 0;
    size_t first = 0, count = 0;
    int height = 0;
    int drawn = INT_MAX;               // texels on them that this frame draws from
    uint64_t used = 0;                 // the last frame that drew from any of them

    auto worth() const { return std::tuple(drawn, used, height); }
};
// The shelves that were not drawn for longest, and of equal ones the least high.
Run leastNeeded(int height) {
    Run best;
    for (size_t page = 0; page < atlas.pages.size(); ++page) {
        const std::vector<uint16_t>& shelves = atlas.pages[page];
        for (size_t first = 0; first < shelves.size(); ++first) {
            Run run{.page = int(page), .first = first, .drawn = 0};
            for (size_t i = first; i < shelves.size() && run.height < height; ++i, ++run.count) {
                const Shelf& shelf = atlas.shelves[shelves[i]];
                run.height += shelf.height;
                run.drawn += shelf.used == atlas.frame ? shelf.height * shelf.end : 0;
                run.used = std::max(run.used, shelf.used);
            }
            if (run.height >= height && run.worth() < best.worth()) best = run;
        }
    }
    return best;
}

// Gives up those shelves for a new one. What is left below it is empty.
uint16_t replace(const Run& run, int height) {
    std::vector<uint16_t>& page = atlas.pages[size_t(run.page)];
    const auto first = page.begin() + long(run.first), last = first + long(run.count);
    const int y = atlas.shelves[*first].y, left = run.height - height;
    std::for_each(first, last, [](uint16_t shelf) { atlas.shelves[shelf] = {}; });
    atlas.spare.insert(atlas.spare.end(), first, last);

    const bool whole = left <= slack(height);          // the new shelf takes what is left too
    const uint16_t made = makeShelf(run.page, y, whole ? run.height : height);
    const auto at = page.insert(page.erase(first, last), made);
    if (!whole) page.insert(at + 1, makeShelf(run.page, y + height, left));
    return made;
}

// Mostly there is room for all of a frame, but not in one piece: then some of it gives way, and is put elsewhere as the frame
// is drawn again. Where that doesn't end, there is no room.
bool makeWay() {
    constexpr int kTries = 5, kSoon = 60;              // frames: between two tries what gave way may have to be read back
    if (!Atlas::crowded()) atlas.tries = atlas.frame < atlas.crowded + kSoon ? atlas.tries + 1 : 1;
    if (atlas.tries > kTries) return false;
    atlas.crowded = atlas.frame;
    return true;
}

Shelf& shelfFor(int width, int height) {
    if (const int shelf = shelfWithRoom(width, height); shelf >= 0) return atlas.shelves[size_t(shelf)];
    Run run = leastNeeded(height);
    if (run.drawn && !makeWay()) {
        constexpr int kMore = 2;       // pages
        growTo(int(atlas.pages.size()) + kMore);
        run = leastNeeded(height);
    }
    return atlas.shelves[replace(run, height)];
}

}  // namespace

void Atlas::open(int side) {
    close();
    atlas.side = side;
    growTo(kEnough);
}

void Atlas::close() {
    if (atlas.texture) glDeleteTextures(1, &atlas.texture);
    atlas.texture = 0;
    atlas.pages.clear();
    atlas.shelves.clear();
    atlas.spare.clear();
}

bool Atlas::isOpen() { return atlas.texture != 0; }
int Atlas::side() { return atlas.side; }
int Atlas::pages() { return int(atlas.pages.size()); }
unsigned Atlas::texture() { return atlas.texture; }
void Atlas::nextFrame() { ++atlas.frame; }
bool Atlas::crowded() { return atlas.crowded == atlas.frame; }

Atlas::Place Atlas::put(const Pixels& image) {
    if (!isOpen()) throw Failure("pictures can't be drawn before the screen is open");
    const int width = image.width + 2, height = image.height + 2;
    if (width > atlas.side || height > atlas.side || image.width < 1 || image.height < 1)
        throw Failure("picture of " + std::to_string(image.width) + " x " + std::to_string(image.height) + " pixels");

    Shelf& shelf = shelfFor(width, height);
    const int x = std::exchange(shelf.end, shelf.end + width), y = shelf.y;
    shelf.used = atlas.frame;

    // The image's edge once more all around: what is smoothed at the edge never reaches into a neighbour.
    atlas.bordered.resize(size_t(width) * size_t(height) * 4);
    for (int j = 0; j < height; ++j) {
        const uint8_t* row = image.at(0, clamp(j - 1, 0, image.height - 1));
        uint8_t* to = &atlas.bordered[size_t(j) * size_t(width) * 4];
        std::copy_n(row, 4, to);
        std::copy_n(row, size_t(image.width) * 4, to + 4);
        std::copy_n(row + size_t(image.width - 1) * 4, 4, to + size_t(width - 1) * 4);
    }
    glBindTexture(GL_TEXTURE_2D_ARRAY, atlas.texture);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, shelf.page, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE, atlas.bordered.data());

    return {uint16_t(x + 1), uint16_t(y + 1), uint16_t(shelf.page), uint16_t(&shelf - atlas.shelves.data()), shelf.life};
}

bool Atlas::holds(const Place& place) {
    if (!place.life || place.shelf >= atlas.shelves.size()) return false;
    Shelf& shelf = atlas.shelves[place.shelf];
    if (shelf.life != place.life) return false;
    shelf.used = atlas.frame;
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
