/*
 * Looks for the folder of assets in three places, where the first hit wins, and reads files whole:
 * a missing folder throws, an unreadable file only gives an empty result.
 */
#include "engine/base/Assets.h"
#include "engine/base/Basics.h"
#include <filesystem>
#include <fstream>

std::string assetFolder() {
    namespace fs = std::filesystem;
    const fs::path program = fs::read_symlink("/proc/self/exe").parent_path();
    for (const fs::path& place : {program / "assets", program / "../../assets", fs::path("assets")})
        if (fs::is_directory(place)) return fs::canonical(place);
    throw Failure("the folder assets is missing");
}

std::optional<std::string> wholeFile(const std::string& path) {
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(path, error);
    if (error) return {};
    std::string bytes(size, '\0');
    // A file that shrank after its size was taken fails here too, so no half-filled buffer gets
    // out.
    if (!std::ifstream(path, std::ios::binary).read(bytes.data(), std::streamsize(size))) return {};
    return bytes;
}
