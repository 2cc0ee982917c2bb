/*
 * Stacks come off the front by moving `first` past used-up runs, and dropIf empties runs anywhere
 * by setting their count to 0. Neither erases at once: tidy does that later, and only while no
 * dropIf is walking, so indexes stay valid. BuffStacks lends these lists out by place and reuses
 * them through `freed`.
 */
#include "battle/hero/BuffStacks.h"
#include "config/Skills.h"

const buff* Stacks::newest() const {
    for (size_t i = runs.size(); i-- > first;)
        if (runs[i].count) return &runs[i].stack;
    return nullptr;
}

const buff* Stacks::oldest() const {
    for (size_t i = first; i < runs.size(); ++i)
        if (runs[i].count) return &runs[i].stack;
    return nullptr;
}

void Stacks::add(const buff& stack, int count) {
    total += count;
    if (runs.size() > first && runs.back().count && runs.back().stack == stack) runs.back().count += count;
    else runs.push_back({stack, count});
}

void Stacks::dropOldest(int count) {
    while (count > 0 && first < runs.size()) {
        Run& run = runs[first];
        const int taken = std::min(count, run.count);
        count -= taken;
        total -= taken;
        run.count -= taken;
        // Runs of 3 and 5 less 4 stacks: the first is used up, the second keeps 4 and stays the
        // front.
        if (run.count) break;
        run.stack.npc = nullptr;
        ++first;
    }
    tidy();
}

void Stacks::renewOldest(double addTick, float attonContinueSeconds) {
    const buff* old = oldest();
    if (!old) return;
    // A copy, because dropOldest may erase the run behind `old`. It keeps source and lastHitHate,
    // so the rhythm of damage goes on.
    buff renewed = *old;
    renewed.addTick = addTick;
    renewed.attonContinueSeconds = attonContinueSeconds;
    dropOldest(1);
    add(renewed);
}

void Stacks::renewAll(double addTick) {
    for (Run& run : runs) run.stack.addTick = addTick;
}

void Stacks::clear() {
    for (Run& run : runs) drop(run);
    // A dropIf under way sees by this that its run is gone and doesn't count it again.
    first = runs.size();
    tidy();
}

void Stacks::drop(Run& run) {
    total -= run.count;
    run.count = 0;
    run.stack.npc = nullptr;
    holes = true;
}

void Stacks::tidy() {
    if (walks) return;
    // Without holes the used-up front waits until it is at least half: 16 of 32 runs go, 16 of 33
    // stay.
    if (holes) std::erase_if(runs, [](const Run& run) { return !run.count; });
    else if (first >= 16 && first * 2 >= runs.size()) runs.erase(runs.begin(), runs.begin() + std::ptrdiff_t(first));
    else return;
    holes = false;
    first = 0;
}

// ---- A unit's ------------------------------------------------------------------------------------------------------

Stacks& BuffStacks::of(int id) {
    if (Stacks* known = find(id)) return *known;
    // Looked up before anything changes: a throw leaves the table as it was.
    const skillbuff& row = SD::skillbuff_dic.at(id);
    uint32_t place = uint32_t(lists.size());
    if (!freed.empty() && !lists[freed.back()]->walked()) place = freed.back(), freed.pop_back();  // one still walked has to wait
    else lists.push_back(std::make_unique<Stacks>());
    places.set(id, int(place) + 1);
    Stacks& made = *lists[place];
    made.id = id;
    made.harms = row.type == 2;
    made.single = row.isLimiteOne == 1;
    made.listed = true;
    ++listed;
    return made;
}

void BuffStacks::remove(int id) {
    const int place = places.get(id);
    if (!place) return;
    // The emptied object survives with its id; clearBuff still reads both afterwards.
    lists[size_t(place - 1)]->clear();
    lists[size_t(place - 1)]->listed = false;
    places.set(id, 0);
    freed.push_back(uint32_t(place - 1));
    --listed;
}

void BuffStacks::clear() {
    places.clear();
    freed.clear();
    // Backwards, so that place 0 lies on top and is handed out first.
    for (size_t i = lists.size(); i-- > 0;) {
        lists[i]->clear();
        lists[i]->listed = false;
        freed.push_back(uint32_t(i));
    }
    listed = 0;
}
