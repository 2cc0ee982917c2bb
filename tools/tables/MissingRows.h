#pragma once
#include "tables/Named.h"
#include <functional>

// Rows that the code or the loaded tables name and that are not there, and effects and attributes that no row gives:
// each with one place that names it.
Named missingRows(const List<Source>& sources);
Named weaponsOfRules(const List<Source>& sources);     // the divine weapons that some rule asks for

// Adds "KIND NAME" for each of the named that does not exist. Of ids, only whole numbers above 0 count.
void note(Named& missing, const std::string& kind, const Named& named, const std::function<bool(const std::string&)>& exists);
void noteIds(Named& missing, const std::string& kind, const Named& named, const std::function<bool(int)>& exists);

// The values in some columns of the tables, cut at any of the signs.
Named valuesIn(const std::function<bool(std::string_view table, std::string_view column)>& wanted, std::string_view signs);
