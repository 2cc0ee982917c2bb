#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/DamageDone.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Perks.h"
#include "core/pure/Helper.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "play/OpenBattle.h"
#include "play/Player.h"
#include "play/check/Arena.h"

// Treasures, tried and weighed: tools/balance makes docs/treasures.md of these commands.

namespace {

// treasure FUSION [PERK ...]: the hero casts this fused form alone, with those perks. A third step is cast at once.
std::string treasure(const List<std::string>& words) {
    charStatus& hero = *battle().chinfo;
    const entries& fusion = SD::entries_Dic.at(Player::whole(words[0]));
    for (const int known : hero.sksys->getSkillList()) hero.sksys->removeSkill(known);
    hero.sksys->AddSkill(fusion.addSkill);
    battle().topUI->togAutoHeroSkill->set(false);
    for (int i = 1; i < words.count(); ++i) {
        const int perk = Player::whole(words[i]);
        if (SD::fabaoEntries_Dic.has(perk)) hero.addPoSkillFabaoEntries(perk);
        else hero.addEntrie(perk);
    }
    for (const fabaoExSkill& extra : hero.fabaoExSys->takeSkills()) {
        hero.fabaoExSys->addSkill(extra);
        hero.fabaoExSys->doSkill(extra.skillid);
    }
    return {};
}

// weigh dummies SECONDS FUSION [PERK ...]: the damage a second in attacks of the hero, how many dummies bore a buff on
// average, and the percent of his hit points that he won back.
std::string weighOnDummies(double seconds, const List<std::string>& perks) {
    constexpr double kLook = 0.5;      // s
    Arena arena;
    treasure(perks);
    List<std::pair<Ref<Object>, Vec2>> places;
    for (const Ref<Object>& dummy : battleField.targets) places.add({dummy, dummy->position()});
    double marked = 0;
    for (double time = 0; time < seconds; time += kLook) {
        arena.play(kLook);
        for (const auto& [dummy, place] : places) {
            marked += dummy->need<BuffManager>().getAllDebuffLayerCount() > 0;
            if (dummy->need<monsterStatus>().initialSpeed == 0) dummy->setPosition(place);  // thrown back or pulled
        }
    }
    return text::format(damageDone / seconds / double(arena.hero().getHate()), "F1") + " " + text::format(marked * kLook / seconds, "F1") + " " +
           text::format(arena.healed * 100, "F0");
}

// weigh STAGE SECONDS FUSION [PERK ...]: the monsters that fell to a hero whom nothing touches.
std::string weighInStage(const std::string& stage, double seconds, const List<std::string>& perks) {
    Player::run("fight " + stage);
    Random::shared().reseed(1);
    battle().bCanSelectEntries = false;
    battle().chinfo->closeDamgeBox();
    treasure(perks);
    Player::run("auto " + text::plain(seconds));
    return std::to_string(game.curKillNumber);
}

std::string weigh(const List<std::string>& words) {
    const List<std::string> perks(words.begin() + 2, words.end());
    const double seconds = Player::number(words[1]);
    return words[0] == "dummies" ? weighOnDummies(seconds, perks) : weighInStage(words[0], seconds, perks);
}

[[maybe_unused]] const bool known = [] {
    Player::add("treasure FUSION [PERK ...]", 1, 9, treasure);
    Player::add("weigh dummies|STAGE SECONDS FUSION [PERK ...]", 3, 11, weigh);
    Player::add("dummies", 0, 0, [](const List<std::string>&) { return Arena(), std::string(); });
    return true;
}();

}  // namespace
