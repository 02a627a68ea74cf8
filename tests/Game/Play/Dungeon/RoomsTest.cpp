// One dungeon room from the hero's arrival to the exit portal, without its scene.

#include "Engine/Inject/SignalBus.h"
#include "Engine/Navigation/NavMesh.h"
#include "Engine/Render/LandPlan.h"
#include "Engine/Scene/EntityScene.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Play/Bosses/Components.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/Signals.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Plays single rooms by creating by hand the entities that a loaded scene section would bring,
// then letting the world's systems run. Enter builds the room from a layout record and issues the
// request that brings the hero in; after that the tests kill enemies with KillAll or Fight and
// look at portal locks, pointers and the way home. The run state is shared by the helpers and the
// systems: it holds the current room, the enemy counts and whether the boss is dead. The last test
// stands apart and checks only the shape of the floors.
struct RoomsTest : SeenWorldsTest {
    RoomsTest() : run(Get<DungeonGameState>()) {
        hero = AddHero();
        run.SetDungeonState(true);
    }

    // Creates what the room's scene section contains: arrival point, portals, spawn points.
    void Enter(const LayoutRecord& layout, const std::string& roomId) {
        // The room must be part of the layout, since the result of the search is used without a
        // check.
        auto room = std::ranges::find(layout.DungeonRooms, roomId, &DungeonRoomGroup::RoomId);
        section = World().Create(DungeonRoomTag{roomId});
        // The index 7 has to match SubSceneIndex in the request below: it ties these entities to
        // the room being entered.
        const SceneSection mine{{}, 7, section};
        // The request names this arrival point by its id, so the hero is expected at z = -5, away
        // from the portals at z = 8.
        World().Create(mine, Buffer<PortalComponent>{{"Door", {0, 0, -5}}});
        // The portals of a room share one spot here. Tests tell them apart by their ids and
        // targets, not by their position.
        for (const PortraitRecord& portal : room->Portraits)
            World().Create(mine, PortalElementComponent{.PortalId = portal.PortalId}, LocalTransform{{0, 0, 8}},
                           WorldTransform{}, AddressablePathComponent{"Portal"});
        Buffer<DungeonPoiComponent> places;
        for (const auto& [place, spawner] : room->PoiLinked) places.push_back({place, {}});
        World().Create(mine, std::move(places));

        auto request = std::make_shared<PlayerEnterRoomRequest>();
        request->SubSceneIndex = 7;
        request->PortalId = "Door";
        // Only the address is kept, so a layout built inside a test has to outlive the frames in
        // which the room is in use.
        request->LayoutRecord = &layout;
        // The run and the new entity share the same request object. The run needs it to know the
        // current room, and the entity is what the systems react to.
        run.CachedRequestRoom = std::make_shared<CachedRequestRoom>(CachedRequestRoom{roomId, request});
        World().Create(request);
        Frames(5);
    }
    const LayoutRecord& FirstLayout(const char* rooms) {
        return Get<DungeonRoomBlueprint>().GetDataById(rooms).Layouts.begin()->second;
    }
    const LayoutRecord& Oak() { return FirstLayout("HollowOak_Rooms"); }

    // The camera's view: its trigger activates spawners.
    void AddSight() {
        World().Create(CameraTag{}, LocalTransform{}, WorldTransform{}, PhysicsBody{},
                       PhysicsCollider::Box({}, {10, 10, 10})
                           .With(CollisionResponse::Collide, PhysicLayerMask::Camera, PhysicLayerMask::Everything));
    }

