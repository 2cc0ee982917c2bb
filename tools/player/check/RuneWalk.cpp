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

// The walk over ordinary runes: a talisman does more with one than without, for the energy that it takes, or
// throws back. And over the core runes: one that has a plain one does more for it than that, and their cards promise
// no range that their bullets don't gain.

namespace {

constexpr int kCore = 1;

List<int> runesThat(bool core) {
    List<int> ids = SD::fufa_fuwen_Dic.keys();
    std::erase_if(ids, [core](int id) { return (SD::fufa_fuwen_Dic.at(id).type == kCore) != core; });
    return ids;
}

void wear(const std::string& runes) {
    Player::run("home");
    Player::run("talisman " + runes);
}

// The hero casts nothing but his talisman, and that as often as it can be.
simpleSkillSystem& loosen(Arena& arena) {
    constexpr int kPlenty = 1'000'000;
    arena.forgetSkills();
    simpleSkillSystem& skills = *arena.hero().sksys;
    skills.AttonFuFaSkill();
    skills.addAllFuNeng(kPlenty);
    return skills;
}

// What a cast does to the dummies, by point of energy.
double worthOf(const std::string& runes) {
    constexpr double kSeconds = 30, kLook = 0.5;
    wear(runes);
    Arena arena;
    const simpleSkillSystem& skills = loosen(arena);
    for (double time = 0; time < kSeconds; time += kLook) arena.play(kLook), arena.putBack();
    const auto& [skill, talisman] = *skills.fufaSkillDic.begin();
    return fightState.damageDone / fightState.dicSkillCountRecode[skill] / talisman->costFuNeng;
}

// A rune is judged by the mean of all talismans: knock-back and speed make one hit more and another less.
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

// The scale of a talisman's largest bullet, with so much more range.
double largestBullet(const std::string& core, double range) {
    constexpr double kSeconds = 6, kLook = 0.1;
    wear(core);
    Arena arena;
    simpleSkillSystem& skills = loosen(arena);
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
    constexpr double kLeast = 0.1;
    const bool isFixed = text::split(SD::fufa_fuwen_Dic.at(number(id)).fixed, ',').contains(std::to_string(AttrType::ammorange));
    if (largestBullet(id, 100) > largestBullet(id, 0) == isFixed) throw Failure(isFixed ? "grows by a range that its card calls fixed" : "its card promises a range that its bullets don't gain");
    if (!plainOf(number(id))) return;
    const double gain = worthOf(id) / worthOf(std::to_string(plainOf(number(id)))) - 1;
    if (gain < kLeast) throw Failure("does " + text::format(gain * 100, "F0") + " % more than the grade below it");
}

const Walks walks{{"rune", [] { return idsOf(runesThat(false)); }, tryRune},
                  {"core", [] { return idsOf(runesThat(true)); }, tryCore}};

}  // namespace
