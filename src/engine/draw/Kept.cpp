#include "engine/draw/Kept.h"
#include "engine/base/Assets.h"
#include "engine/base/Log.h"
#include "engine/draw/FontFile.h"
#include "engine/draw/art/Names.h"
#include <atomic>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>
#include <zstd.h>

namespace fs = std::filesystem;

namespace {

constexpr int kLevel = 3;                // of compression: a higher one takes longer and saves little
fs::path place;                          // set before any thread draws

uint64_t hashOf(std::string_view text) {
    uint64_t hash = 14695981039346656037u;
    for (const char c : text) hash = (hash ^ uint8_t(c)) * 1099511628211u;
    return hash;
}
fs::path fileOf(const std::string& key) {
    char name[24];
    std::snprintf(name, sizeof name, "%016llx.art", static_cast<unsigned long long>(hashOf(key)));
    return place / name;
}

// What is drawn depends on the program, its art, its icons and the one font of words in pictures: another build or file, another folder.
std::string stamp() {
    std::error_code error;
    std::ostringstream all;
    const auto add = [&](const fs::path& file) {
        all << fs::file_size(file, error) << ' ' << fs::last_write_time(file, error).time_since_epoch().count() << '\n';
    };
    std::vector<fs::path> files{fs::read_symlink("/proc/self/exe", error), fileOfWords(),
                                art::folder() + "/../../node_modules/@iconify-json/game-icons/icons.json"};
    for (fs::recursive_directory_iterator at(art::folder(), error), end; at != end; at.increment(error)) files.push_back(at->path());
    std::sort(files.begin(), files.end());
    for (const fs::path& file : files) add(file);
    std::ostringstream name;
    name << "made-" << std::hex << hashOf(all.str());
    return name.str();
}

// Room for all builds together. The folder is looked through when the first picture is kept, and each time a part of the room was written.
uintmax_t room = 0;                      // bytes
std::atomic<uintmax_t> written = 0;      // since the folder was last looked through
std::atomic<uintmax_t> ours = 0;         // what this build's pictures took at that time
constexpr int kParts = 32;               // of the room

// A disk's last room is for the saves.
bool isDiskNearlyFull() {
    constexpr uintmax_t kLeft = 100'000'000;
    std::error_code error;
    const fs::space_info disk = fs::space(place, error);
    return !error && disk.available < kLeft;
}

// The files that were not used for longest go, with some room to spare: a second game may be writing too.
void dropUnused() {
    const uintmax_t most = room - 2 * room / kParts;
    struct File {
        fs::file_time_type used;
        uintmax_t size;
        fs::path path;
    };
    std::error_code error;
    std::vector<File> files;
    uintmax_t sum = 0, own = 0;
    for (fs::recursive_directory_iterator at(place.parent_path(), error), end; at != end; at.increment(error)) {
        if (!at->is_regular_file(error)) continue;
        const File file{at->last_write_time(error), at->file_size(error), at->path()};
        if (error) continue;             // a second game has dropped it
        files.push_back(file);
        sum += file.size;
        own += file.path.parent_path() == place ? file.size : 0;
    }
    ours = own;
    std::ranges::sort(files, {}, &File::used);
    for (const File& file : files) {
        if (sum <= most) break;
        fs::remove(file.path, error);
        if (file.path.parent_path() != place) fs::remove(file.path.parent_path(), error);  // only when it is empty
        sum -= file.size;
    }
}

// ---- File: Head, then the pixels, compressed.
struct Head {
    int32_t width, height, left, top, solidWidth, solidHeight;
    float density;
    Picture::Margins margins;
    uint32_t sum = 0;                    // of all before it. Of the pixels only their number is checked

    uint32_t sumNow() const { return uint32_t(hashOf({reinterpret_cast<const char*>(this), sizeof(Head) - sizeof sum})); }
};

std::string packed(const Ready& ready) {
    Head head{.width = ready.width, .height = ready.height, .left = ready.left, .top = ready.top,
              .solidWidth = ready.pixels.width, .solidHeight = ready.pixels.height, .density = ready.density, .margins = ready.margins};
    head.sum = head.sumNow();
    std::string out(sizeof head + ZSTD_compressBound(ready.pixels.rgba.size()), '\0');
    std::memcpy(out.data(), &head, sizeof head);
    const size_t size = ZSTD_compress(&out[sizeof head], out.size() - sizeof head, ready.pixels.rgba.data(), ready.pixels.rgba.size(), kLevel);
    if (ZSTD_isError(size)) throw Failure(ZSTD_getErrorName(size));
    out.resize(sizeof head + size);
    return out;
}

std::optional<Ready> unpacked(std::string_view data) {
    Head head;
    if (data.size() < sizeof head) return {};
    std::memcpy(&head, data.data(), sizeof head);
    data.remove_prefix(sizeof head);
    if (head.sum != head.sumNow() || head.solidWidth < 1 || head.solidHeight < 1 || head.solidWidth > 1 << 14 ||
        head.solidHeight > 1 << 14 || !(head.density > 0))
        return {};
    Ready out{head.width, head.height, head.left, head.top, head.density, head.margins, Pixels(head.solidWidth, head.solidHeight)};
    if (ZSTD_decompress(out.pixels.rgba.data(), out.pixels.rgba.size(), data.data(), data.size()) != out.pixels.rgba.size()) return {};
    return out;
}

}  // namespace