    size_t Closed() { return World().CountOf<With<PortalLockComponent>>(); }
    void KillAll() {
        // The tag goes through a command buffer because the loop must not change the entities it
        // is walking over. The frames afterwards let the commands take effect and the deaths be
        // counted.
        World().ForEach<With<EnemyTag>>(
            [&](Entity who) { World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true); });
        Frames(3);
    }
    // Defeats the boss who holds a captive, and returns the captive.
    Entity DefeatAnvil() {
        AddSight();
        Enter(FirstLayout("QuarryBelow_Rooms"), "Forge");
        // Waiting first for the introduction to begin matters: the next wait would otherwise be
        // satisfied before it had started.
        EXPECT_TRUE(Comes([&] { return World().GetSingle<BossStateTag>().IsSettingUp; }, 3));
        EXPECT_TRUE(Comes([&] { return !World().GetSingle<BossStateTag>().IsSettingUp; }, 15));
        // The captive is looked up before the boss dies, so that the tests can hold on to the
        // entity and destroy it at a moment of their choice.
        const Entity captive = World().OnlyOne<With<ResecureWorkerTag>>();
        KillAll();
        return captive;
    }
    // Returns the number of defeated enemies.
    int Fight(const std::string& roomId) {
        int fallen = 0;
        // Enemies come in waves. The loop ends when no new one shows up within the limit, so a
        // room that spawns nothing returns 0.
        while (Comes([&] { return World().Any<With<EnemyInDungeonTag>>(); }, 4)) {
            // Counted before the kill, as the entities may be gone afterwards. Waves of 10 and 11,
            // for instance, must bring the run's count to 10 and then to 21.
            fallen += static_cast<int>(World().CountOf<With<EnemyInDungeonTag>>());
            KillAll();
            EXPECT_EQ(run.GetCurrentEnemyKillCount(roomId), fallen);
        }
        return fallen;
    }

    DungeonGameState& run;
    Entity hero, section;
};

} // namespace

TEST_F(RoomsTest, TheLastEnemyOpensThePortals) {
    // With Roots already finished, Crown is the one unfinished neighbour, and the pointer has just
    // one portal to choose.
    run.ForceFinishRoom("Roots");
    Enter(Oak(), "Trunk");
    EXPECT_EQ(run.GetTotalEnemyCount("Trunk"), 21);
    EXPECT_EQ(Closed(), 2u);
    Frames(40);
    EXPECT_LT(Length(World().Get<LocalTransform>(hero).Position - Vector3{0, 0, -5}), 1);

    EXPECT_EQ(Fight("Trunk"), 21);
    EXPECT_TRUE(run.IsFinishRoom("Trunk"));
    EXPECT_EQ(Closed(), 0u);
    EXPECT_FALSE(run.IsKilledBoss());
    World().ForEach([&](Entity who, const PortalElementComponent& portal) {
        // Compares both ways: the portal to Crown must have the pointer, and the other one must
        // not.
        EXPECT_EQ(World().Has<PointerTargetTag>(who), portal.TargetRoomId == Name("Crown")) << "not back to the roots";
    });
}

// Otherwise the portals would stay locked forever.
TEST_F(RoomsTest, ARoomWithoutEnemiesOpensByItself) {
    LayoutRecord layout;
    // The room has a chest but no enemies, one portal to Roots and one with an empty target. The
    // second must be gone after entering.
    layout.DungeonRooms.push_back({.RoomId = "Store",
                                   .Portraits = {{"Out", "Roots_Side", "Roots"}, {"Wall", "", ""}},
                                   .PoiLinked = {{"Chest", "Oak_Pantry_Chest"}}});
    Enter(layout, "Store");
    Frames(10);
    EXPECT_TRUE(run.IsFinishRoom("Store"));
    EXPECT_EQ(Closed(), 0u);
    EXPECT_FALSE(World().Any<With<UnlockPortalRequest>>()) << "it would open another room";
    EXPECT_EQ((World().CountOf<With<PortalElementComponent>>()), 1u) << "one leads nowhere";
}

