#pragma once
#include "config/Cave.h"
#include "sect/disciples/Life.h"
#include "state/records/PlayerData.h"

// The cave's rules that need no map: they read and change its saved record, and save nothing.
namespace cave {

using Goods = Dict<int, int>;                          // counts by item
constexpr int kTechPoints = 1000, kShells = 10000, kTimeSand = 100000;  // items
constexpr int kHall = 1, kLowCanteen = 10, kHighCanteen = 11, kSmallArray = 16, kGreatArray = 17, kStall = 25, kBoard = 37;  // ids of buildings
enum AgentKind { kPlayer, kCultivator, kMortal };      // NpcAttribute::NpcType

// ---- The record
PlayerData newCave(std::string_view ItemStart);        // "item:count,..."; pieces of another form are left out
void prepareVisit(PlayerData& cave);                   // what older files lack; refunds buildings that were never put down
void catchUp(PlayerData& cave, double utcNow, int OfflineRewardMulti = 1);  // the time since it was saved; after hours away it is morning
void countedUpToNow(PlayerData& cave);                 // marks that time away counts from now on; not while the clock is behind that of the last visit
double readyAt(const PlayerData& cave, int site);      // UTC ms from which a reward, or a yard's goods that fit into the store, wait there; INFINITY: nothing will
bool laboursElsewhere(const PlayerData& cave, int site, int npc);  // works in a yard of another site, for some time yet
float getNightLightTotalSecond(PlayerData& cave, int secondsAway);  // seconds of work that the time away is worth: more by lamplight, which burns the wicks
float getLightXiaoLV(int wick);                        // share of a lit second that counts
int burnOfFirstWick(const PlayerData& cave);           // s that it has left; 0 without one
bool addTimeSand(PlayerData& cave, int minutes);       // lets the first wick burn longer; false without one

// ---- The store
inline bool isStore(const BuiltDongFu& row) { return row.Type2 == 1 || row.Type2 == 11; }  // the hall or a warehouse
int storeRoom(const BuildAttribute& building);        // what it adds to the most that is kept of each item
int storeRoom(const MapData& site);
int storeRoomElsewhere(const PlayerData& cave, int site);  // all stores are one: a site with any has that of the others, too
bool livesInBag(int item);                             // goods that are neither the cave's own nor carried between bag and store: the player has them in his bag, as elsewhere
int stockOf(const PlayerData& cave, int item);         // of such goods, what the player has
inline bool standsFor(const BuiltDongFu& row, const BuiltDongFu& least) { return row.Type2 == least.Type2 && row.type3 >= least.type3; }
void addToStore(PlayerData& cave, int item, int count);  // whatever the stack limit; below 0 takes
Goods GetLackMat(const PlayerData& cave, const Goods& need);
int getNeedBaoShiDu(int level, int seconds);           // satiety that a job costs in a building of that grade
int getNeedBaoShiDu2(int level, int hours);            // the same, for whole hours

// ---- The clock: year, month, day, hour, minute
constexpr int kHour = 3, kMinute = 4;
void foldOneDay(List<int>& time);                      // from hour 24 on: 24 hours less, and the next date
Colour GetInterpolatedColor(int hour, int minute);     // of the light
float shadowAngle(int hour, int minute);               // degrees, -30 to 30
float hungerDrop(float eatSan);                        // by how much this (60 full, 0 starving) falls in an hour

// ---- Residents
void addExp(NpcAttribute& npc, int amount);            // only mortals learn
int getLv(const NpcAttribute& npc);                    // work level, 1 to 10
int getNextLvExp(const NpcAttribute& npc);

// ---- Research
bool hasStudyTreePoint(const PlayerData& cave, int node);
bool canStudyTreePoint(const PlayerData& cave, int node);  // all that it needs is studied
int priceOf(const techTree& node);
std::string study(PlayerData& cave, const techTree& node);  // the refusal; empty: done

// ---- Fishing
constexpr int kFishKey = 220000;                       // quests name a fish by this plus its id
int GetFishDataNum(const PlayerData& cave, int fish);
void AddFishInfo(PlayerData& cave, int fish, int count);
int GetAllFishNum(const PlayerData& cave);
int GetFishProficiency(const fishs& fish, int caught); // 1 to 3; 0 for a quality without steps
inline bool HasCompleteFishQuest(const PlayerData& cave, int quest) { return cave.fishQuestCompleteDic.has(quest); }
int GetCompleteFishNumQuest(const PlayerData& cave, int quest);   // its requirements that are met
std::string CompleteFishGuideQuest(PlayerData& cave, int quest);  // the refusal; empty: done

}  // namespace cave
