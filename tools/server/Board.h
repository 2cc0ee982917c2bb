#pragma once
#include "Calendar.h"
#include "Saved.h"
#include "engine/data/FieldList.h"

// The board of all daily rankings: the best score of each account, by ranking and day, in order of place.

struct Standing {
    std::string account, name;         // name: as publicName makes it
    double score = 0;
    int sect = 0, lv = 0, title = 0;   // 0: none, or not told
    FIELDS(account, name, score, sect, lv, title)
};

struct Board {
    std::string name;                                  // the ranking's, in the records
    bool leastWins = false;                            // the lowest score is the best
    int today = dayOf(now());                          // days as in dayOf; the board of an event counts only the days that it is on

    const List<Standing>& on(int day) const;           // today and yesterday are kept
    void enter(Standing entry) const;                  // for today, if it is the account's best; of equal scores the earlier ranks higher
    int placeOf(const std::string& account, int day, int sect = 0) const;  // from 1, among all or in a sect; 0: none
};
