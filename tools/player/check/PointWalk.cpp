#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "config/Pets.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "engine/base/Text.h"
#include "player/check/Arena.h"
#include "player/check/Walk.h"
#include "sect/techniques/Techniques.h"
#include "state/Player.h"
#include "state/Saves.h"

// The walk over constellation points that need mind arts worn. A hero with such a point, all before it, those arts and one of the pets
// must still strike with every divine ability and a talisman, whether his button presses itself or is left alone.

namespace {

void wear(const mingZuo& point) {
    const int hero = point.id / 10;                    // the id's last digit is the point's place
    if (!isHerounLock(game, hero)) addUnLockHero(game, hero);
    game.dicHeroMingZuo[hero] = point.id % 10;
    game.curHero = SD::hero_Dic.at(hero);
    auto& worn = game.zongMenData;
    worn.dicXinFa.clear(), worn.dicEquipXinFa.clear();
    for (const auto& [art, row] : SD::zongmen_xinfa_dic)
        if (text::split(point.needs, ',').contains(row.name)) worn.dicXinFa[art] = Technique::kTopLevel, worn.dicEquipXinFa[art] = 1;
    if (worn.dicEquipNewFuFa.empty()) Player::run("talisman 1201");
    const List<int> pets = SD::pet_Dic.keys();
    game.petData.index = pets[point.id % pets.count()];  // not always the same: some change what arts do
    saveData();
}

// Teaches the hero all divine abilities and his talisman, and returns all that he can do.
List<int> learnAll(Arena& arena) {
    constexpr int kPlenty = 1'000'000;                 // energy, for the talisman
    simpleSkillSystem& skills = *arena.hero().sksys;
    for (const int art : SD::zongmen_shentong_dic.keys()) skills.AddSkill(art);
    skills.AttonFuFaSkill();
    skills.addAllFuNeng(kPlenty);
    return skills.getSkillList();
}

// Takes the arts that have done damage from the hero and from the list.
void forgetWhoStruck(Arena& arena, List<int>& arts) {
    std::erase_if(arts, [&](int art) {
        if (!fightState.dicSkillHateRecode.has(art)) return false;
        arena.hero().sksys->removeSkill(art);
        return true;
    });
}

void expectAllStrike(Arena& arena, bool buttonPressesItself) {
    constexpr double kLongest = 20, kTogether = 2, kLook = 0.5;  // s
    constexpr int kAnswersHits = 40103;                // an ability that strikes when the hero is hit
    FightTopUI& hud = *game.fightCtrl->topUI;
    charStatus& hero = arena.hero();
    const Vec2 place = hero.object().position();
    hud.togAutoHeroSkill->set(buttonPressesItself);
    fightState.dicSkillHateRecode.clear();
    List<int> silent = learnAll(arena);
    for (double time = 0; time < kLongest && !silent.empty(); time += kLook) {
        if (time >= kTogether) forgetWhoStruck(arena, silent);  // not at once: some need the hits of others
        hero.closeDamgeBox();                          // nothing hits him, as some abilities need; a dash undoes it
        if (silent.contains(kAnswersHits)) Player::run("wound 1");
        arena.play(kLook);
        arena.putBack();
        hero.object().setPosition(place);              // some buttons are a dash
    }
    if (!buttonPressesItself && hud.btnHeroSkill1->pressable) hud.btnHeroSkill1->tap(), arena.play(1);
    forgetWhoStruck(arena, silent);
    std::string names;
    for (const int art : silent) names += " " + SD::skillInfo_Dic.at(art).name;
    if (!names.empty()) throw Failure((buttonPressesItself ? "with an automatic button" : "with a button left alone") + (" these never strike:" + names));
}

void tryPoint(const std::string& id) {
    wear(SD::mingZuo.at(number(id)));
    Arena arena;
    arena.rests = true;
    arena.forgetSkills();
    expectAllStrike(arena, true);
    if (game.fightCtrl->topUI->btnHeroSkill1->object().shown()) expectAllStrike(arena, false);
}

Ids pointsWithNeeds() {
    List<int> ids;
    for (const auto& [id, point] : SD::mingZuo)
        if (!point.needs.empty()) ids.add(id);
    return idsOf(ids);
}

const Walks walks{{"point", pointsWithNeeds, tryPoint}};

}  // namespace
