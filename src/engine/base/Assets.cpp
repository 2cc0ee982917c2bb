#include "engine/base/Assets.h"
#include "engine/base/Basics.h"
#include <filesystem>

std::string assetFolder() {
    namespace fs = std::filesystem;
    const fs::path program = fs::read_symlink("/proc/self/exe").parent_path();
    for (const fs::path& place : {program / "assets", program / "../../assets", fs::path("assets")})
        if (fs::is_directory(place)) return fs::canonical(place);
    throw Failure("the folder assets is missing");
}
