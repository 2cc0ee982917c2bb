#include "engine/draw/Font.h"
#include "engine/base/Log.h"
#include "engine/draw/FontFile.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Time.h"
#include <filesystem>
#include <future>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace fs = std::filesystem;

namespace {

constexpr int kFaces = 3;  // words, numbers, any other
constexpr char32_t kMissing = 0x25A1;  // an empty square

struct Letter {
    float advance = -1;    // letter heights; below 0 = not looked up
    uint8_t face = 0;
    unsigned index = 0;    // in its face
};

std::string anyFont() {  // the largest file: the one most likely to hold Chinese letters
    std::string best;
    uintmax_t most = 0;
    std::error_code error;
    for (fs::recursive_directory_iterator at("/usr/share/fonts", fs::directory_options::skip_permission_denied, error), end; at != end; at.increment(error)) {
        const std::string kind = at->path().extension();
        if (kind != ".ttf" && kind != ".otf" && kind != ".ttc") continue;
        if (const uintmax_t size = at->file_size(error); !error && size > most) most = size, best = at->path();
    }
    return best;
}

class Faces {
public:
    Faces() {
        if (FT_Init_FreeType(&library) || FT_Stroker_New(library, &stroker)) throw Failure("no font library");
        open(0, fileOfWords());
        open(1, fileOfNumbers());
        if (faces[0] && faces[1]) return;
        const std::string other = anyFont();
        Log::once(Log::Level::Warning, "the game's fonts are not installed; letters come from " + (other.empty() ? "nowhere" : other));
        open(2, other);
    }
    ~Faces() {
        FT_Stroker_Done(stroker);
        FT_Done_FreeType(library);     // and its faces
    }
    Faces(const Faces&) = delete;
    FT_Face face(int i) const { return faces[size_t(i)]; }

    Letter letter(char32_t c, bool numbers) {
        std::vector<Letter>& known = letters[numbers];
        if (c < known.size() && known[c].advance >= 0) return known[c];
        const Letter found = lookUp(c, numbers);
        if (c >= known.size()) known.resize(c + 1024);
        return known[c] = found;
    }

    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;

private:
    void open(int i, const std::string& file) {
        if (file.empty()) return;
        faces[size_t(i)] = openFace(library, file);
        if (!face(i)) Log::error("font not read: " + file);
    }
    Letter lookUp(char32_t c, bool numbers) {
        for (const int i : {int(numbers), int(!numbers), 2}) {
            const unsigned index = faces[size_t(i)] ? FT_Get_Char_Index(face(i), c) : 0;
            if (!index || FT_Load_Glyph(face(i), index, FT_LOAD_NO_SCALE)) continue;
            return {float(face(i)->glyph->advance.x) / float(face(i)->units_per_EM), uint8_t(i), index};
        }
        // Nothing to see: control signs, the blank without width, the mark that makes a sign an emoji. Or not even the square is there.
        if (c < 32 || c == kMissing || c == 0x200B || c == 0xFE0F) return {0};
        Log::once(Log::Level::Warning, "no font has the letter " + std::to_string(uint32_t(c)));
        return letter(kMissing, numbers);
    }
    std::array<FT_Face, kFaces> faces{};
    std::array<std::vector<Letter>, 2> letters;
};
Faces& faces() {                       // a face serves one thread at a time
    static thread_local Faces all;
    return all;
}

// One glyph as drawn: how much of each pixel it covers, 0 to 255.
struct Coverage {
    FT_Glyph glyph = nullptr;
    const FT_Bitmap* map = nullptr;
    int left = 0, top = 0;

    // Frees the glyph in the end.
    explicit Coverage(FT_Glyph given) : glyph(given) {
        if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) return;
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        map = &drawn->bitmap;
        left = drawn->left;
        top = drawn->top;
    }
    Coverage(const Coverage&) = delete;
    ~Coverage() { FT_Done_Glyph(glyph); }
    bool empty() const { return !map || !map->width || !map->rows; }
    int at(int x, int y) const {   // from the pen, y up
        x -= left;
        y = top - 1 - y;
        return map && x >= 0 && y >= 0 && x < int(map->width) && y < int(map->rows) ? map->buffer[y * map->pitch + x] : 0;
    }
};

