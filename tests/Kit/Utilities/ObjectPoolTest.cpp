/*
 * Checks a pool that hands out copies of an object, switches them off when they are recycled and
 * gives the latest one back first. A pool is found by its original, by a component on that
 * original or by an address. The tests follow copies through spawning and recycling, also when
 * their parent is destroyed in between or the current container changes.
 */
#include "Kit/Utilities/ObjectPoolManager.h"

#include "Engine/Base/Log.h"
#include "Engine/Inject/Container.h"
#include "Engine/Inject/CurrentContainer.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"

#include <gtest/gtest.h>

namespace Kit {
namespace {

struct Coin final : Component {
    int Awoken = 0, Enabled = 0;
    Vector3 SeenAt;
    void Awake() override { ++Awoken; }
    void OnEnable() override {
        ++Enabled;
        // Kept from the moment of enabling, this tells whether the pool places an object before it
        // switches it on.
        SeenAt = Owner().Position();
    }
    REFLECT(Coin)
};

struct ObjectPools : testing::Test {
    Scene scene{"Test"};
    ObjectPoolManager pools;
    Object& original = Object::Create("Coin");
    Coin& coin = original.Add<Coin>();
    Object& layer = Object::Create("Layer");

    ObjectPools() { scene.MakeActive(); }
    // The body runs before the members are destroyed, so the work at the end of the frame still
    // finds the scene and the pools.
    ~ObjectPools() override { Scene::EndFrame(); }
};

TEST_F(ObjectPools, UsesTheLastOneAgain) {
    pools.CreatePool(original, 2);
    Coin& first = pools.Spawn(coin, &layer, {1, 0, 2});
    EXPECT_EQ(first.Owner().Parent(), &layer);
    EXPECT_TRUE(first.Owner().IsActive());
    EXPECT_EQ(first.SeenAt, (Vector3{1, 0, 2})) << "it wakes where it is spawned";

    Coin& second = pools.Spawn(coin, &layer);
    // Without a position the copy takes that of the original.
    EXPECT_EQ(second.Owner().Position(), original.Position());
    pools.Recycle(&second.Owner());
    pools.Recycle(&first.Owner());
    EXPECT_FALSE(first.Owner().IsActive());
    EXPECT_EQ(layer.Children().size(), 0);
    // The second coin went back before the first, so the first is on top. It is the same object
    // switched on again: Awake does not run twice, OnEnable does.
    EXPECT_EQ(&pools.Spawn(coin), &first);
    EXPECT_EQ(first.Awoken, 1);
    EXPECT_EQ(first.Enabled, 2);
    // Without a parent the object is put under the pool's own one.
    EXPECT_EQ(first.Owner().Parent()->Name, "[Pool] Coin");
}

TEST_F(ObjectPools, LeavesAloneWhatItCannotTakeBack) {
    Object& spawned = pools.Spawn(original, &layer);
    // Copied past the pool, this object looks like a spawned one but was never handed out, so the
    // pool has to go by identity.
    Object& copy = spawned.Copy(&layer);
    Log::Capture log;
    pools.Recycle(&layer);
    pools.Recycle(&copy);
    pools.Recycle(&spawned);
    pools.Recycle(&spawned);
    // One error each for the layer, the copy and the second return of the spawned object. Its
    // first return is fine.
    EXPECT_EQ(log.Count(Log::Level::Error), 3);
    EXPECT_TRUE(log.Contains("Can't recycle object Layer, maybe you already recycled it!"));
    pools.Recycle(nullptr);
    EXPECT_TRUE(log.Contains("Object is null, it's already destroyed, can't recycle it!"));
}

TEST_F(ObjectPools, SurvivesTheScenesOfItsObjects) {
    std::vector<Object*> spawned;
    for (int i = 0; i < 9; ++i) spawned.push_back(&pools.Spawn(original, &layer));
    Object& kept = pools.Spawn(original);
    // Recycling takes this one off the layer, so it outlives the layer while the other eight are
    // destroyed with it.
    pools.Recycle(spawned[3]);
    layer.Destroy();
    Scene::EndFrame();
    // More spawns than the pool has stored, so that it both uses up what it kept and makes new
    // copies after the loss.
    for (int i = 0; i < 20; ++i) pools.Spawn(original);
    Log::Capture log;
    pools.Recycle(&kept);
    EXPECT_EQ(log.Count(Log::Level::Error), 0);
    EXPECT_EQ(&pools.Spawn(original), &kept);
}

struct Purse {
    int Coins = 0;
};
struct Counter final : Component {
    Purse* purse = nullptr;
    void OnConstructed(Purse& services) { purse = &services; }
    REFLECT(Counter)
};

// The play scene is loaded again: what comes out of the pool must not use the services of the scene before.
TEST_F(ObjectPools, GivesEachSceneItsOwnServices) {
    (void)DefineComponent<Counter>();
    original.SetActive(false);
    const Counter& counter = original.Add<Counter>();
    // All three containers live until the end, so their purses have different addresses and an old
    // pointer can't match a new purse by chance.
    std::array<Container, 3> scenes;
    for (Container& services : scenes) {
        services.Bind<Purse>();
        CurrentContainer current(services);
        Counter& first = pools.Spawn(counter, &layer);
        EXPECT_EQ(first.purse, &services.Resolve<Purse>());
        pools.Recycle(&first.Owner());
        // Within one container the recycled object comes straight back.
        EXPECT_EQ(&pools.Spawn(counter, &layer), &first);
        pools.Recycle(&first.Owner());
        Scene::EndFrame();
    }
}

TEST_F(ObjectPools, SpawnsByAddress) {
    Log::Capture log; // there is no such file, so the class itself is shown
    Object& toast = pools.Spawn("ToastOfThisTest", &layer);
    // The same address was first spawned as a plain object, yet this call has to deliver one with
    // a Coin on it.
    Coin& another = pools.Spawn<Coin>("ToastOfThisTest", &layer);
    pools.RecycleAll("ToastOfThisTest");
    EXPECT_FALSE(toast.IsActive());
    EXPECT_FALSE(another.Owner().IsActive());
}

} // namespace
} // namespace Kit
