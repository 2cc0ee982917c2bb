#pragma once

struct GameRuning;

// What is counted by day. A day is that of UTC+8; a clock set back counts as a new day too.

bool isToday(double tick);  // a tick below 100 is no day

// Today's count of one kind with the tick that tells its day; on a new day it starts from 0.
void resetDataWhenDayChange(GameRuning& game);  // the counters that screens show
void resetDayAtLoad(GameRuning& game);          // those, draws by advert and breakthroughs

// Generic counters by type. These save themselves.
void addPerDayDoData(GameRuning& game, int type, int num);
void setPerDayDoData(GameRuning& game, int type, int num);  // of today; the total stays
int getTodayDoNum(const GameRuning& game, int type);
int getTotalDoNum(const GameRuning& game, int type);

// A task of the season pass was done: counts towards it while the pass runs. Saves itself.
void countPassTask(GameRuning& game, int task);
