#include "state/service/Accrual.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "state/GameClock.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"

namespace {

constexpr int kCapSeconds = 6 * 60 * 60;               // of absence, without the star
constexpr int kStaminaMs = 8 * 60 * 1000;              // for one point, without the star
constexpr int kLongerTime = 18, kFasterStamina = 19;   // ids of those stars; their values are seconds
constexpr double kArraysKept = 60;                     // s of play for which one look into the cave's file serves

// What pills bring in so many seconds from a moment. A pill works in each second that is over before the pill is.
int64_t fromPills(const Dict<int, DanYaoEating>& eating, double from, int seconds) {
    int64_t sum = 0;
    for (const auto& [slot, pill] : eating) {
        const double left = std::ceil((pill.endTime - from) / 1000) - 1;
        const make* row = SD::make_Dic.find(pill.danYaoId);
        if (row) sum += int64_t(clamp(left, 0.0, double(seconds))) * row->effect;
    }
    return sum;
}

// What the spirit arrays of the player's cave bring a second now. An array runs from when it was built or last fed.
int fromArrays(const GameRuning& game, const PlayerData& cave) {
    constexpr int kBeforeArrays = 15;                  // building 16 is array 1
    int sum = 0;
    for (const auto& map : cave.MapDatas) {
        if (map->Id != game.NPCData.SelectedMapId) continue;
        for (const auto& building : map->BuildDataList) {
            const julingzhen* row = SD::dfjulingzhenDic.find(building->Id - kBeforeArrays);
            const int running = toInt((Clock::utcNow() - building->startTime.utc()) / 1000);
            if (row && running >= 1 && running <= row->continueTime && game.lv < row->breakLv) sum += row->giveexp;
        }
        break;
    }
    return sum;
}

}  // namespace

int getTiliCD(const GameRuning& game) { return std::max(1000, kStaminaMs - 1000 * getGongFaValue(game, kFasterStamina)); }
int getMaxLiXianMinute(const GameRuning& game) { return getGongFaValue(game, kLongerTime) / 60 + kCapSeconds / 60; }
bool mayLengthenAbsence(const GameRuning& game) { return game.dicGongFa.get(kLongerTime, 0) < text::split(SD::gongfa_Dic.at(kLongerTime).value, ',').count(); }

int GetNextTiliNeedmilliseconds(GameRuning& game) {
    const double now = Clock::utcNow();
    if (game.lastCalTiliTick > now) {                  // the clock was put back; accrue() may rest until it has caught up
        game.lastCalTiliTick = now;
        saveData();
    }
    return int((getTiliCD(game) - toLong(now - game.lastCalTiliTick)) / 1000);
}

int getJuLingZhengAddPerSecond(const GameRuning& game) {
    static double lookedAt = 0;                        // in the game's time; 0: not yet
    static int perSecond = 0;
    const double since = gameClock.flyTimes - lookedAt;
    if (!openCave && lookedAt != 0 && since >= 0 && since < kArraysKept) return perSecond;
    lookedAt = gameClock.flyTimes;
    if (openCave) return perSecond = fromArrays(game, *openCave);
    const std::optional<PlayerData> cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
    return perSecond = cave ? fromArrays(game, *cave) : 0;
}

int cultivationPerSecond(const GameRuning& game) {
    const breakInfo* realm = SD::break_Dic.find(game.lv);
    return getJuLingZhengAddPerSecond(game) + (realm ? realm->CultivationSpeed / 60 : 0);
}

// Cultivation of so many seconds from a moment. Arrays count for all of them as they run now: one that has burnt out meanwhile
// brings nothing.
static int64_t gained(const GameRuning& game, double from, int seconds) {
    return int64_t(seconds) * cultivationPerSecond(game) + fromPills(game.danyaoSys.eating, from, seconds);
}

// Seconds since the last count. Those of a battle are counted once the player is home.
static int uncounted(const GameRuning& game) { return toInt(clamp((Clock::utcNow() - game.lastCalTick) / 1000, 0.0, getMaxLiXianMinute(game) * 60.0)); }

int64_t cultivationAtHome(const GameRuning& game) { return game.gas + gained(game, game.lastCalTick, uncounted(game)); }

void accrueDisciples(GameRuning& game, double from, int seconds) {
    for (const auto* all : {&game.NPCData.listNpc, &*game.NPCData.listNpcDongFu})
        for (const Shared<npcInfo>& one : *all) one->gas += fromPills(one->eating, from, seconds);
}

bool isClockBehind(const GameRuning& game) { return game.lastCalTick - Clock::utcNow() >= 1000; }

void accrue(GameRuning& game) {
    if (isClockBehind(game)) return;
    const double now = Clock::utcNow(), from = game.lastCalTick;
    const int passed = toInt((now - from) / 1000), seconds = std::min(passed, getMaxLiXianMinute(game) * 60);
    if (seconds > 0) {
        game.gas += gained(game, from, seconds);
        accrueDisciples(game, from, seconds);
    }
    game.lastCalTick = passed > seconds ? now : from + seconds * 1000.0;
    if (passed > seconds) Log::debug("超过最大离线修为存储");

    // Time spent with full stamina is not kept: the tick goes on by whole points all the same.
    const double interval = getTiliCD(game);
    const int points = toInt((now - game.lastCalTiliTick) / interval);
    if (points >= 1 && game.tili < kNaturalStamina) game.tili = int(std::min<int64_t>(kNaturalStamina, int64_t(game.tili) + points));
    game.lastCalTiliTick = std::min(now, game.lastCalTiliTick + interval * std::max(0, points));

    if (seconds > 0 || points > 0) saveAccrual();
}
