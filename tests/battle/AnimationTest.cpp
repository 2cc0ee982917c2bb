/*
 * Checks how CharacterArmatureAnimtion chooses, holds and ends animations and tints, on a bare
 * unit whose child draws the figure. The fixture runs without a fight and moves the loop on by
 * hand, so a test decides exactly how much time goes by. What plays is asked of the animation
 * component, while tint and dissolve are read from the figure's paint.
 */
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"
#include <gtest/gtest.h>

namespace {

class AnimationTest : public testing::Test {
protected:
    AnimationTest() {
        Loop::clear();
        game.fightCtrl = nullptr;
        Object& unit = Object::make("unit");
        Figure& drawn = Object::make("armature", &unit).add<Figure>();
        drawn.figure = "hero";
        animation = unit.add<CharacterArmatureAnimtion>();
        figure = drawn;
        pass(2);  // the last hit is long ago
    }
    ~AnimationTest() override { Loop::clear(); }

    static void pass(double seconds) {
        // A remainder shorter than a step still costs a whole one; the tolerance keeps rounding
        // errors from adding another.
        for (double left = seconds; left > 1e-6; left -= Time::kStep) Loop::frame(Time::kStep, false);
    }
    // Flash and ice both show in the outline, so this can't tell which of them is on.
    bool tinted() const { return figure->paint.outline.a > 0; }

    Ref<CharacterArmatureAnimtion> animation;
    Ref<Figure> figure;
};

TEST_F(AnimationTest, WhatPlaysIsNotBegunAnew) {
    int passes = 0;
    figure->loopComplete.listen(*figure, "count", [&](const std::string&) { ++passes; });
    const float half = figure->length("run") / 2;
    animation->PlayeAnimtion2("run", -1);
    // The two stretches add up to one length plus 0.04 s, so one pass ends. Had the second call
    // begun anew, only half would have been played and the count would be 0.
    pass(half + 0.04);
    animation->PlayeAnimtion2("run", -1);
    pass(half);
    EXPECT_EQ(passes, 1);

    animation->StopAnim("run");
    pass(1);
    EXPECT_EQ(passes, 1);
    animation->PlayeAnimtion2("run", -1);
    EXPECT_TRUE(animation->IsRunPlaying());
}

TEST_F(AnimationTest, TheDeadStayDownUntilTheirNextUse) {
    animation->DieAnimation();
    EXPECT_TRUE(animation->IsPlaying("die"));
    animation->StandAnimation();
    animation->RunAnimation();
    EXPECT_TRUE(animation->IsPlaying("die"));
    // The name "die" is what holds back the calls above; overwriting it is enough to let the unit
    // run again.
    animation->lastAnimtionName = "stand";
    animation->RunAnimation();
    EXPECT_TRUE(animation->IsRunPlaying());
}

TEST_F(AnimationTest, AMissingOneOnlyStopsTheLast) {
    figure->figure = "wolf";
    ASSERT_FALSE(figure->has("yujian"));
    animation->PlayeAnimtion2("run", -1);
    // The wolf lacks this animation: the request ends the run, yet the last name stays that of the
    // run.
    animation->PlayeAnimtion2("yujian", -1);
    EXPECT_FALSE(animation->IsRunPlaying());
    EXPECT_EQ(animation->lastAnimtionName, "run");
}

TEST_F(AnimationTest, AnAttackEndsInTheStance) {
    animation->PlayeAnim(AnimiType::EventAttack, 1);
    EXPECT_TRUE(animation->IsPlaying("attack"));
    pass(figure->length("attack") + 0.1);
    EXPECT_TRUE(animation->IsRunPlaying());  // those who aren't the hero run
}

TEST_F(AnimationTest, TheHeroAttacksBackwardsWhenItWalksAway) {
    animation->isPlayer = true;
    animation->LoaclAtRight();
    animation->SetMoveDir(false);
    // Facing one way and moving the other gives a single backward animation; once both agree, run
    // and attack play together.
    animation->RunAttactAnimation(true);
    EXPECT_TRUE(animation->IsPlaying("back_attack"));
    animation->SetMoveDir(true);
    animation->RunAttactAnimation(true);
    EXPECT_TRUE(animation->IsPlaying("run") && animation->IsPlaying("run_attack"));
}

TEST_F(AnimationTest, TintsOfHitsAndIceEndInTime) {
    struct Case {
        const char* what;
        bool frozenFirst, hitFirst, hitAgain;  // hitAgain: 0.5 s later
        double endsAfter;
    };
    for (const Case& c : {Case{"a hit", false, true, false, 0.1}, Case{"ice", true, false, false, 3},
                          Case{"a hit ends the ice", true, true, false, 0.1}, Case{"a later one too", true, false, true, 0.6}}) {
        SCOPED_TRACE(c.what);
        // Longer than the longest tint, 3 s, so nothing is left over from the case before.
        pass(5);
        if (c.frozenFirst) animation->setBinDoing();
        if (c.hitFirst) animation->Flash();
        ASSERT_TRUE(tinted());
        if (c.hitAgain) pass(0.5), animation->Flash();
        // The checks lie on both sides of the end. In the last case the hit comes at 0.5 s, the
        // tint is still there at 0.56 s and gone at 0.62 s.
        pass(c.endsAfter - (c.hitAgain ? 0.5 : 0) - 0.04);
        EXPECT_TRUE(tinted());
        pass(0.06);
        EXPECT_FALSE(tinted());
    }
}

TEST_F(AnimationTest, AHitDuringAFlashShowsNothingNew) {
    animation->Flash();
    animation->setBinDoing();                // as long as the ice lasts, so does the flash
    pass(1);
    // Were this a new flash, it would end the tint at 1.1 s. Instead the tint is still there at 2
    // s and gone by 3.1 s, as the ice alone would have it.
    animation->Flash();
    pass(1);
    EXPECT_TRUE(tinted());
    pass(1.1);
    EXPECT_FALSE(tinted());
    animation->Flash();
    EXPECT_TRUE(tinted());
}

TEST_F(AnimationTest, WhatIsTakenAwayWhileTintedOrLockedComesBackClean) {
    animation->Flash();
    animation->setLockAnimtion(10);
    // Switching the object off has to drop both the tint and the lock, which otherwise had nearly
    // 10 s to go.
    animation->object().activate(false);
    animation->object().activate(true);
    EXPECT_FALSE(tinted());
    pass(0.2);
    animation->Flash();
    EXPECT_TRUE(tinted());
    animation->RunAnimation();
    EXPECT_TRUE(animation->IsRunPlaying());
}

TEST_F(AnimationTest, ALockedOneNeitherChangesNorTurns) {
    animation->PlayeAnimtion2("stand", -1);
    animation->setLockAnimtion(1);
    animation->RunAnimation();
    animation->LoaclAtLeft();
    EXPECT_FALSE(animation->IsRunPlaying());
    EXPECT_TRUE(animation->isRight);
    animation->SkillLookatLeft();            // skills turn it anyway
    EXPECT_TRUE(figure->flipX);
    pass(1.1);
    animation->RunAnimation();
    EXPECT_TRUE(animation->IsRunPlaying());
}

TEST_F(AnimationTest, DissolvesAndIsWholeAgain) {
    animation->startXiaoRongXiaoGuai();
    pass(0.06);
    EXPECT_GT(figure->paint.dissolve, 0);
    // By now 0.26 s have gone by, enough for the amount to reach its full 1.
    pass(0.2);
    EXPECT_GE(animation->amount, 1);
    animation->resetXiaoRong();
    EXPECT_EQ(figure->paint.dissolve, 0);
}

}  // namespace
