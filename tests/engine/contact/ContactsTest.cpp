/*
 * Checks contacts from both sides: what the handlers of touching objects are told, and what
 * callers get when they ask about places, rays and shapes. A test makes objects with an Ear and a
 * Collider, changes them, runs Contacts::pass() and compares the names the Ears wrote down.
 * Beginnings and ends are told during a pass, or by tellDestroyed() for what was destroyed, while
 * queries answer at once from present positions. The contacts, templates, log and object tree are
 * shared by the whole process, so SetUp resets them before each test. The last two tests use
 * outlines alone and need none of this.
 */
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/contact/Collider.h"
#include "engine/contact/Outline.h"
#include "engine/object/Loop.h"
#include "engine/object/Pool.h"
#include "engine/object/Templates.h"
#include <gtest/gtest.h>

namespace {

// Writes down what it is told: "+name" for a beginning, "-name" for an end.
struct Ear : Component {
    std::string heard;
    // Runs after the name is written down, so the record holds even when this throws or destroys
    // one of the two.
    std::function<void(const Touch&)> also;
    void touched(const Touch& touch) override {
        heard += "+" + touch.object().name();
        if (also) also(touch);
    }
    void parted(const Touch& touch) override { heard += "-" + touch.object().name(); }
    // Empties the record as it is read, so the next check sees only what was told since.
    std::string take() { return std::exchange(heard, {}); }
};

// The values must follow the order of the names given to setLayers(), since layerNamed() has to
// return these same numbers.
enum : Layer { Ground, Monster, Shot, Glass };

struct ContactsTest : testing::Test {
    void SetUp() override {
        Loop::clear();
        Templates::clear();
        Log::clear();
        // The second list holds the pairs that meet. Monsters don't meet monsters, shots don't
        // meet shots or the ground, and Glass meets nothing.
        Contacts::setLayers({"Ground", "Monster", "Shot", "Glass"}, {{Ground, Ground}, {Monster, Shot}, {Ground, Monster}});
        // Runs before the test has made anything, so that anything still pending is dealt with
        // here and not in the first step().
        Contacts::pass();
    }
    // With the defaults, two objects lie on the same spot in a layer that meets itself, so they
    // touch at the next pass.
    static Object& make(const char* name, Vec2 at = {}, float radius = 0.5f, Layer layer = Ground, Object* parent = nullptr) {
        Object& object = Object::make(name, parent);
        object.setPosition(at);
        object.layer = layer;
        object.add<Ear>();
        object.add<Collider>().setRadius(radius);
        return object;
    }
    static std::string heard(Object& object) { return object.need<Ear>().take(); }
    // Gives back the words of one object only. The others keep theirs until heard() is called on
    // them, so what they hear over several passes piles up.
    static std::string step(Object& object) {
        Contacts::pass();
        return heard(object);
    }
    static std::string names(const List<Collider*>& found) {
        std::string text;
        for (const Collider* collider : found) text += collider->object().name() + " ";
        return text;
    }
};

TEST_F(ContactsTest, BeginsOnceAndEndsWhateverPartsThem) {
    struct Case {
        const char* what;
        std::function<void(Object&)> part, join;
    };
    // Each join undoes its part, so that the next case starts with a contact that begins anew in
    // its first step.
    const Case cases[] = {
        {"moves away", [](Object& o) { o.setPosition({9, 0}); }, [](Object& o) { o.setPosition({}); }},
        {"collider off", [](Object& o) { o.need<Collider>().enable(false); }, [](Object& o) { o.need<Collider>().enable(true); }},
        {"object off", [](Object& o) { o.activate(false); }, [](Object& o) { o.activate(true); }},
        {"shrinks to nothing", [](Object& o) { o.need<Collider>().setRadius(0); }, [](Object& o) { o.need<Collider>().setRadius(1); }},
        {"scaled to nothing", [](Object& o) { o.setLocalScale(0); }, [](Object& o) { o.setLocalScale(1); }},
        {"another layer", [](Object& o) { o.layer = Glass; }, [](Object& o) { o.layer = Ground; }},
    };
    Object &a = make("a"), &b = make("b");
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(step(a), "+b");
        EXPECT_EQ(heard(b), "+a");
        // A contact that merely goes on is told to nobody.
        EXPECT_EQ(step(a), "");
        EXPECT_EQ(a.need<Collider>().touching().count(), 1);
        c.part(b);
        EXPECT_EQ(step(a), "-b");
        EXPECT_EQ(heard(b), "-a");
        EXPECT_EQ(a.need<Collider>().touching().count(), 0);
        c.join(b);
    }
    // Begins the contact that the last join made possible. Its "+b" isn't taken from the record,
    // so it shows up together with the end below.
    Contacts::pass();
    b.destroy();
    EXPECT_EQ(step(a), "+b-b");
}

