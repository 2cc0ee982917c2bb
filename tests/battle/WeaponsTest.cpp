/*
 * Plays fights with chosen weapons in a simulated battle and checks what a cast does to the hero,
 * the camera and the enemies. Apart from the first test, which casts nothing, a test wears its
 * weapons and begins the battle through start(), casts with fire(), lets time run with step() or
 * pass(), and where it needs to, takes the cast back with end(). The cast under way is kept in one
 * shared field, so end() has to come after fire().
 */
#include "battle/hud/FightTopUI.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/GameObjectPool.h"
#include "core/Layers.h"
#include "engine/draw/Camera.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "support/BattleFixture.h"

namespace {

class MainWeapons : public BattleFixture {
protected:
    // Looked up by the weapon's number without the 99, as in at(101). fire() overwrites it, so
    // take what you need from it before casting again.
    std::optional<shenBinCtrl::Deployed> running;

    // The first as the main one.
    static void wear(const List<int>& weapons) {
        game.addShenshi = 1000;
        int slot = 0;
        for (const int weapon : weapons) {
            // The item id is the weapon's number with 99 written before it: 102 becomes 99102.
            // Slots count from 1, as the index is raised before it is stored, and equip() gets
            // that same slot.
            const int item = std::stoi("99" + std::to_string(weapon)), onlyid = getOnlyId(game);
            game.dicShenBin[item].list.add(shengbinLV{.onlyid = onlyid, .itemid = item, .lv = 1, .start = 1, .index = ++slot});
            shenBinCtrl::equip(onlyid, slot);
        }
    }

    // A battle with these worn. The hero casts nothing else.
    void start(const List<int>& weapons) {
        touching = true;
        wear(weapons);
        begin();
        for (const int skill : hero().sksys->getSkillList()) hero().sksys->removeSkill(skill);
    }

    void TearDown() override { touching = false, BattleFixture::TearDown(); }
    void fire() { running = shenBinCtrl::DeploySkills(), hero().deplayerShenBinSkilling = true; }
    void end(bool byHand) { shenBinCtrl::unDeploySkills(running, byHand), hero().deplayerShenBinSkilling = false; }
    static List<Object*> out(const char* bullet) { return GameObjectPool::instance->FindActiveObject(bullet); }

    monsterStatus& dummy(Vec2 at) {
        monsterStatus& one = spawn(101, at);
        // Enough health to show blows as a loss without dying of them, and no speed, so that it
        // stays where the test puts it.
        one.MAXHP = one.HP = 1e9;
        one.maxSpeed = one.initialSpeed = 0;
        return one;
    }
};

TEST_F(MainWeapons, WhoseSenseIsShortHasNoButtonAndAllTheOthers) {
    wear({102, 202, 203});
    // Takes away the surplus and one more: with a sense of 1030 and a cost of 200, 831 go and 199
    // are left, one too few.
    game.addShenshi -= getShenShi(game) - shenBinCtrl::costShenShi() + 1;
    begin();
    EXPECT_FALSE(fight().topUI->btnShenBing->object().active());
    EXPECT_TRUE(shenBinCtrl::hasEquipShenBin(203));
}

TEST_F(MainWeapons, FrostDrawsTheCameraBackAlsoWhereTheViewIsWideAndLeavesItAsItWas) {
    start({110});
    for (const float usual : {7.0f, 10.0f}) {
        fight().cv->size = fight().usualDistance = usual;
        fire();
        step(60);
        EXPECT_NEAR(fight().cv->size, usual + 1, 0.21);
        end(false);
        step(60);
        EXPECT_NEAR(fight().cv->size, usual, 0.11);
    }
}

TEST_F(MainWeapons, ThunderHurtsOnlyInItsWindow) {
    start({102});
    fire();
    step(2);
    const Ref<Object> strike = out("bullet_shenBin102")[0];
    strike->setPosition({60, 60});     // where no other bolt falls
    monsterStatus& early = dummy({60, 60});
    pass(0.3);
    EXPECT_EQ(early.HP, early.MAXHP);
    pass(0.3);
    EXPECT_LT(early.HP, early.MAXHP);

    // Put on the same spot after the bolt has struck, about 0.6 seconds into the cast, so that its
    // full health shows the window has closed.
    monsterStatus& late = dummy({60, 60});
    pass(0.5);
    EXPECT_EQ(late.HP, late.MAXHP);
}

TEST_F(MainWeapons, TheRecallTakesTheHeroToWhereTheSwordsMeet) {
    start({123});
    const Vec2 centre = hero().object().position();
    fire();
    EXPECT_EQ(out("bullet_shenbing123").count(), 36);
    // The hero steps away from where the swords were cast, otherwise the jump back to the centre
    // could not be told from standing still.
    hero().object().setPosition(centre + Vec2{4, 0});
    pass(0.5);
    end(true);
    EXPECT_EQ(hero().object().position(), centre);
    EXPECT_TRUE(out("bullet_shenbing123").empty());
}

TEST_F(MainWeapons, AnOrbitGoesOnWhereTheLastOneStopped) {
    start({101});
    fire();
    pass(1);
    const float angle = running->at(101)->angle();
    end(false);
    fire();
    EXPECT_NEAR(running->at(101)->angle(), angle, 0.01);
}

TEST_F(MainWeapons, TheSwordDemonStrikesOneEnemyAfterEachRest) {
    start({109});
    monsterStatus& enemy = dummy(hero().object().position() + Vec2{3, 0});
    int blows = 0;
    enemy.OnDamageEvent.listen(hero(), "test", [&](double) { ++blows; });
    pass(3);
    EXPECT_EQ(blows, 0);
    pass(6);
    EXPECT_EQ(blows, 2);
}

TEST_F(MainWeapons, NoJumpGoesThroughAnAirWall) {
    start({118});
    // Each box is 1 wide around 6.5, so its near face stands at 6; the check below allows 0.01
    // beyond that for rounding.
    for (const Vec2 side : {Vec2{1, 0}, Vec2{-1, 0}}) {        // diagonally they are farther than 7
        Object& wall = Object::make("wall");
        wall.tag = "kongqiqiang";
        wall.layer = On::kongqiqiang;
        wall.setPosition(side * 6.5f);
        Collider& box = wall.add<Collider>();
        box.shape = Collider::Shape::Box;
        box.setSize({1, 40});
    }
    for (int jump = 0; jump < 20; ++jump) {
        hero().object().setPosition({});
        step();
        fire();
        EXPECT_LE(std::abs(hero().object().position().x), 6.01f);
        end(false);
    }
}

TEST_F(MainWeapons, SpecialEffectsRaiseTheirAttributeOnceWhileItRuns) {
    start({116, 213, 203});
    const int pierce = hero().getBalllisticPass();
    const float defence = hero().getDefense();
    // The second cast would start from a raised value if end() had left the bonus in place, and
    // the sums would no longer match.
    for (int cast = 0; cast < 2; ++cast) {
        fire();
        EXPECT_EQ(hero().getBalllisticPass(), pierce + toInt(shenBinCtrl::effect1(213)));
        EXPECT_EQ(hero().getDefense(), defence + shenBinCtrl::effect1(203));
        end(false);
        EXPECT_EQ(hero().getBalllisticPass(), pierce);
    }
}

}  // namespace
