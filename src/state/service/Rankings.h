#pragma once
#include <string>

// The daily rankings, each by the name of its screen; those of the beasts also by copy map. What lapses at midnight is
// remembered, so that the way to it is marked on home, too.

inline std::string beastRanking(int copy) { return "copyMapPanel" + std::to_string(copy); }

void noteRecord(const std::string& ranking, bool waits);  // today's best: the ranking doesn't have it yet
bool recordWaits(const std::string& ranking);
double recordSince(const std::string& ranking);        // the moment at which that was first noted

// A place is paid for on the next day alone; that of an event's last day, on the first day of its next period.
void notePlace(const std::string& ranking, double at, bool onLastDay);  // he is listed on the day of that moment
bool rankedOnLastDay(const std::string& ranking);
void noteLastDayPays(const std::string& ranking, bool pays);  // today, as the server tells
bool payWaits(const std::string& ranking);
void forgetPay(const std::string& ranking);

inline bool rankingWaits(const std::string& ranking) { return recordWaits(ranking) || payWaits(ranking); }
