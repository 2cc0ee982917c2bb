#pragma once
#include "config/Cave.h"
#include "sect/disciples/Life.h"
#include "state/records/PlayerData.h"

// The cave's rules that need no map: they read and change its saved record, and save nothing. `site`, `item`, `node` and
// the like are ids.
namespace cave {

using Goods = Dict<int, int>;                          // counts by item
constexpr int kTechPoints = 1000, kShells = 10000, kTimeSand = 100000;  // items; shells are the cave's money
constexpr int kHall = 1, kLowCanteen = 10, kHighCanteen = 11, kSmallArray = 16, kGreatArray = 17, kStall = 25, kBoard = 37;  // ids of buildings
enum AgentKind { kPlayer, kCultivator, kMortal };      // NpcAttribute::NpcType

// ---- The record
PlayerData newCave(std::string_view ItemStart);        // with these goods, "item:count,..."; other forms are left out
void prepareVisit(PlayerData& cave);                   // adds what older saves lack; refunds buildings that were never put down
// Brings clock and jobs on by the time since the last save. After three hours or more it is morning.
// OfflineRewardMulti: factor on what unfinished buildings and spirit arrays gain.
void catchUp(PlayerData& cave, double utcNow, int OfflineRewardMulti = 1);
void countedUpToNow(PlayerData& cave);                 // time away counts from now on, unless the phone's clock was set back
// UTC ms from which the guide's reward, or goods of a yard that fit into the store, wait at that site. 0: now; INFINITY: never.
double readyAt(const PlayerData& cave, int site);
bool laboursElsewhere(const PlayerData& cave, int site, int npc);  // that resident's job in a yard of another site still runs
// Seconds of work that count for the time away: more while the lamp burns. Takes that time off its wicks.
float getNightLightTotalSecond(PlayerData& cave, int secondsAway);
float getLightXiaoLV(int wick);                        // share of a second by this wick's light that counts as work
int burnOfFirstWick(const PlayerData& cave);           // seconds that it has left; 0 without one
bool addTimeSand(PlayerData& cave, int minutes);       // lets the first wick burn longer; false without one

// ---- The store
inline bool isStore(const BuiltDongFu& row) { return row.Type2 == 1 || row.Type2 == 11; }  // the hall or a warehouse
int storeRoom(const BuildAttribute& building);         // what it adds to the stack limit, the most that is kept of each item
int storeRoom(const MapData& site);
int storeRoomElsewhere(const PlayerData& cave, int site);  // of the other sites; a site with any store of its own has it too
bool livesInBag(int item);                             // kept in the player's bag also here: it can't go into the cave's store
int stockOf(const PlayerData& cave, int item);         // in the store, or in the bag if it lives there
// Whether a building of `row` will do where a task asks for one of `least`: the same kind, and no lower grade.
inline bool standsFor(const BuiltDongFu& row, const BuiltDongFu& least) { return row.Type2 == least.Type2 && row.type3 >= least.type3; }
void addToStore(PlayerData& cave, int item, int count);  // the stack limit is the caller's to keep; below 0 takes
Goods GetLackMat(const PlayerData& cave, const Goods& need);  // how many more of each are needed
int getNeedBaoShiDu(int level, int seconds);           // satiety that a job costs in a building of that grade, 1 to 4
int getNeedBaoShiDu2(int level, int hours);            // the same, for whole hours

// ---- The clock
constexpr int kHour = 3, kMinute = 4;                  // in PlayerData::Time, behind year, month and day
void foldOneDay(List<int>& time);                      // from hour 24 on: takes off 24 hours and turns to the next date
Colour GetInterpolatedColor(int hour, int minute);     // of the light, which reaches the colour of an hour at its end
float shadowAngle(int hour, int minute);               // degrees, -30 to 30
float hungerDrop(float eatSan);                        // by how much eatSan (60 full, 0 starving) falls in an hour; at 0 as when full

// ---- Residents
void addExp(NpcAttribute& npc, int amount);            // only mortals learn
int getLv(const NpcAttribute& npc);                    // work level, 1 to 10
int getNextLvExp(const NpcAttribute& npc);             // total experience above which the next work level begins; 0 at 0, 1 past the last

// ---- Research
bool hasStudyTreePoint(const PlayerData& cave, int node);
bool canStudyTreePoint(const PlayerData& cave, int node);  // the nodes before it are studied
int priceOf(const techTree& node);                     // in tech points
std::string study(PlayerData& cave, const techTree& node);  // the refusal; empty: done

// ---- Fishing
constexpr int kFishKey = 220000;                       // quests name a fish by this plus its id
int GetFishDataNum(const PlayerData& cave, int fish);  // how many were caught
void AddFishInfo(PlayerData& cave, int fish, int count);
int GetAllFishNum(const PlayerData& cave);             // caught, of all kinds
int GetFishProficiency(const fishs& fish, int caught); // 1 to 3, higher after fewer catches of a rare fish; 0: of no known quality
inline bool HasCompleteFishQuest(const PlayerData& cave, int quest) { return cave.fishQuestCompleteDic.has(quest); }
int GetCompleteFishNumQuest(const PlayerData& cave, int quest);   // how many of its requirements are met
std::string CompleteFishGuideQuest(PlayerData& cave, int quest);  // only notes it as done; the refusal, if it was already, or empty

}  // namespace cave
