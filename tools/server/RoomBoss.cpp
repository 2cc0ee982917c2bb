#include "RoomBoss.h"
#include "config/Heroes.h"
#include "config/Stages.h"

using namespace GameModels;

namespace {

constexpr int kLevelsOfRealm = 10, kLastLevel = 80;
constexpr double kBars = 4;            // for two players in the middle of the stage's realm

double damageAt(int level) { return SD::break_Dic.at(level).damage; }
const monsterInfo& rowOf(int stageId) { return SD::monster_Dic.at(SD::stage_Dic.at(stageId).bossid); }

}  // namespace

std::string wholeText(double number) { return std::to_string(int64_t(std::ceil(number))); }

RoomBoss::RoomBoss(int realm, int otherRealm) {
    const int one = std::clamp(realm, 1, kLastLevel), other = std::clamp(otherRealm, 1, kLastLevel);
    const int greatRealm = (std::min(one, other) - 1) / kLevelsOfRealm;
    const double strength = (damageAt(one) + damageAt(other)) / (2 * damageAt(greatRealm * kLevelsOfRealm + kLevelsOfRealm / 2));
    stageId = kStage + greatRealm;
    bars = int(std::lround(kBars * strength));
    hpPerBar = std::floor(double(rowOf(stageId).HP) * (1 + SD::stage_Dic.at(stageId).HPAtton / 100.0));
}

int RoomBoss::bar() const { return std::min(bars, int(taken / hpPerBar) + 1); }

bool RoomBoss::hurt(double more) {
    const int before = bar();
    taken = std::min(taken + more, fullHp());
    return bar() > before;
}

BossInfo RoomBoss::info() const {
    const monsterInfo& row = rowOf(stageId);
    const double hp = hpPerBar * bar() - taken;
    const float percent = float(100 * (1 - taken / fullHp()));
    return {.id = {std::to_string(row.id)}, .name = {row.name}, .level = {stageId - kStage + 1}, .maxHp = {wholeText(fullHp())},
            .currentHp = wholeText(hp), .currentHpBar = bar(), .totalHpBars = bars, .hpPerBar = {int64_t(hpPerBar)},
            .currentBarHpPercent = float(100 * hp / hpPerBar), .totalHpPercent = {percent}, .hpPercent = {percent},
            .status = isDead() ? "defeated" : "active", .curcopyMapId = kCopyMap, .selectStageID = stageId};
}
