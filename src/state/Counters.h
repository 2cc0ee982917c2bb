#pragma once

struct GameRuning;

// What is counted by day. A day is that of UTC+8; a clock set back counts as a new day too.

bool isToday(double tick);  // a tick below 100 is no day

// Today's count of one kind with the tick that tells its day; on a new day it starts from 0.
void resetDataWhenDayChange(GameRuning& game);  // the counters that screens show
void resetDayAtLoad(GameRuning& game);          // those, draws by advert and breakthroughs

// One more of a kind, today and in all. Each saves.
void addkill(GameRuning& game, int num, int Jing, int Boss);  // monsters, elites, bosses
void addADFuTime(GameRuning& game, int fu1, int fu2);         // draws by advert
void addADNum(GameRuning& game);                              // adverts watched
void addTUPONum(GameRuning& game);                            // breakthroughs
void addChouKaNum(GameRuning& game);                          // draws
void addShengBinShengjiNum(GameRuning& game);                 // divine-weapon upgrades
void addTongGuanNum(GameRuning& game);                        // stage clears
int addTodayWuJingWaPianGetOnStage(GameRuning& game, int num);  // endless tiles, at most 10 a day: what was granted
void updateInfiTime(GameRuning& game, int sec);               // today's best endless run

// Generic counters by type. These save themselves.
void addPerDayDoData(GameRuning& game, int type, int num);
void setPerDayDoData(GameRuning& game, int type, int num);  // of today; the total stays
int getTodayDoNum(const GameRuning& game, int type);
int getTotalDoNum(const GameRuning& game, int type);

// A task of the season pass was done: counts towards it while the pass runs. Saves itself.
void countPassTask(GameRuning& game, int task);
