/*
 * Tests the object tree, component hooks, templates, pools and events, largely by comparing
 * strings. A Probe appends its name and the hook to the shared string told, so one literal fixes
 * both which hooks ran and in what order, and its function also lets a test act from inside a
 * hook. ObjectTest empties Loop, Templates, told and Log before a test, while PoolTest puts a
 * smaller set-up of its own in that place. Time passes only where a test calls Loop::frame().
 */
#include "engine/base/Log.h"
#include "engine/data/FieldList.h"
#include "engine/object/Event.h"
#include "engine/object/Loop.h"
#include "engine/object/Pool.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include <gtest/gtest.h>

namespace {

std::string told;  // what the hooks of the probes wrote down

struct Probe : Component {
    std::string name = "?";
    std::function<void(std::string_view)> also;
    // Writes before it calls also, so hooks set off from in there appear after this one in told.
    void tell(std::string_view hook) {
        told += name + "." + std::string(hook) + " ";
        if (also) also(hook);
    }
    void made() override { tell("made"); }
    void shown() override { tell("shown"); }
    void started() override { tell("started"); }
    void step() override { tell("step"); }
    void hidden() override { tell("hidden"); }
    void destroyed() override { tell("destroyed"); }
    void greet(int number) {
        told += name + ":" + std::to_string(number) + " ";
        if (also) also("greet");
    }

