#pragma once
#include "engine/object/Task.h"

// Where the store limits how long minors may play, nobody enters before the store allows it. It can end the game at any
// time: a panel then lies over every screen, and the game stands still.
class MinorProtection : public Component {
public:
    static MinorProtection& instance();                // lives as long as the game
    static bool mayPlay();

    void begin();                                      // asks about the player who is signed in to the store
    void lateFrame() override;

private:
    enum Code {                                        // the store's answers
        Allowed = 500, SignedOut = 1000, SwitchAccount = 1001, OutsideHours = 1030, TimeUsedUp = 1050, TooYoung = 1100, NoNetwork = 1200,
        NameRefused = 9002                             // the player broke off the check of his real name
    };
    void ask(const std::string& player);               // player: his id at the store
    void hear(int code, const std::string& message);
    Task again();                                      // asks once more after a pause
    void stop();                                       // the panel and the standstill; only quitting ends them

    bool allowed = false, stopped = false;
    float wait = 0;                                    // s until the store is asked again
};
