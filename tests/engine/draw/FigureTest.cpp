/*
 * Checks how figures play their animations: which events they tell and in what order, what becomes
 * of the Pending that play() returns, and how poses, drawings and pools affect them. The fixture's
 * listeners write every event into one string, pass() moves time on in small steps, and taken()
 * hands the string over and empties it, so a test compares whole sequences and notices an event
 * too many as well as one missing. The tests at the end need no running figure: they go through
 * the motion and cast data for gaps.
 */
#include "engine/base/Log.h"
#include "engine/draw/Figure.h"
#include "engine/draw/figure/Rig.h"
#include "engine/object/Loop.h"
#include "engine/object/Pool.h"
#include <gtest/gtest.h>

namespace {

class FigureTest : public testing::Test {
protected:
    Figure& make(const char* name) {
        // The name serves both the object and the drawing; the listeners are attached before
        // anything plays, so the first event is heard too.
        Figure& figure = Object::make(name).add<Figure>();
        figure.figure = name;
        listen(figure);
        return figure;
    }
    void listen(Figure& figure) {
        figure.loopComplete.listen(ear, "loop", [this](const std::string& animation) { heard += animation + ":loop "; });
        figure.complete.listen(ear, "all", [this](const std::string& animation) { heard += animation + ":all "; });
        figure.frameEvent.listen(ear, "frame", [this](const std::string& animation, const std::string& event) {
            heard += animation + ":" + event + " ";
        });
    }
    static void pass(float seconds) {
        // Time goes on in whole steps: what is left over, however small, costs one more step of
        // 0.02. The limits in the tests therefore leave some room.
        for (; seconds > 0; seconds -= 0.02f) Figure::advanceAll(0.02f);
    }
    // Leaves an empty string behind, so the next expectation sees just what has happened since.
    std::string taken() { return std::exchange(heard, {}); }