TEST_F(RoomsTest, TheBossLeavesOneWayHome) {
    int results = 0;
    // The subscription lasts as long as this variable, so it has to stay in scope until the count
    // is checked.
    auto hears = Get<SignalBus>().Subscribe<OpenDungeonResultPopupSignal>([&] { ++results; });
    Enter(Oak(), "Crown");
    ASSERT_TRUE(Comes([&] { return World().GetSingle<BossStateTag>().IsSettingUp; }, 3));
    ASSERT_TRUE(Comes([&] { return !World().GetSingle<BossStateTag>().IsSettingUp; }, 10));
    const Vector3 back{0, 0, 8}; // the portal to the previous room
    // The boss dies exactly on the portal back, the spot where a way home placed at his body would
    // overlap it.
    World().ForEach<With<EnemyTag>>([&](LocalTransform& boss) { boss.Position = back; });
    Frames(1);
    KillAll();
    EXPECT_TRUE(run.IsKilledBoss());
    EXPECT_TRUE(run.IsShowPopup);

    // A second boss dies after the first. It must not add a second way home.
    const Entity another = AddEnemy("Wolf");
    World().Add(another, EnemyInDungeonTag{"Crown"}, DungeonEnemyBossTag{});
    KillAll();
    const Entity way = World().OnlyOne<With<DungeonTeleportTag>>();
    ASSERT_TRUE(way) << "exactly one";
    EXPECT_GE(Distance(World().Get<LocalTransform>(way).Position, back), 3);
    World().Get<PortalAction>(way).OnInteractAction();
    EXPECT_EQ(results, 1);
}

// The boss's gold may lie on the portal back: whoever collects it stays until the captive is free.
TEST_F(RoomsTest, TheWayBackOpensAfterTheCaptivesScene) {
    ASSERT_TRUE(DefeatAnvil());
    EXPECT_TRUE(run.IsKilledBoss());
    // An enemy that outlives the boss and dies later finishes off the room again. The portal must
    // stay locked even then, because the captive's scene is still to come.
    World().Add(AddEnemy("Wolf"), EnemyInDungeonTag{"Forge"}); // summoned by the boss
    KillAll();
    EXPECT_EQ(Closed(), 1u);
    auto& input = *World().FindSystem<GetInputSystem>();
    // Disabled input stands for the hero lying dead.
    input.ChangeInputState(false);
    Get<WayfarWorldController>().ResumeGame(); // no screen is open here
    auto hasBegun = [&] { return World().Any<With<DungeonTeleportTag>>(); };
    EXPECT_FALSE(Comes(hasBegun, 2)) << "the hero has died with the boss, and is standing up";
    input.ChangeInputState(true);
    EXPECT_TRUE(Comes(hasBegun, 1));
    // The lock is checked right at the start of the scene and again until its end, which shows
    // that the scene's end opens the portal and not its beginning.
    EXPECT_EQ(Closed(), 1u) << "the scene has just begun";
    EXPECT_TRUE(Comes([&] { return Closed() == 0; }, 10));
}

// The captive's entity is destroyed with the dungeon.
TEST_F(RoomsTest, WhoeverLeavesDuringTheSceneFindsNoLockedRoomLater) {
    const Entity captive = DefeatAnvil();
    ASSERT_TRUE(captive);
    World().Destroy(captive);
    Get<WayfarWorldController>().ResumeGame();
    // With the captive gone no scene can open the portal, so the death of another enemy has to do
    // it.
    World().Add(AddEnemy("Wolf"), EnemyInDungeonTag{"Forge"});
    Frames(2);
    KillAll();
    EXPECT_TRUE(Comes([&] { return Closed() == 0; }, 1));
}

// A captive's scene whose dungeon was left must not unlock the same room in a later run.
TEST_F(RoomsTest, LeavingDuringTheCaptivesSceneUnlocksNoLaterRoom) {
    const Entity captive = DefeatAnvil();
    Get<WayfarWorldController>().ResumeGame();
    ASSERT_TRUE(Comes([&] { return World().Any<With<DungeonTeleportTag>>(); }, 3));
    // The scene is cut off in the middle. The lock that remains stands for the one of a later run,
    // and it must survive the time the scene would have taken.
    World().Destroy(captive);
    EXPECT_FALSE(Comes([&] { return Closed() == 0; }, 4));
}

// The hero has died with the boss and is not revived: he can walk again at home, a frame before the captive is destroyed.
TEST_F(RoomsTest, NoCaptivesSceneBeginsAtHome) {
    ASSERT_TRUE(DefeatAnvil());
    auto& input = *World().FindSystem<GetInputSystem>();
    input.ChangeInputState(false);
    Get<WayfarWorldController>().ResumeGame();
    Frames(90);
    // The dungeon ends before the input returns. In the other order the hero would be free to move
    // while still in the dungeon, and the scene could rightly begin.
    run.SetDungeonState(false);
    input.ChangeInputState(true);
    Frames(5);
    EXPECT_FALSE(World().Any<With<DungeonTeleportTag>>());
    EXPECT_FALSE(input.IsBlocked());
}

