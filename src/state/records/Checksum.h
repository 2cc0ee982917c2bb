/*
 * Walks a record's fields recursively and folds each value into one 64-bit sum, in which order
 * counts. Different records can, rarely, share a sum.
 */
#pragma once
#include "engine/data/Record.h"
#include <bit>

// A number that changes with anything in a record: many times quicker to get than its JSON.
struct Checksum {
    // From 0, mixing in a 0 would change nothing.
    uint64_t sum = 1;

    template <class T>
    void add(const T& value) {
        if constexpr (Record<T>) {
            T::fields(value, [&](const char*, const auto& field) { add(field); });
        } else if constexpr (record::IsOptional<T>::value) {
            mix(bool(value));
            if (value) add(*value);
        } else if constexpr (record::IsList<T>::value) {
            // The size keeps neighbouring lists apart: {1}, {2, 3} differs from {1, 2}, {3}.
            mix(value.size());
            for (const auto& entry : value) add(entry);
        } else if constexpr (record::IsDict<T>::value) {
            mix(value.size());
            for (const auto& [key, entry] : value) add(key), add(entry);
        } else if constexpr (std::floating_point<T>) {
            mix(std::bit_cast<uint64_t>(double(value)));
        } else if constexpr (std::integral<T> || std::is_enum_v<T>) {
            mix(uint64_t(value));
        } else if constexpr (std::is_same_v<T, std::string>) {
            // `std::hash` is only sure to repeat within one run, so sums must not be compared
            // across starts.
            mix(std::hash<std::string>()(value));
        } else {
            add(value.text());                         // LocalTime, Bytes
        }
    }

private:
    void mix(uint64_t value) {
        sum = (sum ^ value) * 0x9E3779B97F4A7C15u;
        // Multiplying carries changes upwards only; this brings them back down.
        sum ^= sum >> 32;
    }
};

template <class T>
uint64_t checksumOf(const T& value) {
    Checksum all;
    all.add(value);
    return all.sum;
}
