#pragma once
#include "engine/base/Containers.h"
#include <tuple>

// What a player can have or reach: a row of a table, such as {"item", 7} or {"pet", 4}.
struct Thing {
    std::string kind;
    int id = 0;
    int count = 0;                     // 0: the way doesn't tell
    bool operator==(const Thing& other) const { return kind == other.kind && id == other.id; }
    auto operator<=>(const Thing& other) const { return std::tie(kind, id) <=> std::tie(other.kind, other.id); }
};

// One way by which things change hands: who has all that it needs can get what it gives.
struct Way {
    std::string place;                 // as an item's tip names it; empty: no tip may
    std::string origin;                // the row or file, for whoever mends it
    List<Thing> needs, gives;
};

List<Way> allWays();                   // of the loaded tables, the story boards, the server and the code
// "TABLE COLUMN" for each column that names items (tables/Forms.h) while Ways.cpp doesn't tell whether it gives or takes them.
List<std::string> columnsWithoutWay();
