/*
 * Checks the controls of the user interface by building small screens from template text and
 * sending them touches, keys and typed text. Spots are given from the middle of the canvas; input
 * goes through Pointer, frames let the controls react, and handlers count or record what they were
 * told. A large part concerns taps that must not count: those on covered controls, those on
 * windows that have just appeared, and quick repeats that would hit something new. The order and
 * number of frames between touches therefore belong to what is tested.
 */
#include "UiTest.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Tween.h"

namespace {

using ButtonTest = UiTest;

TEST_F(ButtonTest, CountsOnlyWhenLiftedOverIt) {
    show("a size=100,50 : Button");
    int taps = 0, downs = 0, ups = 0;
    get<Button>("a").onTap([&] { ++taps; }).onDown([&] { ++downs; }).onUp([&] { ++ups; });
    // The button reaches 50 to each side and 25 up and down, so {40, 20} hits it and the later
    // {60, 0} does not.
    tap({40, 20});
    EXPECT_EQ(taps, 1);
    press({0, 0}), move({0, 8}), move({300, 0}), lift();
    EXPECT_EQ(taps, 1);
    tap({60, 0});
    EXPECT_EQ(std::tuple(taps, downs, ups), std::tuple(1, 2, 2));
    // A tap within one frame lasts two: what polls `held` sees it.
    Pointer::press(0, pixels({0, 0}));
    Pointer::release(0);
    frame();
    EXPECT_TRUE(get<Button>("a").held());
    EXPECT_EQ(taps, 1);
    frame();
    EXPECT_FALSE(get<Button>("a").held());
    EXPECT_EQ(taps, 2);
}

TEST_F(ButtonTest, HeldReportsEachFrameAfterAFifthOfASecondAlsoWhilePaused) {
    show("a size=100,50 : Button");
    int helds = 0, ups = 0;
    get<Button>("a").onHeld([&] { ++helds; }).onUp([&] { ++ups; });
    Time::setScale(0);
    press({0, 0});
    // At sixty frames a second a fifth of a second is twelve frames: nothing is reported after
    // eleven, and about nine reports have come after twenty-one.
    frame(11);
    EXPECT_EQ(helds, 0);
    frame(10);
    EXPECT_NEAR(helds, 9, 1);
    canvas->findBelow("a")->activate(false);
    // Hiding the pressed button ends the press at once, so the later lift must not report a second
    // up.
    EXPECT_EQ(ups, 1);
    const int before = helds;
    frame(5);
    lift();
    EXPECT_EQ(std::tuple(helds, ups), std::tuple(before, 1));
}

TEST_F(ButtonTest, AHandlerMayEndItsButtonOrReplaceItself) {
    show("a size=100,50 : Button");
    int second = 0;
    Button& button = get<Button>("a");
    // Replaces the handler while it is running: the tap under way still belongs to the old one,
    // and the new one counts from the next tap on.
    button.onTap([&] { button.onTap([&] { ++second; }); });
    tap({0, 0});
    EXPECT_EQ(second, 0);
    tap({0, 0});
    EXPECT_EQ(second, 1);
    std::string kept = "kept to the last line";
    // Destroys the button that holds this lambda and then reads `kept`, so a running handler has
    // to outlive its button. The text has 21 characters.
    button.onTap([&, kept] { button.object().destroy(); second = int(kept.size()); });
    tap({0, 0});
    EXPECT_EQ(second, 21);
    EXPECT_EQ(canvas->findBelow("a"), nullptr);
}

TEST_F(ButtonTest, AnErrorInAHandlerEndsOnlyItsCall) {
    show("a size=100,50 : Button");
    bool told = false;
    // onTap and listen serve the same event, and the throw in the first handler must not keep the
    // second from its call.
    get<Button>("a").onTap([] { throw Failure("broken"); }).tapped.listen(*canvas, "test", [&] { told = true; });
    tap({0, 0});
    EXPECT_TRUE(told);
    EXPECT_EQ(Log::errors() > 0, true);
    Log::clear();
}

TEST_F(ButtonTest, TheFrontmostTakesThePress) {
    Object& screen = show(R"(screen
  behind size=200,100 : Button
    icon size=150,80 : Control takesTouches=yes
  cover size=100,100 hidden : Control takesTouches=yes
  fading size=100,100 hidden : Group
    front size=100,100 : Button)");
    Button &behind = get<Button>("behind"), &front = get<Button>("front");
    int taps = 0, fronts = 0;
    behind.onTap([&] { ++taps; });
    front.onTap([&] { ++fronts; });
    tap({0, 0});                       // a button's own icon does not cover it
    EXPECT_EQ(taps, 1);
    // refusal names the reason why a press wouldn't reach the button and is empty when it would.
    EXPECT_EQ(Pointer::refusal(behind), "");

    Object& cover = *screen.find("cover");
    cover.activate(true);
    tap({0, 0});
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(Pointer::refusal(behind), "covered by Canvas/screen/cover");
    EXPECT_TRUE(Pointer::overControl(pixels({0, 0})));
    tap({80, 0});
    EXPECT_EQ(taps, 2);
    cover.activate(false);

    Object& fading = *screen.find("fading");
    Group& group = fading.need<Group>();
    EXPECT_EQ(Pointer::refusal(front), "hidden");
    fading.activate(true);
    group.takesTouches = false;        // blocks, but does not take
    tap({0, 0});
    EXPECT_EQ(std::tuple(taps, fronts), std::tuple(2, 0));
    EXPECT_EQ(Pointer::refusal(front), "not pressable");
    // Without blocking, the press falls through the group to the button behind: 3 there, still 0
    // in front.
    group.blocksTouches = false;
    tap({0, 0});
    EXPECT_EQ(std::tuple(taps, fronts), std::tuple(3, 0));
    group.blocksTouches = group.takesTouches = true;
    Pointer::settle();
    tap({0, 0});
    EXPECT_EQ(std::tuple(taps, fronts), std::tuple(3, 1));

    screen.setLocalPosition({2000, 0});
    EXPECT_EQ(Pointer::refusal(front), "off the screen");
    front.tap();                       // from code it works everywhere
    EXPECT_EQ(fronts, 2);
}

TEST_F(ButtonTest, AScreenThatOpensUnderTheFingerTakesNoTap) {
    show("a size=100,50 : Button");
    int taps = 0;
    get<Button>("a").onTap([&] { ++taps; });
    press({0, 0});
    // The press began on `a`, but the lift finds `b` above it, so neither counts as tapped.
    show("b size=400,400 : Control takesTouches=yes");
    lift();
    EXPECT_EQ(taps, 0);
}

TEST_F(ButtonTest, TheSecondTapOfAnImpatientFingerReachesNothingElse) {
    Object& screen = show("screen\n  behind size=400,200 : Button\n  dialog size=100,50 : Button");
    int behind = 0, closed = 0;
    get<Button>("behind").onTap([&] { ++behind; });
    get<Button>("dialog").onTap([&] {
        if (++closed == 2) screen.find("dialog")->activate(false);
    });
    tap({0, 0}), tap({0, 0});
    EXPECT_EQ(closed, 2);              // its own
    // Close in place and time to the tap that shut the dialog, so it is swallowed. The next one at
    // {120, 0} is far enough away to count at once.
    tap({5, 5});
    EXPECT_EQ(behind, 0);
    tap({120, 0});
    EXPECT_EQ(behind, 1);
    frame(20);
    tap({0, 0});
    EXPECT_EQ(behind, 2);
    // With a new label the same button offers something else, so a quick second tap must not count
    // as a choice of it.
    get<Button>("behind").label = "another deed";
    tap({0, 0});
    EXPECT_EQ(behind, 2);
}

TEST_F(ButtonTest, ALateSecondTapOnAClosingWindowOpensNothingBehindIt) {
    Object& screen = show(R"(screen
  more size=100,50 : Button
  window size=1600,720 hidden : Control takesTouches=yes
    close size=100,50 : Button)");
    int opened = 0;
    get<Button>("more").onTap([&] { ++opened; });
    get<Button>("close").onTap([&] { screen.find("window")->activate(false); });
    screen.find("window")->activate(true);
    frame(40);
    tap({0, 0});
    // After these 18 frames a tap near the last one is still taken for its repeat; after 20 more
    // it counts.
    frame(18);
    tap({20, 0});
    EXPECT_EQ(opened, 0);
    frame(20);
    tap({0, 0});
    EXPECT_EQ(opened, 1);
}

TEST_F(ButtonTest, ADoubleTapOpensAScreenAndNothingOnIt) {
    Object& screen = show(R"(screen
  sect size=100,50 : Button
  hall size=1600,720 hidden : Control takesTouches=yes
    donate size=100,50 : Button)");
    int donated = 0;
    get<Button>("donate").onTap([&] { ++donated; });
    get<Button>("sect").onTap([&] { screen.find("hall")->activate(true); });
    for (const double opens : {0.02, 0.8}) {           // s that it takes to build: the second tap waits so long
        screen.find("hall")->activate(false);
        frame(40);
        tap({0, 0});
        // A single frame of this length plays the slow building of the hall. Twenty frames later a
        // tap is refused in both cases, so the wait can't simply run from the first tap.
        Loop::frame(opens, false);
        frame(20);
        tap({10, 0});
        EXPECT_EQ(donated, 0) << opens;
    }
    frame(20);
    tap({0, 0}), tap({0, 0});
    EXPECT_EQ(donated, 2);             // a window that has been there for a while takes taps at any pace
}

TEST_F(ButtonTest, AScreenTakesNoTapBeforeItsPicturesHaveCome) {
    Object& screen = show(R"(screen
  market size=100,50 : Button
  stall size=1600,720 hidden : Control takesTouches=yes
    restock at=300,0 size=100,50 : Button)");
    int restocked = 0;
    get<Button>("restock").onTap([&] { ++restocked; });
    get<Button>("market").onTap([&] { screen.find("stall")->activate(true); });
    const auto lackPicture = [] {          // as Screen::draw does
        Pictures::await("goods", [] {});
        EXPECT_TRUE(Pictures::holdBack());
        Loop::again();
    };
    tap({0, 0});
    lackPicture();
    // Far from the tap that opened the stall, so nearness to it can't be what stops this one; the
    // missing picture does.
    tap({300, 0});
    EXPECT_EQ(restocked, 0);
    EXPECT_FALSE(Pictures::holdBack());
    frame();
    lackPicture();
    tap({300, 0});
    EXPECT_EQ(restocked, 1) << "he has seen it, though not what came there since";
    EXPECT_FALSE(Pictures::holdBack());
    Pictures::stop();
}

TEST_F(ButtonTest, AWindowThatCameByItselfTakesNoTapThatWasOnItsWay) {
    Object& screen = show(R"(screen
  fight size=100,50 : Button
  window size=1600,720 hidden : Control takesTouches=yes
    ok size=100,50 : Button)");
    Object& window = *screen.find("window");
    int closed = 0;
    get<Button>("ok").onTap([&] { ++closed, window.activate(false); });
    get<Button>("fight").onTap([&] { window.activate(true); });

    window.activate(true);
    // Nobody tapped for this window, so a tap that follows at once is taken as meant for what was
    // there before. Thirty frames later the same tap counts.
    tap({0, 0});
    EXPECT_EQ(closed, 0);
    frame(30);
    tap({0, 0});
    EXPECT_EQ(closed, 1);

    frame(30);                         // he asked for this one
    // Opens the window by his own tap. The next tap is 80 away, too far for a repeat, and so
    // counts without a wait.
    tap({-40, 0});
    EXPECT_TRUE(window.active());
    tap({40, 0});
    EXPECT_EQ(closed, 2);

    frame(30);                         // the other thumb is on the stick
    Pointer::press(1, pixels({-300, 0})), frame();
    Pointer::move(1, pixels({-250, 0})), frame(10);
    // The moving touch of the other finger isn't a request for the window, so the window is
    // treated as one that came by itself.
    window.activate(true), frame(10);
    tap({0, 0});
    EXPECT_EQ(closed, 2);
    frame(30);
    tap({0, 0});
    EXPECT_EQ(closed, 3);
}

TEST_F(ButtonTest, ASpotlightHandsThePressOn) {
    show("screen\n  a size=100,50 : Button\n  mask size=800,600 : Button");
    int taps = 0;
    get<Button>("a").onTap([&] { ++taps; });
    get<Button>("mask").onDown([&] {
        // The mask lies over `a`, so the list of what is under the spot has to reach past the
        // frontmost control. The middle of the canvas serves as the spot when no touch is listed.
        if (Pointer::under(Pointer::touches().empty() ? pixels({0, 0}) : Pointer::touches()[0].at).contains(canvas->findBelow("a")))
            Pointer::passTo(*canvas->findBelow("a"));
    });
    tap({0, 0});
    EXPECT_EQ(taps, 1);
}

using ControlTest = UiTest;

TEST_F(ControlTest, IsVisibleWhileItsTestHolds) {
    show("screen\n  a size=100,50 : Button\n    b size=10,10 : Button");
    bool shown = false;
    int asked = 0;
    get<Button>("a").visibleIf([&] { return shown; }).onTap([] {});
    get<Button>("b").visibleIf([&] { return ++asked, true; });
    frame();
    EXPECT_FALSE(canvas->findBelow("a")->active());
    // What lies inside a hidden control isn't asked. Once `a` is shown, `b` is asked in the same
    // frame, so outer controls come first.
    EXPECT_EQ(asked, 0);
    shown = true;
    frame();
    EXPECT_TRUE(canvas->findBelow("b")->shown());
    EXPECT_EQ(asked, 1);
}

TEST_F(ControlTest, SourcesAreAskedBeforeTheFrameIsDrawn) {
    show("txt size=100,50 : Text text=old");
    int tili = 3;
    Text& text = get<Text>("txt").shows([&] { return std::to_string(tili); });
    frame();
    tili = 4;
    frame();
    EXPECT_EQ(text.text, "4");
}

TEST_F(ControlTest, OneToggleOfAGroupIsOn) {
    show(R"(tabs size=300,50 : Layout way=across gap=0,0 cell=100,50
  a : Toggle group=tab on=yes
    mark size=10,10
  b : Toggle group=tab
    mark size=10,10
  c : Toggle)");
    Toggle &a = get<Toggle>("a"), &b = get<Toggle>("b"), &c = get<Toggle>("c");
    std::string told;
    for (Toggle* one : {&a, &b, &c}) one->changed.listen(*canvas, "test", [&told, one](bool on) { told += one->object().name() + (on ? "+" : "-"); });
    EXPECT_TRUE(a.object().child(0)->active());
    EXPECT_FALSE(b.object().child(0)->active());
    // The three cells of 100 have their centres at -100, 0 and 100, so this hits b. The old choice
    // is told off before the new one is told on.
    tap({0, 0});
    EXPECT_EQ(told, "a-b+");
    EXPECT_TRUE(b.object().child(0)->active());
    tap({0, 0});                       // the chosen one stays
    tap({100, 0}), tap({100, 0});
    a.set(true);                       // a change by code is told, too
    a.set(true);
    EXPECT_EQ(told, "a-b+c+c-b-a+");
}

TEST_F(ControlTest, ASliderFollowsTheFingerAndTellsOnlyChanges) {
    show("s size=220,20 : Slider");
    Slider& slider = get<Slider>("s");
    tap({100, 0});
    EXPECT_EQ(slider.value, 0);        // only a bar: nobody listens
    std::vector<float> told;
    slider.changed.listen(*canvas, "test", [&](float value) { told.push_back(value); });
    press({0, 0});
    // The value runs over 200 of the 220, from -100 to 100: (50 + 100) / 200 = 0.75. The finger's
    // height doesn't matter, and beyond the end the value stays at 1.
    move({50, 100});
    move({500, 0});
    lift();
    EXPECT_EQ(told, (std::vector<float>{0.5f, 0.75f, 1}));
    // The repeated 0.25 isn't told again, -3 is held to 0, and a NaN ends up as 1.
    slider.set(0.25f), slider.set(0.25f), slider.set(-3), slider.set(std::nanf(""));
    EXPECT_EQ(told, (std::vector<float>{0.5f, 0.75f, 1, 0.25f, 0, 1}));
}

TEST_F(ControlTest, InputSelectsCopiesCutsAndPastes) {
    Screen::open(1600, 720, false);  // the clipboard comes with it
    show("name size=200,50 : Input limit=5\nb");
    Input& input = get<Input>("name");
    input.set("青云宗弟子");
    const auto withControl = [](int key) {
        // SDL's code for the left Ctrl key: its scancode 224 with the bit that marks keys without
        // a character.
        Pointer::key(1 << 30 | 224, true);
        Pointer::key(key, true);
        Pointer::key(key, false);
        Pointer::key(1 << 30 | 224, false);
    };
    input.focus();
    withControl('x');          // nothing is selected
    EXPECT_EQ(input.text, "青云宗弟子");
    withControl('a');
    withControl('c');
    Pointer::type("百炼\n");
    EXPECT_EQ(input.text, "百炼");
    // Two characters stand already, so of the five copied ones the first three fit.
    withControl('v');          // within its limit
    EXPECT_EQ(input.text, "百炼青云宗");
    withControl('a');
    withControl('x');
    EXPECT_EQ(input.text, "");
    withControl('v');
    withControl('a');
    // The key press has to leave the selection alone, so that the text that follows can replace
    // it.
    Pointer::key('b', true);   // a letter's key comes before its text
    Pointer::type("b");
    EXPECT_EQ(input.text, "b");
    withControl('a');
    Pointer::key(8, true);     // Backspace
    EXPECT_EQ(input.text, "");
    Screen::close();
}

TEST_F(ControlTest, InputTakesTextWithinItsLimit) {
    show("name size=200,50 : Input limit=5\nb");
    Input& input = get<Input>("name");
    std::string told, finished;
    input.changed.listen(*canvas, "test", [&](const std::string& text) {
        told += text + "|";
        // set within the handler tells nothing further: `told` gets no entry for the cleaned text,
        // and the handler doesn't call itself without end.
        input.set(text::replaced(text, "x", ""));  // handlers clean up what was typed
    });
    input.finished.listen(*canvas, "test", [&](const std::string& text) { finished = text; });
    Pointer::type("lost");
    tap({0, 0});
    Pointer::type("顾x长");
    // Three characters and an emoji of two units make 5, the limit, so the next character is
    // refused and not told. One Backspace then removes the emoji whole.
    Pointer::type("风😀");             // two units
    EXPECT_EQ(input.text, "顾长风😀");
    Pointer::type("多");
    Pointer::key(8, true);
    Pointer::key(8, true);
    EXPECT_EQ(input.text, "顾长");
    Pointer::key(1 << 30 | 74, true);  // home
    Pointer::type("小");
    // The caret has to stay behind the character before it, although the handler has set the whole
    // text anew since then.
    Pointer::type("友");
    EXPECT_EQ(input.text, "小友顾长");
    EXPECT_EQ(told, "顾x长|顾长风😀|顾长风|顾长|小顾长|小友顾长|");
    tap({300, 300});                   // elsewhere
    EXPECT_EQ(finished, "小友顾长");
    Pointer::type("lost");
    EXPECT_EQ(input.text, "小友顾长");
    tap({0, 0});
    ASSERT_TRUE(input.focused());
    // Four units are kept from the front: 老小友顾长 becomes 老小友顾, and then 老朋小友顾 becomes 老朋小友. The
    // caret must survive this as well.
    input.changed.listen(*canvas, "cut", [&](const std::string& text) { input.set(text::cut(text, 0, 4)); });
    Pointer::key(1 << 30 | 74, true);
    Pointer::type("老");
    Pointer::type("朋");
    EXPECT_EQ(input.text, "老朋小友");
    input.editable = false;            // while he writes
    Pointer::key(8, true);
    EXPECT_EQ(input.text, "老朋小友");
}

TEST_F(ControlTest, AChoiceOpensItsListOverEverything) {
    show("level size=200,50 : Choice options=\"练气;筑基;金丹\"");
    Choice& choice = get<Choice>("level");
    int told = -1;
    choice.changed.listen(*canvas, "test", [&](int index) { told = index; });
    tap({0, 0});
    frame();
    // The options' names count from 1 but the index from 0, so option_3 gives 2.
    tap(rectOf(*canvas->findBelow("option_3")).centre());
    EXPECT_EQ(std::tuple(told, choice.chosen), std::tuple(2, 2));
    EXPECT_EQ(canvas->findBelow("choices"), nullptr);
    tap({0, 0});
    frame();
    tap({500, 300});
    EXPECT_EQ(canvas->findBelow("choices"), nullptr);
    EXPECT_EQ(choice.chosen, 2);
}

TEST_F(ControlTest, PanelsFadeAsAWhole) {
    show("panel size=200,50\n  txt : Text text=a");
    fadeTo(*canvas->findBelow("panel"), 0, 0.1f);
    fadeTo(*canvas->findBelow("txt"), 0, 0.1f);
    frame(20);
    // The panel was declared without any component, yet its fade ends up in a Group, whose alpha
    // holds for the whole. The text fades its own colour.
    EXPECT_EQ(get<Group>("panel").alpha, 0);
    EXPECT_EQ(get<Text>("txt").style.colour.a, 0);
}

TEST_F(ControlTest, StandsInTheWorldOnAWorldCanvas) {
    Object::make("camera").add<Camera>().size = 3.6f;
    Templates::clear();
    Templates::addText("board at=2,1 size=200,100 : Canvas world=yes\n  go size=100,50 at=50,0 : Button", "test");
    Templates::wake(*Templates::make("board"), nullptr, {2, 1});
    frame();
    Button& button = Object::findInScene("board/go")->need<Button>();
    // A hundred canvas units make one unit of the world: 2 + 50 / 100 = 2.5. The rectangle below
    // stays in canvas units, measured from the board's middle.
    EXPECT_EQ(button.object().position(), (Vec2{2.5f, 1}));
    EXPECT_EQ(rectOf(button.object()), (Rect{0, -25, 100, 50}));
    EXPECT_EQ(Pointer::spotOf(button.object()), pixels({250, 100}));
    int taps = 0;
    button.onTap([&] { ++taps; });
    tap({250, 100}), tap({310, 100});
    EXPECT_EQ(taps, 1);
}

TEST_F(ControlTest, TouchesTellEachBeginningAndEnd) {
    using Phase = TouchPoint::Phase;
    show("a size=100,50 : Button");
    std::vector<Phase> phases;
    const auto look = [&] { frame(); if (!Pointer::touches().empty()) phases.push_back(Pointer::touches()[0].phase); };
    Pointer::press(0, pixels({0, 0}));
    // Comes before the press has had a frame, yet isn't lost: Began is told first and Moved in the
    // next frame.
    Pointer::move(0, pixels({0, 3}));
    look();
    EXPECT_TRUE(Pointer::touches()[0].overControl);
    look(), look();
    Pointer::release(0);
    // Released and pressed again between two frames: the old touch tells Ended first, and the new
    // one begins a frame later at its own spot.
    Pointer::press(0, pixels({300, 0}));
    look();
    look();
    EXPECT_FALSE(Pointer::touches()[0].overControl);
    Pointer::release(0);
    // The first look sees Ended and the second finds no touch, so seven looks give six phases.
    look(), look();
    EXPECT_EQ(phases, (std::vector<Phase>{Phase::Began, Phase::Moved, Phase::Still, Phase::Ended, Phase::Began, Phase::Ended}));
}

}  // namespace
