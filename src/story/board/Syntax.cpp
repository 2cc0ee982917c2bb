/*
 * Turns the packed strings of a board's script into small structs, without keeping any state.
 * split(), argumentOf() and whole() do the cutting, and the other parsers are built on them.
 * kindOf() tells which form an expression has, and so whether casesOf(), forkOf() or entriesOf()
 * fits it. Separators are the full-width colon, comma and question mark besides plain "|" and "#".
 */
#include "story/board/Syntax.h"
#include "engine/base/Text.h"

namespace syntax {

bool has(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// "a|b|" gives "a", "b" and "", and an empty text gives one empty part, so callers may read part 0
// unasked. at must not be empty, or the loop would not advance.
Words split(std::string_view text, std::string_view at) {
    Words parts;
    for (size_t end; (end = text.find(at)) != text.npos; text.remove_prefix(end + at.size())) parts.emplace_back(text.substr(0, end));
    parts.emplace_back(text);
    return parts;
}

std::string argumentOf(const std::string& piece) {
    constexpr std::string_view kColon = "：";
    return has(piece, kColon) ? piece.substr(piece.find(kColon) + kColon.size()) : piece;
}

int whole(const std::string& word) {
    const auto number = text::whole(word);
    // A number beyond int changes in the cast and is refused as well.
    if (!number || *number != int(*number)) throw Failure("\"" + word + "\" is no whole number");
    return int(*number);
}

Colour colourOf(const std::string& argument) {
    const Words parts = split(argument, "，");
    const auto share = [&](int i) { return float(text::number(parts[i]).value()) / 255; };
    return {share(0), share(1), share(2), share(3)};
}

static List<Pair> pairsIn(const Words& entries) {
    List<Pair> pairs;
    for (const std::string& entry : entries) pairs.add({split(entry, "：")[0], whole(argumentOf(entry))});
    return pairs;
}

// The empty list is caught here because split() would make one empty entry of it, which has no
// number.
List<Pair> pairsOf(const std::string& list) { return list.empty() ? List<Pair>{} : pairsIn(split(list, "，")); }

List<Pair> optionsOf(const std::string& choice) {
    Words parts = split(choice, "|");
    // The first part is the question: "Go?|Yes：12|No：13" leaves the pairs Yes 12 and No 13.
    parts.removeAt(0);
    if (parts.count() > 4) throw Failure("a choice has four options at most");
    return pairsIn(parts);
}

List<Case> casesOf(const std::string& expression) {
    List<Case> cases;
    for (const std::string& option : split(expression, "？")) {
        if (option.empty()) continue;
        const Words parts = split(option, "：");
        Case one{parts[0].empty() ? 0 : whole(parts[0]), {}};
        for (const std::string& need : split(parts[1], "，"))
            if (!need.empty()) one.needs.add(whole(need));
        cases.add(one);
    }
    return cases;
}

Jump kindOf(const std::string& expression) {
    if (expression.empty()) return Jump::End;
    int kind = int(Jump::Cases);       // the words stand in the order of Jump
    // The first word found anywhere wins, so "？" goes before all tests. A new word needs the same
    // place here as in Jump.
    for (const char* word : {"？", "battleInside", "battleOutside", "levelJudge", "skillJudge", "posJudge", "objJudge", "itemJudge"}) {
        if (has(expression, word)) return Jump(kind);
        ++kind;
    }
    for (size_t at = 0; at < expression.size();)           // a Chinese character makes it words to show, not the id of a line
        if (const char32_t letter = text::next(expression, at); letter >= 0x4E00 && letter <= 0x9FA5) return Jump::Text;
    return Jump::Line;
}

// A battle must name both ways; another test that fails without a second one leads nowhere.
Fork forkOf(const std::string& expression) {
    const Words parts = split(expression, "|");
    Fork fork{{}, whole(parts[1]), parts.count() > 2 || has(parts[0], "battle") ? whole(parts[2]) : 0};
    for (const std::string& value : split(argumentOf(parts[0]), "：")) fork.values.add(whole(value));
    return fork;
}

List<TestEntry> entriesOf(const std::string& expression) {
    // The kind is read while the test's name still stands in front. "posJudge：gate|30" and
    // "objJudge：30|gate" both give name gate and id 30.
    const int name = kindOf(expression) == Jump::posJudge ? 0 : 1;  // "box|id", but "id|object" and "id|item"
    List<TestEntry> entries;
    for (const std::string& entry : split(argumentOf(expression), "，")) {
        const Words parts = split(entry, "|");
        entries.add({parts[name], whole(parts[1 - name]), has(entry, "oneTime")});
    }
    return entries;
}

List<Command> commandsOf(const std::string& desc) {
    // In the order of Order. "OnceLimit" is no command, but a mark that getOutsideItem looks for.
    static const Words kWords = {"unlock", "getItem", "getOutsideItem", "health", "clearFog", "screenShake", "areaAvailable",
                                 "setHpConstantlyChange", "fogColor", "End"};
    const Words pieces = split(text::replaced(desc, "OnceLimit", ""), "#");
    List<Command> commands;
    // Piece 0 is the text before the first "#", so "Hi#health：-5" gives one command, health with
    // "-5". A word not in the list yields index 10, which is Order::Unknown.
    for (int i = 1; i < pieces.count(); ++i) {
        const auto word = std::ranges::find_if(kWords, [&](const std::string& known) { return pieces[i].starts_with(known); });
        if (!pieces[i].empty()) commands.add({Order(word - kWords.begin()), argumentOf(pieces[i])});
    }
    return commands;
}

}  // namespace syntax
