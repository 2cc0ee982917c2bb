#pragma once
#include "engine/ui/Controls.h"
#include "player/Player.h"
#include "tables/Source.h"
#include <set>

using Ids = List<std::string>;

// One kind of the command `walk`. A try throws or logs what is wrong.
struct Walk {
    const char* kind;
    Ids (*all)();
    void (*tryOne)(const std::string& id);
    List<const char*> players{"new"};  // each is tried with each of them
};

// A file of walks ends with its table, which makes itself known.
struct Walks {
    Walks(std::initializer_list<Walk> walks);
};

void foundGuild();                     // who belongs to one finds other screens behind its button

// The topmost button that leads out: of the screen, or of a dialog or talk that lies over it. A question that has none
// gets its first answer.
Button* wayOut();

// Looks at a screen as it has opened, then on each of its tabs so many seconds after the tap, until it has found something.
void lookOnTabs(Object& screen, float seconds, const std::function<bool()>& finds);

const List<Source>& sources();         // of the game
Ids allScreens();

template <class Numbers>
Ids idsOf(const Numbers& numbers) {
    Ids ids;
    for (const int number : std::set<int>(numbers.begin(), numbers.end())) ids.add(std::to_string(number));
    return ids;
}
inline int number(const std::string& id) { return toInt(Player::number(id)); }
