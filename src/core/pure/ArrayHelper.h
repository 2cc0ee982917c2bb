#pragma once
#include "engine/base/Containers.h"
#include <optional>

// Queries over lists; `key` and `test` take an element.
namespace ArrayHelper {

// Sorts the list itself. Each key is worked out once; equal ones keep their order.
template <class T, class Key, class Before>
List<T>& orderedBy(List<T>& array, Key key, Before before) {
    struct Keyed {
        decltype(key(array[0])) key;
        size_t place;
    };
    std::vector<Keyed> order;
    order.reserve(array.size());
    for (const T& element : array) order.push_back({key(element), order.size()});
    std::sort(order.begin(), order.end(), [&](const Keyed& a, const Keyed& b) {
        return before(a.key, b.key) || (!before(b.key, a.key) && a.place < b.place);
    });
    List<T> ordered;
    ordered.reserve(array.size());
    for (const Keyed& one : order) ordered.push_back(std::move(array[std::ptrdiff_t(one.place)]));
    array = std::move(ordered);
    return array;
}
template <class T, class Key>
List<T>& OrderBy(List<T>& array, Key key) { return orderedBy(array, key, std::less<>()); }
template <class T, class Key>
List<T>& OrderByDescending(List<T>& array, Key key) { return orderedBy(array, key, std::greater<>()); }

// The first element with the largest or smallest key; an empty list throws.
template <class T, class Key>
const T& Max(const List<T>& array, Key key) {
    const T* best = &array[0];
    for (const T& element : array)
        if (key(element) > key(*best)) best = &element;
    return *best;
}
template <class T, class Key>
const T& Min(const List<T>& array, Key key) {
    const T* best = &array[0];
    for (const T& element : array)
        if (key(element) < key(*best)) best = &element;
    return *best;
}

template <class T, class Test>
const T* Find(const List<T>& array, Test test) {  // the first match, or none
    const auto at = std::find_if(array.begin(), array.end(), test);
    return at == array.end() ? nullptr : &*at;
}
template <class T, class Test>
std::optional<int> FindIndex(const List<T>& array, Test test) {  // of the last match
    for (int i = array.count(); i-- > 0;)
        if (test(array[i])) return i;
    return {};
}
template <class T, class Test>
List<T> FindAll(const List<T>& array, Test test) {
    List<T> all;
    for (const T& element : array)
        if (test(element)) all.add(element);
    return all;
}
template <class T, class Key>
auto Select(const List<T>& array, Key key) {  // the keys in order
    List<std::decay_t<decltype(key(array[0]))>> all;
    for (const T& element : array) all.add(key(element));
    return all;
}

}  // namespace ArrayHelper