    void TearDown() override { Loop::clear(); }
    Object& ear = Object::make("ear");
    std::string heard;
};

TEST_F(FigureTest, TellsEachPassAndTheEndOnce) {
    struct Case { const char* animation; int times; float seconds; const char* heard; };
    // The third number is how long to wait, chosen to lie past the end where an end is expected.
    // With 0 times the attack repeats without end: one second holds two whole passes and the hit
    // of a third. kStored leaves the number of passes to the animation itself, which gives one for
    // "attack" and no end for "run". Within a pass the events of its frames come before ":loop",
    // and ":all" follows the last ":loop".
    for (const Case& c : {Case{"attack", 1, 3, "attack:hit attack:loop attack:all "},
                          Case{"attack", Figure::kStored, 3, "attack:hit attack:loop attack:all "},
                          Case{"attack", 2, 3, "attack:hit attack:loop attack:hit attack:loop attack:all "},
                          Case{"stand", 1, 3, "stand:loop stand:all "},
                          Case{"run", Figure::kStored, 1.2f, "run:loop run:loop "},      // endless by itself
                          Case{"attack", 0, 1, "attack:hit attack:loop attack:hit attack:loop attack:hit "},
                          Case{"bump", 1, 3, "bump:bump1 bump:bump2 bump:loop bump:all "}}) {
        SCOPED_TRACE(c.animation);
        Figure& hero = make("hero");
        const Pending end = hero.play(c.animation, c.times);
        pass(c.seconds);
        EXPECT_EQ(taken(), c.heard);
        // Whether the animation should have ended is read from the expected text, so the three
        // ways of asking, completed(), isPlaying() and the Pending, are held against the same
        // answer as the events.
        const bool all = std::string_view(c.heard).find(":all") != std::string_view::npos;
        EXPECT_EQ(hero.completed(c.animation), all);
        EXPECT_EQ(hero.isPlaying(c.animation), !all);
        EXPECT_EQ(end.state(), all ? Pending::State::Done : Pending::State::Open);
        // The next case makes another "hero"; this one would otherwise go on and write into the
        // same string.
        hero.object().destroy();
    }
}

TEST_F(FigureTest, ALongFrameLosesNoPass) {
    make("hero").play("run", 3);
    // One advance far longer than all three passes: each must still be told singly, not folded
    // into one.
    Figure::advanceAll(10);
    EXPECT_EQ(taken(), "run:loop run:loop run:loop run:all ");
}

TEST_F(FigureTest, WhatIsReplacedStoppedOrFrozenNeverCompletes) {
    Figure& hero = make("hero");
    // The Pending is kept beyond the next play(), which must cut it at once, without an advance in
    // between.
    const Pending replaced = hero.play("attack", 1);
    pass(0.1f);
    const Pending stopped = hero.play("cast", 1);
    EXPECT_EQ(replaced.state(), Pending::State::Cut);
    pass(0.1f);
    // Stopped after about 0.1 seconds, before its hit, which is why the hit is still to come when
    // it is resumed below.
    hero.stop("cast");
    EXPECT_EQ(stopped.state(), Pending::State::Cut);
    pass(3);
    EXPECT_EQ(taken(), "");
    EXPECT_FALSE(hero.isPlaying("cast"));

    // The Pending of the stopped play stays cut; the events are told for the resumed one.
    hero.play({});                                     // goes on where it stopped
    // A time scale of 0 and switching off ticking must each hold the animation without losing its
    // place; the full sequence at the end shows that neither did.
    hero.timeScale = 0;
    pass(3);
    EXPECT_EQ(taken(), "");
    hero.timeScale = 1;
    hero.ticking = false;
    pass(3);
    EXPECT_EQ(taken(), "");
    hero.ticking = true;
    pass(3);
    EXPECT_EQ(taken(), "cast:hit cast:loop cast:all ");
}

TEST_F(FigureTest, AListenerMayPlayTheNextPhaseOrRemoveTheFigure) {
    Figure& boss = make("giant");
    Figure& other = make("wolf");
    // Takes the place of the listener from make(), as owner and key are the same: otherwise
    // "s1_1:all " would be in the text as well.
    boss.complete.listen(ear, "all", [&](const std::string& animation) {
        heard += animation + " ";
        // All of this happens inside advanceAll(), called from the figure that is just being
        // advanced. The last branch destroys that very figure and switches off another, so the
        // walk over the figures must bear both.
        if (animation == "s1_1") boss.play("s1_2", 1);
        else if (animation == "s1_2") boss.play("die", 1);
        else boss.object().destroy(), other.object().activate(false);
    });
    boss.loopComplete.dropAll();
    boss.frameEvent.dropAll();
    boss.play("s1_1", 1);
    other.play("attack", 0);
    // In 8 seconds it lives through 0.008 of its own: it stays among the advancing figures but
    // reaches no event that would mix into the text.
    other.timeScale = 0.001f;
    pass(8);
    EXPECT_EQ(taken(), "s1_1 s1_2 die ");
    EXPECT_FALSE(other.object().shown());
}

TEST_F(FigureTest, AnyNamePlaysAndEnds) {
    // Neither a drawing nor an animation needs to be known: an unknown name still gets a motion
    // with a hit and an end.
    for (const char* figure : {"hero", "wolf", "giant", "monster_5_Armature", "nobody knows this one"})
        for (const char* animation : {"s2_2", "hand_s1", "powerful-magic-invincible", "shouji", "tupo", "zzz"}) {
            SCOPED_TRACE(std::string(figure) + " " + animation);
            Figure& any = make(figure);
            EXPECT_TRUE(any.has(animation));
            EXPECT_GE(any.length(animation), 0.3f);
            EXPECT_LE(any.length(animation), 3);
            any.play(animation, 1);
            // Just beyond the longest length allowed above, so whatever is played has ended.
            pass(3.1f);
            EXPECT_EQ(taken(), std::string(animation) + ":hit " + animation + ":loop " + animation + ":all ");
            any.object().destroy();
        }
}

TEST_F(FigureTest, OnlySomeHaveWhatTheGameAsksFor) {
    struct Case { const char *figure, *animation; bool has; };
    // Unlike the made-up names above, which has() accepts for everyone, some names are answered
    // with no unless the drawing is one that has them. The same name therefore appears with both
    // answers, such as "yujian" for "wolf" and "hero3".
    for (const Case& c : {Case{"wolf", "run", true}, Case{"wolf", "die", true},
                          Case{"wolf", "yujian", false}, Case{"hero3", "yujian", true},
                          Case{"wolf", "change", false}, Case{"tree_change", "change", true}, Case{"wolf", "die_stand", false},
                          Case{"hero18", "run_B", true}, Case{"hero1", "stand2", true}, Case{"wolf", "run_B", false}, Case{"wolf", "s3_b_X", true}}) {
        SCOPED_TRACE(std::string(c.figure) + " " + c.animation);
        EXPECT_EQ(make(c.figure).has(c.animation), c.has);
    }
}

TEST_F(FigureTest, AnAttackOverARunMovesOnlyWhatHangsOnItsBone) {
    // Two equal figures run in step, so any distance between the same parts comes from the attack
    // alone.
    Figure &runs = make("hero"), &attacks = make("hero");
    runs.play("run");
    attacks.play("run");
    attacks.playOver("attack", 1, "upperbody", 1);
    // Long enough for the attack to have moved the arm, short enough for it to be still under way.
    pass(0.16f);
    const auto apart = [&](const char* part) { return (runs.partPosition(part) - attacks.partPosition(part)).length(); };
    EXPECT_LT(apart("leg_near"), 0.001f);
    EXPECT_GT(apart("fore_near"), 0.05f);
    // The animation laid over does not replace the one beneath, which playing() goes on naming.
    EXPECT_EQ(attacks.playing(), "run");
    pass(1);                                           // it has ended, the run goes on with the whole body
    EXPECT_TRUE(attacks.completed("attack"));
    EXPECT_LT(apart("fore_near"), 0.001f);
}

TEST_F(FigureTest, ACopyStandsLikeAFigureThatHasJustChangedItsDrawing) {
    Figure &figure = make("hero"), &copy = make("wolf");
    figure.play("run");
    pass(0.1f);
    // No advance follows: both figures must take up the new drawing when their parts are asked
    // for. The comparison is exact, so the two poses have to be reckoned from the same state.
    figure.figure = "wolf";
    copy.standLike(figure);
    for (const figures::Rig::Part& part : figures::Rig::of("wolf").parts)
        EXPECT_EQ(copy.partPosition(part.id), figure.partPosition(part.id)) << part.id;
}

TEST_F(FigureTest, ReturningToItsPoolEndsWhatOthersWaitFor) {
    Pool pool(Object::make("pools"));
    const auto take = [&]() -> Figure& {
        // The function makes a wolf for the first take; the second must return the one given back,
        // as the comparison of addresses below demands.
        return *pool.take("wolf", {}, 0, [] {
            Object& made = Object::make("wolf");
            made.add<Figure>().figure = "wolf";
            return &made;
        })->get<Figure>();
    };
    Figure& wolf = take();
    const Pending waits = wolf.play("attack", 1);
    // The wolf is not destroyed, so the reference stays good; but whoever waits for its attack
    // must be released now, not when somebody takes it again.
    pool.giveBack(&wolf.object());
    EXPECT_EQ(waits.state(), Pending::State::Cut);
    pass(2);
    EXPECT_EQ(&take(), &wolf);
    pass(0.02f);
    // Nothing of the former life is left: the reused figure stands instead of finishing its
    // attack.
    EXPECT_EQ(wolf.playing(), "stand");
}

// Each drawing has the motions that every fight needs, made for its own body: nothing in the files names a part in vain.
TEST(FigureData, EveryDrawingCanFight) {
    // Compared at the end instead of with zero, since earlier tests of the same program may have
    // logged errors.
    const int errors = Log::errors();
    const figures::Motions& motions = figures::Motions::all();
    for (const char* drawing : {"hero", "maid", "disciple", "corpse", "king", "wolf", "fox", "toad", "bat", "giant", "stump", "lantern"}) {
        SCOPED_TRACE(drawing);
        const figures::Rig& rig = figures::Rig::of(drawing);
        EXPECT_GT(rig.shadow, 0);                      // only a drawing with a line in the cast has one
        for (const char* name : {"stand", "run", "attack", "hurt", "die", "appear"}) {
            SCOPED_TRACE(name);
            const figures::Motion& motion = motions.motion(rig.family, name);
            // Catches a motion of another name that was handed out in place of a missing one.
            EXPECT_EQ(motion.name, name);
            // A motion written for another body would move few or no parts of this rig.
            EXPECT_GE(rig.moves(motion).size(), 3u);
        }
    }
    EXPECT_EQ(Log::errors(), errors);
}

TEST(FigureData, ExtrasDifferAndCoatsAreAsWritten) {
    const figures::Cast& cast = figures::Cast::all();
    // Neither name needs a line in the cast, as the next check shows for the first, yet the two
    // must not look alike.
    EXPECT_NE(cast.role("monster_1", {}).skin, cast.role("monster_2", {}).skin);
    EXPECT_FALSE(cast.lists("monster_1"));
    // The coat's colour has to arrive in the definitions of the finished drawing, not just in the
    // data.
    EXPECT_NE(FigureSvg::of("wolf", "snow").defs.find("#9FB6CE"), std::string::npos);
}

}  // namespace