TEST_F(ContactsTest, OffAndOnInOneCallHitsAgainButGrowingDoesNot) {
    Object &blade = make("blade"), &near = make("near", {0.5f, 0}), &far = make("far", {3, 0});
    EXPECT_EQ(step(blade), "+near");

    // At radius 5 the blade also reaches "far", 3 away. The contact with "near" goes on through
    // the change, so it isn't told again.
    blade.need<Collider>().setRadius(5);
    EXPECT_EQ(step(blade), "+far");
    EXPECT_EQ(heard(near) + heard(far), "+blade+blade");

    // Both passes find the same overlaps, yet being off in between must end the old contacts and
    // begin new ones. That is how one blade can hit the same target twice.
    blade.need<Collider>().enable(false);
    blade.need<Collider>().enable(true);
    EXPECT_EQ(step(blade), "-near-far+near+far");

    // A radius of 0 counts as being off, even for a moment. Back at 0.5 the blade reaches only
    // "near".
    blade.need<Collider>().setRadius(0);
    blade.need<Collider>().setRadius(0.5f);
    EXPECT_EQ(step(blade), "-near-far+near");
}

TEST_F(ContactsTest, WhatGoesOffWhileToldHitsNothingMore) {
    Object& first = make("first", {}, 0.5f, Monster);
    Object& second = make("second", {}, 0.5f, Monster);
    Object& bullet = make("bullet", {}, 0.5f, Shot);
    // The bullet goes off inside its first call. The contact being told is still told to the other
    // side, but the one with "second" never begins.
    bullet.need<Ear>().also = [&](const Touch&) { bullet.activate(false); };
    EXPECT_EQ(step(bullet), "+first");
    EXPECT_EQ(heard(first), "+bullet");
    EXPECT_EQ(heard(second), "");

    // Who has heard of the bullet hears its end; the other never knew of it.
    Contacts::pass();
    EXPECT_EQ(heard(first), "-bullet");
    EXPECT_EQ(heard(second), "");
}

TEST_F(ContactsTest, HandlersMayDestroyAndMakeWhatTheyLike) {
    Object& zone = make("zone");
    for (int i = 0; i < 20; ++i) make("prey");
    int eaten = 0;
    // Twenty prey are there at first and twenty more are made while others are eaten, so there are
    // more than enough for the thirty at which the zone destroys itself. Not one call may reach it
    // after that, although prey is left. The prey also touch each other, so contacts between them
    // end along the way.
    zone.need<Ear>().also = [&](const Touch& touch) {
        touch.object().destroy();
        if (++eaten <= 20) make("prey");
        if (eaten == 30) zone.destroy();
    };
    for (int i = 0; i < 5; ++i) Contacts::pass();
    EXPECT_EQ(eaten, 30);
    // The frame gives back the memory of what was destroyed, and the pass after it has to manage
    // without those objects.
    Loop::frame(0);
    Contacts::pass();
}

TEST_F(ContactsTest, ATakenObjectHitsAgainAndHearsNothingOfItsEarlierUse) {
    Object& root = Object::make("pool");
    Pool pool(root);
    const auto takeOne = [&] {
        // The function makes a bullet only when the pool has none to give, so the second take
        // returns the same object.
        return pool.take("bullet", {}, 0, [] { Object& o = make("bullet", {}, 0.5f, Shot); return &o; });
    };
    Object& target = make("target", {}, 0.5f, Monster);
    Object* bullet = takeOne();
    EXPECT_EQ(step(*bullet), "+target");
    heard(target);
    pool.giveBack(bullet);
    ASSERT_EQ(takeOne(), bullet);
    // The bullet was given back and taken again between two passes. The target hears the old
    // contact end and the new one begin, but the bullet must not hear "-target", which belongs to
    // its earlier use.
    EXPECT_EQ(step(*bullet), "+target");
    EXPECT_EQ(heard(target), "-bullet+bullet");
}

