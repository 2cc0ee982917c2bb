#pragma once

struct GameRuning;

// What is counted by day, from midnight in UTC+8. Each other date counts as a new day, also an earlier one after a change of the clock.

bool isToday(double tick);  // tick: UTC ms; below 100 it means never

// These set to 0 what was counted on an earlier day.
void resetDataWhenDayChange(GameRuning& game);  // all but two: whoever reads those asks isToday() himself
void resetDayAtLoad(GameRuning& game);          // these two as well: equipment forged by advert, and breakthroughs

// Each adds to today's count and, where there is one, to that of all time. Each saves.
void addkill(GameRuning& game, int num, int Jing, int Boss);  // monsters, elites, bosses
void addADFuTime(GameRuning& game, int fu1, int fu2);         // equipment forged by advert, green and orange; today only
void addADNum(GameRuning& game);                              // adverts watched
void addTUPONum(GameRuning& game);                            // breakthroughs
void addChouKaNum(GameRuning& game);                          // draws
void addShengBinShengjiNum(GameRuning& game);                 // divine-weapon upgrades
void addTongGuanNum(GameRuning& game);                        // stage clears
int addTodayWuJingWaPianGetOnStage(GameRuning& game, int num);  // grants endless tiles, at most 10 a day; returns how many
void updateInfiTime(GameRuning& game, int sec);               // an endless run of so many seconds: keeps today's best

// The types of the counters below. Saves keep them by these numbers. Tasks of the types 19 to 27 ask for the counters 2 to 10.
// Other types are ids: of a pill with a daily limit, and of what a story board gives once. A new counter takes a
// number that none of these has.
namespace DayCounter {
enum : int {
    BattleMinutes = 1,
    Defeats = 2,                                       // of the hero
    AdvertForges = 3, TalismanForges = 4,              // equipment forged, for an advert or a talisman
    Digs = 5,                                          // digs for free coins
    Merges = 6, EquipmentUpgrades = 7,                 // of equipment
    EndlessEntries = 8, BeastEntries = 9, Logins = 10,
    CopperDonations = 20, AdvertDonations = 21, Salaries = 22, BountyReputation = 23, Bounties = 24,  // of the sect
    Shares = 26,                                       // the one that is rewarded after stage 3
    FirstKill = 28,                                    // 1: a daily boss was beaten today
    AdvertVouchers = 30, AdvertDraws = 31, AdvertGas = 32, MaterialTopUps = 33,  // adverts watched for these; gas: cultivation
    NineRealmBest = 34,                                // damage, in units of 10,000
    NineRealmTiles = 35,                               // endless tiles won there
    EquipmentDrops = 36,                               // in pieces of the lowest quality
    VouchersOf315 = 37, VouchersOf319 = 55,            // 1: the divine weapon with that id has brought its vouchers, at the day's first win
    GoatKills = 39, TurtleKills = 44, PhoenixKills = 47,
    AdvertsConsoled = 40,                              // vouchers in place of an advert that didn't come
    StonesFound = 41, TilesFound = 42,                 // by a hero's constellation
    Purchases = 43,                                    // 1: something was bought in the shop today
    HomeGifts = 45,                                    // vouchers taken as a gift at home
    SpeedUps = 48,                                     // of the inner view, for endless tiles
    MountainVisits = 49, VillageVisits = 56,           // tales on the stage map
    Restocks = 51,                                     // of the merchant in the cave
    ActivePoints = 52, ActiveReward = 53,              // points of daily tasks; id of the last reward taken for them
    DivineRulesSeen = 54,                              // 1: the divine beasts' rules were shown today
    FastestKill = 270,                                 // + the copy map's id; seconds
};
}

// Counters by type: a DayCounter or one of those ids. The first two save.
void addPerDayDoData(GameRuning& game, int type, int num);
void setPerDayDoData(GameRuning& game, int type, int num);  // of today; the total stays
int getTodayDoNum(const GameRuning& game, int type);
int getTotalDoNum(const GameRuning& game, int type);

// Counts one more for a task of the season pass, while the season lasts. task: row of PasscardRequest. Saves.
void countPassTask(GameRuning& game, int task);
