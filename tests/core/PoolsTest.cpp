/*
 * Checks how pooled objects are handed out, returned, trimmed and cleared, and that a bundle's
 * templates are known just as long as it is open. PoolsTest adds four templates before each test;
 * the tests then make objects through F, give them back and compare pointers and pool sizes. A
 * plain pointer shows which object came out again, while a Ref shows whether it still exists and
 * tells Despawn which use was meant. The last two tests need no templates and use CoreTest itself.
 */
#include "support/CoreTest.h"
#include "core/Bundle.h"
#include "core/Layers.h"
#include "core/SceneHelper.h"
#include "engine/draw/Drawable.h"
#include <filesystem>
#include <fstream>

using F = FactroyManager;

namespace {

int woken = 0;
struct Wakes : Component {
    void shown() override { ++woken; }
};
const Registered<Wakes> wakesEntry("Wakes");

struct PoolsTest : CoreTest {
    void SetUp() override {
        CoreTest::SetUp();
        Templates::addText("wolf : Wakes\nitemDrop\nbullet_1\nskill_1\n", "test");
        woken = 0;
    }
    static GameObjectPool& pool() { return *GameObjectPool::instance; }
    // Adds up the objects in use as well as the idle ones: three active and ten sleeping wolves
    // count as 13. A name without a pool gives 0.
    static int count(std::string_view name) {
        int found = 0;
        pool().eachPool([&](const std::string& one, int size) { found += one == name ? size : 0; });
        return found;
    }
};

TEST_F(PoolsTest, TheFirstIdleOneInTheOrderMadeComesOutAgain) {
    Object *a = F::CreactMonsterPrefab("wolf"), *b = F::CreactMonsterPrefab("wolf"), *c = F::CreactMonsterPrefab("wolf");
    ASSERT_TRUE(a != b && b != c && a != c);
    Object& pack = Object::make("pack");
    c->moveTo(&pack);
    F::Despawn(c);
    F::Despawn(a);
    // Turned while idle, so the angle of 0 further down proves that taking it out resets it.
    a->setAngle(45);
    EXPECT_FALSE(c->active());
    EXPECT_EQ(pack.childCount(), 0);

    // c was given back before a, yet a comes first: the order of making decides, not the order of
    // return.
    EXPECT_EQ(F::CreactMonsterPrefab("wolf", {3, 4}), a);
    EXPECT_EQ(a->position(), (Vec2{3, 4}));
    EXPECT_EQ(a->angle(), 0);
    b->activate(false);                // whoever switches one off has given it back, wherever it stands
    EXPECT_EQ(F::CreactMonsterPrefab("wolf"), b);
    EXPECT_EQ(F::CreactMonsterPrefab("wolf"), c);
    EXPECT_EQ(pool().haveUsable("wolf"), nullptr);
    EXPECT_EQ(pool().FindActiveCount("wolf"), 3);
}

TEST_F(PoolsTest, WarmingUpMakesSleepersAndTouchesNobody) {
    List<Object*> all;
    for (int i = 0; i < 7; ++i) all.add(F::CreactMonsterPrefab("wolf"));
    for (int i = 0; i < 4; ++i) F::Despawn(all[i]);
    woken = 0;
    // Ten is the number of idle ones wanted, not of new ones: three in use and four idle become
    // three in use and ten idle, 13 in all.
    F::InitPrefabsPoollNumber(PoolTargetType::monster, "wolf", 10);
    EXPECT_EQ(count("wolf"), 13);
    EXPECT_EQ(pool().FindActiveCount("wolf"), 3);
    EXPECT_EQ(woken, 0);
    F::AddOnePrefabsPool(PoolTargetType::monster, "wolf");
    EXPECT_EQ(count("wolf"), 13);
    F::InitPrefabsPoollNumber(PoolTargetType::monster, "unicorn", 10);  // no template: nothing, not even a stand-in
    EXPECT_FALSE(F::ContainsPool("unicorn"));
}

TEST_F(PoolsTest, AReturnEndsOnlyTheUseItWasMeantFor) {
    const Ref<Object> mine = F::CreactSkillBullet("bullet_1", {}, 90, true);
    EXPECT_EQ(mine->layer, On::PlayerSkill);
    EXPECT_EQ(mine->angle(), 90);
    // Two returns of the same use. The second ends it at once, and the first is still waiting when
    // the bullet is out again, so it must find its use over and do nothing.
    F::Despawn(mine, 0.5f);
    F::Despawn(mine);
    Object* theirs = F::CreactSkillBullet("bullet_1", {}, 0, false);
    ASSERT_EQ(theirs, mine.get());
    EXPECT_EQ(theirs->layer, On::EnemySkill);
    pass(1);
    F::Despawn(mine);                  // a reference to the bullet's life before can't end this one
    EXPECT_TRUE(theirs->active());
    F::Despawn(theirs, 0.5f);
    pass(0.4);
    EXPECT_TRUE(theirs->active());
    pass(0.2);
    EXPECT_FALSE(theirs->active());
    F::Despawn(nullptr);
}

TEST_F(PoolsTest, ClearingAKindTakesAllOfItsNamesAlsoWhatIsInUse) {
    // shared is taken as UI but under the same name, and pools go by name, so clearing the
    // monsters takes it along.
    const Ref<Object> wolf = F::CreactMonsterPrefab("wolf"), shared = F::CreactUIPrefab("wolf"), drop = F::CreactGamePrefab("itemDrop");
    pool().Clear(PoolTargetType::monster, "itemDrop");
    pool().Clear(PoolTargetType::monster);
    EXPECT_FALSE(wolf);
    EXPECT_FALSE(shared);
    EXPECT_TRUE(drop);
    EXPECT_FALSE(F::ContainsPool("wolf"));
}

TEST_F(PoolsTest, TrimmingKeepsTheYoungestAndLeavesWhatIsAskedForAlone) {
    List<Ref<Object>> drops;
    for (int i = 0; i < 80; ++i) drops.add(F::CreactGamePrefab("itemDrop"));
    // All 80 are in use. The 30 oldest go, numbers 0 to 29, so the border lies between drops[29]
    // and drops[30].
    pool().ClearAndLeft("itemDrop", 50);
    EXPECT_EQ(count("itemDrop"), 50);
    EXPECT_FALSE(drops[29]);
    EXPECT_TRUE(drops[30]);

    F::InitPrefabsPoollNumber(PoolTargetType::monster, "wolf", 3);
    Object* fighting = F::CreactMonsterPrefab("wolf");
    pass(1);
    // The wolves were asked for one second ago, less than the 2 given here, so all three stay. At
    // the next call it is 2.5 seconds, and the idle ones go.
    pool().clearMosterPoolwhenUselow(2);
    EXPECT_EQ(count("wolf"), 3);
    pass(1.5);
    pool().clearMosterPoolwhenUselow(2);
    EXPECT_EQ(pool().FindActiveObject("wolf"), List<Object*>{fighting});
    EXPECT_EQ(count("wolf"), 1);
    F::Despawn(fighting);
    pool().ClearNoUse("wolf");         // the last one stays
    EXPECT_EQ(count("wolf"), 1);
}

TEST_F(PoolsTest, AMissingTemplateIsToldOnceAndNothingStandsInForIt) {
    EXPECT_EQ(F::CreactUIPrefab("noSuchPanel"), nullptr);
    EXPECT_EQ(F::CreactUIPrefab("noSuchPanel"), nullptr);
    EXPECT_EQ(logged("noSuchPanel"), 1);

    // A miss must not be remembered for good: once the template is added, the same name works.
    EXPECT_EQ(F::CreactSkillBullet("bullet_new", {}, 0, true), nullptr);
    Templates::addText("bullet_new\n  real\n", "test");
    EXPECT_NE(F::CreactSkillBullet("bullet_new", {}, 0, true)->find("real"), nullptr);
}

TEST_F(PoolsTest, EmptyingAContainerGivesItsCellsBack) {
    Object& list = Object::make("list");
    for (int i = 0; i < 3; ++i) Helper::addPrefabitem("itemDrop", list);
    Helper::addPrefabitem("bullet_1", list)->add<deleteZhuxianJianButtle>();
    // Three of the four children go here, and the next call takes the last. The drops end up idle
    // in their pool, not destroyed, which the count of 3 proves.
    Helper::clearSkillButtle(list);
    ASSERT_EQ(list.childCount(), 1);
    Helper::RemoveAllChildrenPool(list);
    EXPECT_EQ(list.childCount(), 0);
    EXPECT_EQ(pool().FindActiveCount("itemDrop"), 0);
    EXPECT_EQ(count("itemDrop"), 3);
}

// ---- Bundles ----------------------------------------------------------------------------------------------------

TEST_F(PoolsTest, ABundlesTemplatesAreKnownWhileItIsOpen) {
    Bundle::assets = folder.path;
    std::filesystem::create_directories(folder.path + "/templates/ui/prefad");
    // The stream closes at the end of the statement, so the file is complete before a bundle reads
    // it. A second call replaces the old text.
    const auto write = [&](const char* text) { std::ofstream(folder.path + "/templates/ui/prefad/a.txt") << text; };
    write("panel\n  old\n");

    Bundle bundle = Bundle::open("assets/ui/prefad");
    EXPECT_TRUE(bundle.loading().isOpen());            // never inside the call
    EXPECT_EQ(F::CreactUIPrefab("panel"), nullptr);
    pass(0.04);
    ASSERT_TRUE(bundle);
    // Already loaded, so this handle is open without waiting. Both handles share one bundle:
    // unloading through the first closes the second, too.
    const Bundle again = Bundle::open("assets/ui/prefad");
    EXPECT_TRUE(again);

    // own is made with false as its last argument and outlives the unloading, whereas panel goes
    // with its template.
    const Ref<Object> panel = F::CreactUIPrefab("panel"), own = F::CreactUIPrefab("panel", {}, false);
    bundle.unload();
    EXPECT_FALSE(bundle);
    EXPECT_FALSE(again);
    EXPECT_FALSE(panel);
    EXPECT_TRUE(own);
    EXPECT_EQ(F::CreactUIPrefab("panel"), nullptr);

    write("panel\n  new\n");
    game.prefadUIAB = Bundle::open("assets/ui/prefad");
    pass(0.04);
    EXPECT_NE(F::CreactUIPrefab("panel")->find("new"), nullptr);
    game.prefadUIAB.unload();
}

TEST_F(PoolsTest, AMissingBundleIsSaidAndCallsNobody) {
    Bundle::assets = folder.path;
    bool called = false;
    Helper::WebRequestLoadAB2(*GameManager::instance, "assets/none", [&](Bundle) { called = true; });
    pass(0.1);
    EXPECT_FALSE(called);
    EXPECT_EQ(logged("assets/none/ERROR/"), 1);
}

// ---- The host of the services -----------------------------------------------------------------------------------

TEST_F(CoreTest, ASecondHostOrPoolRemovesItself) {
    const Ref<GameManager> first = GameManager::instance;
    const Ref<GameObjectPool> pool = GameObjectPool::instance;
    Object& scene = Object::make("scene");
    const Ref<Object> second = Object::make("GameManager", &scene), third = Object::make("pool", &scene);
    // The whole object is gone when add returns, not just the component, so a caller must not use
    // it afterwards.
    second->add<GameManager>();
    third->add<GameObjectPool>();
    EXPECT_FALSE(second);
    EXPECT_FALSE(third);
    EXPECT_EQ(GameManager::instance, first);
    EXPECT_EQ(GameObjectPool::instance, pool);
}

TEST_F(CoreTest, TheClocksMoveWithTheGamesTime) {
    GameManager& host = *GameManager::instance;
    pass(1);
    EXPECT_NEAR(host.flyTimes, 1, 1e-4);
    EXPECT_NEAR(host.serverTime, 1000, 0.1);
    Time::setScale(0);
    pass(1);
    EXPECT_NEAR(host.flyTimes, 1, 1e-4);
    Time::setScale(2);
    pass(1);
    EXPECT_NEAR(gameClock.flyTimes, 3, 1e-4);
}

}  // namespace
