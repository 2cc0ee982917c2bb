#include "play/check/Words.h"
#include "engine/base/Text.h"
#include "play/check/ProjectFile.h"
#include <filesystem>
#include <fstream>

namespace {

struct Replaced {
    std::string word, by;
};

// The rows of the page's tables: | names | words that never stand for them | ...
List<Replaced> glossary() {
    List<Replaced> words;
    std::ifstream page(projectFile("docs/words.md"));
    if (!page) throw Failure("there is no glossary");
    for (std::string line; std::getline(page, line);)
        if (const List<std::string> cells = text::split(line, '|'); cells.count() > 4 && cells[2] != " Never " && cells[2][0] == ' ')
            for (const std::string& word : text::split(cells[2], ' '))
                if (!word.empty()) words.add({word, cells[1]});
    return words;
}

}  // namespace

List<std::string> faultsOfWords() {
    const List<Replaced> words = glossary();
    List<std::string> faults;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Bundle::assets)) {
        if (file.path().extension() != ".json" && file.path().extension() != ".txt") continue;
        std::ifstream in(file.path());
        int number = 0;
        for (std::string line; std::getline(in, line);) {
            ++number;
            for (const Replaced& one : words)
                if (line.find(one.word) != std::string::npos)
                    faults.add(file.path().filename().string() + ":" + std::to_string(number) + " says " + one.word + ", which is called" + one.by + "everywhere else");
        }
    }
    return faults;
}
