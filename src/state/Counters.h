#pragma once

struct GameRuning;

// What is counted by day. A day is that of UTC+8; a clock set back counts as a new day too.

bool isToday(double tick);  // a tick below 100 is no day

// These set to 0 what was counted on an earlier day.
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

// All numbers of the counters below, but for those of pills and of story boards, which are ids of their tables. Saves keep
// them by number; tasks of the types 19 to 27 ask for 2 to 10.
namespace DayCounter {
enum : int {
    BattleMinutes = 1, Defeats = 2, AdvertForges = 3, TalismanForges = 4, Digs = 5, Merges = 6, EquipmentUpgrades = 7,
    EndlessEntries = 8, BeastEntries = 9, Logins = 10,
    CopperDonations = 20, AdvertDonations = 21, Salaries = 22, BountyReputation = 23, Bounties = 24,  // of the sect
    Shares = 26,
    FirstKill = 28,                                    // of a day's boss
    AdvertVouchers = 30, AdvertDraws = 31, AdvertGas = 32, MaterialTopUps = 33,
    NineRealmBest = 34, NineRealmTiles = 35,
    EquipmentDrops = 36,                               // in pieces of the lowest quality
    VouchersOf315 = 37, VouchersOf319 = 55,            // the day's first win with these weapons
    GoatKills = 39, TurtleKills = 44, PhoenixKills = 47,
    AdvertsConsoled = 40,                              // vouchers in place of an advert that didn't come
    StonesFound = 41, TilesFound = 42,                 // by a hero's constellation
    Purchases = 43, HomeGifts = 45, SpeedUps = 48, MountainVisits = 49, Restocks = 51,
    ActivePoints = 52, ActiveReward = 53, DivineRulesSeen = 54, VillageVisits = 56,
    FastestKill = 270,                                 // plus the copy map's id: seconds
};
}

// Generic counters by type. These save themselves.
void addPerDayDoData(GameRuning& game, int type, int num);
void setPerDayDoData(GameRuning& game, int type, int num);  // of today; the total stays
int getTodayDoNum(const GameRuning& game, int type);
int getTotalDoNum(const GameRuning& game, int type);

// A task of the season pass was done: counts towards it while the pass runs. Saves itself.
void countPassTask(GameRuning& game, int task);
