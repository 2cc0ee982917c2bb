#pragma once
#include "core/pure/Goods.h"
#include <functional>

struct GameRuning;

// What the end of a copy map brings, and where the player goes from there. All is paid as the result is told.

// On the map of a guild boss: what its fight has earned.
class GuildSpoils {
public:
    virtual ~GuildSpoils() = default;
    virtual float GetAttackRatio() const = 0;          // of the formation
    std::string fightReward;
    bool isHeard = false;                              // the guild has answered
    std::string refusal;                               // the guild's words when it says no
};

struct CopyMapEnd {
    int copymapid = 0;
    bool isBossDie = false;
    double damage = 0;                 // done to the boss
    double bossMaxHP = 0;              // of a guild boss: all the damage of the fight
    int seconds = 0;                   // on the battle clock
    const GuildSpoils* guild = nullptr;
    bool inBorrowedBody = false;       // as the illusion realm lends it
    bool isOfEarlierDay = false;       // it was broken off: today's rankings don't count it

    double taken() const;              // as the player is told: of a slain boss no more than it had
};

struct CopyMapReport {
    std::string damageLine;
    std::string guildLine;             // of a guild's boss; unless empty it is shown in place of damageLine
    std::string note;                  // why there is no reward, or what is left to do
    List<ItemInfo> rewards;            // granted
    bool dropsDue = false;             // a story fight won for the first time
    bool mourned = false;              // the result comes with the sound of a loss
};
bool showPaidLater(const List<ItemInfo>& rewards);      // in the battle's result, what a server granted after it; false: that is closed
CopyMapReport settleCopyMap(GameRuning& game, const CopyMapEnd& end);  // grants, counts, saves and posts
void settleBrokenOff(GameRuning& game);                // the battle that the game has ended in, if it is won or leaving would settle it
List<ItemInfo> grantStoryDrops(GameRuning& game);                      // of the stage fought

std::string shortDamage(double damage);                // 17064, 12万, 5.38亿, 2265.5亿, 982000亿, 3.8京
double nineRealmsBest(const GameRuning& game);         // today's damage, in 万

struct ReturnRoute {
    std::string scene = "Stage";
    int event = 0;                     // a guide's talk before
    std::optional<int> story;          // a dialogue before
    std::string tip;
    bool countsMinutes = false;        // towards today's time in battle
    std::function<void(GameRuning&)> arrive;           // as the scene is left
};
ReturnRoute returnRoute(const GameRuning& game, int copymapid, bool won);
