/*
 * Works out a co-op boss from its players' levels and counts the hit points that it has lost. The
 * constructor picks the stage by the lower level; barsFor() and the hit points per bar depend on
 * it, so stageId is set first. hurt() adds damage, leaveFor() can take bars away, and info() turns
 * the present state into a message.
 */
#include "RoomBoss.h"
#include "config/Heroes.h"
#include "config/Stages.h"

using namespace GameModels;

namespace {

constexpr int kLevelsOfRealm = 10, kLastLevel = 80;  // kLastLevel: of the last realm that has a stage
constexpr double kBars = 4;            // for two players in the middle of the stage's realm

double damageAt(int level) { return SD::break_Dic.at(std::clamp(level, 1, kLastLevel)).damage; }
const monsterInfo& rowOf(int stageId) { return SD::monster_Dic.at(SD::stage_Dic.at(stageId).bossid); }

}  // namespace

std::string wholeText(double number) { return std::to_string(int64_t(std::ceil(number))); }

RoomBoss::RoomBoss(int level, int otherLevel) {
    // Levels 31 to 40 share a stage: for 35 and 52 it is kStage + (35 - 1) / 10, that is kStage +
    // 3.
    stageId = kStage + (std::clamp(std::min(level, otherLevel), 1, kLastLevel) - 1) / kLevelsOfRealm;
    bars = barsFor(damageAt(level) + damageAt(otherLevel));
    hpPerBar = std::floor(double(rowOf(stageId).HP) * (1 + SD::stage_Dic.at(stageId).HPAtton / 100.0));
}

int RoomBoss::barsFor(double damage) const {
    const int middle = (stageId - kStage) * kLevelsOfRealm + kLevelsOfRealm / 2;  // level
    // Two players of the middle level make 4 bars, one alone makes 2.
    return int(std::lround(kBars * damage / (2 * damageAt(middle))));
}

int RoomBoss::bar() const { return std::min(bars, int(taken / hpPerBar) + 1); }

// With 4 bars of 100, going from 90 to 110 breaks a bar; going from 390 to 400 doesn't, as bar()
// stops at the last.
bool RoomBoss::hurt(double more) {
    const int before = bar();
    taken = std::min(taken + more, fullHp());
    return bar() > before;
}

// The bar being emptied is the lower limit, so a departure can't kill a living boss.
void RoomBoss::leaveFor(int level) { bars = std::clamp(barsFor(damageAt(level)), bar(), bars); }

BossInfo RoomBoss::info() const {
    const monsterInfo& row = rowOf(stageId);
    const double hp = hpPerBar * bar() - taken;
    const float percent = float(100 * (1 - taken / fullHp()));
    return {.id = {std::to_string(row.id)}, .name = {row.name}, .level = {stageId - kStage + 1}, .maxHp = {wholeText(fullHp())},
            .currentHp = wholeText(hp), .currentHpBar = bar(), .totalHpBars = bars, .hpPerBar = {int64_t(hpPerBar)},
            .currentBarHpPercent = float(100 * hp / hpPerBar), .totalHpPercent = {percent}, .hpPercent = {percent},
            .status = isDead() ? "defeated" : "active", .curcopyMapId = kCopyMap, .selectStageID = stageId};
}
