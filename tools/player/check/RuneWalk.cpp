#include "battle/hero/FightState.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/fufaSkill.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Talisman.h"
#include "core/GameObjectPool.h"
#include "engine/base/Text.h"
#include "player/check/Arena.h"
#include "player/check/Walk.h"
#include <cmath>
#include <map>

// The walk over ordinary runes: a talisman with one does more damage for its energy than without, or throws enemies back. And over
// core runes: one does more than the core rune of the grade below, and its bullets grow with more range unless its card says otherwise.

namespace {

constexpr int kCore = 1;               // type

List<int> runesThat(bool core) {
    List<int> ids = SD::fufa_fuwen_Dic.keys();
    std::erase_if(ids, [core](int id) { return (SD::fufa_fuwen_Dic.at(id).type == kCore) != core; });
    return ids;
}

void wear(const std::string& runes) {  // ids, the core rune first
    Player::run("home");
    Player::run("talisman " + runes);
}

// The hero casts nothing but his talisman, and that as often as it can be.
simpleSkillSystem& castOnlyTalisman(Arena& arena) {
    constexpr int kPlenty = 1'000'000;                 // energy
    arena.forgetSkills();
    simpleSkillSystem& skills = *arena.hero().sksys;
    skills.AttonFuFaSkill();
    skills.addAllFuNeng(kPlenty);
    return skills;
}

// The damage that a cast does to the dummies for each point of energy.
double worthOf(const std::string& runes) {
    constexpr double kSeconds = 30, kLook = 0.5;       // s; how often the dummies are put back
    wear(runes);
    Arena arena;
    const simpleSkillSystem& skills = castOnlyTalisman(arena);
    for (double time = 0; time < kSeconds; time += kLook) arena.play(kLook), arena.putBack();
    const auto& [skill, talisman] = *skills.fufaSkillDic.begin();
    return fightState.damageDone / fightState.dicSkillCountRecode[skill] / talisman->costFuNeng;
}

// A rune is judged by its mean gain over all core runes: knock-back and speed make one talisman hit more and another less.
void tryRune(const std::string& id) {
    constexpr double kChance = 0.02, kLeast = 0.01;    // shares: a loss that may be chance; the least gain
    constexpr int kPush = 8;                           // knock-back's place among a rune's nine values, from 0
    static std::map<int, double> bare;                 // worth without the rune, by core rune
    double sum = 0;
    for (const int core : runesThat(true)) {
        if (!bare.contains(core)) bare[core] = worthOf(std::to_string(core));
        sum += std::log(worthOf(std::to_string(core) + " " + id) / bare[core]);
    }
    const double gain = std::exp(sum / runesThat(true).count()) - 1;
    if (gain < -kChance) throw Failure("makes talismans weaker by " + text::format(-gain * 100, "F0") + " %");
    if (gain < kLeast && SD::fufa_fuwen_Dic.at(number(id)).values(1, false)[kPush] == 0) throw Failure("does hardly anything for most talismans");
}

// The core rune of the grade below, whose name is the same without "真"; 0: there is none.
int plainOf(int core) {
    const std::string& name = SD::fufa_fuwen_Dic.at(core).name;
    for (const int other : runesThat(true))
        if (other != core && SD::fufa_fuwen_Dic.at(other).name == text::replaced(name, "真", "")) return other;
    return 0;
}

// The scale of a talisman's largest bullet; range: percent added.
double largestBullet(const std::string& core, double range) {
    constexpr double kSeconds = 6, kLook = 0.1;        // s
    wear(core);
    Arena arena;
    simpleSkillSystem& skills = castOnlyTalisman(arena);
    const auto& [id, talisman] = *skills.fufaSkillDic.begin();
    talisman->fufaAttrDic.set(AttrType::ammorange, range);
    double largest = 0;
    const auto look = [&, skill = id](const std::string& name, int) {
        for (Object* thing : GameObjectPool::instance->FindActiveObject(name))
            if (const auto* hits = thing->get<simpleButtleControll>(); hits && hits->skillCfg && hits->skillCfg->id == skill)
                largest = std::max(largest, double(thing->localScale().x));
    };
    for (double time = 0; time < kSeconds; time += kLook) arena.play(kLook), GameObjectPool::instance->eachPool(look);
    return largest;
}

void tryCore(const std::string& id) {
    constexpr double kLeast = 0.1;                     // share that it must do more than the grade below
    const bool isFixed = text::split(SD::fufa_fuwen_Dic.at(number(id)).fixed, ',').contains(std::to_string(AttrType::ammorange));
    if (largestBullet(id, 100) > largestBullet(id, 0) == isFixed) throw Failure(isFixed ? "grows by a range that its card calls fixed" : "its card promises a range that its bullets don't gain");
    if (!plainOf(number(id))) return;
    const double gain = worthOf(id) / worthOf(std::to_string(plainOf(number(id)))) - 1;
    if (gain < kLeast) throw Failure("does " + text::format(gain * 100, "F0") + " % more than the grade below it");
}

const Walks walks{{"rune", [] { return idsOf(runesThat(false)); }, tryRune},
                  {"core", [] { return idsOf(runesThat(true)); }, tryCore}};

}  // namespace
