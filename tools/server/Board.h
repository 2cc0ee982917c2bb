#pragma once
#include "Calendar.h"
#include "Saved.h"
#include "engine/data/FieldList.h"

// The board of all daily rankings: the best score of each account, by ranking and day, in order of place.

struct Standing {
    std::string account, name;
    double score = 0;
    int sect = 0, lv = 0, title = 0;
    FIELDS(account, name, score, sect, lv, title)
};

struct Board {
    std::string name;
    bool leastWins = false;
    int today = dayOf(now());                          // an event counts only its own days

    const List<Standing>& on(int day) const;           // today and yesterday are kept
    void enter(Standing entry) const;                  // today. Of equal scores the earlier is the better
    int placeOf(const std::string& account, int day, int sect = 0) const;  // from 1, among all or in a sect; 0: none
};
