/*
 * Raises a boss's damage once a minute while a battle runs. Both step methods ask fighting()
 * first, then hand a table of percentages to grow, which keeps the clock and the count of rises.
 * boss51HateAdd also ends the fight after an hour, and jiuJieShuYao gives the boss the day's affix
 * and drops the bolts. The clocks advance only in step, so they stand while the fight is stopped.
 */
#include "modes/challenges/GrowingBosses.h"
#include "battle/flow/FightCtrl.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/pure/DatetimeHelper.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"

static const Registered<boss51HateAdd> eventBoss("boss51HateAdd");
static const Registered<jiuJieShuYao> nineRealmBoss("jiuJieShuYao");

// Percent added to the damage, by minute. The steps are uneven.
constexpr int kStandard[] = {10, 20, 30, 40, 50, 60, 70, 80, 90, 100, 140, 240, 500, 1160, 3000, 8400, 26000, 52000, 104000, 208000, 416000,
                             832000, 1664000, 2328000, 4656000};
constexpr int kGentle[] = {10, 20, 30, 40, 50, 60, 70, 80, 90, 100, 140, 240, 500, 1160, 1500, 2000, 3000, 4000, 5000, 6000, 7000, 8400, 11100,
                           15000, 18000, 19000, 20000, 23200, 26000, 32000, 38000, 41000, 45000, 52000, 104000, 208000, 416000, 832000,
                           1664000, 2328000, 4656000};

static bool fighting() { return game.fightCtrl && !game.isFightStop; }

void GrowingBoss::grow(std::span<const int> steps) {
    flytimes += Time::kStep;
    // At 60 s, 1 is above 0 rises: row 0 applies and the count becomes 1, so the next rise waits
    // for 120 s.
    if (int(flytimes / 60) <= flyMintues) return;
    // Past the end of the table its last row stays in force.
    const int percent = steps[std::min(size_t(flyMintues++), steps.size() - 1)];
    monsterStatus& boss = object().need<monsterStatus>();
    // Reckoned from the configured damage, so rises don't compound: 10 gives 1.1 times, the next
    // row's 20 gives 1.2 times.
    boss.hate = toInt((float(percent) / 100 + 1) * float(boss.monsterConfig->hate));
}

void boss51HateAdd::step() {
    constexpr int kLongest = 60;                       // minutes
    if (!fighting()) return;
    isMinHate ? grow(kGentle) : grow(kStandard);
    // The exchange lets the ending through once, though step may run again afterwards.
    if (flyMintues >= kLongest && !std::exchange(isGameOver, true)) game.fightCtrl->showCopyMapWin(false, game.fightCtrl->GetBossGoMaxHP());
}

BOSSBUFF jiuJieShuYao::getbuffOnweekDay() {
    using enum BOSSBUFF;
    constexpr BOSSBUFF kFromSunday[] = {ERLEI, QIANGJIAN, WUXUE, YINGPI, ZAISHENG, ERLEI, WUXUE};
    constexpr int64_t kDay = 86'400'000, kThursday = 4;  // dates count from 1970, which began on a Thursday
    // Day 3 of 1970 was a Sunday: (3 + 4) % 7 = 0, the first entry.
    return kFromSunday[(LocalTime::now().date.ms / kDay + kThursday) % 7];
}

void jiuJieShuYao::step() {
    constexpr int kSkipped = 9;                        // minutes: its first one adds as much damage as the others' tenth
    constexpr int kBoltEvery = 5;                      // s
    if (!fighting()) return;
    if (!affix) object().need<monsterStatus>().addBossBuff(*(affix = getbuffOnweekDay()));
    // The table now starts at 100, so the first full minute doubles the damage.
    grow(std::span(kStandard).subspan(kSkipped));
    lastErLeiTick += Time::kStep;
    if (lastErLeiTick < kBoltEvery || affix != BOSSBUFF::ERLEI) return;  // thunder falls on the hero
    lastErLeiTick = 0;
    Object* bolt = FactroyManager::CreactSkillBullet("bullet_elei", game.fightCtrl->player->position(), 0, false);
    if (!bolt) return;
    bolt->need<simpleButtleControll>().hate = 10;      // damage; it doesn't grow with the boss
    FactroyManager::Despawn(*bolt, 1);
}