// Sergeant Anvil is no boss in the open world. Without an introduction the exit would stay disabled.
TEST_F(RoomsTest, WhoeverWaitsAtTheEndIsABoss) {
    AddSight();
    Enter(FirstLayout("QuarryBelow_Rooms"), "Forge");
    EXPECT_TRUE(Comes([&] { return World().GetSingle<BossStateTag>().IsSettingUp; }, 3));
}

// The pointer appears when at most 10 % of the room's enemies are left.
TEST_F(RoomsTest, AnArrowPointsToTheLastTenth) {
    const Entity camp = World().Create(DungeonEntitySpawner{"Hall"}, SpawnerStateComponent{});
    run.CachedRequestRoom = std::make_shared<CachedRequestRoom>(CachedRequestRoom{"Hall"});
    // What counts is the share that is left: 8 of 10 leaves 20 %, 9 of 10 leaves 10 % and shows
    // the arrow, 4 of 5 leaves one enemy but 20 %, and 18 of 20 leaves two enemies and 10 %. With
    // nobody left there is nothing to point to.
    struct {
        int Total, Fallen;
        bool IsShown;
    } cases[] = {{10, 8, false}, {10, 9, true}, {10, 10, false}, {5, 4, false}, {20, 18, true}};
    for (auto c : cases) {
        // The cases share one room, so it is finished by force before the next numbers are
        // counted.
        run.ForceFinishRoom("Hall");
        run.CountingEnemyInDungeon("Hall", c.Total);
        run.KillEnemyInDungeonRoom("Hall", c.Fallen);
        Frames(2);
        EXPECT_EQ(World().Has<PointerTargetTag>(camp), c.IsShown) << c.Fallen << " of " << c.Total;
    }
    // The last case left the arrow on this camp, so its disappearance is due to the cleared
    // spawner alone.
    World().Edit<SpawnerStateComponent>(camp).IsCleared = true;
    Frames(2);
    EXPECT_FALSE(World().Has<PointerTargetTag>(camp));
}

// A room's floor ends at its exit: a portal would hide a hero behind it.
TEST(RoomFloor, EndsAtTheExit) {
    const struct {
        const char* Land;
        Vector3 Exit;
    } rooms[] = {{"OakRoots", {0, 0, 8}},    {"OakTrunk", {0, 0, 8}}, {"MineShaft", {0, 0, 8}},
                 {"MineGallery", {0, 0, 8}}, {"FairGate", {0, 0, 8}}, {"FairCarousel", {2.9f, 0, 7.4f}}};
    for (const auto& room : rooms) {
        Floor floor;
        const LandPlan plan = LandPlan::Read(room.Land);
        for (Vector2 corner : plan.Floor()) floor.Outline.push_back({corner.x, 0, corner.y});
        const NavMesh mesh({&floor, 1});
        // A place is reachable if it lies on the floor and a complete path leads there from the
        // middle of the room. The sideways tolerance is small, so that a point beyond the edge is
        // not taken for one on it.
        auto reaches = [&](Vector3 place) {
            Buffer<Vector3> corners;
            const NavLocation there = mesh.Locate(place, {0.2f, 1, 0.2f});
            return there && mesh.FindPath(mesh.Locate({0, 0, 0}, {1, 1, 1}), there, corners) == PathStatus::Complete;
        };
        EXPECT_TRUE(reaches(room.Exit - Vector3{0, 0, 0.5f})) << room.Land;
        // For an exit at z = 8 the probes lie at 8.3. With the tolerance of 0.2 they reach back to
        // 8.1, still behind the exit. The three side offsets catch a floor that bulges around the
        // portal.
        for (float side : {-1.5f, 0.f, 1.5f}) EXPECT_FALSE(reaches(room.Exit + Vector3{side, 0, 0.3f})) << room.Land;
    }
}

} // namespace Game
