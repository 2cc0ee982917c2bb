/*
 * Gathers the faults of the game's content as lines of text and registers the command that reports
 * them. examine() collects two kinds, plain faults and missing things by name; check() passes on
 * the first in full, but drops missing things that the waiting list owns up to, unless told `all`.
 * The report is returned as text, except that `clean` turns a report that isn't empty into a
 * Failure.
 */
#include "engine/base/Log.h"
#include "engine/object/Templates.h"
#include "play/Player.h"
#include "play/check/AllBundles.h"
#include "play/check/Goods.h"
#include "play/check/Missing.h"
#include "play/check/Waiting.h"
#include "state/GameRuning.h"
#include "story/board/ScriptCheck.h"
#include <cstdio>

// check [clean|all|strike]: holds the game's content against what names it, and against tests/waiting.txt.

namespace {

using Lines = List<std::string>;

struct Findings {
    Lines faults;                      // in templates, boards and goods, and what is registered twice
    Named missing;
};

Findings examine() {
    const List<Source> sources = Source::readAll(waiting::projectFile("src"));
    Findings found;
    const AllBundles bundles;
    for (const std::string& file : bundles.strays) found.faults.add("templates/" + file + " lies in no bundle of config/C.h");
    for (const std::string& fault : Templates::check()) found.faults.add(fault);
    // What is registered twice is known from the log alone, so this hangs on the wording: an error
    // counts only if its text ends in " twice".
    Log::each([&](const Log::Line& line) {
        if (line.level == Log::Level::Error && line.text.ends_with(" twice")) found.faults.add(line.text);
    });
    for (const auto& [id, map] : Model::mapConfigDic)
        for (const std::string& fault : faultsOf(BoardScript::loadFromAB_Dialog(id), map)) found.faults.add(fault);
    found.missing = missingThings(sources);
    return found;
}

std::string check(const List<std::string>& words) {
    if (game.lv < 1) Player::run("new");
    const std::string how = words.empty() ? "" : words[0];
    if (!words.empty() && how != "clean" && how != "all" && how != "strike") throw Failure("usage: check [clean|all|strike]");
    auto [lines, missing] = examine();
    const std::set<std::string> listed = waiting::things();
    for (const auto& [thing, place] : missing)
        if (how == "all" || !listed.contains(thing)) lines.add("there is no " + thing + "  # " + place);

    std::set<std::string> done;
    // A listed thing is done once examine() no longer misses it.
    for (const std::string& thing : listed)
        if (!missing.contains(thing) && !thing.starts_with("walk ")) done.insert(thing);  // the walks see to their own
    if (how == "strike") waiting::strike(done);
    for (const std::string& thing : done) lines.add((how == "strike" ? "struck: " : "no longer missing: ") + thing);

    std::string told;
    for (const std::string& line : lines) told += (told.empty() ? "" : "\n") + line;
    // Done things are lines too, so `clean` also fails on a list that has gone stale: one unlisted
    // lack and one done entry make 2 faults.
    if (how != "clean" || lines.empty()) return told;
    std::fprintf(stderr, "%s\n", told.c_str());
    throw Failure("the content has the " + std::to_string(lines.count()) + " faults above. Make what is missing, or list it in tests/waiting.txt; `check strike` takes out what is done");
}

[[maybe_unused]] const bool known = (Player::add("check [clean|all|strike]", 0, 1, check), true);

}  // namespace
