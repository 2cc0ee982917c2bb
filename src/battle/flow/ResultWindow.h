#pragma once
#include "engine/object/Object.h"

// How a fight ended, for the window that tells the player. Each window reads what concerns it.
struct FightResult {
    bool isWin = false;
    double bossMaxHP = 0;                  // 0 without a boss
    std::string rewards, randRewards;      // of the treasure's defence: "id:count" and "id:count:percent", with commas between
};

// On the object of each result window of the scene "Main". The battle shows the object, then calls this.
//
//     class winUI : public ResultWindow {
//         void Init(bool isWin);
//         void open(const FightResult& result) override { Init(result.isWin); }
//     };
class ResultWindow : public Component {
public:
    virtual void open(const FightResult& result) = 0;
};
