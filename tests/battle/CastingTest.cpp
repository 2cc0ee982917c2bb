/*
 * Checks that what the config tables name can be drawn, and that the hero in battle wears the
 * right figure. Some tests walk whole tables of heroes, monsters, story speakers, stages and
 * icons; the others start a battle and read the figure of the running hero. Both sides meet in
 * Cast, which turns a figure and a skin into a drawing.
 */
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "config/Story.h"
#include "core/HeroFigure.h"
#include "engine/base/Text.h"
#include "engine/draw/Pixels.h"
#include "engine/draw/figure/Rig.h"
#include "engine/object/Templates.h"
#include "support/BattleFixture.h"
#include <set>

namespace {

using figures::Cast;

class Casting : public BattleFixture {
protected:
    // Looked up at each call, so after a change of form the tests see the present figure and skin.
    static Figure& body() { return *hero().characteAnimation->armatureComponent; }
    static std::string drawing() { return Cast::all().role(body().figure, body().skin).drawing; }
    void beginAs(int heroid) {
        // Has to be set before begin(), so that the battle starts with this hero.
        game.curHero = SD::hero_Dic.at(heroid);
        begin();
    }
};

TEST_F(Casting, EveryHeroHasADrawingOfHisOwn) {
    std::set<std::string> taken;
    for (const auto& [id, row] : SD::hero_Dic) {
        EXPECT_TRUE(Cast::all().lists(heroFigure(id))) << row.name;
        // insert reports false for a drawing already in the set, so two heroes with the same one
        // fail here.
        EXPECT_TRUE(taken.insert(Cast::all().role(heroFigure(id), {}).drawing).second) << row.name;
    }
}

TEST_F(Casting, TheHeroStrikesAsHeCastsAndHisLegsGoOn) {
    beginAs(1);
    hero().sksys->AddSkill(1);
    // Waits for the cast, but at most 150 steps; if none comes, the next line fails.
    for (int i = 0; i < 150 && !body().isPlaying("attack"); ++i) step();
    EXPECT_TRUE(body().isPlaying("attack"));
    // The strike runs beside the main animation and doesn't replace it, so the legs still stand or
    // run.
    EXPECT_EQ(body().playing(), "stand");
    EXPECT_FALSE(hero().characteAnimation->ISRunAttaackPlaying()) << "he could not begin to run";
}

TEST_F(Casting, EveryMonsterAndSpeakerIsCastByHand) {
    begin();
    for (const auto& [id, row] : SD::monster_Dic)
        for (const std::string& look : text::split(row.monsterPre, ',')) {
            // monsterPre can list several looks with commas between them, and each is built once.
            Object* made = Templates::make(look);
            ASSERT_TRUE(made) << look;
            // A look without a Figure has no role to check.
            if (const Figure* figure = made->getBelow<Figure>()) {
                const Cast::Role role = Cast::all().role(figure->figure, figure->skin);
                EXPECT_TRUE(Cast::all().lists(figure->figure)) << row.name;
                EXPECT_TRUE(role.skin.empty() || Cast::all().coat(role.drawing, role.skin)) << row.name << " has no coat " << role.skin;
            }
            made->destroy();
        }
    for (const auto& [id, step] : SD::story_dic)
        for (const std::string& speaker : {step.lefthero, step.righthero})
            if (const std::string picture = speaker.substr(0, speaker.find(':')); picture.starts_with("img_npc_pic_")) {
                // What follows a colon is cut off and the prefix removed; the rest must be a
                // listed npc_ role or a picture that can be drawn.
                const std::string who = text::replaced(picture, "img_npc_pic_", "");
                EXPECT_TRUE(Cast::all().lists("npc_" + who) || FigureSvg::drawn(who)) << speaker;
            }
}

TEST_F(Casting, EveryChapterEndsWithABossOfItsOwn) {
    // The boss of stages 10, 20 and so on up to 80 may appear in no other of the 80 stages, the
    // last ones of other chapters included.
    for (int last = 10; last <= 80; last += 10)
        for (int other = 1; other <= 80; ++other)
            EXPECT_EQ(SD::stage_Dic.at(other).bossid == SD::stage_Dic.at(last).bossid, other == last) << last << " and " << other;
}

TEST_F(Casting, EveryIconOfTheTablesIsChosenByHand) {
    // The tables have different row types, so the lambda is generic and needs just icon and name.
    // An icon passes if it is empty, not made by rule, or contains a colon.
    const auto walk = [](const auto& table) {
        for (const auto& [id, row] : table) EXPECT_TRUE(row.icon.empty() || !Art::byRule(row.icon) || row.icon.find(':') != std::string::npos) << row.name << " " << row.icon;
    };
    walk(SD::Item_Dic);
    walk(SD::zhuangbei_Dic);
    walk(SD::skillInfo_Dic);
    walk(SD::npcSkill_Dic);
    walk(SD::entries_Dic);
    walk(SD::skillbuff_dic);
}

TEST_F(Casting, ALaterFormFightsInItsOwnBody) {
    beginAs(8789);
    EXPECT_EQ(drawing(), "tombkeeper_summer");
}

TEST_F(Casting, TheChosenDressIsWornInBattle) {
    // Chosen before begin(); the skin that the body then wears must be a coat its drawing really
    // has.
    game.dicHeroSelectSkin.set(1, 2);
    begin();
    EXPECT_TRUE(Cast::all().coat(drawing(), body().skin));
}

TEST_F(Casting, ASecondFormIsAnotherDrawing) {
    beginAs(18);
    // Goes there and back, so a form that stays after its end is found too. The steps let the
    // figure follow the flag.
    for (const bool wrath : {true, false}) {
        hero().isHero18BianSheng = wrath;
        step(2);
        EXPECT_EQ(drawing(), wrath ? "monk_wrath" : "monk");
    }
}

TEST_F(Casting, APoisonedHeroReelsAndDoesNotFreeze) {
    begin();
    hero().InPoisonCount = 1;
    hero().characteAnimation->RunAnimation();
    EXPECT_TRUE(body().isPlaying("run2"));
    // The reeling run takes longer than the plain one, which also shows that the figure has it.
    EXPECT_GT(body().length("run2"), body().length("run"));
}

}  // namespace
