/*
 * Works out the rules of the cave on its saved record: store, clock, residents, research, fishing
 * and the time away. On return, catchUp turns the seconds since SavedTime into hours, lamp light
 * and progress of work; countedUpToNow then moves SavedTime on, so that the same time isn't
 * counted twice. Goods are counted by stockOf and changed by addToStore, and both ask livesInBag
 * first, so an item is sought where it was put. Refusals and limits are mostly left to be checked
 * before addToStore, which itself refuses nothing.
 */
#include "cave/rules/CaveRules.h"
#include "cave/works/WorkRules.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "sect/disciples/npcCtrl.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"
#include <chrono>

namespace cave {

// ---- The record --------------------------------------------------------------------------------------------------------

PlayerData newCave(std::string_view ItemStart) {
    PlayerData cave;
    for (const std::string& piece : text::split(ItemStart, ',')) {
        const List<std::string> parts = text::split(piece, ':');
        // Without a colon, parts[0] and parts.back() are the same string; the test for two parts
        // then drops the piece.
        const auto item = text::whole(parts[0]), count = text::whole(parts.back());
        if (parts.count() == 2 && item && count) addToStore(cave, narrow<int>(*item), narrow<int>(*count));
    }
    prepareVisit(cave);
    return cave;
}

// The guide's tasks were put into another order three times. A save from before goes on where no reward is lost; some come twice.
// One more order needs today's numbers in all rows, a row for the order that it replaces, and a higher kOrder;
// kCookingTask and kBountyTask (GuideTask.h) go with their tasks.
static int taskInNewOrder(int order, int task) {
    static const List<int> kToday[] = {                // by guideOrder: today's task for each of then; the last entry: all are done
        {0, 1, 2, 3, 4, 5, 5, 5, 5, 5, 5, 5, 11, 11, 11, 13, 16, 17, 18, 20, 21, 22, 23, 24, 27, 28, 30, 33, 35, 39, 42, 54},
        {0, 1, 2, 3, 4, 5, 5, 5, 5, 5, 5, 5, 11, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 27, 28, 30, 33, 35, 39, 42, 54},
        {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 27, 28, 30, 33, 35, 39, 42, 54}};
    // Task 14 of order 0 becomes 11. A number past the end of its row is clamped to the last
    // entry, so task 40 of order 0 becomes 54.
    return kToday[order][clamp(task, 0, kToday[order].count() - 1)];
}

// Can run on a new record and again on a loaded one: the steps look for a missing value or an old
// order first, and a refunded building is gone afterwards.
void prepareVisit(PlayerData& cave) {
    // The player has no needs: his San never changes, and only has to be high enough for him not to be tired.
    if (!cave.Player) cave.Player = NpcAttribute{.Name = "玩家", .MoveSpeed = 100, .San = 1000, .Abilitys = List<int>(8, 1), .Pos = MyVector3{}};
    if (cave.curTaskId == 0) cave.curTaskId = 1, cave.nTaskStatus = 0;
    constexpr int kOrder = 3;
    // exchange hands the old order over as the row and stores the new one at once, so a task is
    // translated only once. A new record keeps the task 1 that it has just got, since entry 1 is 1
    // in all rows.
    if (cave.guideOrder < kOrder) cave.curTaskId = taskInNewOrder(std::exchange(cave.guideOrder, kOrder), cave.curTaskId);
    // initNatritiveValue marks that the first satiety was given. Testing nutritiveValue instead
    // would fill it up again whenever it had been eaten down to 0.
    if (cave.initNatritiveValue == 0) cave.initNatritiveValue = 1, cave.nutritiveValue = 1000;
    for (const auto& site : cave.MapDatas)
        std::erase_if(site->BuildDataList, [&](const Shared<BuildAttribute>& building) {
            // What is neither completed nor has a MaxProgressNum was paid for but not put down.
            // The predicate refunds while it decides, which works because erase_if asks once for
            // each building.
            if (building->BuildCompleted || building->MaxProgressNum > 0) return false;
            for (const auto [item, count] : SD::BuiltDic.at(building->Id).MaterialDic) addToStore(cave, item, count);
            return true;
        });
}

float getLightXiaoLV(int wick) {
    constexpr int kCotton = 111038, kHemp = 111039;
    return wick == kCotton || wick == kHemp ? 0.2f : 0.4f;
}

// `leftShiShaMinutes` are seconds, despite the name.
int burnOfFirstWick(const PlayerData& cave) {
    if (cave.listLights.empty()) return 0;
    // 0 means that the first wick is still whole, so its full time counts, with `value` in hours:
    // 2 give 7200 seconds.
    return cave.leftShiShaMinutes > 0 ? cave.leftShiShaMinutes : SD::Item_Dic.at(cave.listLights[0]).value * 3600;
}

// Burns the wicks in order and counts what remains as unlit. With a single 0.4 wick that has 3600
// seconds left, 5000 seconds away count as 1440 + 140 = 1580, and the wick is gone.
float getNightLightTotalSecond(PlayerData& cave, int left) {
    constexpr float kUnlit = 0.1f;
    float counted = 0;
    while (left > 0 && !cave.listLights.empty()) {
        const int burn = burnOfFirstWick(cave), lit = std::min(burn, left);
        counted += getLightXiaoLV(cave.listLights[0]) * float(lit);
        left -= lit;
        // Reaches 0 when the wick is used up, and that 0 lets burnOfFirstWick give the next one
        // its full time.
        cave.leftShiShaMinutes = burn - lit;
        if (lit < burn) break;
        cave.listLights.removeAt(0);
    }
    return counted + kUnlit * float(left);
}

bool addTimeSand(PlayerData& cave, int minutes) {
    if (cave.listLights.empty()) return false;
    // Starts from burnOfFirstWick, since the field is 0 for a whole wick and its own hours would
    // be lost: one hour and 10 minutes of sand make 4200 seconds. The sum is done in 64 bits so
    // that a large number of minutes can't overflow on the way.
    cave.leftShiShaMinutes = narrow<int>(burnOfFirstWick(cave) + int64_t(minutes) * 60);
    return true;
}

// Twelve hours away are exactly thirty days of the cave. Who always comes at the same time of day would always find the same night.
static void beginAtMorning(PlayerData& cave) {
    constexpr int kMorning = 8;
    constexpr float kRested = 60;
    // Goes forward to the next 8 o'clock and never back: hour 20 gains 12, hour 8 gains 0. The
    // hour may be far above 24 here: 50 gains 6 and becomes 56, which is 8 o'clock two days on.
    gain(cave.Time[kHour], (24 + kMorning - cave.Time[kHour] % 24) % 24);
    cave.Time[kMinute] = 0;
    for (const auto& site : cave.MapDatas)
        for (const auto& npc : site->NpcDataList)
            if (npc->HotelSignId > 0) npc->isSleeping = false, npc->sleepSan = kRested;
}

void catchUp(PlayerData& cave, double utcNow, int OfflineRewardMulti) {
    constexpr int kLongAway = 3 * 3600;
    // A save without a time, or one that lies in the future because the clock was set back, counts
    // as no time away.
    const int away = cave.SavedTime.isSet() ? std::max(0, toInt((utcNow - cave.SavedTime.utc()) / 1000)) : 0;
    // 7200 seconds add 120 hours, or five days. The hour is left above 24 for foldOneDay to take
    // off, and beginAtMorning must come after this, as it rounds up the hour reached here.
    gain(cave.Time[kHour], away / 60);                 // a minute away is an hour here
    if (away >= kLongAway) beginAtMorning(cave);
    // Called once, ahead of the loops, because it uses up wicks; asking again for each building
    // would burn them again.
    const float counted = getNightLightTotalSecond(cave, away);
    for (const auto& site : cave.MapDatas)
        for (const auto& building : site->BuildDataList) {
            const int kind = SD::BuiltDic.at(building->Id).Type2;
            const bool isWorkshop = kind == works::Furnace || kind == works::Field || kind == works::Canteen;
            const bool timed = isWorkshop && building->selected != 0 && building->ForgingID >= 1;
            // Being first, this branch also takes workshops that aren't completed. Only here does
            // OfflineRewardMulti apply; a job below is moved by the plain counted seconds.
            if (!building->BuildCompleted || kind == works::GatheringArray) building->_progressNum += counted * float(OfflineRewardMulti);
            // Workshops' jobs go by the clock, and so went on anyway; what counts of the time away comes on top. Not in yards.
            // works::Field means the farmland here: the field (plantFunc) has the same kind, but grows only while the cave is open,
            // and its `selected` stays 0.
            else if (timed && building->startTime.isSet()) building->startTime.date.ms -= toLong(double(counted) * 1000);
        }
}

void countedUpToNow(PlayerData& cave) {
    // When the clock stands before SavedTime, the later time is kept, so setting it back and
    // forward again earns nothing.
    if (Clock::utcNow() > cave.SavedTime.utc()) cave.SavedTime = LocalTime::now();
}

static bool isTaskReady(const PlayerData& cave, const MapData& site) {
    const guide* task = SD::guideDic.find(cave.curTaskId);
    if (!task) return false;
    const auto standing = [&site](int row) {
        return std::ranges::count_if(site.BuildDataList, [row](const auto& one) { return standsFor(SD::BuiltDic.at(one->Id), SD::BuiltDic.at(row)); });
    };
    // Buildings are looked for at this site only, and a higher grade of the same kind counts too.
    // One row that falls short settles the matter, whatever nTaskStatus says.
    for (const auto [row, count] : pairsOf(task->BuildTask))
        if (standing(row) < count) return false;
    // A task that asks for buildings is ready once they stand. Without any, a status other than 0
    // is enough, and only then do the goods decide.
    if (!task->BuildTask.empty() || cave.nTaskStatus != 0) return true;
    const Goods goods = pairsOf(task->ItemTask);
    // The test for empty is needed because all_of is true for no goods, and a task that asks for
    // nothing would be ready at once.
    return !goods.empty() && std::ranges::all_of(goods.keys(), [&](int item) { return stockOf(cave, item) >= goods.at(item); });
}

static bool fits(const PlayerData& cave, const MapData& site, const Goods& goods) {
    // A site without a store of its own gets 0, however much the others hold. With 100 here and
    // 200 elsewhere the limit is 300 for each item, so 280 in stock leave no room for 30 more. One
    // item that doesn't fit refuses the whole lot.
    const int here = storeRoom(site), most = here > 0 ? here + storeRoomElsewhere(cave, site.Id) : 0;
    return std::ranges::all_of(goods.keys(), [&](int item) { return livesInBag(item) || stockOf(cave, item) + goods.at(item) <= most; });
}

static bool isYard(const BuildAttribute& building) { return !SD::BuiltDic.at(building.Id).speedDic.empty(); }
// In UTC milliseconds; MaxProgressNum is in seconds.
static double endOfJob(const BuildAttribute& yard) { return yard.startTime.utc() + double(yard.MaxProgressNum) * 1000; }

bool laboursElsewhere(const PlayerData& cave, int site, int npc) {
    // A job that has run out no longer binds the resident, even if ForgingID is still set.
    const auto holds = [npc](const auto& yard) { return yard->npcOnlyid == npc && yard->ForgingID != 0 && isYard(*yard) && endOfJob(*yard) > Clock::utcNow(); };
    return std::ranges::any_of(cave.MapDatas, [&](const auto& other) { return other->Id != site && std::ranges::any_of(other->BuildDataList, holds); });
}

double readyAt(const PlayerData& cave, int site) {
    const auto here = std::ranges::find(cave.MapDatas, site, [](const auto& one) { return one->Id; });
    if (here == cave.MapDatas.end()) return INFINITY;
    double soonest = isTaskReady(cave, **here) ? 0 : INFINITY;
    for (const auto& building : (*here)->BuildDataList) {
        if (!isYard(*building)) continue;
        // Goods that don't fit don't end the search: the job in the same yard, and the other
        // yards, may still give a time.
        if (!building->dicItemCanGot.empty() && fits(cave, **here, building->dicItemCanGot)) return 0;
        // A job without a worker or a start has no end to wait for. One that is already over gives
        // a time in the past rather than 0, so the result has to be compared with now.
        if (building->ForgingID != 0 && building->npcOnlyid != 0 && building->startTime.isSet())
            soonest = std::min(soonest, endOfJob(*building));
    }
    return soonest;
}

// ---- The store ---------------------------------------------------------------------------------------------------------

int storeRoom(const BuildAttribute& building) {
    const BuiltDongFu& row = SD::BuiltDic.at(building.Id);
    // A warehouse adds nothing until it is completed.
    return building.BuildCompleted && isStore(row) ? toInt(row.Gain) : 0;
}

int storeRoom(const MapData& site) {
    int room = 0;
    for (const auto& building : site.BuildDataList) room += storeRoom(*building);
    return room;
}

int storeRoomElsewhere(const PlayerData& cave, int site) {
    int room = 0;
    for (const auto& other : cave.MapDatas)
        if (other->Id != site) room += storeRoom(*other);
    return room;
}

bool livesInBag(int item) {
    const Item* row = SD::Item_Dic.find(item);
    // An id without a row counts as kept in the store, as do CaveGoods and whatever may go in or
    // out.
    return row && row->type != ItemKind::CaveGoods && !row->entersStore() && !row->leavesStore();
}

int stockOf(const PlayerData& cave, int item) {
    if (livesInBag(item)) return narrow<int>(Wallet::owned(item));
    for (const auto& held : cave.ItemInStoreList)
        if (held->Id == item) return held->Num;
    return 0;
}

void addToStore(PlayerData& cave, int item, int count) {
    // The sign picks the way: -5 pays 5 from the bag. The answer of pay is dropped, so a caller
    // who takes must have checked stockOf before; in the store, too, nothing stops a count from
    // falling below 0.
    if (livesInBag(item)) return count > 0 ? addItem(item, count, false) : void(Wallet::pay({item, -count}));
    for (const auto& held : cave.ItemInStoreList)
        if (held->Id == item) return gain(held->Num, count);
    cave.ItemInStoreList.add(ItemAttribute{{}, item, count, 100, {}});
}

Goods GetLackMat(const PlayerData& cave, const Goods& need) {
    Goods lacking;
    // Holding 3 of 5 gives 2. What is held in full gets no entry, so an empty result means that
    // nothing is lacking.
    for (const auto [item, count] : need)
        if (const int held = stockOf(cave, item); held < count) lacking.set(item, count - held);
    return lacking;
}

// The grade is used as an index, so it has to be from 1 to 4.
static int satietyAnHour(int level) { return List<int>{10, 40, 80, 160}[level - 1]; }
// 5400 seconds at grade 3 are 1.5 hours at 80, which is 120.
int getNeedBaoShiDu(int level, int seconds) { return toInt(float(seconds) / 3600 * float(satietyAnHour(level))); }
int getNeedBaoShiDu2(int level, int hours) { return hours * satietyAnHour(level); }

// ---- The clock ---------------------------------------------------------------------------------------------------------

void foldOneDay(List<int>& time) {
    // Takes off one day in a call, so after a long absence it has to be called until the hour is
    // below 24: hour 128 needs five calls to reach 8.
    if (time[kHour] < 24) return;
    time[kHour] -= 24;
    using namespace std::chrono;
    // Leap years repeat after 400 years; std::chrono knows none above 32767.
    const auto last = (year(time[0] % 400) / month(unsigned(time[1])) / std::chrono::last).day();
    // `last` belongs to the month before the step, so 31 January turns to 1 February. 31 December
    // makes month 13 for a moment, which the next line turns into January of the next year.
    if (unsigned(++time[2]) > unsigned(last)) time[2] = 1, ++time[1];
    if (time[1] > 12) time[1] = 1, ++time[0];
}

Colour GetInterpolatedColor(int hour, int minute) {
    static constexpr Colour kNight{0.49f, 0.49f, 0.75f}, kFromSix[] = {
        {0.8f, 0.65f, 0.6f}, {0.82f, 0.7f, 0.7f}, {0.88f, 0.8f, 0.8f}, {0.95f, 0.922f, 0.976f}, kWhite, kWhite, kWhite, kWhite,
        {0.9f, 0.9f, 0.9f}, {0.8f, 0.7f, 0.8f}, {0.75f, 0.7f, 0.7f}, {0.75f, 0.55f, 0.45f}, {0.55f, 0.55f, 0.55f}};
    // The bounds 6 and 18 go with the 13 colours of kFromSix; a longer table needs a new upper
    // bound.
    const auto of = [](int h) { return h >= 6 && h <= 18 ? kFromSix[h - 6] : kNight; };
    // Goes from the colour of the hour before to that of this one. At 6:30 it is halfway from
    // night to the first colour, so red is 0.645. At hour 0 the hour before is -1, which falls
    // under night as well.
    const Colour from = of(hour % 24 - 1), to = of(hour % 24);
    const float k = clamp(float(minute) / 60, 0.f, 1.f);
    return {mix(from.r, to.r, k), mix(from.g, to.g, k), mix(from.b, to.b, k)};
}

// One degree in 24 minutes: 6:00 gives -15 and noon 0. At midnight it jumps from almost 30 back to
// -30.
float shadowAngle(int hour, int minute) { return float(hour % 24 * 60 + minute) / 24 - 30; }

// Hunger slows down as it grows: 60 falls to 20 in 10 hours, to 10 in 5 more and to 0 in another
// 10.
float hungerDrop(float eatSan) { return eatSan >= 24 || eatSan <= 0 ? 4 : eatSan >= 12 ? 2 : 1; }

// ---- Residents ---------------------------------------------------------------------------------------------------------

void addExp(NpcAttribute& npc, int amount) {
    if (npc.NpcType == kMortal) gain(npc.exp, amount);
}

int getLv(const NpcAttribute& npc) { return npc.NpcType == kMortal ? npcCtrl::workLevel(npc.exp) : 1; }

int getNextLvExp(const NpcAttribute& npc) {
    // Needs npcExps in ascending order. Experience equal to a bound still gets that bound, as the
    // next level begins only above it.
    const auto next = std::ranges::lower_bound(npcCtrl::npcExps, npc.exp);
    return next == npcCtrl::npcExps.end() ? 1 : *next;
}

// ---- Research ----------------------------------------------------------------------------------------------------------

bool hasStudyTreePoint(const PlayerData& cave, int node) { return node == 0 || cave.techTreeStudyDic.has(node); }

bool canStudyTreePoint(const PlayerData& cave, int node) {
    const std::string& needs = SD::techTreeDic.at(node).preTechid;
    // A node that names no others is open from the start; otherwise one that isn't studied yet is
    // enough to keep it closed.
    return needs.empty() || std::ranges::all_of(Helper::getSplitArray(needs), [&](int need) { return cave.techTreeStudyDic.has(need); });
}

// Reads the part behind the first colon, so "1000:50" costs 50. The item in front is ignored, as
// study pays in kTechPoints, and a row without a colon has no second part to read.
int priceOf(const techTree& node) { return Helper::wholeOf(text::split(node.needTechPoint, ':')[1]); }

std::string study(PlayerData& cave, const techTree& node) {
    // Both refusals come before the first change, so a refused study leaves the record as it was.
    if (node.ZanBuKaiFang == 1 || hasStudyTreePoint(cave, node.id) || !canStudyTreePoint(cave, node.id)) return "该科技暂不开放";
    if (stockOf(cave, kTechPoints) < priceOf(node)) return "科技点不足，需求 " + std::to_string(priceOf(node));
    addToStore(cave, kTechPoints, -priceOf(node));
    // The gifts go in whatever the stack limit is, and are also added up in gotItemRecodeDic,
    // which using them later doesn't lower.
    for (const auto [item, count] : pairsOf(node.giveitem)) addToStore(cave, item, count), gain(cave.gotItemRecodeDic[item], count);
    cave.techTreeStudyDic.set(node.id, 1);
    if (node.merchant == 1 && cave.merChantData) {     // he restocks, and has new errands
        dongFuMerData& market = *cave.merChantData;
        market.lastMerFreshTime = Clock::utcNow();
        market.dicPrice.clear(), market.dicChuShou.clear(), market.dicBuyTimes.clear(), market.dicAssignMentStatus25.clear();
    }
    return {};
}

// ---- Fishing -----------------------------------------------------------------------------------------------------------

int GetFishDataNum(const PlayerData& cave, int fish) { return cave.fishGetDic.has(fish) ? cave.fishGetDic.at(fish).value : 0; }

void AddFishInfo(PlayerData& cave, int fish, int count) {
    // The subscript makes the entry at the first catch, and fishId has to be written into it then.
    cave.fishGetDic[fish].fishId = fish;
    gain(cave.fishGetDic[fish].value, count);
}

int GetAllFishNum(const PlayerData& cave) {
    int sum = 0;
    for (const auto [fish, caught] : cave.fishGetDic) gain(sum, caught.value);
    return sum;
}

int GetFishProficiency(const fishs& fish, int caught) {
    // Also protects the two steps below: from quality 6 on the shift would give 0 and the division
    // would fail.
    if (fish.quality < 1 || fish.quality > 3) return 0;
    const int step = 40 >> fish.quality;               // 20, 10, 5
    // At quality 2 the step is 10: up to 9 catches give 1, up to 19 give 2, and from 20 on it
    // stays at 3.
    return 1 + std::min(caught / step, 2);
}

int GetCompleteFishNumQuest(const PlayerData& cave, int quest) {
    int met = 0;
    if (const fishQuest* row = SD::fishQuestDic.find(quest))
        for (const auto [key, needed] : row->requirement_dic) met += GetFishDataNum(cave, key - kFishKey) >= needed;
    return met;
}

std::string CompleteFishGuideQuest(PlayerData& cave, int quest) {
    if (HasCompleteFishQuest(cave, quest)) return "该任务已经被完成 Id：" + std::to_string(quest);
    // The 1 is only a mark, since HasCompleteFishQuest looks for the key and not at the value.
    cave.fishQuestCompleteDic.set(quest, 1);
    return {};
}

}  // namespace cave
