#pragma once
#include "engine/base/Containers.h"
#include <functional>

// The table store. Each table is declared beside its record: #include "config/Items.h" gives `Item` and
// `SD::Item_Dic`. Rows stand in the order of their file, and readers that search take the first that fits.
namespace SD {

extern bool loadIsOk;  // every table and every derived field is there

// Reads all tables in one go. What is wrong throws, with table, row and column; the tables read before it are filled,
// the others as they were, and loadIsOk stays false.
void load(const std::string& folder);
void load(const std::function<std::string(const std::string& table)>& textOf);

extern List<std::string> tx_quality_name;  // templates of drops by quality; nothing reads it so far
void InitConfig();                         // adds all six to it, at the start of each battle

}  // namespace SD
