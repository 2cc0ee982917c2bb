#pragma once
#include <string>

// The daily rankings, each by the name of its screen; those of the beasts also by copy map. What lapses at midnight, a best that was not
// uploaded or a place that was not paid, is remembered, so that home can mark the way to it. Moments are UTC ms.

inline std::string beastRanking(int copy) { return "copyMapPanel" + std::to_string(copy); }

void newRecord(const std::string& ranking);            // a fight has just set today's best, which must be uploaded
void noteRecord(const std::string& ranking, bool waits);  // whether it must be, as list or upload tell; one that waits keeps its moment
bool recordWaits(const std::string& ranking);
// The moment of the last one, also when it has lapsed; 0: it was uploaded. By it an upload's reply knows whether a better one came since.
double recordSince(const std::string& ranking);

// A place is paid for on the next day alone; that of an event's last day, on the first day of its next period.
void notePlace(const std::string& ranking, double at, bool onLastDay);  // the player is listed for the day of that moment
bool rankedOnLastDay(const std::string& ranking);      // the place still to be paid is that of a last day
void noteLastDayPays(const std::string& ranking, bool pays);  // whether such a place is paid today, as the server tells
bool payWaits(const std::string& ranking);             // a place can be paid today
void forgetPay(const std::string& ranking);            // it was paid, or there is none

inline bool rankingWaits(const std::string& ranking) { return recordWaits(ranking) || payWaits(ranking); }