TEST_F(ContactsTest, WhoTouchedADestroyedThingHearsItBeforeItsMemoryIsGone) {
    Object &hero = make("hero"), &poison = make("poison"), &later = make("later", {}, 0.1f);
    Contacts::pass();
    heard(hero);
    poison.destroy();
    // Tells the ends at once, without a pass, while the destroyed object can still be asked for
    // its name.
    Contacts::tellDestroyed();
    EXPECT_EQ(heard(hero), "-poison");
    later.destroy();
    Loop::frame(0);  // its memory is given back, untold
    EXPECT_EQ(step(hero), "");
    EXPECT_EQ(hero.need<Collider>().touching().count(), 0);
}

TEST_F(ContactsTest, AChildsContactsReachTheBodyAboveButNotPastAnotherBody) {
    Object& target = make("target", {}, 0.5f, Monster);
    // The boss has no collider of its own. What it hears comes from the hand, through the limb,
    // which has no body and hears nothing. The skill has a body, so its contacts stop there and
    // the boss hears "+target" once, not twice.
    Object& boss = Object::make("boss");
    boss.add<Ear>();
    boss.add<Body>();
    Object& limb = Object::make("limb", &boss);
    Object& hand = make("hand", {}, 0.5f, Shot, &limb);
    Object& skill = make("skill", {}, 0.5f, Shot, &boss);
    skill.add<Body>();
    limb.add<Ear>();
    EXPECT_EQ(step(boss), "+target");
    EXPECT_EQ(heard(limb), "");
    EXPECT_EQ(heard(hand) + heard(skill), "+target+target");
    EXPECT_EQ(heard(target), "+hand+skill");

    // Those below one body don't meet: the foot meets the skill, not the hand.
    make("foot", {}, 0.5f, Monster, &boss);
    EXPECT_EQ(step(boss), "+skill");
    EXPECT_EQ(heard(skill) + heard(hand), "+foot");

    // Moved to another place in the tree, the end still goes to the same body.
    hand.moveTo(nullptr);
    hand.setPosition({50, 0});
    // The hand no longer hangs below the boss, but the boss was told of the beginning and so must
    // be told of the end. The skill still touches the target, which is no concern of the boss.
    EXPECT_EQ(step(boss), "-target");
}

TEST_F(ContactsTest, ToldInOrderOfMakingAndAnErrorEndsOneCallOnly) {
    // "two" lies nearer to the blast than "one" but was made later, so the order can't come from
    // distance.
    Object &one = make("one", {2, 0}, 0.5f, Monster), &two = make("two", {1, 0}, 0.5f, Monster);
    Object& blast = make("blast", {}, 5, Shot);
    Object& three = make("three", {}, 0.5f, Monster);
    // The error is caught around this one call and written to the log. The blast and the other two
    // still hear everything.
    one.need<Ear>().also = [](const Touch&) { throw Failure("no such row"); };
    EXPECT_EQ(step(blast), "+one+two+three");
    EXPECT_EQ(heard(two) + heard(three), "+blast+blast");
    EXPECT_EQ(Log::errors(), 1);
}

TEST_F(ContactsTest, OnlyLayersOfTheTableMeet) {
    Object &monster = make("monster", {}, 1, Monster), &shot = make("shot", {}, 1, Shot);
    make("monster2", {}, 1, Monster);
    make("glass", {}, 1, Glass);
    EXPECT_EQ(step(monster), "+shot");
    EXPECT_EQ(heard(shot), "+monster+monster2");
    EXPECT_EQ(Contacts::layerNamed("Shot"), Shot);
    EXPECT_EQ(Contacts::layerNamed("Glass"), Glass);
    EXPECT_THROW(Contacts::layerNamed("Nowhere"), Failure);
}

