// tables [FOLDER] [WORD]: what the tables break and which rows they lack. With a word, only the lines that hold it.
// The folder is a project's assets/tables: its code and templates are read, too.
#include "config/SD.h"
#include "tables/Check.h"
#include "tables/Figures.h"
#include "tables/MissingRows.h"
#include <cstdio>

int main(int count, char** arguments) try {
    const std::string folder = count > 1 ? arguments[1] : "assets/tables";
    const std::string word = count > 2 ? arguments[2] : "";
    const auto tell = [&](const char* title, const List<std::string>& lines) {
        int told = 0;
        for (const std::string& line : lines)
            if (line.find(word) != std::string::npos) std::printf("%s%s\n", told++ ? "  " : title, line.c_str());
    };
    SD::load(folder);
    const TableFaults faults = checkTables();
    const List<std::string> unknown = unknownColumns(folder), written = writtenFigures(folder), differing = differingFigures(folder + "/../..");
    tell("Unknown columns:\n  ", unknown);
    tell("Broken rules:\n  ", faults.broken);
    tell("Figures to take from a value:\n  ", written);
    tell("Figures that differ from the rule's:\n  ", differing);
    List<std::string> missing;
    for (const auto& [thing, place] : missingRows(Source::readAll(folder + "/../../src"))) missing.add(thing + ", named in " + place);
    tell("Missing rows:\n  ", missing);
    return !unknown.empty() || !written.empty() || !differing.empty() || !faults.broken.empty() || !missing.empty();
} catch (const std::exception& error) {
    std::printf("The tables can't be checked: %s\n", error.what());
    return 2;
}