Ready readyOf(Drawing drawing) {
    const Pixels& all = drawing.pixels;
    if (all.width < 1 || all.height < 1) throw Failure("drawn without a size");
    int left = all.width, right = -1, top = all.height, bottom = -1;
    for (int y = 0; y < all.height; ++y) {
        const uint8_t* row = all.at(0, y);
        int from = 0, to = all.width - 1;
        while (from <= to && !row[from * 4 + 3]) ++from;
        if (from > to) continue;
        while (!row[to * 4 + 3]) --to;
        left = std::min(left, from);
        right = std::max(right, to);
        top = std::min(top, y);
        bottom = y;
    }
    if (right < 0) left = right = top = bottom = 0;  // nothing to see: one clear pixel
    // A clear pixel around it, where there is one, keeps its edge smooth when it is turned.
    left = std::max(0, left - 1);
    top = std::max(0, top - 1);
    right = std::min(all.width - 1, right + 1);
    bottom = std::min(all.height - 1, bottom + 1);

    Ready out{all.width, all.height, left, top, drawing.density, drawing.margins, Pixels(right - left + 1, bottom - top + 1)};
    for (int y = 0; y < out.pixels.height; ++y) {
        const uint8_t* from = all.at(left, top + y);
        uint8_t* to = out.pixels.at(0, y);
        for (int x = 0; x < out.pixels.width; ++x, from += 4, to += 4) {
            const unsigned alpha = from[3];
            for (int c = 0; c < 3; ++c) to[c] = uint8_t((from[c] * alpha + 127) / 255);
            to[3] = uint8_t(alpha);
        }
    }
    return out;
}

Pixels shrunk(const Pixels& image, int by) {
    Pixels out((image.width + by - 1) / by, (image.height + by - 1) / by);
    for (int y = 0; y < out.height; ++y)
        for (int x = 0; x < out.width; ++x) {
            unsigned sum[4] = {};
            const int right = std::min(image.width, (x + 1) * by), bottom = std::min(image.height, (y + 1) * by);
            for (int j = y * by; j < bottom; ++j)
                for (int i = x * by; i < right; ++i)
                    for (int c = 0; c < 4; ++c) sum[c] += image.at(i, j)[c];
            // What lies beyond the edge counts as clear.
            for (int c = 0; c < 4; ++c) out.at(x, y)[c] = uint8_t((sum[c] + unsigned(by * by) / 2) / unsigned(by * by));
        }
    return out;
}

void Kept::in(const std::string& folder, uintmax_t mostBytes) {
    place.clear();
    if (folder.empty()) return;
    std::error_code error;
    const fs::path own = fs::path(folder) / stamp();
    fs::create_directories(own, error);
    if (error) return Log::warn("made art is not kept: " + own.string() + ": " + error.message());
    place = own;
    room = written = mostBytes;          // as if all had been written: the first picture has the folder looked through
    ours = 0;
}

bool Kept::has(const std::string& key) {
    std::error_code error;
    return !place.empty() && fs::exists(fileOf(key), error);
}

// A quarter is for what is really shown. Other builds' pictures don't count: they were mostly used longer ago, and go first.
bool Kept::hasRoom() { return ours < room / 4 * 3 && !isDiskNearlyFull(); }

std::optional<Ready> Kept::read(const std::string& key) {
    if (place.empty()) return {};
    const fs::path file = fileOf(key);
    const std::optional<std::string> data = wholeFile(file);
    if (!data) return {};
    std::error_code error;
    fs::last_write_time(file, fs::file_time_type::clock::now(), error);  // used again
    return unpacked(*data);
}

void Kept::write(const std::string& key, const Ready& ready) {
    if (place.empty() || isDiskNearlyFull()) return;
    std::ostringstream mark;  // written aside: another thread or program may be reading
    mark << '.' << std::this_thread::get_id() << '.' << fs::file_time_type::clock::now().time_since_epoch().count();
    const fs::path file = fileOf(key), aside = file.string() + mark.str();
    const std::string data = packed(ready);
    std::error_code error;
    if (!(std::ofstream(aside, std::ios::binary) << data).flush()) {
        Log::once(Log::Level::Warning, "made art is not kept: can't write into " + place.string());
        fs::remove(aside, error);
        return;
    }
    fs::rename(aside, file, error);
    if ((written += data.size()) < room / kParts) return;
    written = 0;
    dropUnused();
}
