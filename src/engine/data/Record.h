#pragma once
#include "engine/data/FieldList.h"
#include "engine/data/Json.h"
#include <concepts>
#include <optional>

// One field list for each record serves tables, saved files, the cloud, web calls and templates:
//
//     struct benMingData {
//         int equipOnlyid = 0;
//         FIELDS(equipOnlyid)
//     };
//
// Fields may be numbers, bool, text, enums, records, List, Dict (keys: whole numbers, enums or texts), whatever gives
// its text() and is made from it, and std::optional of any of them, which keeps null apart from empty. A member missing
// from a text leaves the field as it was made. A member of a wrong kind throws, naming the field.

template <class T>
concept Record = requires(T& t) { T::fields(t, [](const char*, auto&) {}); };

namespace record {

template <class T> struct IsOptional : std::false_type {};
template <class T> struct IsOptional<std::optional<T>> : std::true_type {};
template <class T> struct IsList : std::false_type {};
template <class T> struct IsList<List<T>> : std::true_type {};
template <class T> struct IsDict : std::false_type {};
template <class K, class V> struct IsDict<Dict<K, V>> : std::true_type {};

std::string keyText(int64_t key);
int64_t keyNumber(std::string_view text);             // keyText() back; throws when it is no whole number
[[noreturn]] void failedAt(std::string_view step);    // called in a catch: puts the field, entry or key before the error's text
[[noreturn]] void failedIn(std::string_view where);   // the same for the file's name

// While a Salvage lives, this thread takes what it can out of a text: what is of a wrong kind is left out, and a number may
// stand there as text. For saves, where one bad value must not cost the whole record.
struct Salvage {
    Salvage();
    ~Salvage();
    static bool on();
};
void leftOutAt(std::string_view step);                // failedAt, unless a Salvage lives
int64_t wholeIn(JsonNode node);                       // a number; while a Salvage lives, also one that stands there as text
double numberIn(JsonNode node);

template <class T>
void write(JsonWriter& out, const T& value) {
    if constexpr (Record<T>) {
        out.beginObject();
        T::fields(value, [&](const char* name, const auto& field) { out.field(name); write(out, field); });
        out.endObject();
    } else if constexpr (IsOptional<T>::value) {
        value ? write(out, *value) : out.null();
    } else if constexpr (IsList<T>::value) {
        out.beginArray();
        for (const auto& entry : value) write(out, entry);
        out.endArray();
    } else if constexpr (IsDict<T>::value) {
        out.beginObject();
        for (const auto& [key, entry] : value) {
            if constexpr (std::is_convertible_v<decltype(key), std::string_view>) out.key(key);
            else out.key(keyText(int64_t(key)));
            write(out, entry);
        }
        out.endObject();
    } else if constexpr (std::is_enum_v<T>) {
        out.value(int64_t(value));
    } else if constexpr (std::same_as<T, bool> || std::floating_point<T>) {
        out.value(value);
    } else if constexpr (std::integral<T>) {
        out.value(int64_t(value));
    } else if constexpr (std::constructible_from<std::string_view, const T&>) {
        out.value(std::string_view(value));
    } else {
        out.value(std::string_view(value.text()));
    }
}

template <class T>
void read(JsonNode node, T& value) {
    if constexpr (Record<T>) {
        T::fields(value, [&](const char* name, auto& field) {
            if (const JsonNode member = node.find(name)) {
                try { read(member, field); } catch (const Failure&) { leftOutAt(name); }
            }
        });
    } else if constexpr (IsOptional<T>::value) {
        if (node.isNull()) return value.reset();
        T some{};
        read(node, some.emplace());
        value = std::move(some);       // only now: what is left out stays as it was made
    } else if constexpr (IsList<T>::value) {
        value.clear();
        if (node.isNull()) return;
        value.reserve(size_t(node.count()));
        for (int i = 0; i < node.count(); ++i) {
            try {
                typename T::value_type entry{};
                read(node[i], entry);
                value.push_back(std::move(entry));
            } catch (const Failure&) { leftOutAt(keyText(i)); }
        }
    } else if constexpr (IsDict<T>::value) {
        value.clear();
        if (node.isNull()) return;
        node.members([&](std::string_view name, JsonNode member) {
            using Key = typename T::key_type;
            try {
                typename T::mapped_type entry{};
                read(member, entry);
                if constexpr (std::is_convertible_v<std::string, Key>) value.set(Key(name), std::move(entry));
                else value.set(Key(keyNumber(name)), std::move(entry));
            } catch (const Failure&) { leftOutAt(name); }
        });
    } else if constexpr (std::is_enum_v<T>) {
        value = T(wholeIn(node));
    } else if constexpr (std::same_as<T, bool>) {
        value = node.truth();
    } else if constexpr (std::floating_point<T>) {
        if (!node.isNull()) value = T(numberIn(node));  // numbers that were not finite are written as null
    } else if constexpr (std::integral<T>) {
        value = narrow<T>(wholeIn(node));
    } else if (node.isNull()) {
        value = {};
    } else {
        value = T(node.text());
    }
}

}  // namespace record

template <class T>
std::string toJson(const T& value) {
    JsonWriter out;
    record::write(out, value);
    return out.text();
}

// Throws a Failure that names the place ("where:line: ..." or "where: field.field: ...").
template <class T>
T fromJson(std::string_view text, std::string_view where) {
    const JsonText parsed = JsonText::parse(text, where);
    T value{};
    try { record::read(parsed.root(), value); } catch (const Failure&) { record::failedIn(where); }
    return value;
}
