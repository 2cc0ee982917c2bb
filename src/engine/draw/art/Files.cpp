#include "engine/draw/art/Files.h"
#include "engine/base/Log.h"
#include "engine/draw/art/Names.h"
#include <filesystem>
#include <fstream>
#include <mutex>
#include <sstream>

namespace fs = std::filesystem;

namespace art {
namespace {

constexpr std::string_view kOnlySorted = "icons/* portraits/* places/* cave/* ui/*";  // their folder is no part of the name

struct Index {
    std::string folder;
    std::unordered_map<std::string, std::string> files;  // by picture

    explicit Index(const std::string& artFolder) : folder(artFolder) {
        std::error_code none;
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, none)) {
            const std::string file = entry.path().string();
            if (!file.ends_with(".svg") && !file.ends_with(".png")) continue;
            const std::string path = file.substr(folder.size() + 1, file.size() - folder.size() - 5);
            add(fits(path, kOnlySorted) ? path.substr(path.rfind('/') + 1) : path, file);
        }
        readOtherNames();
    }

    void add(const std::string& picture, const std::string& file) {
        if (const auto [known, fresh] = files.emplace(picture, file); !fresh)
            Log::once(Log::Level::Error, "picture " + picture + " is both " + known->second + " and " + file);
    }

    void readOtherNames() {
        std::ifstream lines(folder + "/icons/same.txt");
        for (std::string line; std::getline(lines, line);) {
            std::istringstream names(line);
            std::string first;
            if (!(names >> first) || first[0] == '#') continue;
            const auto drawn = files.find(first);
            if (drawn == files.end()) {
                Log::once(Log::Level::Error, "icons/same.txt: no picture " + first);
                continue;
            }
            const std::string file = drawn->second;
            for (std::string other; names >> other;) files.emplace(other, file);  // a drawing of its own holds
        }
    }
};

}  // namespace

std::string fileOf(std::string_view picture) {
    static std::mutex lock;
    static std::optional<Index> index;
    const std::string now = folder();
    const std::lock_guard hold(lock);
    if (!index || index->folder != now) index.emplace(now);
    const auto found = index->files.find(std::string(picture));
    return found == index->files.end() ? std::string() : found->second;
}

List<std::string> textsIn(std::string_view subfolder) {
    std::vector<std::pair<bool, std::string>> sorted;
    std::error_code none;
    for (const fs::directory_entry& entry : fs::directory_iterator(fs::path(folder()) / subfolder, none))
        if (entry.path().extension() == ".txt") sorted.emplace_back(entry.path().stem() == "common", entry.path().string());
    std::sort(sorted.begin(), sorted.end());
    List<std::string> files;
    for (const auto& [last, file] : sorted) files.add(file);
    return files;
}

}  // namespace art
