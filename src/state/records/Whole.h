#pragma once
#include "state/records/Shared.h"

template <class T> constexpr bool isShared = false;
template <class T> constexpr bool isShared<Shared<T>> = true;

// Throws when a list or map of records has a hole: every screen would stumble over it.
template <class T>
void checkWhole(const T& value) {
    const auto checkEntry = []<class Entry>(const Entry& entry) {
        if constexpr (isShared<Entry>)
            if (!entry) throw Failure("a record is missing");
        checkWhole(entry);
    };
    if constexpr (Record<T>) {
        T::fields(value, [](const char* name, const auto& field) {
            try { checkWhole(field); } catch (const Failure&) { record::failedAt(name); }
        });
    } else if constexpr (record::IsOptional<T>::value) {
        if (value) checkWhole(*value);
    } else if constexpr (record::IsList<T>::value) {
        for (const auto& entry : value) checkEntry(entry);
    } else if constexpr (record::IsDict<T>::value) {
        for (const auto& [key, entry] : value) checkEntry(entry);
    }
}

// A record out of its file, or none.
template <class T>
std::optional<T> wholeFromJson(std::string_view json, std::string_view where) {
    std::optional<T> value = fromJson<std::optional<T>>(json, where);
    if (value) checkWhole(*value);
    return value;
}
