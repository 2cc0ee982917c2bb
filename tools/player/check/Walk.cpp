#include "player/check/Walk.h"
#include "core/widgets/Pickers.h"
#include "engine/base/Text.h"
#include "engine/ui/Pointer.h"
#include "player/LoggedErrors.h"
#include "player/check/Missing.h"
#include "player/check/ProjectFile.h"
#include "state/GameRuning.h"
#include <cstdio>

// walk KIND [ID ...]: tries each thing of a shipped list in the real game.

namespace {

Dict<std::string, Walk>& kinds() {
    static Dict<std::string, Walk> all;
    return all;
}

// What is wrong with that thing of the list; empty: nothing.
std::string attempt(const Walk& walk, const std::string& id) {
    Log::clear();                      // so that a message logged only once comes again for the next thing
    std::string fault;
    try {
        walk.tryOne(id);
    } catch (const std::exception& error) {
        fault = error.what();
    }
    if (const List<std::string> errors = loggedErrors(); !errors.empty()) fault = errors[0];  // what was thrown may only follow from it
    if (!fault.empty() && !game.fightCtrl) Player::run("home");  // closes what stayed open; a battle ends when the next begins
    Log::clear();
    return fault;
}

std::string walk(const List<std::string>& words) {
    const Walk* walk = kinds().find(words[0]);
    if (!walk) throw Failure("there is no walk " + words[0]);
    const Ids ids = words.count() > 1 ? text::split(words[1], ' ') : walk->all();
    std::set<std::string> bad;
    for (const char* player : walk->players) {
        Player::run(player);
        for (const std::string& id : ids)
            if (const std::string fault = attempt(*walk, id); !fault.empty() && bad.insert(id).second)
                std::fprintf(stderr, "walk %s %s  # %s\n", walk->kind, id.c_str(), fault.c_str());
    }
    if (!bad.empty()) throw Failure(std::to_string(bad.size()) + " of " + std::to_string(ids.count()) + " fail their walk: see above");
    return words[0] + ": " + std::to_string(ids.count()) + " good";
}

[[maybe_unused]] const bool known = (Player::add("walk KIND [ID ...]", 1, 2, walk), true);

}  // namespace

void lookOnTabs(Object& screen, float seconds, const std::function<bool()>& finds) {
    if (finds()) return;
    List<Ref<Button>> tabs;
    screen.eachBelow<TabBar>([&](TabBar& bar) {
        for (int i = 1; i < bar.names.count(); ++i) tabs.add(&bar.tab(i));
    }, false);
    for (const Ref<Button>& tab : tabs) {
        if (!tab || !Pointer::refusal(*tab).empty()) continue;
        tab->tap();
        Player::waitReal(seconds);
        if (finds()) return;
    }
}

void foundGuild() {
    // The tiles are for the founding, the copper for a donation.
    for (const char* step : {"home", "set infiWaPian 400", "set money 30000", "tap Canvas/HeroPanel/features/btn_guild", "real 2",
                             "tap Canvas/uiPre/UI_GuildInitial/panel/tabs/tab2",
                             "type Canvas/uiPre/UI_GuildInitial/panel/create/form/input_guildName 循光盟",
                             "tap Canvas/uiPre/UI_GuildInitial/panel/create/btn_createGuild", "real 2"}) Player::run(step);
}

const List<Source>& sources() {
    static const List<Source> all = Source::readAll(projectFile("src"));
    return all;
}

Ids allScreens() {
    Ids names;
    for (const auto& [name, place] : screensOf(sources())) names.add(name);
    return names;
}

Walks::Walks(std::initializer_list<Walk> walks) {
    for (const Walk& one : walks) kinds().set(one.kind, one);
}
