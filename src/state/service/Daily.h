#pragma once
#include <string>

// Sign-in, tasks and share rewards. A day is that of UTC+8.

bool canQianDao();                     // the first five days
void QianDao();                        // tips when it was done today already
bool canQianDaoMonth();                // every day
void QianDaoMonth();
int monthDay(int signIns);             // of the board, that so many sign-ins have reached
bool signInWaits();                    // any of them
bool offersFirstDays();                // the home screen leads there, else to the month: first to what can be claimed
inline const char* signInName() { return offersFirstDays() ? "入山五日" : "签到"; }  // its button there
void clearDayTask();                   // a new day empties the list of finished daily tasks
std::string addTaskComplete(int taskid);  // grants the task's rewards and tells what came; the screen saves
void shareWX();                        // once a day
void shareWXStage3();                  // once
double getLastFlyTimeForFreeChouKa();  // ms since the last free draw
double getLastFlyTimeForFreeMoneyChouKa();
