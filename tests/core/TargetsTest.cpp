/*
 * Checks the searches for targets around the hero: by distance, by direction, with bosses first,
 * and among summoned helpers. There are two sources, and a test must fill the right one: some
 * functions go through the list battleField.targets, which target() fills, while others ask the
 * colliders of a layer, for which stand() is enough. Unit gives the answers that the searches want
 * from a fighter. battleField is global, so it is emptied before and after each test.
 */
#include "core/Targets.h"
#include "support/CoreTest.h"
#include "core/Layers.h"

namespace {

struct Unit : Component, FieldUnit {
    bool boss = false, summon = false;
    int burning = 0;
    bool countsAsBoss() const override { return boss; }
    int buffStacks(int id) const override { return id == 2 ? burning : 0; }
    bool livingSummon() const override { return summon; }
    std::string_view summonedAs() const override { return object().name(); }
};

struct TargetsTest : CoreTest {
    Object* hero = nullptr;
    void SetUp() override {
        CoreTest::SetUp();
        hero = &Object::make("Player");
        battleField = {};
    }
    void TearDown() override { battleField = {}, CoreTest::TearDown(); }

    static Object& stand(const std::string& name, Vec2 at, Layer layer = On::Monster) {
        Object& one = Object::make(name);
        one.layer = layer;
        one.setPosition(at);
        one.add<Unit>();
        one.add<Collider>().setRadius(0.1f);
        return one;
    }
    static Object& target(Vec2 at) {
        Object& one = stand("wolf", at);
        battleField.targets.add(one);
        return one;
    }
    static std::string names(const List<Ref<Object>>& found) {
        std::string all;
        for (const Ref<Object>& one : found) all += one->name();
        return all;
    }
};

TEST_F(TargetsTest, FindsTheFirstFifteenWithinTheDistance) {
    EXPECT_TRUE(Helper::findTargetCircle(*hero, 9).empty());
    for (int i = 0; i < 20; ++i) target({i % 2 ? 20.f : 3.f, 0});
    EXPECT_EQ(Helper::findTargetCircle(*hero, 3).count(), 10);  // the border counts
    // Measured to the middle: a collider of radius 0.1 at distance 3 reaches into 2.99 but doesn't
    // count.
    EXPECT_EQ(Helper::findTargetCircle(*hero, 2.99f).count(), 0);
    EXPECT_EQ(Helper::findTargetCircle(*hero, 20).count(), 15);
    // Number 1 stands at 20, so the list's order counts here, not the distance.
    EXPECT_EQ(Helper::findTargetCircle(*hero, 20)[1].get(), battleField.targets[1].get());
    const Targets all = Helper::findTargetCircle(*hero, 20, 200);
    EXPECT_EQ(List<Ref<Object>>(all.begin(), all.end()), battleField.targets);
    EXPECT_EQ(Helper::findTargetCircle(*hero, 20, 16).count(), 16);
    // A limit of 0 still gives one target.
    for (const int max : {0, 1}) EXPECT_EQ(Helper::findTargetCircle(*hero, 20, max).count(), 1);

    battleField.targets[0]->destroy();
    battleField.targets[2]->activate(false);           // died: it waits in its pool
    EXPECT_EQ(Helper::findTargetCircle(*hero, 3).count(), 8);
}

TEST_F(TargetsTest, PrefersTheNearestAndTheBoss) {
    Object &first = target({0, 4}), &second = target({4, 0}), &third = target({-5, 0});
    EXPECT_EQ(Helper::findTargetCircleJustOne(*hero, 9), &first);  // the earlier of two as near
    EXPECT_EQ(Helper::findTargetCircleJustOne(*hero, 1), nullptr);
    EXPECT_EQ(Helper::getClosestTarget(9, *hero), &first);
    EXPECT_EQ(Helper::getClosestTarget(9, *hero, {first, second}), &third);
    EXPECT_EQ(Helper::getClosestTarget(9, *hero, {first, second, third}), nullptr);

    // Without a boss in reach all targets come back; with one, the boss alone. third becomes a
    // boss at distance 5, so a radius of 4 still gives the two others.
    EXPECT_EQ(Helper::findTargetCircleJustBoss(*hero, 9).count(), 3);
    third.need<Unit>().boss = true;
    EXPECT_EQ(Helper::findTargetCircleJustBoss(*hero, 4).count(), 2);
    const Targets boss = Helper::findTargetCircleJustBoss(*hero, 9);
    ASSERT_EQ(boss.count(), 1);
    EXPECT_EQ(boss[0].get(), &third);

    // Three stacks on one unit: units are counted, not stacks.
    second.need<Unit>().burning = 3;
    EXPECT_EQ(Helper::getTargetCountHasZhuoShaoBuff(), 1);
    EXPECT_EQ(Helper::getAllMapEnemyHasSpecBuffCount(4001), 0);
}

TEST_F(TargetsTest, AsksTheCollidersOfALayer) {
    for (const float angle : {30.f, 29.f, -10.f, 180.f}) stand(std::to_string(int(angle)) + " ", Vec2::towards(angle) * (4 - angle / 100));
    stand("here ", {});
    // 30 degrees are allowed to either side, with the border left out. The one on the hero's own
    // spot has no direction but counts, and though made last it comes first, being the nearest.
    EXPECT_EQ(names(Helper::findTargetByDir(*hero, 8, {2, 0}, 30)), "here 29 -10 ");
    EXPECT_EQ(Helper::getMonsterInMyCircle(*hero, {-2, 0}, 1).count(), 1);
    EXPECT_TRUE(Helper::isTargetInMyCircle(*hero, 1, *Object::findInScene("here ")));
    EXPECT_FALSE(Helper::isTargetInMyCircle(*hero, 1, *Object::findInScene("29 ")));

    // The first letter decides: f stands at 3, the others at 1, and g gets another tag. Only near
    // and far have both the summon's tag and a living summon.
    for (const char* name : {"far ", "near ", "fallen ", "guest "}) {
        Object& summon = stand(name, {name[0] == 'f' ? 3.f : 1.f, 0}, On::Player);
        summon.tag = name[0] == 'g' ? "fightNPC" : "zhaoHuanNpc";
        summon.need<Unit>().summon = name != std::string("fallen ");
    }
    EXPECT_EQ(names(Helper::findNPCTargetCircle(*hero, 5)), "near far ");
    EXPECT_EQ(Helper::getZhwNpcsInMyCircle(*hero, {}, 5, "near ").count(), 1);
    EXPECT_EQ(Helper::getZhwNpcsInMyCircle(*hero, {}, 5, "").count(), 3);
}

TEST_F(TargetsTest, SearchesEnemiesByTheirColliders) {
    stand("rock ", {0, 1});
    for (const auto& [name, x] : {std::pair("wolf ", 3.f), {"boss ", -3.f}, {"rat ", 1.f}, {"far ", 9.f}, {"beyond ", 11.f}}) stand(name, {x, 1}).tag = "Enemy";
    Object::findInScene("boss ")->need<Unit>().boss = true;
    EXPECT_EQ(names(Helper::findTargetCircle_Real(*hero, 2)), "rat ");
    // The boss moves to the front; wolf stays before rat although rat is nearer.
    EXPECT_EQ(names(Helper::findTargetCircleByBossFirst(*hero, 5)), "boss wolf rat ");
    EXPECT_TRUE(names(Helper::findTargetCircle_Real2(*hero)).ends_with(" far "));

    // Twenty at distance 2 more than fill the 15 places, so the farthest one must drop out.
    for (int i = 0; i < 20; ++i) stand("swarm ", {2, 0}).tag = "Enemy";
    const List<Ref<Object>> near = Helper::findTargetCircle_Real2(*hero);
    EXPECT_EQ(near.count(), 15);
    EXPECT_EQ(names(near).find("far"), std::string::npos);
}

TEST_F(TargetsTest, PullsAPointBackToTheMapAlongOneAxis) {
    EXPECT_EQ(Helper::MoveInObj({99, 99}), (Vec2{99, 99}));  // a map without markers
    battleField.map = Rect{-10, -5, 20, 10};
    struct Case { Vec2 from, to; };
    // The map spans -10 to 10 and -5 to 5. Only the coordinate with the nearest border moves: for
    // (-12, 4) y is 1 away from 5 and x is 2 away from -10, so y becomes 5 and x stays.
    for (const Case& c : {Case{{3, 4}, {3, 4}}, Case{{-12, 0}, {-10, 0}}, Case{{-12, 4}, {-12, 5}}, Case{{0, 6}, {0, 5}}, Case{{11, 9}, {10, 9}}})
        EXPECT_EQ(Helper::MoveInObj(c.from), c.to) << c.from.x << "," << c.from.y;
    EXPECT_EQ(Helper::calMin(-2, 2), -2);
    // 2 and 1 are half axes, and the border is inside: (2 / 2) squared is just 1. With y at 1.1
    // the sum is 1.01.
    EXPECT_TRUE(Helper::IsPointInEllipse({2, 1}, {0, 1}, 2, 1));
    EXPECT_FALSE(Helper::IsPointInEllipse({2, 1.1f}, {0, 1}, 2, 1));
}

}  // namespace
