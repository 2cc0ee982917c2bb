#include "engine/draw/Kept.h"
#include "engine/base/Assets.h"
#include "engine/base/Log.h"
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>
#include <zstd.h>

namespace fs = std::filesystem;

namespace {

constexpr const char* kStamp = "made-";  // begins the folders that may be thrown away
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

// What is drawn depends on the program, its art, icons and fonts: another build or file, another folder.
std::string stamp() {
    std::error_code error;
    std::ostringstream all;
    const auto add = [&](const fs::path& file) {
        all << fs::file_size(file, error) << ' ' << fs::last_write_time(file, error).time_since_epoch().count() << '\n';
    };
    std::vector<fs::path> files{fs::read_symlink("/proc/self/exe", error), "node_modules/@iconify-json/game-icons/icons.json",
                                "assets/fonts/LXGWWenKai-Bold.ttf", "/usr/share/fonts/truetype/lxgw-wenkai/LXGWWenKai-Bold.ttf"};
    for (fs::recursive_directory_iterator at("assets/art", error), end; at != end; at.increment(error)) files.push_back(at->path());
    std::sort(files.begin(), files.end());
    for (const fs::path& file : files) add(file);
    std::ostringstream name;
    name << kStamp << std::hex << hashOf(all.str());
    return name.str();
}

void dropOldStamps(const fs::path& folder, size_t keep) {
    std::error_code error;
    // Each time is read once: other runs write into these folders, and an order that changes meanwhile leads a sort out of its list.
    std::vector<std::pair<fs::file_time_type, fs::path>> stamps;
    for (fs::directory_iterator at(folder, error), end; at != end; at.increment(error))
        if (at->is_directory(error) && at->path().filename().string().starts_with(kStamp)) stamps.emplace_back(at->last_write_time(error), at->path());
    std::sort(stamps.rbegin(), stamps.rend());
    for (size_t i = keep; i < stamps.size(); ++i) fs::remove_all(stamps[i].second, error);
}

// ---- File: Head, then the pixels, compressed.
struct Head {
    char mark[4] = {'A', 'R', 'T', '2'};
    int32_t width, height, left, top, solidWidth, solidHeight;
    float density;
    Picture::Margins margins;
    uint32_t sum = 0;                    // of all before it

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

void Kept::in(const std::string& folder) {
    place.clear();
    if (folder.empty()) return;
    std::error_code error;
    const fs::path own = fs::path(folder) / stamp();
    fs::create_directories(own, error);
    if (error) return Log::warn("made art is not kept: " + own.string() + ": " + error.message());
    fs::last_write_time(own, fs::file_time_type::clock::now(), error);
    dropOldStamps(folder, 2);
    place = own;
}

bool Kept::has(const std::string& key) {
    std::error_code error;
    return !place.empty() && fs::exists(fileOf(key), error);
}

std::optional<Ready> Kept::read(const std::string& key) {
    if (place.empty()) return {};
    const std::optional<std::string> data = wholeFile(fileOf(key));
    return data ? unpacked(*data) : std::nullopt;
}

void Kept::write(const std::string& key, const Ready& ready) {
    if (place.empty()) return;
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
}
