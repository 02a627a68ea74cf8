// Spawners: activated by the camera, spawn what their rows name, and replace dead enemies after the cooldown.

#include "Engine/Base/Clock.h"
#include "Engine/Inject/SignalBus.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/Rules/QuestModule/Manager/QuestJournal.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"
#include "Support/Worlds.h"

#include <set>

namespace Game {
namespace {

struct SpawnerTest : WorldsTest {
    Entity Spawner(Name id, Vector3 place = {}) {
        Entity spawner =
            World().Create(LocalTransform{place}, WorldTransform{}, EntitySpawnerComponent{{id, place, true}});
        Frames(6);
        return spawner;
    }
    int Enemies() { return static_cast<int>(World().CountOf<With<EnemyTag>>()); }
    void KillAll() {
        // In the middle of a frame, as in a fight.
        World().ForEach<With<EnemyTag>>(
            [&](Entity who) { World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true); });
        Frames(3);
    }
};

} // namespace

TEST_F(SpawnerTest, AGroupComesAgainAfterItsTime) {
    Entity spawner = Spawner("Spawner_Meadow_3", {5, 0, 5});
    EXPECT_EQ(Enemies(), 2);
    World().ForEach<With<EnemyTag>>([&](const LocalTransform& place, const PoiOwnerComponent& owner) {
        EXPECT_LE(Length(place.Position - Vector3{5, 0, 5}), 4.1f);
        EXPECT_EQ(owner.Owner, spawner);
    });
    KillAll();
    EXPECT_EQ(Enemies(), 0);
    EXPECT_TRUE(World().Get<SpawnerStateComponent>(spawner).IsCleared);
    EXPECT_FALSE(World().IsOn<ActivedPOIComponent>(spawner));
    Clock::Set(Clock::UtcNow() - TimeSpan::Hours(7)); // the device's clock was set back
    Frames(8);
    EXPECT_EQ(Enemies(), 0);
    Clock::Set(Clock::UtcNow() + TimeSpan::Seconds(31));
    Frames(8);
    EXPECT_EQ(Enemies(), 2);

    World().Destroy(spawner);
    Frames(4);
    EXPECT_EQ(Enemies(), 0) << "they go with their spawner";
    Clock::Reset();
}

// The enemies may have followed the hero far away before they die.
TEST_F(SpawnerTest, ACampThatSleepsIsSavedAsWell) {
    const Entity spawner = Spawner("Spawner_Meadow_3");
    World().SetEnabled(spawner, false);
    KillAll();
    EXPECT_FALSE(Get<UserCommonManager>().CheckSpawnerAvailable("Spawner_Meadow_3", 30));
}

// A wave starts when the last one is dead and has no pending spawns; its delays count from there.
TEST_F(SpawnerTest, OneWaveFollowsTheOther) {
    const Entity spawner = World().Create(LocalTransform{}, WorldTransform{},
                                          WaveSpawnerComponent{{.Id = "Wave_Oak_Trunk", .EnableOnCreated = true}});
    for (int expected : {4, 4, 4, 5, 4}) {
        EXPECT_TRUE(Comes([&] { return Enemies() == expected; }, 5)) << Enemies();
        Frames(300);
        EXPECT_EQ(Enemies(), expected) << "the others wait";
        EXPECT_FALSE(World().Get<SpawnerStateComponent>(spawner).IsCleared);
        KillAll();
    }
    Frames(300);
    EXPECT_EQ(Enemies(), 0);
    EXPECT_TRUE(World().Get<SpawnerStateComponent>(spawner).IsCleared);
}

// The first enemies of a wave may die before the last ones are spawned.
TEST_F(SpawnerTest, AWaveThatComesInPartsEndsWithItsLastPart) {
    const Entity spawner = World().Create(LocalTransform{}, WorldTransform{},
                                          WaveSpawnerComponent{{.Id = "Mill_1_Road", .EnableOnCreated = true}});
    ASSERT_TRUE(Comes([&] { return Enemies() == 2; }, 3));
    World().Edit<WaveSpawnerComponent>(spawner).CurrentWaveIndex = 3; // as if this were the last wave
    KillAll();
    EXPECT_FALSE(World().Get<SpawnerStateComponent>(spawner).IsCleared);
    EXPECT_TRUE(Comes([&] { return Enemies() == 2; }, 12));
}

// Cooldowns are saved by slot, so a replacement takes the slot of the dead enemy.
TEST_F(SpawnerTest, WhoeverComesBackTakesTheOldPlace) {
    Entity spawner = Spawner("Spawner_Hedge_1", {5, 0, 5});
    for (int round = 0; round < 3; ++round) {
        KillAll();
        std::set<std::pair<std::string, int>> places;
        for (const SpawnRequestBufferInfo& one : World().Get<SpawnRequestBufferInfo>(spawner)) {
            places.emplace(one.ElementId.ToString(), one.IndexInQ);
            EXPECT_LT(one.IndexInQ, 3);
        }
        EXPECT_EQ(places.size(), World().Get<SpawnRequestBufferInfo>(spawner).size());
        Clock::Set(Clock::UtcNow() + TimeSpan::Seconds(3600));
        Frames(8);
        EXPECT_GT(Enemies(), 0);
    }
    Clock::Reset();
}

// The quest requirement `LocateArea` counts when the hero is near, not when a deep link shows the place.
TEST_F(SpawnerTest, TheHeroFindsPlaces) {
    std::string found;
    Subscription heard = Get<SignalBus>().Subscribe<TrackingQuestSignal>([&](const TrackingQuestSignal& deed) {
        if (deed.RequirementType == "locate_area") found += deed.RequirementIds.at(0);
    });
    Entity hero = AddHero({40, 0, 0});
    for (float x : {0.f, 10.f}) {
        Entity trigger = World().Create(LocalTransform{{x, 0, 0}}, SpawnerOwnerTag{x > 0 ? "B" : "A", {}});
        World().AddSwitched(trigger, OnStatefulTriggerTag{}, true); // both are near the camera
    }
    for (float x : {40.f, 1.f, 2.f, 9.f, 3.f}) {
        World().Edit<LocalTransform>(hero).Position = {x, 0, 0};
        Frames(2);
    }
    EXPECT_EQ(found, "ABA");

    // Somebody asks for the place where the hero is.
    TaskLog task{"find", {{"locate_area", "A"}}, QuestStatus::InProgress};
    Get<SignalBus>().Fire(TaskChangeStatusSignal{std::make_shared<QuestLog>(), &task});
    Frames(5);
    EXPECT_EQ(found, "ABAA");
}

// Large groups are spread over several frames, which keeps each frame short.
TEST_F(SpawnerTest, ACrowdComesOverSeveralFrames) {
    Entity spawner = Spawner("Spawner_Meadow_3");
    const Entity wolf = World().GetSingle<PoiPrefabPool>().EntityNameToPrefab.begin()->second;
    const int before = Enemies();
    for (int i = 0; i < 100; ++i) World().Create(PendingSpawnComponent{.Prefab = wolf, .Spawner = spawner, .Index = i});
    int most = 0;
    for (int i = 0, known = before; i < 20; known = Enemies(), ++i) {
        Frames(1);
        most = std::max(most, Enemies() - known);
    }
    EXPECT_LE(most, 10);
    EXPECT_EQ(Enemies(), before + 100);
}

} // namespace Game
