/*
 * Looks through the game's texts for doubled punctuation, for words that the glossary has
 * replaced, and for stories and item texts that are put together wrongly. The glossary is loaded
 * first and throws if it can't be opened. Then come the texts built from the tables, and last the
 * .json and .txt files under the assets, line by line. All findings go into one list, which is
 * empty if there is nothing to tell.
 */
#include "play/check/Words.h"
#include "config/Items.h"
#include "config/Story.h"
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
    // A row "| sect | clan guild |" gives two entries, "clan" and "guild", both with " sect " as
    // the name to use. That name keeps its spaces, since faultsOfWords() sets it between two words
    // without adding any. The heading is skipped by its " Never ", the dashes below it by their
    // missing space.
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
    // Stops are tried in both orders and with themselves, and a call before or after a stop
    // counts, too. Two calls in a row, as in "？！", are let through.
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

// What the game puts together about an item: its text, and the effect that the text may promise.
void judgeBuiltTexts(List<std::string>& faults) {
    for (const auto& [id, item] : SD::Item_Dic) {
        const std::string words = wordsOf(item, "");
        if (doublesPunctuation(words)) faults.add(item.name + " doubles its punctuation: " + words);
        if (words == item.desc && words.find("便有效用") != words.npos) faults.add(item.name + " promises an effect and doesn't tell it");
    }
}

// In a disciple's story she would speak of herself: words about her by name, or around what she says.
void judgeNarration(List<std::string>& faults) {
    for (const auto* table : {&SD::story_dic, &SD::QLstory_dic})
        for (const auto& [id, step] : *table) {
            if (!step.lefthero.empty() || !step.righthero.empty()) continue;
            // A text that is one whole quote has its opening mark at byte 0 and its closing mark
            // ending at size(), so nothing is around it. The marks take several bytes in UTF-8,
            // hence the size of the closing one is added.
            const size_t said = step.desc.find("“"), end = step.desc.rfind("”");
            const bool about = step.desc.find("%t") != step.desc.npos;
            const bool around = said != step.desc.npos && (said > 0 || end + std::string_view("”").size() < step.desc.size());
            if (about || around) faults.add("story " + std::to_string(id) + " tells of the disciple under her name: its righthero is to be " + std::string(kNarration));
        }
}

}  // namespace

List<std::string> faultsOfWords() {
    const List<Replaced> words = glossary();
    List<std::string> faults;
    judgeBuiltTexts(faults);
    judgeNarration(faults);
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
