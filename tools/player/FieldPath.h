#pragma once
#include "engine/data/Record.h"

// Fields of records by their path: "tili", "dicHeroMingZuo.3", "zongMenData.acceptTasks.0".
namespace fieldpath {

// Calls `visit` with the field the path leads to; throws when it leads nowhere. `make`: missing map entries and optional records
// on the way are made.
template <class T, class Visit>
void follow(T& value, std::string_view path, bool make, Visit&& visit) {
    using Plain = std::remove_const_t<T>;
    if (path.empty()) return visit(value);
    const size_t dot = path.find('.');
    const std::string_view step = path.substr(0, dot), rest = dot == path.npos ? std::string_view{} : path.substr(dot + 1);
    if constexpr (Record<Plain>) {
        bool found = false;
        Plain::fields(value, [&](const char* name, auto& field) {
            if (found || step != name) return;
            found = true;
            follow(field, rest, make, visit);
        });
        if (found) return;
    } else if constexpr (record::IsOptional<Plain>::value) {
        if (!value && make) return follow(value.emplace(), path, make, visit);
        if (value) return follow(*value, path, make, visit);
    } else if constexpr (record::IsList<Plain>::value) {
        return follow(value[record::keyNumber(step)], rest, make, visit);
    } else if constexpr (record::IsDict<Plain>::value) {
        using Key = typename Plain::key_type;
        Key key;
        if constexpr (std::is_convertible_v<std::string, Key>) key = Key(step);
        else key = Key(record::keyNumber(step));
        return follow(make ? value[key] : value.at(key), rest, make, visit);
    }
    throw Failure("there is no field " + std::string(step));
}

// A text as it is, any other field as JSON.
template <class T>
std::string read(T& value, std::string_view path) {
    std::string out;
    follow(value, path, false, [&](const auto& field) {
        if constexpr (std::is_convertible_v<decltype(field), std::string_view>) out = field;
        else out = toJson(field);
    });
    return out;
}

// `text` is what read() would return.
template <class T>
void write(T& value, std::string_view path, std::string_view text) {
    follow(value, path, true, [&](auto& field) {
        using Field = std::remove_reference_t<decltype(field)>;
        if constexpr (std::is_same_v<Field, std::string>) field = text;
        else field = fromJson<Field>(text, path);
    });
}

}  // namespace fieldpath
