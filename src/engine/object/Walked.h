#pragma once
#include <algorithm>
#include <cstddef>
#include <vector>

// A list of pointers that may change while it is walked: removed entries are skipped, new ones wait for the next walk.
template <class T>
class Walked {
public:
    int count() const { return live; }
    T* at(int index) const {  // from 0; null when there is none
        if (index < 0 || index >= live) return nullptr;
        if (!holes) return items[size_t(index)];
        for (T* item : items)
            if (item && index-- == 0) return item;
        return nullptr;
    }
    int indexOf(const T* wanted) const {  // -1 when it isn't in the list
        int index = 0;
        for (T* item : items) {
            if (item == wanted) return index;
            if (item) ++index;
        }
        return -1;
    }
    void add(T* item) { items.push_back(item); ++live; }
    // Before the one that has this index. Not during a walk: that would meet one item twice.
    void insert(int index, T* item) {
        size_t place = 0;
        for (; place < items.size() && index > 0; ++place)
            if (items[place]) --index;
        items.insert(items.begin() + std::ptrdiff_t(place), item);
        ++live;
    }
    bool remove(const T* wanted) {  // false when it wasn't in the list
        // From the back: what was added last is taken out most often.
        for (size_t i = items.size(); i-- > 0;) {
            if (items[i] != wanted) continue;
            if (walks) items[i] = nullptr, holes = true;
            else items.erase(items.begin() + std::ptrdiff_t(i));
            --live;
            return true;
        }
        return false;
    }

    template <class Visit>
    void each(Visit&& visit) {
        const Walking walking(*this);
        const size_t end = items.size();
        for (size_t i = 0; i < end; ++i)  // what is removed meanwhile leaves a hole, so `end` holds
            if (T* item = items[i]) visit(*item);
    }
    template <class Test>                              // the test must not change the list
    T* first(Test&& test) const {
        for (size_t i = 0; i < items.size(); ++i)
            if (items[i] && test(*items[i])) return items[i];
        return nullptr;
    }

private:
    struct Walking {
        Walked& list;
        explicit Walking(Walked& list) : list(list) { ++list.walks; }
        ~Walking() {
            if (--list.walks || !list.holes) return;
            std::erase(list.items, nullptr);
            list.holes = false;
        }
    };
    std::vector<T*> items;
    int live = 0;        // items without the holes
    int walks = 0;       // calls of each() under way
    bool holes = false;  // null where one was removed during a walk; closed up when the last walk ends
};
