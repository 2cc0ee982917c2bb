/*
 * Plays a small scene by text commands and checks what each does, how long it takes and why it is
 * refused. Player::run carries out one line, lets frames pass as long as the command lasts, gives
 * back its text and throws a Failure with the reason when it can't be done. The fixture builds the
 * scene Room, whose controls each meet a finger differently, and the tests look at the controls,
 * the time and the player's state afterwards. Clock, Loop, Pointer, Templates and Player are
 * shared by the whole program, so they are set anew around each test.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Pointer.h"
#include "player/Player.h"
#include "state/GameRuning.h"
#include <gtest/gtest.h>

namespace {

// A scene of controls, played by commands as tools/drive does it. There is no screen.
struct CommandsTest : testing::Test {
    int taps = 0;

    void SetUp() override {
        // A fixed moment, so that nothing depends on the day of the run.
        Clock::step(1767225600000);
        Loop::clear();
        Pointer::clear();
        Templates::clear();
        // The canvas reaches 800 to each side, so outside at 2000 lies beyond it. The curtain
        // takes touches at the place of under, which is what makes it cover that button.
        Templates::addText(R"(Room size=1600,720 : Canvas
  free at=-500,0 size=100,60 : Button
  off at=-300,0 size=100,60 hidden : Button
  shut at=-100,0 size=100,60 : Button pressable=no
  under at=100,0 size=100,60 : Button
  curtain at=100,0 size=200,200 : Control takesTouches=yes
  outside at=2000,0 size=100,60 : Button
  words at=300,0 : Text text=静夜
  name at=0,200 size=200,50 : Input limit=3
  list at=500,0 size=200,200 : Scroll
    rows size=200,900
  joystick at=-500,-200 size=190,190 : DragArea)",
                           "test");
        Player::run("scene Room");
        Object::findInScene("Room/free")->need<Button>().onTap([this] { ++taps; });
    }
    void TearDown() override {
        Loop::clear();
        // The frames command changes the length of a frame, and handlers in clockMoved refer to
        // locals of their test; neither may last into the next one.
        Player::frameSeconds = Time::kStep;
        Player::clockMoved = nullptr;
    }

    // What a command is refused with; "" when it is not.
    static std::string refusal(const std::string& line) {
        // Catches Failure alone, so another exception still fails the test instead of passing for
        // a refusal.
        try {
            Player::run(line);
            return "";
        } catch (const Failure& failure) {
            return failure.what();
        }
    }
};

TEST_F(CommandsTest, ARefusalSaysWhy) {
    struct Case { const char *line, *reason; };
    // The lines run one after another in the same scene. A control may be named by its path or by
    // its name alone, and a path that fails tells the first part that isn't there.
    for (const Case& c : {Case{"tap Room/free", ""},
                          Case{"tap Room/off", "Room/off is hidden"},
                          Case{"tap Room/shut", "Room/shut is not pressable"},
                          Case{"tap Room/under", "Room/under is covered by Room/curtain"},
                          Case{"tap Room/outside", "Room/outside is off the screen"},
                          Case{"tap Room/nothing", "Room has no nothing"},
                          Case{"tap Room/nothing/deeper", "Room has no nothing"},
                          Case{"tap Nowhere/free", "there is no Nowhere"},
                          Case{"hold Room/shut 1", "Room/shut is not pressable"},
                          Case{"touch 0 0", "this scene has no world"},
                          Case{"tap off", "off is hidden"},
                          Case{"seen Room/off", "Room/off is hidden"},
                          Case{"unseen off", ""},
                          Case{"seen Room 静夜", ""},
                          Case{"seen Room 夜思", "Room doesn't say 夜思"},
                          Case{"frames 0", "from 1 to 1000 frames a second"},
                          Case{"open Nowhere", "there is no screen Nowhere"},
                          Case{"tap", "usage: tap PATH"},
                          Case{"dance", "there is no command dance"},
                          Case{"wait long", "long is no number"},
                          Case{"date soon", "soon is no date such as 2026-01-31T08:00:00"},
                          Case{"scene Nowhere", "there is no scene Nowhere"},
                          Case{"print nothing", "there is no field nothing"},
                          Case{"give 3", "usage: give ITEM COUNT"},
                          Case{"expected 81", "the road has stages 1 to 80"},
                          Case{"# a remark", ""}})
        EXPECT_EQ(refusal(c.line), c.reason) << c.line;
    // The first line alone may reach the free button: a refused tap must not press anything.
    EXPECT_EQ(taps, 1);
}

TEST_F(CommandsTest, TypesDragsAndPushesTheStick) {
    Player::run("type Room/name 青 狐狸");
    // The limit of 3 counts characters, not bytes, and the space is one of them.
    EXPECT_EQ(Object::findInScene("Room/name")->need<Input>().text, "青 狐");  // as much as it takes
    // Typing replaces the old text; added to it, 白 would find no room.
    Player::run("type Room/name 白");
    EXPECT_EQ(Object::findInScene("Room/name")->need<Input>().text, "白");

    Player::run("drag Room/list 0 300");
    // The rows are 900 high in a window of 200, so 700 can be scrolled: 300 of them make about
    // 0.43.
    EXPECT_GT(Object::findInScene("Room/list")->need<Scroll>().share(), 0.3f);

    Object& stick = *Object::findInScene("Room/joystick");
    Vec2 last;
    int frames = 0;
    // Handlers see the gesture while it runs, since the finger is up again when run returns.
    // frames first holds the number of the first frame and then the difference.
    stick.need<DragArea>().dragged.listen(stick, "test", [&](Vec2 at) { last = at; });
    stick.need<DragArea>().begun.listen(stick, "test", [&](Vec2) { frames = int(Time::frames()); });
    stick.need<DragArea>().ended.listen(stick, "test", [&](Vec2) { frames = int(Time::frames()) - frames; });
    Player::run("stick 1 0.5 1");
    // A full push is 80 units from the middle: -500 + 80 and -200 + 40. One second is 50 frames.
    EXPECT_EQ(last, (Vec2{-420, -160}));
    EXPECT_NEAR(frames, 50, 3);
}

TEST_F(CommandsTest, HoldsWheelsAndPinches) {
    int held = 0;
    Object::findInScene("Room/free")->need<Button>().onHeld([&] { ++held; });
    Player::run("hold Room/free 1.2");
    EXPECT_NEAR(held, 50, 2);                          // 50 steps: the first 0.2 s of a press aren't reported

    Player::run("wheel -3 Room/list");
    Player::run("real 0.5");
    EXPECT_GT(Object::findInScene("Room/list")->need<Scroll>().share(), 0);

    List<float> apart;
    // Measures the distance of the two fingers while the command moves them; only the ratio of the
    // last to the first must be 2.5.
    Player::clockMoved = [&] {
        if (const auto& fingers = Pointer::touches(); fingers.count() == 2) apart.add((fingers[0].at - fingers[1].at).length());
    };
    Player::run("pinch 2.5");
    ASSERT_GT(apart.count(), 5);
    EXPECT_FLOAT_EQ(apart.back() / apart.front(), 2.5f);
}

TEST_F(CommandsTest, TouchesAPointOfTheWorld) {
    Camera& camera = Object::make("camera").add<Camera>();
    // With the camera here the point (32, 7) is in view and the origin isn't, so the same command
    // works for one and is refused for the other.
    camera.object().setLocalPosition({30, 10});
    Vec2 touched;
    Player::clockMoved = [&] {
        // Takes the finger back from the screen to the world, which must give the point named in
        // the command.
        for (const TouchPoint& finger : Pointer::touches()) touched = camera.fromScreen(finger.at);
    };
    Player::run("touch 32 7");
    EXPECT_NEAR((touched - Vec2{32, 7}).length(), 0, 0.01);
    EXPECT_EQ(refusal("touch 0 0"), "that point is off the screen");
}

TEST_F(CommandsTest, TheMonkeyTapsOnlyWhatAFingerCouldAndTellsOfErrorsDebtsAndDeadEnds) {
    EXPECT_EQ(Player::run("monkey 40 1"), "40 taps on 2 controls");  // the free button and the input
    const int first = std::exchange(taps, 0);
    EXPECT_GT(first, 0);
    // The same numbers must lead to the same taps, so that a run that found something can be
    // repeated.
    Player::run("monkey 40 1");
    EXPECT_EQ(taps, first);

    Button& free = Object::findInScene("Room/free")->need<Button>();
    free.onTap([] { Log::error("broken"); });
    // The refusal ends with the path of the control that was tapped when the error came.
    const std::string told = refusal("monkey 40 1");
    EXPECT_TRUE(told.starts_with("an error was logged: broken") && told.ends_with("Room/free")) << told;
    Log::clear();

    // A negative count is a debt: the monkey looks at the player's state as well as at the log.
    free.onTap([] { game.dicCaiLiao[7] = -1; });
    EXPECT_TRUE(refusal("monkey 40 1").starts_with("dicCaiLiao.7 is -1"));
    // The debt has to go, or the next run would be refused for it and not for its own reason.
    game.dicCaiLiao.clear();

    // A button that leads nowhere is reported in a long run; the 40 taps above were too few for
    // that.
    free.onTap([] {});
    EXPECT_TRUE(refusal("monkey 1500 1").starts_with("there is no way home"));

    free.onTap([] { Object::findInScene("Room")->activate(false); });
    EXPECT_TRUE(refusal("monkey 40 1").starts_with("nothing can be pressed"));
}

TEST_F(CommandsTest, WaitsInTheGamesTimeOrInReal) {
    const auto frames = [](const char* line) {
        const uint64_t before = Time::frames();
        Player::run(line);
        return int(Time::frames() - before);
    };
    EXPECT_EQ(frames("wait 1"), 50);
    // At 20 frames a second one second of the game takes 20 frames, each of them longer, so the
    // time that passes stays the same.
    Player::run("frames 20");
    const double before = Time::now();
    EXPECT_NEAR(frames("wait 1"), 20, 1);
    EXPECT_NEAR(Time::now() - before, 1, 0.06);
    Player::run("frames 50");
    // At double speed a second of the game is over after 25 frames, while real counts 50 as
    // before.
    Time::setScale(2);
    EXPECT_EQ(frames("wait 1"), 25);
    EXPECT_EQ(frames("real 1"), 50);
    // Time that stands still would never reach the end of wait, so it must be refused instead of
    // running on.
    Time::setScale(0);
    EXPECT_NE(refusal("wait 1"), "");
    EXPECT_EQ(frames("real 1"), 50);
}

TEST_F(CommandsTest, TellsWhatIsLeftBehind) {
    const auto objects = [] { return std::stoi(Player::run("objects")); };
    const int before = objects();
    Object& left = Object::make("left");
    // Hidden objects count too, and destroying the parent takes the child with it, so the number
    // returns to what it was.
    Object::make("hidden", &left).activate(false);
    EXPECT_EQ(objects(), before + 2);
    left.destroy();
    EXPECT_EQ(objects(), before);

    Log::clear();
    // A warning leaves the log clean; an error doesn't.
    Log::warn("odd");
    EXPECT_EQ(refusal("log clean"), "");
    Log::error("broken");
    EXPECT_NE(refusal("log clean"), "");
    Log::clear();
}

TEST_F(CommandsTest, SetsTheDateAndThePlayersState) {
    Player::run("date 2026-03-04T05:06:07");
    // 05:06:07 in China is 21:06:07 UTC on the day before; 100 ms are allowed for the clock going
    // on.
    EXPECT_NEAR(Clock::utcNow(), 1772571967000, 100);  // the device stands in China
    // The part behind the dot is the key within the dictionary.
    Player::run("set dicHeroMingZuo.3 7");
    EXPECT_EQ(game.dicHeroMingZuo.at(3), 7);
    EXPECT_EQ(Player::run("print dicHeroMingZuo.3"), "dicHeroMingZuo.3 7");
    Player::run("set strOpenHero 1,2");
    EXPECT_EQ(Player::run("print strOpenHero"), "strOpenHero 1,2");
    EXPECT_NE(refusal("set tili much"), "");
    // The state is shared with other tests, so it is put back to a new one.
    game = {};
}

}  // namespace
