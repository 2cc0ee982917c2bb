#pragma once
#include "engine/base/Containers.h"

// What the loaded tables break.
struct TableFaults {
    List<std::string> broken;   // rules that a row breaks
    List<std::string> missing;  // rows that another row or the code names but that are not there
};
TableFaults checkTables();

// A row that a column names, as the column's form tells it.
struct Mention {
    std::string table, column, named;  // `named`: the table of that row
    int id = 0, namedId = 0;
    bool isNothing = false;            // its count, chance or weight is 0
};
List<Mention> allMentions();

// Members of the files that are no columns, as a slip of the pen leaves them.
List<std::string> unknownColumns(const std::string& folder);
