#pragma once
#include "engine/data/Record.h"

// Tables are arrays of rows. Rows keep the order of the text; a key that stands there twice throws.
namespace JsonReader {

// "id", in some of the cave's rows "Id"; "lv" in rows with neither.
template <class Row>
int keyOf(const Row& row) {
    if constexpr (requires { row.id; }) return row.id;
    else if constexpr (requires { row.Id; }) return row.Id;
    else return row.lv;
}

// Reads the rows whose key `keeps` says yes to.
template <class Row, class Keeps>
Dict<int, Row> read(std::string_view json, std::string_view where, Keeps keeps) {
    const JsonText text = JsonText::parse(json, where);
    Dict<int, Row> rows;
    const int count = text.root().count();
    for (int i = 0; i < count; ++i) {
        Row row;
        try {
            record::read(text.root()[i], row);
        } catch (const Failure&) {
            record::failedIn(std::string(where) + " row " + std::to_string(i + 1));
        }
        const int key = keyOf(row);
        if (!keeps(key)) continue;
        if (rows.has(key)) throw Failure(std::string(where) + ": id " + std::to_string(key) + " stands there twice");
        rows.set(key, std::move(row));
    }
    return rows;
}

// Rows with a key of 0 or less are left out; in the cave's tables only those with 0.
template <class Row>
Dict<int, Row> ReadJson(std::string_view fileName, std::string_view JsonText) {
    return read<Row>(JsonText, fileName, [](int id) { return id > 0; });
}
template <class Row>
Dict<int, Row> ReadCaveJson(std::string_view fileName, std::string_view JsonText) {
    return read<Row>(JsonText, fileName, [](int id) { return id != 0; });
}

}  // namespace JsonReader
