#include "engine/base/Log.h"
#include "engine/object/Templates.h"
#include "player/Player.h"
#include "player/check/AllBundles.h"
#include "player/check/Goods.h"
#include "player/check/Looks.h"
#include "player/check/Missing.h"
#include "player/check/ProjectFile.h"
#include "player/check/ScriptCheck.h"
#include "player/check/Stores.h"
#include "player/check/Trades.h"
#include "player/check/Words.h"
#include "player/check/WorldCheck.h"
#include "state/GameRuning.h"
#include <cstdio>

// check: tells what is wrong with the game's content, a line each. With "clean" any such line is a failure.

namespace {

using Lines = List<std::string>;

struct Findings {
    Lines faults;
    Named missing;                     // what is named and not there, each with a place that names it
};

// The tokens between the brackets of a call; call: the token of its name.
std::string argumentOf(const Source& file, int call) {
    std::string words;
    for (int at = call + 2; at < file[call + 1].partner; ++at) words += file[at].text + " ";
    return words;
}

// A full bag takes no more herbs, and `provideRewards` returns what came. A function that drops this answer and shows the promised
// goods in a receipt tells the player of goods that he hasn't got.
void checkReceipts(const List<Source>& sources, Lines& faults) {
    const List<Spot> receipts = findInAll(sources, "showGetItem(");
    for (const auto& [file, given] : findInAll(sources, "provideRewards("))
        for (const Source::Function& function : file.functions) {
            const bool isAnswerUsed = file.is(given - 1, "(") || file.is(given - 1, "=");
            if (given < function.body.from || given >= function.body.to || isAnswerUsed) continue;
            for (const auto& [other, shown] : receipts)
                if (&other == &file && shown >= function.body.from && shown < function.body.to && argumentOf(file, shown) == argumentOf(file, given))
                    faults.add(file.place(shown) + " shows goods that a full bag may have refused: show what provideRewards tells");
        }
}

Findings examine() {
    const List<Source> sources = Source::readAll(projectFile("src"));
    Findings found;
    const auto add = [&](const Lines& faults) { for (const std::string& fault : faults) found.faults.add(fault); };
    const AllBundles bundles;
    for (const std::string& file : bundles.strays) found.faults.add("templates/" + file + " lies in no bundle of config/C.h");
    add(Templates::check());
    Log::each([&](const Log::Line& line) {             // what was registered twice
        if (line.level == Log::Level::Error && line.text.ends_with(" twice")) found.faults.add(line.text);
    });
    for (const auto& [id, map] : Model::mapConfigDic) add(faultsOf(BoardScript::loadFromAB_Dialog(id), map));
    add(faultsOfWorldMap());
    checkReceipts(sources, found.faults);
    add(faultsOfGoods());
    add(faultsOfTrades());
    add(faultsOfWords(sources));
    add(faultsOfLooks());
    found.missing = missingThings(sources);
    add(faultsOfStores(sources));      // last: it begins a new player
    return found;
}

std::string check(const List<std::string>& words) {
    if (game.lv < 1) Player::run("new");
    if (!words.empty() && words[0] != "clean") throw Failure("usage: check [clean]");
    auto [lines, missing] = examine();
    for (const auto& [thing, place] : missing) lines.add("there is no " + thing + "  # " + place);

    std::string told;
    for (const std::string& line : lines) told += (told.empty() ? "" : "\n") + line;
    if (words.empty() || lines.empty()) return told;
    std::fprintf(stderr, "%s\n", told.c_str());
    throw Failure("the content has the " + std::to_string(lines.count()) + " faults above");
}

[[maybe_unused]] const bool known = (Player::add("check [clean]", 0, 1, check), true);

}  // namespace