    FIELDS(name)
    static void messages(auto&& on) { on("greet", &Probe::greet); }
};
// Makes the component known by this name to the template texts below.
const Registered<Probe> probe("Probe");

struct Screen : Component {
    Ref<Probe> btnFight;
    Ref<Object> panel;
    List<Ref<Object>> pos;
    int rows = 3;
    FIELDS(btnFight, panel, pos, rows)
};
const Registered<Screen> screen("TestScreen");

struct ObjectTest : testing::Test {
    void SetUp() override {
        Loop::clear();
        Templates::clear();
        told.clear();
        Log::clear();
    }
    Probe& add(Object& object, const char* name) {
        // Hooks that run inside add() still write the name "?", and also is not set yet. Tests
        // that compare whole strings therefore clear told after adding.
        Probe& probe = object.add<Probe>();
        probe.name = name;
        return probe;
    }
};

TEST_F(ObjectTest, HooksRunInTheirOrderForAWholeTreeBeforeAnyIsShown) {
    Templates::addText("a : Probe name=a\n  b : Probe name=b\n  c hidden : Probe name=c\n", "t");
    Object* tree = Templates::make("a");
    // wake() runs the hooks: made for the whole tree, c included, then shown for a and b only,
    // because c is hidden. started waits for the first frame, just before the first step.
    Templates::wake(*tree, nullptr, {});
    told += "| ";
    Loop::frame(Time::kStep);
    told += "| ";
    tree->find("c")->activate(true);
    tree->activate(false);
    // The tree is hidden already, so destroying it adds destroyed for the three probes but no
    // second hidden.
    tree->destroy();
    EXPECT_EQ(told, "a.made b.made c.made a.shown b.shown | a.started b.started a.step b.step | "
                    "c.shown a.hidden b.hidden c.hidden a.destroyed b.destroyed c.destroyed ");
}

TEST_F(ObjectTest, AHookMayHideOrDestroyItsOwnObject) {
    for (const bool destroy : {false, true}) {
        told.clear();
        Object& object = Object::make("o");
        // Hidden while the probes are added, so that shown comes only with the activate(true)
        // below, when also is in place.
        object.activate(false);
        Probe& first = add(object, "first");
        add(object, "second");
        first.also = [&](std::string_view hook) {
            if (hook != "shown") return;
            destroy ? object.destroy() : object.activate(false);
            told += "lastLine ";
        };
        told.clear();
        object.activate(true);
        // second was never shown, as first ended the object before its turn, so it gets neither
        // shown nor hidden. lastLine comes at the end because the running hook is finished even
        // after its object was destroyed.
        EXPECT_EQ(told, destroy ? "first.shown first.hidden first.destroyed second.destroyed lastLine "
                                : "first.shown first.hidden lastLine ");
        EXPECT_FALSE(object.shown());
        Loop::frame(Time::kStep);
    }
}

TEST_F(ObjectTest, AComponentThatDestroysItselfInItsLastHooksEndsOnce) {
    for (const bool whole : {false, true}) {
        Object& object = Object::make("o");
        Probe& part = add(object, "p");
        // Destroys the part again from within hidden and from within destroyed; still each of the
        // two hooks may run only once.
        part.also = [&](std::string_view) { part.destroy(); };
        told.clear();
        whole ? object.destroy() : part.destroy();
        EXPECT_EQ(told, "p.hidden p.destroyed ");
        Loop::frame(Time::kStep);
    }
}

TEST_F(ObjectTest, AnErrorInAHookEndsOnlyThatCallAndIsLoggedOnce) {
    Object& object = Object::make("o");
    add(object, "bad").also = [](std::string_view hook) {
        // Thrown in each of the three frames: bad is still stepped the next time and good still
        // gets its turn, but the log holds one line.
        if (hook == "step") throw Failure("a broken step of this test");
    };
    add(object, "good");
    told.clear();
    for (int i = 0; i < 3; ++i) Loop::frame(Time::kStep);
    EXPECT_EQ(told, "bad.started good.started bad.step good.step bad.step good.step bad.step good.step ");
    int lines = 0;
    Log::each([&](const Log::Line& line) { lines += line.text.find("a broken step") != std::string::npos; });
    EXPECT_EQ(lines, 1);
}

TEST_F(ObjectTest, WhatIsDestroyedCountsAsNoneAtOnce) {
    Object& parent = Object::make("parent");
    Object& child = Object::make("child", &parent);
    const Ref<Object> object = child;
    const Ref<Probe> part = add(child, "p");
    child.destroy();
    EXPECT_FALSE(object);
    EXPECT_FALSE(part);
    // Going through a Ref to something destroyed throws a Failure instead of reaching into freed
    // memory.
    EXPECT_THROW(part->greet(1), Failure);
    EXPECT_EQ(parent.childCount(), 0);
    Object& next = Object::make("child", &parent);
    // The destroyed child has left the list at once, so the new one of the same name is at index
    // 0.
    EXPECT_EQ(parent.child(0), &next);
}

// What takes the freed one's memory would else run twice a frame.
TEST_F(ObjectTest, ADestructorMayDestroyAComponentThatRuns) {
    static int frames;
    struct Counter : Component {
        void frame() override { ++frames; }
    };
    struct Owner : Component {
        Ref<Counter> helper;
        ~Owner() override {
            if (helper) helper->destroy();
        }
    };
    Object& place = Object::make("place");
    Owner& owner = place.add<Owner>();
    owner.helper = place.add<Counter>();
    owner.destroy();
    Loop::frame(0.02);
    place.add<Counter>();
    // Whatever the helper counted before does not matter; from here on the new counter alone
    // should add, once for the frame.
    frames = 0;
    Loop::frame(0.02);
    EXPECT_EQ(frames, 1);
}

TEST_F(ObjectTest, ListsMayChangeWhileTheyAreWalked) {
    Object& parent = Object::make("parent");
    for (const char* name : {"a", "b", "c"}) Object::make(name, &parent);
    std::string walked;
    // At a the walk loses b and gains d. It skips b, goes on to c and leaves out d, which came
    // during the walk: "ac". The parent then holds a, c and d.
    parent.eachChild([&](Object& child) {
        walked += child.name();
        if (child.name() != "a") return;
        parent.find("b")->destroy();
        Object::make("d", &parent);
    });
    EXPECT_EQ(walked, "ac");
    EXPECT_EQ(parent.childCount(), 3);
    EXPECT_EQ(parent.child(2)->name(), "d");
}

TEST_F(ObjectTest, PlacesFollowTheTree) {
    Object& parent = Object::make("parent");
    parent.setPosition({10, 5});
    parent.setAngle(90);
    Object& child = Object::make("child", &parent);
    child.setLocalPosition({2, 0});
    // Turned by 90 degrees, the local (2, 0) becomes (0, 2), and with the parent at (10, 5) that
    // gives (10, 7).
    EXPECT_NEAR(child.position().x, 10, 1e-4);
    EXPECT_NEAR(child.position().y, 7, 1e-4);
    // Without a parent local and world are the same, so keeping the world place turns the local
    // values into y 7 and angle 90.
    child.moveTo(nullptr, Object::Keep::World);
    EXPECT_NEAR(child.localPosition().y, 7, 1e-4);
    EXPECT_NEAR(child.localAngle(), 90, 1e-4);
    // A zero vector has no direction, so the angle must stay at 90.
    child.setRight({0, 0});
    EXPECT_NEAR(child.angle(), 90, 1e-4);
}

TEST_F(ObjectTest, MessagesReachWhoListsThemAndNobodyElse) {
    Object& parent = Object::make("parent");
    Object& child = Object::make("child", &parent);
    add(parent, "up");
    add(child, "self");
    told.clear();
    // send() stays with the object, sendUp() goes on to the parent after it, and a message that
    // nobody lists passes without an error.
    child.send("greet", 1);
    child.sendUp("greet", 2);
    child.send("unknown", 3);
    EXPECT_EQ(told, "self:1 self:2 up:2 ");

    told.clear();
    child.need<Probe>().also = [&](std::string_view hook) {
        // Reacts to greet alone, since also is called for hidden and destroyed as well, which this
        // very call sets off.
        if (hook == "greet") child.destroy();
    };
    child.sendUp("greet", 3);  // its receiver destroys it: the message ends there
    EXPECT_EQ(told, "self:3 self.hidden self.destroyed ");
}

TEST_F(ObjectTest, TemplatesBindFieldsByNameAndReportWhatIsWrong) {
    // mine takes over the tree of base and changes parts of it: rows becomes 7, panel moves to 9,9
    // and gains extra, while btnFight stays. A field finds its object by name at any depth tried
    // here, and pos_1 and pos_2 fill the list pos.
    Templates::addText("base size=100,50 : TestScreen rows=5\n"
                       "  panel at=3,4\n"
                       "    btnFight : Probe name=fight\n"
                       "    pos_1\n    pos_2\n"
                       "mine like=base : TestScreen rows=7\n"
                       "  panel at=9,9\n"
                       "    extra\n", "t");
    EXPECT_TRUE(Templates::check().empty());
    Object* mine = Templates::make("mine");
    Templates::wake(*mine, nullptr, {});
    Screen& screen = mine->need<Screen>();
    EXPECT_EQ(screen.rows, 7);
    EXPECT_EQ(screen.btnFight->name, "fight");
    EXPECT_EQ(screen.panel->localPosition(), (Vec2{9, 9}));
    EXPECT_EQ(screen.pos.count(), 2);
    EXPECT_NE(mine->find("panel/extra"), nullptr);

    Templates::clear();
    Templates::addText("bad speed=3 : TestScreen rows=many colour=red : Nothing\n  panel like=missing\n", "bad");
    const List<std::string> wrong = Templates::check();
    ASSERT_EQ(wrong.count(), 6);  // speed, rows, colour, Nothing, missing, btnFight unbound
    for (const std::string& line : wrong) EXPECT_TRUE(line.starts_with("bad:")) << line;
    // Faults are reported by check(), yet make() still returns an object.
    EXPECT_NE(Templates::make("bad"), nullptr);

    Templates::clear();
    // A circle: a holds b, which is like c, which names a in turn. make() must come back with an
    // object for both instead of going round without end.
    Templates::addText("a\n  b like=c\nc like=x like=a\n", "twice");
    EXPECT_NE(Templates::make("c"), nullptr);
    EXPECT_NE(Templates::make("a"), nullptr);
}

// ---- Pools ------------------------------------------------------------------------------------------------------

struct PoolTest : ObjectTest {
    // Replaces the set-up of ObjectTest. Loop must not be cleared here, because SetUp() runs after
    // the members are built and would take root away from the pool.
    void SetUp() override { told.clear(); }
    // The comma clears Loop before root is made; pool is declared after root because it is built
    // on it.
    Object& root = (Loop::clear(), Object::make("pools"));
    Pool pool{root};
    Object* take() {
        // The maker is for the case that nothing returned under this name is waiting.
        return pool.take("bullet", {1, 2}, 0, [] {
            Object& made = Object::make("bullet");
            return &made;
        });
    }
};

TEST_F(PoolTest, HandsOutAgainWhatCameBackAndTellsTheUsesApart) {
    Object* first = take();
    const Ref<Object> kept = first;
    Object* second = take();
    EXPECT_NE(first, second);
    pool.giveBack(first);
    // A repeated return and a null must do no harm: the next take() still hands out first.
    pool.giveBack(first);
    pool.giveBack(nullptr);
    // While the object lies in the pool its last use still counts as the same. Taking it again
    // begins a new use, so kept is still valid but sameUse() turns false.
    EXPECT_TRUE(kept.sameUse());
    EXPECT_EQ(take(), first);
    EXPECT_TRUE(kept);
    EXPECT_FALSE(kept.sameUse());
}

TEST_F(PoolTest, ANewThingStandsWhereAUsedOneWould) {
    Templates::addText("tile size=9,9 at=5,5 angle=30\n", "t");
    for (int use = 0; use < 2; ++use) {
        // The first round gets a new tile, whose template says 5,5 and 30 degrees, the second the
        // one left at 3,3. Both must stand where take() was told.
        Object* tile = pool.take("tile", {}, 0, [] { return Templates::make("tile"); });
        EXPECT_EQ(tile->position(), Vec2{});
        EXPECT_EQ(tile->angle(), 0);
        tile->setPosition({3, 3});
        pool.giveBack(tile);
    }
}

TEST_F(PoolTest, ADelayedReturnThatComesTooLateLeavesTheNextUseAlone) {
    Object* bullet = take();
    // This return belongs to the first use. The object comes back and is taken again before the
    // delay is over, so it must not end the second use.
    pool.giveBack(bullet, 0.1f);
    pool.giveBack(bullet);
    ASSERT_EQ(take(), bullet);
    for (int i = 0; i < 10; ++i) Loop::frame(Time::kStep);
    EXPECT_TRUE(bullet->active());
    // The counter-check: with no new use in between, the same ten steps are enough for the delayed
    // return to happen.
    pool.giveBack(bullet, 0.1f);
    for (int i = 0; i < 10; ++i) Loop::frame(Time::kStep);
    EXPECT_FALSE(bullet->active());
}

// ---- Events -----------------------------------------------------------------------------------------------------

struct Bell : Component {
    Event<int> rung;
};

TEST_F(PoolTest, ListenersComeAndGoDuringARaise) {
    Object& owner = Object::make("owner");
    Bell& bell = Object::make("bell").add<Bell>();
    std::string heard;
    bell.rung.listen(owner, "once", [&](int) {
        heard += "once ";
        // Changes during a raise: "dropped" is silent although its turn was still to come, and
        // "late" is first heard in the next raise.
        bell.rung.drop(owner, "once");
        bell.rung.drop(owner, "dropped");
        bell.rung.listen(owner, "late", [&](int) { heard += "late "; });
    });
    bell.rung.listen(owner, "dropped", [&](int) { heard += "dropped "; });
    bell.rung.listen(owner, "same", [&](int) { heard += "old "; });
    // The same owner and key replace the earlier listener, so "old" is never heard.
    bell.rung.listen(owner, "same", [&](int n) { heard += "new" + std::to_string(n) + " "; });
    bell.rung.raise(1);
    bell.rung.raise(2);
    EXPECT_EQ(heard, "once new1 new2 late ");
    // Listeners end with their owner, so raise(3) adds nothing.
    owner.destroy();
    bell.rung.raise(3);
    EXPECT_EQ(heard, "once new1 new2 late ");
}

TEST_F(PoolTest, APooledThingKeepsItsOwnListenersAndForgetsThoseFromOutside) {
    Object* cell = pool.take("cell", {}, 0, [] {
        Object& made = Object::make("cell");
        made.add<Bell>();
        return &made;
    });
    Object& outside = Object::make("screen");
    Bell& bell = cell->need<Bell>();
    int inner = 0, outer = 0;
    // Owned by the cell itself, this one survives the return to the pool and counts both raises.
    // The one owned by outside is dropped there and counts only the first.
    bell.rung.listen(*cell, "wired", [&](int) { ++inner; });
    bell.rung.listen(outside, "tap", [&](int) { ++outer; });
    bell.rung.raise(0);
    pool.giveBack(cell);
    // This maker gives nothing, so the result can only be the cell that was returned.
    ASSERT_EQ(pool.take("cell", {}, 0, [] { return nullptr; }), cell);
    bell.rung.raise(0);
    EXPECT_EQ(inner, 2);
    EXPECT_EQ(outer, 1);
}

}  // namespace
