#pragma once
#include "config/JsonReader.h"
#include <functional>

// A table without the type of its rows: the loader and the content check walk all tables alike. Only the sources of
// config/ and the checks include this.
struct Table {
    using Visit = std::function<void(int id, std::string_view column, const std::string& value)>;
    using Change = std::function<void(int id, std::string_view column, std::string& text)>;

    std::string name;                                        // of the file, without ".json"
    std::function<void(std::string_view json)> read;         // parses the file; new rows take the place of the old
    std::function<void()> derive;                            // works out the fields that are no columns
    std::function<bool(int id)> has;
    std::function<int()> count;
    std::function<void(const Visit&)> visit;                 // every value of every row
    std::function<void(const Change&)> change;               // every text of every row
    std::function<std::string(int id, std::string_view column)> valueOf;
    List<std::string> columns;
};

inline const std::string& valueText(const std::string& value) { return value; }
inline std::string valueText(int value) { return std::to_string(value); }
std::string valueText(double value);

// The table of the file `name`, whose rows are kept in `rows`; `derive` is run on every row once all tables are read.
template <class Row>
Table table(const char* name, Dict<int, Row>& rows, void (Row::*derive)() = nullptr) {
    Table made;
    made.name = name;
    made.read = [&rows, name](std::string_view json) { rows = JsonReader::ReadJson<Row>(name, json); };
    made.derive = [&rows, name, derive] {
        if (!derive) return;
        for (auto [id, row] : rows) {
            try {
                (row.*derive)();
            } catch (const Failure&) {
                record::failedIn(std::string(name) + " " + std::to_string(id));
            }
        }
    };
    made.has = [&rows](int id) { return rows.has(id); };
    made.count = [&rows] { return rows.count(); };
    made.visit = [&rows](const Table::Visit& visit) {
        for (const auto& [id, row] : rows)
            Row::fields(row, [&](const char* column, const auto& value) { visit(id, column, valueText(value)); });
    };
    made.change = [&rows](const Table::Change& change) {
        for (auto [id, row] : rows)
            Row::fields(row, [&](const char* column, auto& value) {
                if constexpr (std::is_same_v<decltype(value), std::string&>) change(id, column, value);
            });
    };
    made.valueOf = [&rows](int id, std::string_view wanted) {
        std::string found;
        Row::fields(rows.at(id), [&](const char* column, const auto& value) {
            if (column == wanted) found = valueText(value);
        });
        return found;
    };
    Row row;
    Row::fields(row, [&](const char* column, auto&) { made.columns.add(column); });
    return made;
}

// Parses a packed column; what is wrong with it is told with the column's name.
template <class Parse>
auto parsed(const char* column, std::string_view text, Parse parse) {
    try {
        return parse(text);
    } catch (const Failure&) {
        record::failedAt(column);
    }
}

// Each is in the source named like it: bossesTables() in Bosses.cpp.
List<Table> bossesTables();
List<Table> caveTables();
List<Table> dailyTables();
List<Table> equipmentTables();
List<Table> guildTables();
List<Table> heroesTables();
List<Table> itemsTables();
List<Table> modesTables();
List<Table> npcTables();
List<Table> perksTables();
List<Table> sectTables();
List<Table> skillsTables();
List<Table> spiritsTables();
List<Table> stagesTables();
List<Table> storyTables();
List<Table> talismanTables();

const List<Table>& allTables();  // in the order in which they are read
