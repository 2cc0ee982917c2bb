#include "state/service/Accrual.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "state/GameClock.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"

namespace {

constexpr int kCapSeconds = 6 * 60 * 60, kStaminaMs = 8 * 60 * 1000, kNaturalStamina = 20;
constexpr int kLongerTime = 18, kFasterStamina = 19;   // techniques
constexpr double kArraysKept = 60;                     // s of play
constexpr double kCorrected = 10 * 60 * 1000;          // ms that a device may put its clock back by, in one run

// A pill works in each counted second that ends before it does.
int64_t fromPills(const Dict<int, DanYaoEating>& eating, double from, int seconds) {
    int64_t sum = 0;
    for (const auto& [slot, pill] : eating) {
        const double left = std::ceil((pill.endTime - from) / 1000) - 1;
        const make* row = SD::make_Dic.find(pill.danYaoId);
        if (row) sum += int64_t(clamp(left, 0.0, double(seconds))) * row->effect;
    }
    return sum;
}

// A run of a spirit array of the cave, by the clock.
struct ArrayRun {
    double from, to;                                   // ms
    int perSecond;
};

// Those that tiles have set going and that bring cultivation at his level.
void eachArray(const GameRuning& game, PlayerData& cave, auto&& act) {
    if (game.NPCData.SelectedMapId <= 0) return;
    for (const auto& map : cave.MapDatas) {
        if (map->Id != game.NPCData.SelectedMapId) continue;
        for (const auto& building : map->BuildDataList) {
            const julingzhen* row = building->Id == 16 || building->Id == 17 ? SD::dfjulingzhenDic.find(building->Id - 15) : nullptr;
            if (!row || building->ForgingID < 1 || game.lv >= row->breakLv) continue;
            const double from = building->startTime.utc();
            act(*building, ArrayRun{from, from + row->continueTime * 1000.0, row->giveexp});
        }
        return;
    }
}

void inCave(auto&& act) {
    if (openCave) act(*openCave);
    else if (std::optional<PlayerData> cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString)) act(*cave);
}

List<ArrayRun> runsOfArrays(const GameRuning& game) {
    List<ArrayRun> runs;
    inCave([&](PlayerData& cave) { eachArray(game, cave, [&](BuildAttribute&, const ArrayRun& run) { runs.add(run); }); });
    return runs;
}

double arraysLookedAt = 0;                             // in the game's time; 0: look again

const List<ArrayRun>& knownRuns(const GameRuning& game) {
    static List<ArrayRun> runs;
    const double since = gameClock.flyTimes - arraysLookedAt;
    if (openCave || arraysLookedAt == 0 || since < 0 || since >= kArraysKept) {
        arraysLookedAt = gameClock.flyTimes;
        runs = runsOfArrays(game);
    }
    return runs;
}

int64_t broughtBy(const List<ArrayRun>& runs, double from, int seconds) {
    const auto secondsUntil = [&](double end) { return int64_t(clamp(std::floor((end - from) / 1000), 0.0, double(seconds))); };
    int64_t sum = 0;
    for (const ArrayRun& run : runs) sum += (secondsUntil(run.to) - secondsUntil(run.from)) * run.perSecond;
    return sum;
}

// Time that doesn't count spends no tiles.
void holdArrays(const GameRuning& game, double counted, double now) {
    inCave([&](PlayerData& cave) {
        bool held = false;
        eachArray(game, cave, [&](BuildAttribute& array, const ArrayRun& run) {
            if (run.from > counted || run.to <= counted) return;
            array.startTime.date.ms += int64_t(now - counted);
            held = true;
        });
        if (held) FileDataStorageHelper::SaveData(PlayerData::saveString, cave);
    });
    arraysLookedAt = 0;
}

// Nor a pill.
void holdPills(Dict<int, DanYaoEating>& eating, double counted, double now) {
    for (auto [slot, pill] : eating)
        if (pill.endTime > counted) pill.endTime += now - counted;
}

// Cultivation goes on from the corrected time, though that stretch counts twice. Whoever turns the clock back by more than a
// device does by itself would farm it: he waits until the clock has caught up, or for the next start.
bool bearsCorrection(GameRuning& game, double now) {
    static double borne = 0;
    static bool told = false;
    const double back = game.lastCalTick - now;
    if (borne + back > kCorrected) {
        if (!std::exchange(told, true)) showTips("时间数据异常");
        return false;
    }
    borne += back;
    countOnFrom(game, game.lastCalTick, now);
    return true;
}

}  // namespace

