#pragma once

struct GameRuning;
struct oneFu;

constexpr int kImmortals = 11;                        // sect for those who have ascended

// Standing with each sect (`zmid`). The caller saves.
int getZhiWei(const GameRuning& game, int zmid);       // post
void setZhiwei(GameRuning& game, int zmid, int val);
int getShenWanng(const GameRuning& game, int zmid);    // reputation
void setShenWanng(GameRuning& game, int zmid, int val);
void addShenWang(GameRuning& game, int zmid, int val);  // may fall below 0
int getBangPoint(const GameRuning& game, int zmid);    // contribution points, which buy things
void setBangPoint(GameRuning& game, int zmid, int val);
void addBangPoint(GameRuning& game, int zmid, int val);  // stops at 0; where there were none yet, `val` is taken as it is
bool getFuFaIsEquiped(const GameRuning& game, const oneFu& fu);  // the talisman is worn
