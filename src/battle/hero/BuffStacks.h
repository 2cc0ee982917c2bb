#pragma once
#include "battle/hero/AttrTable.h"
#include "engine/object/Ref.h"
#include "state/records/npcData.h"

class monsterStatus;

struct buff {  // one stack
    int id = 0;
    double addTick = 0;                // serverTime (ms) when it was added or last refreshed
    int64_t hate = 0;                  // as whoever added it said; used by no rule
    double lastHitHate = 0;            // serverTime (ms) of its last tick of damage; at first that when it was added
    float attonContinueSeconds = 0;    // on top of the buff's own duration
    Shared<npcInfo> npc;               // the disciple whose skill applied it, or none
    Ref<monsterStatus> monster;        // the monster that did, or none
    int param = 0;                     // unused

    bool operator==(const buff&) const = default;
};

// The stacks of one buff, oldest first. Equal ones that follow each other are one entry with a count: sword qi may
// reach two million. The list may change while it is walked: an entry that has gone only counts 0 until the walk is over.
class Stacks {
public:
    int id = 0;
    bool harms = false;                // its row's kind
    bool single = false;               // a new stack takes the place of the old
    bool listed = false;               // its unit's table has it: until it is removed there, also without a stack left

    int count() const { return total; }
    const buff* oldest() const;
    const buff* newest() const;
    template <class Visit>
    void each(Visit&& visit) const {   // visit(stack, how many)
        for (size_t i = first; i < runs.size(); ++i)
            if (runs[i].count) visit(runs[i].stack, runs[i].count);
    }

    void add(const buff& stack, int count = 1);
    void dropOldest(int count);        // no more than there are
    void renewOldest(double addTick, float attonContinueSeconds);  // it becomes the newest
    void renewAll(double addTick);
    // From the newest to the oldest; returns how many went. The test may add stacks here or clear them all, as the last
    // thing that it does.
    template <class Test>
    int dropIf(Test&& test) {          // test(stack, how many)
        int dropped = 0;
        ++walks;
        for (size_t i = runs.size(); i-- > first;) {
            if (!runs[i].count || !test(runs[i].stack, runs[i].count) || i < first) continue;  // i < first: the test cleared all
            dropped += runs[i].count;
            drop(runs[i]);
        }
        --walks;
        tidy();
        return dropped;
    }
    void clear();
    bool walked() const { return walks > 0; }

private:
    struct Run {
        buff stack;
        int count;
    };
    void drop(Run& run);
    void tidy();
    std::vector<Run> runs;
    size_t first = 0;                  // runs before this one are used up
    int total = 0, walks = 0;
    bool holes = false;
};

// A unit's buffs in the order in which they came, except that a new one takes the place freed last: a unit that is used again
// allocates nothing.
class BuffStacks {
public:
    Stacks* find(int id) const {
        const int place = places.get(id);
        return place ? lists[size_t(place - 1)].get() : nullptr;
    }
    Stacks& of(int id);                // made when it is missing; throws without a row
    void remove(int id);
    void clear();
    int count() const { return listed; }  // also those without a stack left
    template <class Visit>
    void each(Visit&& visit) const {   // visit(Stacks&); one that comes meanwhile may be left to the next walk
        for (size_t i = 0, end = lists.size(); i < end; ++i)
            if (lists[i]->listed) visit(*lists[i]);
    }

private:
    AttrTable places;                  // by buff: its place in `lists`, from 1; 0 once it was removed
    std::vector<std::unique_ptr<Stacks>> lists;
    std::vector<uint32_t> freed;
    int listed = 0;
};
