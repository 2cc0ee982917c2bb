#pragma once
#include <string>

// Sign-in, tasks and share rewards. A day is that of UTC+8.

bool canQianDao();                     // the first five days
void QianDao();                        // tips when it was done today already
bool canQianDaoMonth();                // after them
void QianDaoMonth();
bool signInWaits();                    // the one of these that the home screen offers
void clearDayTask();                   // a new day empties the list of finished daily tasks
std::string addTaskComplete(int taskid);  // grants the task's rewards and names them; the screen saves
void shareWX();                        // once a day
void shareWXStage3();                  // once
double getLastFlyTimeForFreeChouKa();  // ms since the last free draw
double getLastFlyTimeForFreeMoneyChouKa();
