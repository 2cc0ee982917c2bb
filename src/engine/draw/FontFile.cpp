#include "engine/draw/FontFile.h"
#include <fcntl.h>
#include <filesystem>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <map>
#include <mutex>
#include <sys/mman.h>
#include <unistd.h>

namespace fs = std::filesystem;

static std::string firstOf(std::initializer_list<const char*> files) {
    for (const char* file : files)
        if (std::error_code error; fs::exists(file, error)) return file;
    return {};
}
std::string fileOfWords() {
    return firstOf({"/usr/share/fonts/truetype/lxgw-wenkai/LXGWWenKai-Bold.ttf",
                    "/usr/share/fonts/truetype/lxgw-wenkai/LXGWWenKai-Medium.ttf"});  // Debian 13 has the same face by this name
}
std::string fileOfNumbers() {
    return firstOf({"/usr/share/fonts/truetype/smiley-sans/SmileySans-Oblique.ttf"});
}

// Fonts are large, and most letters are never drawn: only the parts of the file that are looked at come into memory.
static std::string_view bytesOf(const std::string& file) {
    static std::mutex mutex;
    static auto& known = *new std::map<fs::path, std::string_view>;  // faces point into it until the program is gone
    const std::lock_guard lock(mutex);
    std::error_code error;
    const fs::path path = fs::canonical(file, error);
    const auto [entry, isNew] = known.try_emplace(path);
    if (!isNew) return entry->second;
    const int opened = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    const size_t size = opened < 0 ? 0 : fs::file_size(path, error);
    void* bytes = size && !error ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, opened, 0) : MAP_FAILED;
    if (opened >= 0) ::close(opened);
    if (bytes != MAP_FAILED) entry->second = {static_cast<const char*>(bytes), size};
    return entry->second;
}

FT_Face openFace(FT_Library library, const std::string& file) {
    const std::string_view bytes = bytesOf(file);
    FT_Face face = nullptr;
    return FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(bytes.data()), FT_Long(bytes.size()), 0, &face) ? nullptr : face;
}
