#pragma once
#include <string>

// Two boards of sign-in, one for a newcomer's first five days and one for each month; tasks and share rewards. A day is that of UTC+8.

bool canQianDao();                     // on the first board
void QianDao();                        // tips when it was done today already
bool canQianDaoMonth();                // on the month's
void QianDaoMonth();
int monthDay(int signIns);             // day of the month's board, from 1, that so many sign-ins have reached
bool signInWaits();                    // on either board
bool offersFirstDays();                // home leads to the first board, not to the month's: it can be claimed, or neither can
inline const char* signInName() { return offersFirstDays() ? "入山五日" : "签到"; }  // on that button of home
void clearDayTask();                   // a new day empties the list of finished daily tasks
std::string addTaskComplete(int taskid);  // grants the rewards and returns what came, as "item:count,..."; the screen saves
void shareWX();                        // the thanks for an invitation, once a day
void shareWXStage3();                  // larger ones, once in a player's life
double getLastFlyTimeForFreeChouKa();  // ms since the last free draw
double getLastFlyTimeForFreeMoneyChouKa();  // the same for a free dig for coins
