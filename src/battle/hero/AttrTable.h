#pragma once
#include <cstdint>
#include <limits>
#include <vector>

// Whole numbers by attribute id, for tables that damage formulas read many times a hit. A missing key reads as 0;
// whether a key is there at all matters for effects of equipment.
class AttrTable {
public:
    AttrTable() : slots(kLeast) {}

    int get(int id) const { return slots[place(id)].value; }
    bool has(int id) const { return slots[place(id)].key == id; }
    void set(int id, int value) { at(id) = value; }
    void add(int id, int value) { at(id) += value; }
    void clear() {
        if (used == 0) return;
        slots.assign(slots.size(), {});
        used = 0;
        state = ++states;
    }
    int count() const { return used; }
    uint32_t version() const { return state; }  // tables of the same version hold the same
    template <class Visit>
    void each(Visit&& visit) const {  // in no order that means anything
        for (const Slot& slot : slots)
            if (slot.key != kFree) visit(slot.key, slot.value);
    }

private:
    static constexpr int kFree = std::numeric_limits<int>::min();  // no id is that low
    static constexpr size_t kLeast = 32;                           // a power of two
    struct Slot {
        int key = kFree, value = 0;
    };

    size_t place(int id) const {  // where the key is, or would go
        size_t at = (uint32_t(id) * 2654435769u >> 16) & mask;  // a hash that scatters ids that follow each other
        while (slots[at].key != id && slots[at].key != kFree) at = (at + 1) & mask;
        return at;
    }
    int& at(int id) {
        state = ++states;
        size_t found = place(id);
        if (slots[found].key != id) {
            if (size_t(used + 1) * 2 > slots.size()) {
                grow();
                found = place(id);
            }
            slots[found].key = id;
            ++used;
        }
        return slots[found].value;
    }
    void grow() {
        std::vector<Slot> old(slots.size() * 2);
        old.swap(slots);
        mask = slots.size() - 1;
        for (const Slot& slot : old)
            if (slot.key != kFree) slots[place(slot.key)] = slot;
    }

    static inline uint32_t states = 0;
    std::vector<Slot> slots;       // a free one has the value 0
    size_t mask = kLeast - 1;
    int used = 0;
    uint32_t state = 0;
};