struct Drawn {
    Pixels pixels;                     // none: there is nothing to see
    int left = 0, bottom = 0;
};

Drawn drawn(char32_t c, bool numbers, int size, int rim, int shift) {
    const Letter letter = faces().letter(c, numbers);
    const FT_Face face = faces().face(letter.face);
    FT_Glyph glyph = nullptr, swollen = nullptr;
    if (!face || !letter.index || FT_Set_Char_Size(face, size * 16, 0, 72, 72) ||  // from quarters to 64ths of a pixel
        FT_Load_Glyph(face, letter.index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT))
        return {};
    FT_Outline_Translate(&face->glyph->outline, shift * 16, 0);
    if (FT_Get_Glyph(face->glyph, &glyph)) return {};
    if (rim && !FT_Glyph_Copy(glyph, &swollen)) {
        FT_Stroker_Set(faces().stroker, rim * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_Stroke(&swollen, faces().stroker, true);
    }
    const Coverage inner(glyph);
    std::optional<Coverage> ring;
    if (swollen) ring.emplace(swollen);
    const Coverage& outer = ring && !ring->empty() ? *ring : inner;
    if (outer.empty()) return {};

    Pixels pixels(int(outer.map->width) + 2, int(outer.map->rows) + 2);  // a clear edge keeps turned letters smooth
    const int left = outer.left - 1, bottom = outer.top - int(outer.map->rows) - 1;
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            const int own = inner.at(left + x, bottom + pixels.height - 1 - y), all = std::max(own, outer.at(left + x, bottom + pixels.height - 1 - y));
            uint8_t* to = pixels.at(x, y);
            to[0] = to[1] = to[2] = uint8_t(own);
            to[3] = uint8_t(all);
        }
    return {std::move(pixels), left, bottom};
}

Font::Glyph placed(const Drawn& letter) {
    if (letter.pixels.rgba.empty()) return {};
    return {Atlas::put(letter.pixels), int16_t(letter.left), int16_t(letter.bottom), uint16_t(letter.pixels.width), uint16_t(letter.pixels.height)};
}

// A letter takes up to 0.2 ms: a frame draws a few itself and leaves the others to worker threads. Behind a loading screen it
// draws all itself, as there it would be shown without the others.
bool drawnHere() {
    constexpr int kFew = 8;
    static uint64_t frame = 0;
    static int count = 0;
    if (std::exchange(frame, Time::frames()) != Time::frames()) count = 0;
    return !Pictures::mayLag || Pictures::inBackground() || ++count <= kFew;
}

}  // namespace

float Font::advance(char32_t letter, bool numbers) { return faces().letter(letter, numbers).advance; }

const Font::Glyph& Font::glyph(char32_t c, bool numbers, int size, int rim, int shift) {
    static std::unordered_map<uint64_t, Glyph> glyphs;
    static std::unordered_map<uint64_t, std::future<Drawn>> awaited;
    const uint64_t key = uint64_t(c) | uint64_t(numbers) << 21 | uint64_t(shift) << 22 | uint64_t(rim) << 24 | uint64_t(size) << 40;
    const auto known = glyphs.find(key);
    if (known != glyphs.end() && (!known->second.width || Atlas::holds(known->second.place))) return known->second;

    const auto draw = [=] { return drawn(c, numbers, size, rim, shift); };
    if (const auto made = awaited.find(key); made != awaited.end()) {
        const bool done = made->second.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        const Drawn letter = done ? made->second.get() : draw();  // asked for a second time, it isn't waited for any longer
        awaited.erase(made);
        return glyphs[key] = placed(letter);
    }
    if (drawnHere()) return glyphs[key] = placed(draw());
    const auto task = std::make_shared<std::packaged_task<Drawn()>>(draw);
    awaited[key] = task->get_future();
    Pictures::await("letter", [task] { (*task)(); });
    static const Glyph none;
    return none;
}
