/*
 * Shows that a named pool spawns through PoolManager only after its template was entered, and
 * follows its list of active objects through spawning, despawning and the pool's end.
 */
#include "core/PoolManager.h"
#include "support/CoreTest.h"

TEST_F(CoreTest, ANamedPoolSpawnsItsEnteredTemplateAndListsTheActiveOnesInOrder) {
    Templates::addText("wolf\nbat\n", "test");
    NamedPool& pool = PoolManager::CreatePool("pack", "wolf", 2, false, 9);
    EXPECT_EQ(PoolManager::ManagerSpawn("pack", {}), nullptr);

    PoolManager::ADDPreafbToDic("pack", "wolf");
    const Ref<Object> first = PoolManager::ManagerSpawn("pack", {3, 4});
    ASSERT_TRUE(first);
    EXPECT_EQ(first->position(), (Vec2{3, 4}));
    pool.Spawn("bat");
    PoolManager::ManagerSpawn("pack", {});
    pool.Despawn(first);
    ASSERT_EQ(pool.Count(), 2);
    // The number in a name runs on across templates: the bat came second and the wolf third.
    // Despawning the first wolf moves the others up without renaming them.
    EXPECT_EQ(pool.Item(0).name(), "bat001");
    EXPECT_EQ(pool.Item(1).name(), "wolf002");

    PoolManager::DestroyPool("pack");
    PoolManager::CreatePool("pack", "wolf", 0, false, 9);
    EXPECT_EQ(PoolManager::ManagerSpawn("pack", {}), nullptr) << "the entry went with its pool";
    PoolManager::DestroyAllPools();
}
