#include "battle/hero/FightState.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/fufaSkill.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Talisman.h"
#include "engine/base/Text.h"
#include "play/check/Arena.h"
#include "play/check/Walk.h"
#include <cmath>
#include <map>

// The walk over ordinary runes: a talisman does more with one than without, for the energy that it takes, or
// throws back. And over the core runes that have a plain one: they do more for it than that.

namespace {

constexpr int kCore = 1;

List<int> runesThat(bool core) {
    List<int> ids = SD::fufa_fuwen_Dic.keys();
    std::erase_if(ids, [core](int id) { return (SD::fufa_fuwen_Dic.at(id).type == kCore) != core; });
    return ids;
}

// What a cast does to the dummies, by point of energy.
double worthOf(const std::string& runes) {
    constexpr double kSeconds = 30, kLook = 0.5;
    constexpr int kPlenty = 1'000'000;
    Player::run("home");
    Player::run("talisman " + runes);
    Arena arena;
    arena.forgetSkills();
    simpleSkillSystem& skills = *arena.hero().sksys;
    skills.AttonFuFaSkill();
    skills.addAllFuNeng(kPlenty);
    for (double time = 0; time < kSeconds; time += kLook) arena.play(kLook), arena.putBack();
    const auto& [skill, talisman] = *skills.fufaSkillDic.begin();
    return fightState.damageDone / fightState.dicSkillCountRecode[skill] / talisman->costFuNeng;
}

// By the mean of all talismans: knock-back and speed make one hit more and another less.
void tryRune(const std::string& id) {
    constexpr double kChance = 0.02, kLeast = 0.01;
    constexpr int kPush = 8;                           // place of that value
    static std::map<int, double> bare;
    double sum = 0;
    for (const int core : runesThat(true)) {
        if (!bare.contains(core)) bare[core] = worthOf(std::to_string(core));
        sum += std::log(worthOf(std::to_string(core) + " " + id) / bare[core]);
    }
    const double gain = std::exp(sum / runesThat(true).count()) - 1;
    if (gain < -kChance) throw Failure("makes talismans weaker by " + text::format(-gain * 100, "F0") + " %");
    if (gain < kLeast && SD::fufa_fuwen_Dic.at(number(id)).values(1, false)[kPush] == 0) throw Failure("does hardly anything for most talismans");
}

// The core rune of the same art that is a grade lower; 0 without one.
int plainOf(int core) {
    const std::string& name = SD::fufa_fuwen_Dic.at(core).name;
    for (const int other : runesThat(true))
        if (other != core && SD::fufa_fuwen_Dic.at(other).name == text::replaced(name, "真", "")) return other;
    return 0;
}

void tryCore(const std::string& id) {
    constexpr double kLeast = 0.1;
    const double gain = worthOf(id) / worthOf(std::to_string(plainOf(number(id)))) - 1;
    if (gain < kLeast) throw Failure("does " + text::format(gain * 100, "F0") + " % more than the grade below it");
}

List<int> finerCores() {
    List<int> ids = runesThat(true);
    std::erase_if(ids, [](int id) { return !plainOf(id); });
    return ids;
}

const Walks walks{{"rune", [] { return idsOf(runesThat(false)); }, tryRune},
                  {"core", [] { return idsOf(finerCores()); }, tryCore}};

}  // namespace
