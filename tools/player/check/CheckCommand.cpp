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

// check [clean]: holds the game's content against what names it.

namespace {

using Lines = List<std::string>;

struct Findings {
    Lines faults;                      // in templates, boards, goods, words and looks, and what is registered twice
    Named missing;
};

std::string argumentOf(const Source& file, int call) {
    std::string words;
    for (int at = call + 2; at < file[call + 1].partner; ++at) words += file[at].text + " ";
    return words;
}

// A full bag takes no more herbs: what came is told by `provideRewards`, and a receipt that shows the promise instead lies.
void checkReceipts(const List<Source>& sources, Lines& faults) {
    const List<Spot> receipts = findInAll(sources, "showGetItem(");
    for (const auto& [file, given] : findInAll(sources, "provideRewards("))
        for (const Source::Function& function : file.functions) {
            if (given < function.body.from || given >= function.body.to || file.is(given - 1, "(") || file.is(given - 1, "=")) continue;
            for (const auto& [other, shown] : receipts)
                if (&other == &file && shown >= function.body.from && shown < function.body.to && argumentOf(file, shown) == argumentOf(file, given))
                    faults.add(file.place(shown) + " shows goods that a full bag may have refused: show what provideRewards tells");
        }
}

Findings examine() {
    const List<Source> sources = Source::readAll(projectFile("src"));
    Findings found;
    const AllBundles bundles;
    for (const std::string& file : bundles.strays) found.faults.add("templates/" + file + " lies in no bundle of config/C.h");
    for (const std::string& fault : Templates::check()) found.faults.add(fault);
    Log::each([&](const Log::Line& line) {
        if (line.level == Log::Level::Error && line.text.ends_with(" twice")) found.faults.add(line.text);
    });
    for (const auto& [id, map] : Model::mapConfigDic)
        for (const std::string& fault : faultsOf(BoardScript::loadFromAB_Dialog(id), map)) found.faults.add(fault);
    for (const std::string& fault : faultsOfWorldMap()) found.faults.add(fault);
    checkReceipts(sources, found.faults);
    for (const std::string& fault : faultsOfGoods()) found.faults.add(fault);
    for (const std::string& fault : faultsOfTrades()) found.faults.add(fault);
    for (const std::string& fault : faultsOfWords(sources)) found.faults.add(fault);
    for (const std::string& fault : faultsOfLooks()) found.faults.add(fault);
    found.missing = missingThings(sources);
    for (const std::string& fault : faultsOfStores(sources)) found.faults.add(fault);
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
