#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/FightState.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "config/Perks.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "player/OpenBattle.h"
#include "player/Player.h"
#include "player/check/Arena.h"

// Treasures and arts, tried and weighed: tools/balance is made of these commands.

namespace {

// treasure FUSION [PERK|SKILL ...]: the hero casts this fused form alone, with those perks and other skills; or just the
// skills. A third step is cast at once.
std::string treasure(const List<std::string>& words) {
    charStatus& hero = *battle().chinfo;
    forgetSkills();
    const auto* fusion = SD::entries_Dic.find(Player::whole(words[0]));
    if (fusion) hero.sksys->AddSkill(fusion->addSkill);
    for (int i = fusion ? 1 : 0; i < words.count(); ++i) {
        const int id = Player::whole(words[i]);
        if (SD::fabaoEntries_Dic.has(id)) hero.addPoSkillFabaoEntries(id);
        else if (SD::entries_Dic.has(id)) hero.addEntrie(id);
        else hero.sksys->AddSkill(id);
    }
    for (const fabaoExSkill& extra : hero.fabaoExSys->takeSkills()) {  // third steps, which otherwise wait for their time
        hero.fabaoExSys->addSkill(extra);
        hero.fabaoExSys->doSkill(extra.skillid);
    }
    return {};
}

// `damage` a second, as a multiple of the realm's damage.
std::string pace(double damage, double seconds) { return text::format(damage / seconds / SD::break_Dic.at(game.lv).damage, "F1"); }

// weigh dummies SECONDS FUSION [PERK ...]: the damage, how many dummies bore a buff on average, and the percent of his
// hit points that the hero won back.
std::string weighOnDummies(double seconds, const List<std::string>& perks) {
    constexpr double kLook = 0.5;      // s
    Arena arena;
    treasure(perks);
    double marked = 0;                 // sum over all looks
    for (double time = 0; time < seconds; time += kLook) {
        arena.play(kLook);
        marked += arena.state()[Arena::Marked];
        arena.putBack();
    }
    return pace(fightState.damageDone, seconds) + " " + text::format(marked * kLook / seconds, "F1") + " " + text::format(arena.healed * 100, "F0");
}

// weigh STAGE SECONDS FUSION [PERK ...]: the damage of a hero whom nothing touches, and who keeps away from monsters.
std::string weighInStage(const std::string& stage, double seconds, const List<std::string>& perks) {
    Player::run("fight " + stage);
    Random::shared().reseed(1);
    battle().bCanSelectEntries = false;
    battle().chinfo->closeDamgeBox();
    treasure(perks);
    Player::run("auto " + text::plain(seconds));
    return pace(fightState.damageDone, seconds);
}

std::string weigh(const List<std::string>& words) {
    const List<std::string> perks(words.begin() + 2, words.end());
    const double seconds = Player::number(words[1]);
    return words[0] == "dummies" ? weighOnDummies(seconds, perks) : weighInStage(words[0], seconds, perks);
}

[[maybe_unused]] const bool known = [] {
    Player::add("treasure FUSION [PERK|SKILL ...]", 1, 12, treasure);
    Player::add("weigh dummies|STAGE SECONDS FUSION [PERK|SKILL ...]", 3, 14, weigh);
    Player::add("dummies", 0, 0, [](const List<std::string>&) { return Arena(), std::string(); });
    return true;
}();

}  // namespace