TEST_F(ContactsTest, BodiesMoveByTheirVelocityInTheWorld) {
    Object& cart = Object::make("cart");
    cart.setAngle(90);
    cart.setLocalScale(2);
    Object& rider = Object::make("rider", &cart);
    rider.setPosition({3, 3});
    // One pass covers a fiftieth of a second: (50, -25) moves the rider by (1, -0.5), from (3, 3)
    // to (4, 2.5). The cart's turn and scale don't bend or stretch the velocity.
    rider.add<Body>().velocity = {50, -25};
    Contacts::pass();
    EXPECT_NEAR(rider.position().x, 4, 1e-4);
    EXPECT_NEAR(rider.position().y, 2.5, 1e-4);
    rider.need<Body>().enable(false);
    Contacts::pass();
    EXPECT_NEAR(rider.position().x, 4, 1e-4);
}

// ---- Walls

TEST_F(ContactsTest, WallsHoldBodiesBackWithoutEndingTheContact) {
    struct Case {
        const char* what;
        Collider::Shape wall, mover;
        float angle;      // of the wall
        Vec2 from, velocity, end;
    };
    using enum Collider::Shape;
    // A wall of 2 by 2 reaches 1 from its middle and the mover 0.5, so they rest 1.5 apart. Turned
    // by 45 degrees, the wall points its corner at the mover and reaches the square root of 2,
    // about 1.41, so the circle stops at about -1.91.
    const Case cases[] = {
        {"circle against a flat side", Box, Circle, 0, {-3, 0.5f}, {5, 0}, {-1.5f, 0.5f}},
        {"box against a flat side", Box, Box, 0, {-3, 0.5f}, {5, 0}, {-1.5f, 0.5f}},
        {"capsule against a flat side", Box, Capsule, 0, {-3, 0.5f}, {5, 0}, {-1.5f, 0.5f}},
        {"circle against a corner", Box, Circle, 45, {-4, 0}, {5, 0}, {-std::sqrt(2.f) - 0.5f, 0}},
        {"circle against a circle", Circle, Circle, 0, {0, 4}, {0, -5}, {0, 1.5f}},
        {"circle against a polygon", Polygon, Circle, 0, {3, 0}, {-5, 0}, {1.5f, 0}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Object& wall = make("wall");
        wall.setAngle(c.angle);
        Collider& shape = wall.need<Collider>();
        shape.shape = c.wall;
        shape.wall = true;
        shape.setSize({2, 2});
        if (c.wall == Polygon) shape.setPoints({{-1, -1}, {-1, 1}, {1, 1}, {1, -1}});  // clockwise is fine too
        Object& hero = make("hero", c.from, 0.5f);
        hero.need<Collider>().shape = c.mover;
        hero.add<Body>().velocity = c.velocity;
        // At speed 5 the mover goes 0.1 a pass, or 10 in all. Without the wall it would end far
        // beyond it.
        for (int i = 0; i < 100; ++i) Contacts::pass();
        EXPECT_NEAR(hero.position().x, c.end.x, 0.01);
        EXPECT_NEAR(hero.position().y, c.end.y, 0.01);
        hero.need<Body>().velocity = {};
        for (int i = 0; i < 3; ++i) Contacts::pass();
        // One beginning and no end in more than a hundred passes: the wall pushes the mover back
        // just to its edge, and resting there still counts as touching.
        EXPECT_EQ(heard(hero), "+wall");

        // A fixed body isn't pushed out, not even from deep inside the wall, so the position must
        // match exactly.
        hero.need<Body>().fixed = true;
        hero.setPosition({0.2f, 0});
        Contacts::pass();
        EXPECT_EQ(hero.position(), (Vec2{0.2f, 0}));
        hero.destroy();
        wall.destroy();
    }
}

TEST_F(ContactsTest, ABodySlidesAlongAWallAndStopsInItsCorner) {
    Object& room = make("room");
    Collider& shape = room.need<Collider>();
    shape.shape = Collider::Shape::Polygon;
    shape.wall = true;
    shape.setPoints({{0, 0}, {10, 0}, {10, 10}, {9, 10}, {9, 1}, {0, 1}});  // an L: floor and right-hand wall
    Object& hero = make("hero", {2, 2});
    hero.add<Body>().velocity = {5, -5};
    // The hero sinks half a unit to the floor, then slides 6.5 to the right. With radius 0.5, the
    // floor at y = 1 and the wall at x = 9 hold it at (8.5, 1.5).
    for (int i = 0; i < 200; ++i) Contacts::pass();
    EXPECT_NEAR(hero.position().x, 8.5, 0.01);
    EXPECT_NEAR(hero.position().y, 1.5, 0.01);
}

// ---- Shapes and queries

struct Form {
    Collider::Shape shape;
    Vec2 size, at;
    float angle = 0;
    List<Vec2> points{};
};

TEST_F(ContactsTest, ShapesOverlapAsTheyLook) {
    using enum Collider::Shape;
    const List<Vec2> hook{{0, 0}, {4, 0}, {4, 4}, {3, 4}, {3, 1}, {0, 1}};  // bends inwards at 3, 1
    struct Case {
        const char* what;
        Form a, b;
        bool meet;
    };
    // Several cases miss by little, so that a test of bounds alone would get them wrong. The
    // circle at (1.4, 1.4) is 0.57 from the corner at (1, 1), more than its radius of 0.5; at
    // (1.3, 1.3) it is 0.42 away and meets it. The small box at (0.9, 0.9) lies within the turned
    // box's bounds but outside its slanted side.
    const Case cases[] = {
        {"circle beside a box's corner", {Circle, {1, 1}, {1.4f, 1.4f}}, {Box, {2, 2}, {}}, false},
        {"circle at a box's corner", {Circle, {1, 1}, {1.3f, 1.3f}}, {Box, {2, 2}, {}}, true},
        {"circle inside a box", {Circle, {0.1f, 0.1f}, {0.2f, 0.3f}}, {Box, {9, 9}, {}}, true},
        {"turned box reaches further", {Box, {2, 2}, {}, 45}, {Box, {0.2f, 0.2f}, {1.4f, 0}}, true},
        {"turned box leaves its corners", {Box, {2, 2}, {}, 45}, {Box, {0.2f, 0.2f}, {0.9f, 0.9f}}, false},
        {"boxes that cross without a corner inside", {Box, {4, 1}, {}}, {Box, {1, 4}, {}}, true},
        {"capsule's straight side", {Capsule, {4, 1}, {}}, {Circle, {1, 1}, {1, 0.9f}}, true},
        {"capsule's round end", {Capsule, {4, 1}, {}}, {Box, {0.2f, 0.2f}, {2, 0.5f}}, false},
        {"standing capsule", {Capsule, {1, 4}, {}}, {Capsule, {4, 1}, {0, 2.4f}}, true},
        {"capsules side by side", {Capsule, {4, 1}, {}, 30}, {Capsule, {4, 1}, {-0.55f, 0.95f}, 30}, false},
        {"circle in the hook's bend", {Polygon, {}, {}, 0, hook}, {Circle, {1, 1}, {1.5f, 2.5f}}, false},
        {"circle on the hook", {Polygon, {}, {}, 0, hook}, {Circle, {1, 1}, {1.5f, 1.4f}}, true},
        {"box in the hook's bend", {Polygon, {}, {}, 0, hook}, {Box, {1, 1}, {1.5f, 2.5f}}, false},
        {"hook mirrored by its angle", {Polygon, {}, {}, 180, hook}, {Box, {1, 1}, {-1.5f, -0.5f}}, true},
        {"no size", {Circle, {}, {}}, {Box, {2, 2}, {}}, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const auto place = [](const Form& form) -> Object& {
            Object& object = make("o", form.at);
            object.setAngle(form.angle);
            Collider& collider = object.need<Collider>();
            collider.shape = form.shape;
            collider.setSize(form.size);
            collider.setPoints(form.points);
            return object;
        };
        Object &a = place(c.a), &b = place(c.b);
        EXPECT_EQ(a.need<Collider>().overlaps(b.need<Collider>()), c.meet);
        // The direct question and the pass have to agree. Both objects are called "o", so a
        // contact adds one "+o" from each side.
        EXPECT_EQ(step(a) + heard(b), c.meet ? "+o+o" : "");
        a.destroy();
        b.destroy();
        // Lets the ends of this pair be dealt with before the next pair is made.
        Contacts::pass();
    }
}

TEST_F(ContactsTest, FindsWhatALookAtEveryPairFinds) {
    Random dice(3);
    List<Object*> all;
    const auto scatter = [&](Object& o) {
        // Three in four land within 6 of the middle, where they crowd, and the rest are spread up
        // to 60 away.
        const float spread = dice.whole(0, 3) ? 6 : 60;
        o.setPosition({dice.real(-spread, spread), dice.real(-spread, spread)});
        o.setAngle(dice.real(0, 360));
    };
    for (int i = 0; i < 250; ++i) {
        Object& o = make("o");
        o.layer = Layer(dice.whole(Ground, Glass));
        Collider& c = o.need<Collider>();
        c.shape = Collider::Shape(dice.whole(0, 2));
        c.offset = {dice.real(-1, 1), 0};
        const float size = dice.whole(0, 9) ? 1 : 8;
        c.setSize({dice.real(0.1f, size), dice.real(0.1f, size)});
        all.add(&o);
    }
    // These two stay where they are, since the scattering below starts at 2: a place very far off
    // and one that is not a number must not upset the search for the others.
    all[0]->setPosition({1e7f, -1e7f});
    all[1]->setPosition({std::numeric_limits<float>::quiet_NaN(), 0});
    // The table from SetUp once more, written by hand. The swap puts the lower layer first, so
    // each pair needs testing one way round only.
    const auto meet = [](Layer a, Layer b) {
        if (a > b) std::swap(a, b);
        return (a == Ground && b <= Monster) || (a == Monster && b == Shot);
    };
    // In the first round nearly all lie on one spot; the later rounds are scattered.
    for (int round = 0; round < 4; ++round) {
        Contacts::pass();
        int pairs = 0;
        for (Object* a : all) {
            int expected = 0;
            for (Object* b : all) expected += a != b && meet(a->layer, b->layer) && a->need<Collider>().overlaps(b->need<Collider>());
            ASSERT_EQ(a->need<Collider>().touching().count(), expected);
            pairs += expected;
        }
        // Guards against a scene so empty that the comparison above would prove nothing. Each pair
        // is counted twice, once from either side.
        EXPECT_GT(pairs, 100);
        for (int i = 2; i < all.count(); ++i) scatter(*all[i]);
    }
}

TEST_F(ContactsTest, QueriesSeePresentPlaces) {
    Object &a = make("a", {}, 0.5f, Monster), &b = make("b", {5, 0}, 0.5f, Monster);
    make("ground", {}, 0.5f);
    const Layers monsters = Layers::of({Monster});
    Contacts::pass();
    EXPECT_EQ(names(Contacts::inCircle({}, 1, monsters)), "a ");
    a.setPosition({9, 9});
    b.setPosition({1, 0});
    Object& late = make("late", {}, 0.5f, Monster);  // not seen by any pass yet
    EXPECT_EQ(names(Contacts::inCircle({}, 1, monsters)), "b late ");
    // An empty set of layers asks for all of them. The names come in the order of making.
    EXPECT_EQ(names(Contacts::inCircle({}, 1, {})), "b ground late ");
    late.activate(false);
    b.need<Collider>().setRadius(0.1f);
    // "b" now begins at x = 0.9, beyond the circle's 0.5, and "late" is off, so neither is found.
    EXPECT_EQ(names(Contacts::inCircle({}, 0.5f, monsters)), "");
    // A radius of 0 asks about a single point, and "b" covers 0.9 to 1.1.
    EXPECT_EQ(names(Contacts::inCircle({1.05f, 0}, 0, monsters)), "b ");

    // A box of 4 by 1, turned: it reaches up instead of to the side.
    b.setPosition({0, 1.8f});
    EXPECT_EQ(names(Contacts::inBox({}, {4, 1}, 0, monsters)), "");
    EXPECT_EQ(names(Contacts::inBox({}, {4, 1}, 90, monsters)), "b ");
}

TEST_F(ContactsTest, RaysMeetInOrderOfDistance) {
    const Layers all;
    make("far", {8, 0});
    Object& box = make("box", {5, 0});
    box.need<Collider>().shape = Collider::Shape::Box;
    box.need<Collider>().setSize({1, 6});
    box.setAngle(45);
    make("self", {});
    make("aside", {3, 2});
    Object& pill = make("pill", {2, 0});
    pill.need<Collider>().shape = Collider::Shape::Capsule;
    pill.need<Collider>().setSize({2, 1});

    const auto cast = [&](float length) {
        std::string text;
        // The direction has length 2, but distances and the length of the ray are in world units:
        // it only tells which way to look.
        for (const RayHit& hit : Contacts::ray({}, {2, 0}, length, all)) {
            char line[64];
            std::snprintf(line, sizeof line, "%s %.2f ", hit.collider->object().name().c_str(), double(hit.distance));
            text += line;
            EXPECT_NEAR(hit.point.x, hit.distance, 1e-4);
        }
        return text;
    };
    // A ray that starts inside something meets it at 0. The box is 1 thick and turned by 45
    // degrees, so the ray meets it 0.5 times the square root of 2 before its middle: 5 - 0.71 =
    // 4.29. "aside" is missed, as it reaches down only to y = 1.5.
    EXPECT_EQ(cast(20), "self 0.00 pill 1.00 box 4.29 far 7.50 ");
    EXPECT_EQ(cast(4), "self 0.00 pill 1.00 ");
}

TEST_F(ContactsTest, ClosestPointsAndBounds) {
    Object& object = make("o", {10, 0});
    Collider& c = object.need<Collider>();
    const auto expectNear = [](Vec2 a, Vec2 b) {
        EXPECT_NEAR(a.x, b.x, 1e-4);
        EXPECT_NEAR(a.y, b.y, 1e-4);
    };
    expectNear(c.closest({10, 5}), {10, 0.5f});
    expectNear(c.closest({10.1f, 0}), {10.1f, 0});  // inside: the point itself
    c.shape = Collider::Shape::Box;
    c.setSize({4, 2});
    c.offset = {1, 0};
    object.setAngle(90);
    // The offset turns with the object: (1, 0) becomes (0, 1), so the centre is at (10, 1). The
    // box of 4 by 2 now stands upright, from 9 to 11 across and from -1 to 3 in height.
    expectNear(c.centre(), {10, 1});
    expectNear(c.closest({15, 2}), {11, 2});
    expectNear(c.bounds().low(), {9, -1});
    expectNear(c.bounds().high(), {11, 3});
    EXPECT_TRUE(c.contains({10.9f, 2.9f}));
    EXPECT_FALSE(c.contains({12, 0}));
}

TEST_F(ContactsTest, TemplatesSetSizeShapeAndLayer) {
    Templates::addText("ball layer=Shot : Collider radius=2\n"
                       "door : Collider shape=box size=4,2 wall=1\n"
                       "leaf : Collider shape=polygon points=0,0;4,0;4,4\n", "test");
    EXPECT_TRUE(Templates::check().empty());
    Object &ball = *Templates::make("ball"), &door = *Templates::make("door"), &leaf = *Templates::make("leaf");
    for (Object* o : {&ball, &door, &leaf}) Templates::wake(*o, nullptr, {});
    EXPECT_EQ(ball.layer, Shot);
    EXPECT_EQ(ball.need<Collider>().bounds(), (Rect{-2, -2, 4, 4}));
    EXPECT_EQ(door.need<Collider>().bounds(), (Rect{-2, -1, 4, 2}));
    EXPECT_TRUE(door.need<Collider>().wall);
    // Both points lie within the bounds of the triangle, but only (3, 1) is below its slanted
    // side, where y equals x.
    EXPECT_TRUE(leaf.need<Collider>().contains({3, 1}));
    EXPECT_FALSE(leaf.need<Collider>().contains({1, 3}));
}

TEST(Outline, WhoJustTouchesARoundWallStaysWhereHeIs) {
    // The centres are 1 apart and the radii add up to 1, so there is no depth to undo.
    EXPECT_EQ(wayOut(Outline::circle({{1, 0}, 0.5f}), Outline::circle({{0, 0}, 0.5f})), Vec2());
}

TEST(Outline, WhoIsDeepInAWallWithABendComesOut) {
    const Vec2 hook[] = {{0, 0}, {4, 0}, {4, 4}, {3, 4}, {3, 1}, {0, 1}};  // bends inwards at 3, 1
    const Outline wall{.count = 6, .more = hook};
    // The circle is inside the upright arm, which spans x from 3 to 4. The left side is nearest:
    // its centre must get to 3 - 0.25 = 2.75, a move of -0.625, against 0.875 to the right.
    EXPECT_EQ(wayOut(Outline::circle({{3.375f, 3}, 0.25f}), wall), (Vec2{-0.625f, 0}));
}

}  // namespace