void countOnFrom(GameRuning& game, double counted, double now) {
    holdPills(game.danyaoSys.eating, counted, now);
    for (const auto* all : {&game.NPCData.listNpc, &*game.NPCData.listNpcDongFu})
        for (const Shared<npcInfo>& one : *all) holdPills(*one->eating, counted, now);
    if (counted != now) holdArrays(game, counted, now);
    game.lastCalTick = now;
}

int getTiliCD(const GameRuning& game) { return std::max(1000, kStaminaMs - 1000 * getGongFaValue(game, kFasterStamina)); }
int getMaxLiXianMinute(const GameRuning& game) { return getGongFaValue(game, kLongerTime) / 60 + kCapSeconds / 60; }
bool mayLengthenAbsence(const GameRuning& game) { return game.dicGongFa.get(kLongerTime, 0) < text::split(SD::gongfa_Dic.at(kLongerTime).value, ',').count(); }

int GetNextTiliNeedmilliseconds(GameRuning& game) {
    const double now = Clock::utcNow();
    if (game.lastCalTiliTick > now) {
        game.lastCalTiliTick = now;
        saveData();
    }
    return int((getTiliCD(game) - toLong(now - game.lastCalTiliTick)) / 1000);
}

int getJuLingZhengAddPerSecond(const GameRuning& game) {
    const double now = Clock::utcNow();
    int sum = 0;
    for (const ArrayRun& run : knownRuns(game)) sum += run.from <= now && now < run.to ? run.perSecond : 0;
    return sum;
}

int64_t fromArrays(const GameRuning& game, double from, int seconds) { return broughtBy(runsOfArrays(game), from, seconds); }

// What so many seconds from that moment on bring.
static int64_t gained(const GameRuning& game, double from, int seconds) {
    const breakInfo* realm = SD::break_Dic.find(game.lv);
    return int64_t(seconds) * (realm ? realm->CultivationSpeed / 60 : 0) + broughtBy(knownRuns(game), from, seconds) + fromPills(game.danyaoSys.eating, from, seconds);
}

// A battle's last seconds are counted later, all at once.
static int uncounted(const GameRuning& game) { return toInt(clamp((Clock::utcNow() - game.lastCalTick) / 1000, 0.0, getMaxLiXianMinute(game) * 60.0)); }

int64_t cultivationAtHome(const GameRuning& game) { return game.gas + gained(game, game.lastCalTick, uncounted(game)); }

int cultivationPerSecond(const GameRuning& game) {
    const breakInfo* realm = SD::break_Dic.find(game.lv);
    return getJuLingZhengAddPerSecond(game) + (realm ? realm->CultivationSpeed / 60 : 0);
}

void accrueDisciples(GameRuning& game, double from, int seconds) {
    for (const auto* all : {&game.NPCData.listNpc, &*game.NPCData.listNpcDongFu})
        for (const Shared<npcInfo>& one : *all) one->gas += fromPills(one->eating, from, seconds);
}

void accrue(GameRuning& game) {
    const double now = Clock::utcNow();
    if (game.lastCalTick - now >= 1000 && !bearsCorrection(game, now)) return;
    const double from = game.lastCalTick;
    const int passed = toInt((now - from) / 1000), seconds = std::min(passed, getMaxLiXianMinute(game) * 60);
    if (seconds > 0) {
        game.gas += gained(game, from, seconds);
        accrueDisciples(game, from, seconds);
    }
    if (passed > seconds) {
        countOnFrom(game, from + seconds * 1000.0, now);
        Log::debug("超过最大离线修为存储");
    } else {
        game.lastCalTick += seconds * 1000.0;
    }

    // Time spent with full stamina is not kept: the tick goes on by whole points all the same.
    const double interval = getTiliCD(game);
    const int points = toInt((now - game.lastCalTiliTick) / interval);
    if (points >= 1 && game.tili < kNaturalStamina) game.tili = int(std::min<int64_t>(kNaturalStamina, int64_t(game.tili) + points));
    game.lastCalTiliTick = std::min(now, game.lastCalTiliTick + interval * std::max(0, points));

    if (seconds > 0 || points > 0) saveAccrual();
}
