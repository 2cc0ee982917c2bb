#include "play/check/Words.h"
#include "config/Items.h"
#include "core/widgets/ItemTips.h"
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

bool doublesPunctuation(std::string_view text) {
    constexpr std::string_view kStops[] = {"，", "。", "、", "；", "："}, kCalls[] = {"！", "？"};
    const auto either = [&](std::string_view first, std::string_view second) { return text.find(std::string(first) + std::string(second)) != text.npos; };
    for (const std::string_view stop : kStops) {
        for (const std::string_view other : kStops)
            if (either(stop, other)) return true;
        for (const std::string_view call : kCalls)
            if (either(stop, call) || either(call, stop)) return true;
    }
    return false;
}

// What the game puts together for the tip of an item, for those that tell an effect.
void judgeBuiltTexts(List<std::string>& faults) {
    for (const auto& [id, item] : SD::Item_Dic)
        if (const auto tell = effectsOfItems.find(item.type); tell != effectsOfItems.end())
            if (const std::string words = tell->second(item); doublesPunctuation(words)) faults.add(item.name + " doubles its punctuation: " + words);
}

}  // namespace

List<std::string> faultsOfWords() {
    const List<Replaced> words = glossary();
    List<std::string> faults;
    judgeBuiltTexts(faults);
    for (const auto& file : std::filesystem::recursive_directory_iterator(Bundle::assets)) {
        if (file.path().extension() != ".json" && file.path().extension() != ".txt") continue;
        std::ifstream in(file.path());
        int number = 0;
        for (std::string line; std::getline(in, line);) {
            ++number;
            if (doublesPunctuation(line)) faults.add(file.path().filename().string() + ":" + std::to_string(number) + " doubles its punctuation");
            for (const Replaced& one : words)
                if (line.find(one.word) != std::string::npos)
                    faults.add(file.path().filename().string() + ":" + std::to_string(number) + " says " + one.word + ", which is called" + one.by + "everywhere else");
        }
    }
    return faults;
}
