/*
 * Keeps a list of known gaps, one per line with an optional remark after '#', and filters the
 * log's errors by it. Nothing is cached: each call reads the file again, so things() sees what an
 * earlier strike() has written.
 */
#include "play/check/Waiting.h"
#include "core/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include <fstream>

namespace waiting {

std::string projectFile(std::string_view path) { return Bundle::assets + "/../" + std::string(path); }

static std::string file() { return projectFile("tests/waiting.txt"); }
static std::string thingOf(const std::string& line) { return std::string(text::trimmed(line.substr(0, line.find('#')))); }

static List<std::string> lines() {
    List<std::string> all;
    std::ifstream in(file());
    for (std::string line; std::getline(in, line);) all.add(line);
    return all;
}

std::set<std::string> things() {
    std::set<std::string> all;
    for (const std::string& line : lines()) all.insert(thingOf(line));
    all.erase("");
    return all;
}

void strike(const std::set<std::string>& done) {
    // Read to the end before the ofstream opens, as opening empties the file. Kept lines go back
    // unchanged, remarks included.
    const List<std::string> before = lines();
    std::ofstream out(file());
    for (const std::string& line : before)
        if (!done.contains(thingOf(line))) out << line << '\n';
}

List<std::string> otherErrors() {
    constexpr std::string_view kMissing = "there is no ";
    if (Log::errors() == 0) return {};
    const std::set<std::string> known = things();
    List<std::string> errors;
    Log::each([&](const Log::Line& line) {
        // "there is no screen shopPanel" leaves "screen shopPanel", which must equal a listed
        // thing to the letter.
        const bool waits = line.text.starts_with(kMissing) && known.contains(line.text.substr(kMissing.size()));
        if (line.level == Log::Level::Error && !waits) errors.add(line.text);
    });
    return errors;
}

}  // namespace waiting
