#include "battle/flow/FightCtrl.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Skills.h"
#include "config/Talisman.h"
#include "engine/object/Time.h"
#include "state/Progress.h"

// Energy of the talismans, and the stone that gives it.

// Stones, by what brings more energy. 103 gives more at all times.
enum : int { kWhenWeak = 101, kWhenStill = 102, kByWounds = 104, kByKills = 105, kByLevel = 106 };

void simpleSkillSystem::AttonFuFaSkill() {
    fufaSkillDic.clear();
    equipFuShi = nullptr;
    if (!game.zongMenData.dicEquipNewFuFa) return;
    for (const auto& [place, onlyId] : game.zongMenData.dicEquipNewFuFa) {
        const Shared<oneFu> talisman = getFuFaByOnlyId(game, onlyId);
        const int core = talisman ? fufaSkill::coreRune(*talisman) : 0;
        if (core < 1) continue;
        const int skill = SD::fufa_fuwen_Dic.at(core).isSkill;
        if (learn(skill)) fufaSkillDic.set(skill, fufaSkill(*talisman));  // of two with the same skill the first counts
    }
    if (const int stone = game.danyaoSys.equipFushiId; stone > 0) {
        equipFuShi = SD::fufa_fushi_Dic.find(stone);
        constexpr int kMostLevel = 15; // that counts
        equipFuShiLv = std::min(getFuShiLv(game, stone), kMostLevel);
    }
    chInfo->setFuNengSliderShowOrHide();
}

// ---- The stone ---------------------------------------------------------------------------------------------------

// The lists of a stone hold a value for each level, from 1; the last one counts for those above.
static int atLevel(const List<int>& values, int lv) { return values.empty() ? 0 : values[clamp(lv, 1, values.count()) - 1]; }

bool simpleSkillSystem::isEquipFuShi(int id) const { return equipFuShi && equipFuShi->id == id; }

void simpleSkillSystem::tickStone() {
    if (!equipFuShi || flyTimes - lastFuShiTick < 1) return;
    lastFuShiTick = flyTimes;
    int percent = 0;                   // more energy
    const int effect = atLevel(equipFuShi->Effects, equipFuShiLv);
    const bool weak = chInfo->HP / float(chInfo->getMaxHp()) < 0.5f;
    const bool still = Time::now() - double(chInfo->lastMoveTick) >= 2;
    if ((isEquipFuShi(kWhenWeak) && weak) || (isEquipFuShi(kWhenStill) && still)) percent = effect;
    if (isEquipFuShi(kByLevel)) percent = std::min(effect, chInfo->lv);
    double each = double(atLevel(equipFuShi->GetEnergys, equipFuShiLv)) * (100 + percent) / 100;
    if (gift(Gift::TalismanEnergy)) each *= 1.5;
    const auto upTo = [each](int second) { return toInt(std::floor(each * second + 0.001)); };  // whole points, to which the fractions add up
    addAllFuNeng(upTo(toInt(flyTimes)) - upTo(toInt(flyTimes) - 1));
    chInfo->freshFuNengSlider();       // also what hits and kills gave since
}

void simpleSkillSystem::gainFromStone(int stone) {
    if (isEquipFuShi(stone)) addAllFuNeng(atLevel(equipFuShi->Effects, equipFuShiLv));
}
void simpleSkillSystem::checkFuShiOnDamage() { gainFromStone(kByWounds); }
void simpleSkillSystem::checkFuShiOnKillMonster() { gainFromStone(kByKills); }

// ---- Energy ------------------------------------------------------------------------------------------------------

void simpleSkillSystem::addAllFuNeng(int atton) {
    for (const auto& [id, talisman] : fufaSkillDic) talisman->curFuNeng += atton;
}

void simpleSkillSystem::addFuNeng(int funengRate) {
    if (fufaSkillDic.empty()) return;
    for (const auto& [id, talisman] : fufaSkillDic) talisman->curFuNeng += toInt(double(funengRate) * talisman->curFuNeng / 100);
    chInfo->freshFuNengSlider();
}

// What a cast costs: weapon 314 saves some percent. With more than 100 it costs 1.
static float reduced(int energy) {
    const float cost = (100 - shenBinCtrl::effect1(314)) * float(energy) / 100;
    return cost < 0 ? 1 : cost;
}

// Some weapons make all talismans free, and so does formation 80103 while it stands.
int simpleSkillSystem::getNeedFuNeng(int skillid) const {
    using namespace shenBinCtrl;
    if (gift(Gift::FreeTalismans)) return 0;
    if (hasEquipShenBin(337) || hasEquipShenBin(345) || (hasEquipShenBin(335) && hasEquipShenBin(336))) return 0;
    if (chInfo->fabaoExSys && chInfo->fabaoExSys->getFaZhengIsDoing(80103)) return 0;
    return toInt(reduced(getFuFaSkill(skillid)->costFuNeng));
}

// Talismans of the sect are never free.
int simpleSkillSystem::getNeedFuNeng2(int skillid) { return toInt(reduced(SD::zongmen_fufa.at(skillid).funeng)); }
