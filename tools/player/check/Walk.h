#pragma once
#include "engine/ui/Controls.h"
#include "player/Player.h"
#include "tables/Source.h"
#include <set>

using Ids = List<std::string>;

// One kind of the command `walk`: a list of things, each of which is tried in the game.
struct Walk {
    const char* kind;
    Ids (*all)();
    void (*tryOne)(const std::string& id);  // throws or logs what is wrong
    List<const char*> players{"new"};  // commands that make a player; each thing is tried with each player
};

// A file of walks ends with such a table, which adds them to the command.
struct Walks {
    Walks(std::initializer_list<Walk> walks);
};

void foundGuild();                     // makes the player a guild's leader: its button then leads to other screens

// The topmost button that leads out: of the screen, or of a dialog or talk that lies over it. A question that has none
// gets its first answer.
Button* wayOut();

// Asks `finds` about a screen as it has opened, then on each of its other tabs, `seconds` after the tap, until it says yes.
void lookOnTabs(Object& screen, float seconds, const std::function<bool()>& finds);

const List<Source>& sources();         // the game's code, read once
Ids allScreens();                      // that the code opens

template <class Numbers>               // in rising order, each once
Ids idsOf(const Numbers& numbers) {
    Ids ids;
    for (const int number : std::set<int>(numbers.begin(), numbers.end())) ids.add(std::to_string(number));
    return ids;
}
inline int number(const std::string& id) { return toInt(Player::number(id)); }
