#include "engine/draw/FontFile.h"
#include "engine/base/Assets.h"
#include <filesystem>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <map>
#include <mutex>

namespace fs = std::filesystem;

static const std::string& bytesOf(const std::string& file) {
    static std::mutex mutex;
    static auto& known = *new std::map<fs::path, std::string>;  // faces point into it until the program is gone
    const std::lock_guard lock(mutex);
    std::error_code error;
    const fs::path path = fs::canonical(file, error);
    const auto [entry, isNew] = known.try_emplace(path);
    if (isNew) entry->second = wholeFile(path).value_or("");
    return entry->second;
}

FT_Face openFace(FT_Library library, const std::string& file) {
    const std::string& bytes = bytesOf(file);
    FT_Face face = nullptr;
    return FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(bytes.data()), FT_Long(bytes.size()), 0, &face) ? nullptr : face;
}
