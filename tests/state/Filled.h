/*
 * Fills a record by dispatching on the type of each field at compile time, with containers and
 * optionals going one level deeper, while a single running number keeps the values apart so that a
 * lost or swapped field shows.
 */
#pragma once
#include "state/records/LocalTime.h"
#include "state/records/Shared.h"

// Gives every field that a record lists a value of its own, all the way down; lists and maps get `entries` entries.
struct Filler {
    int entries = 2;
    int next = 1;

    int entriesAt(int depth) const { return depth < 6 ? entries : 0; }  // records that hold their own kind end somewhere

    template <class T>
    void fill(T& value, int depth = 0) {
        if constexpr (Record<T>) {
            T::fields(value, [&](const char*, auto& field) { fill(field, depth); });
        } else if constexpr (record::IsOptional<T>::value) {
            fill(value.emplace(), depth + 1);
        } else if constexpr (record::IsList<T>::value) {
            value.clear();
            for (int i = 0; i < entriesAt(depth); ++i) value.push_back(filled<typename T::value_type>(depth + 1));
        } else if constexpr (record::IsDict<T>::value) {
            value.clear();
            for (int i = 0; i < entriesAt(depth); ++i) {
                // The right side of the assignment is evaluated first, so the entry's value takes
                // its numbers before its key does.
                if constexpr (std::is_same_v<typename T::key_type, std::string>) value["键" + std::to_string(next++)] = filled<typename T::mapped_type>(depth + 1);
                else value[typename T::key_type(next++)] = filled<typename T::mapped_type>(depth + 1);
            }
        } else if constexpr (std::is_same_v<T, LocalTime>) {
            ++next;
            // Steps of a day less 750 ms vary both date and milliseconds; the offset runs from -8
            // to +11 hours, in minutes.
            value = LocalTime(DateTime{1'700'000'000'000 + next * 86'399'250LL}, 60 * (next % 20 - 8));
        } else if constexpr (std::is_same_v<T, Bytes>) {
            for (int i = 0; i < 24; ++i) value.push_back(uint8_t(next++));
        } else if constexpr (std::is_same_v<T, bool>) {
            value = !value;
        } else if constexpr (std::is_enum_v<T>) {
            // Gives 1 or 2, never the zero of a fresh value.
            value = T(1 + next++ % 2);
        } else if constexpr (std::is_floating_point_v<T>) {
            // A third has no exact binary form, so rounding in a text format would show.
            value = T(next++) + T(1) / 3;
        } else if constexpr (std::is_integral_v<T>) {
            value = T(next++);
        } else {
            // The quote and the line break need escaping in JSON.
            value = "字\"\n" + std::to_string(next++);
        }
    }
    template <class T>
    T filled(int depth = 0) {
        T value{};
        fill(value, depth);
        return value;
    }
};
