#pragma once
#include "core/pure/Goods.h"
#include <functional>

struct GameRuning;

// What the end of a copy map brings, and where the player goes from there. All is paid as the result is told.

// A component on the map of a guild boss: what the fight has earned.
class GuildSpoils {
public:
    virtual ~GuildSpoils() = default;
    virtual float GetAttackRatio() const = 0;          // factor that the guild's formation puts on the damage
    std::string fightReward;                           // "item:count,item:count", as the guild has answered
    bool isHeard = false;                              // the guild has answered
    std::string refusal;                               // the guild's words when it says no
};

struct CopyMapEnd {
    int copymapid = 0;
    bool isBossDie = false;            // won, also where there is no boss
    double damage = 0;                 // done to the boss
    double bossMaxHP = 0;              // of a guild boss: all the damage of the fight
    int seconds = 0;                   // on the battle clock
    const GuildSpoils* guild = nullptr;
    bool inBorrowedBody = false;       // as the illusion realm lends it
    bool isOfEarlierDay = false;       // it was broken off: today's rankings don't count it

    double taken() const;              // the damage that the player is told: of a slain boss no more than the hit points it had
};

struct CopyMapReport {
    std::string damageLine;
    std::string guildLine;             // of a guild's boss; unless empty it is shown in place of damageLine
    std::string note;                  // why there is no reward, or what is left to do
    List<ItemInfo> rewards;            // granted
    bool dropsDue = false;             // a story fight won for the first time
    bool mourned = false;              // the result comes with the sound of a loss: a beast's alone
};
CopyMapReport settleCopyMap(GameRuning& game, const CopyMapEnd& end);  // grants, counts, saves and posts
List<ItemInfo> grantStoryDrops(GameRuning& game);      // for `dropsDue`: grants the drops of the stage fought, and tells them
bool showPaidLater(const List<ItemInfo>& rewards);     // adds what a server granted afterwards to the open result; false: it is closed
// At the game's start: settles the battle during which it ended, if that was won or counts although it was left.
void settleBrokenOff(GameRuning& game);

std::string shortDamage(double damage);                // 17064, 12万, 5.38亿, 2265.5亿, 982000亿, 3.8京
double nineRealmsBest(const GameRuning& game);         // today's damage, in 万

// The way out of a copy map's result.
struct ReturnRoute {
    std::string scene = "Stage";
    int event = 0;                     // the guide's talk that is held first; 0: none
    int story = 0;                     // the dialogue that is held first; 0: none
    std::string tip;
    bool countsMinutes = false;        // the battle counts towards today's time in battle
    std::function<void(GameRuning&)> arrive;           // called after the talk, just before the scene changes
};
// The stage that was fought decides first, then the copy map.
ReturnRoute returnRoute(const GameRuning& game, int copymapid, bool won);
