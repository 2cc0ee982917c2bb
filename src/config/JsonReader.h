#pragma once
#include "engine/data/Record.h"

// Tables are arrays of rows. Rows keep the order of the text; a key that stands there twice throws.
namespace JsonReader {

// Reads the rows whose key `keeps` says yes to.
template <class Row, class Key, class Keeps>
Dict<int, Row> read(std::string_view json, std::string_view where, Key keyOf, Keeps keeps) {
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

// By "id", or "lv" in rows without one. Rows with a key of 0 or less are left out.
template <class Row>
Dict<int, Row> ReadJson(std::string_view fileName, std::string_view JsonText) {
    const auto key = [](const Row& row) {
        if constexpr (requires { row.id; }) return row.id;
        else if constexpr (requires { row.Id; }) return row.Id;
        else return row.lv;
    };
    return read<Row>(JsonText, fileName, key, [](int id) { return id > 0; });
}

// The cave's tables: by "Id" or "id", and only 0 is left out.
template <class Row>
Dict<int, Row> ReadCaveJson(std::string_view fileName, std::string_view JsonText) {
    const auto key = [](const Row& row) {
        if constexpr (requires { row.Id; }) return row.Id;
        else return row.id;
    };
    return read<Row>(JsonText, fileName, key, [](int id) { return id != 0; });
}

}  // namespace JsonReader
