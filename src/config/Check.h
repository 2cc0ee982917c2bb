#pragma once
#include "engine/base/Containers.h"

// What the loaded tables break.
struct TableFaults {
    List<std::string> broken;   // rules that a row breaks
    List<std::string> missing;  // rows that another row or the code names but that are not there
};
TableFaults checkTables();

// Members of the files that are no columns, as a slip of the pen leaves them.
List<std::string> unknownColumns(const std::string& folder);
