/*
 * Finds the files of the art folder by picture name. The first call walks the whole folder and
 * builds an index of files and other names, which later calls share until folder() names another
 * one. A lookup first turns another name into the first name of its line, then that into a path.
 * The index never changes once built, so only fetching it needs the lock.
 */
#include "engine/draw/art/Files.h"
#include "engine/base/Log.h"
#include "engine/draw/art/Names.h"
#include "engine/draw/art/Svg.h"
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
    std::unordered_map<std::string, std::string> firsts;  // by other name

    // With the error code a missing folder gives an empty index instead of an exception.
    explicit Index(const std::string& artFolder) : folder(artFolder) {
        std::error_code none;
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, none)) {
            const std::string file = entry.path().string();
            if (!file.ends_with(".svg") && !file.ends_with(".png")) continue;
            // The 5 counts the slash and the four characters of the ending:
            // "assets/art/skill/phoenix.svg" gives 28 - 10 - 5 = 13 characters, "skill/phoenix".
            // The folder must come without a slash at its end.
            const std::string path = file.substr(folder.size() + 1, file.size() - folder.size() - 5);  // without "/" and ".svg"
            add(fits(path, kOnlySorted) ? path.substr(path.rfind('/') + 1) : path, file);
        }
        // Only now, as it checks its names against the finished `files`.
        readOtherNames();
    }

    // The first file found keeps the name; a second one, even if only its ending differs, is
    // logged and left out.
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
            // "badge:fire:flame" is made, and needs no file.
            if (!files.contains(first) && first.find(':') == std::string::npos) Log::once(Log::Level::Error, "icons/same.txt: no picture " + first);
            // In a line "sword blade dagger" the last two lead to "sword". A name that stands in
            // several lines keeps the first.
            for (std::string other; names >> other;)
                if (!files.contains(other)) firsts.emplace(other, first);  // a drawing of its own holds
        }
    }
};

std::shared_ptr<const Index> index() {
    static std::mutex lock;
    static std::shared_ptr<const Index> read;
    const std::string now = folder();
    const std::lock_guard hold(lock);
    // Whoever still holds the old index keeps it alive through the shared pointer.
    if (!read || read->folder != now) read = std::make_shared<Index>(now);
    return read;
}

}  // namespace

std::string firstName(std::string_view picture) {
    const auto all = index();
    // One step only: the name found is not looked up again.
    const auto found = all->firsts.find(std::string(picture));
    return found == all->firsts.end() ? std::string(picture) : found->second;
}

std::string fileOf(std::string_view picture) {
    const auto all = index();
    const auto found = all->files.find(firstName(picture));
    return found == all->files.end() ? std::string() : found->second;
}

List<std::string> pictureNames() {
    List<std::string> names;
    for (const auto& [picture, file] : index()->files)
        if (!fits(picture, "figures/* signs/*")) names.add(picture);  // those are drawn within other pictures
    return names;
}

List<std::string> figureNames() {
    constexpr std::string_view kFolder = "figures/";
    List<std::string> names;
    for (const auto& [picture, file] : index()->files)
        if (picture.starts_with(kFolder)) names.add(picture.substr(kFolder.size()));
    return names;
}

Vec2 svgSize(std::string_view svg, const std::string& file) {
    const std::vector<float> box = numbers(attribute(svg.substr(0, svg.find('>', svg.find("<svg"))), "viewBox"));
    // Written as a negated "in range", so that a NaN is refused too.
    if (box.size() != 4 || !(box[2] >= 1 && box[3] >= 1 && box[2] <= 4096 && box[3] <= 4096)) throw Failure(file + ": no usable viewBox");
    return {box[2], box[3]};
}

List<std::string> textsIn(std::string_view subfolder) {
    std::vector<std::pair<bool, std::string>> sorted;
    std::error_code none;
    for (const fs::directory_entry& entry : fs::directory_iterator(fs::path(folder()) / subfolder, none))
        if (entry.path().extension() == ".txt") sorted.emplace_back(entry.path().stem() == "common", entry.path().string());
    // false sorts before true, so "common" comes after "zoo"; the rest go by path.
    std::sort(sorted.begin(), sorted.end());
    List<std::string> files;
    for (const auto& [last, file] : sorted) files.add(file);
    return files;
}

}  // namespace art
