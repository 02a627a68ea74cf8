// A large region with a hero who stands still: 300 sleeping spawners and 50 POIs. Nearly all of the time is trigger
// detection, so that is the reference.

#include "Engine/Application/Application.h"
#include "Engine/Data/Files.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Navigation/Ground.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Camera.h"
#include "Engine/Scene/EntityScene.h"
#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/HeroFactory.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Game/World/WorldMap/Components.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/Utilities/InjectionUtils.h"
#include "Ratio.h"
#include "Session.h"

#include <malloc.h>

namespace Game {
namespace {

// Measures what a region costs at rest, while zones load, while enemies arrive, with many figures
// in view and while one region replaces another. Region builds a private world, whereas the
// arrivals, Crowd and Bridge use the world of the session's WayfarWorldController and must clean
// it up before the next user initialises it. Where the result is a single duration or an amount of
// memory, it is measured once and replayed by Spin, so that it fits the two timed closures of a
// Ratio.
struct Region {
    std::unique_ptr<World> world;

    Region(int spawners, int places) {
        Container& services = *Session::Get().Scene;
        world = std::make_unique<World>(std::string(WayfarWorldName), services.Resolve<SystemList>(), &services);
        CreateGameState(*world, "InBattle");
        const Character& hero = *services.Resolve<UserDataManager>().GetSelectedCharacter();
        services.Resolve<HeroFactory>().CreateEntity(*world, {*hero.StaticData, hero.CurrentLevel});
        // Spawner triggers filter for the Camera layer, so they are tested against this box.
        world->Create(CameraTag{}, LocalTransform{}, WorldTransform{}, PhysicsBody{},
                      PhysicsCollider::Box({}, {10, 10, 10})
                          .With(CollisionResponse::Collide, PhysicLayerMask::Camera, PhysicLayerMask::Everything));
        for (int i = 0; i < spawners; ++i) AddSpawner(PlaceOf(i));
        // This is a copy of the record; clearing the path doesn't change the blueprint that other
        // worlds use.
        PoiBlueprintRecord row = services.Resolve<MapEventPoiBlueprint>().GetDataById("Poi_hunt_meadow");
        row.ModelAssetPath.clear(); // only the shown world has figures
        // One place comes from the factory and the rest are clones of it, which skips the
        // factory's work for each.
        const Entity place = services.Resolve<MapEventPoiFactory>().CreateEntity(*world, row, "1");
        for (int i = 0; i < places; ++i)
            world->Edit<LocalTransform>(world->Instantiate(place)).Position = PlaceOf(6 * i) + Vector3{5, 0, 5};
        Frames(30);
    }

    // Twelve metres apart, each too far from the hero to wake.
    static Vector3 PlaceOf(int index) {
        // Index 45 falls in column 5 of row 2: x = 30 + 60 = 90 and z = 24. The smallest x is 30,
        // so a sphere of radius 16 stays 14 away from the origin.
        return {30 + 12.f * static_cast<float>(index % 20), 0, 12.f * static_cast<float>(index / 20)};
    }

    void AddSpawner(Vector3 place) {
        // The trigger below stores this entity as its owner, which fixes the order of the two
        // Create calls.
        const Entity spawner = world->Create(LocalTransform{place}, WorldTransform{},
                                             EntitySpawnerComponent{{"Spawner_Meadow_1", place}, "1"});
        const Entity trigger =
            world->Create(LocalTransform{place}, WorldTransform{}, SpawnerOwnerTag{"Spawner_Meadow_1", spawner},
                          Buffer<StatefulTriggerEvent>(),
                          PhysicsCollider::Sphere({}, 16).With(CollisionResponse::RaiseTriggerEvents,
                                                               PhysicLayerMask::POI, PhysicLayerMask::Camera));
        // The trigger tag starts switched off and the inited tag switched on, so the spawner
        // begins as set up but not triggered.
        world->AddSwitched(trigger, OnStatefulTriggerTag{}, false);
        world->AddSwitched(trigger, SpawnPointInitedTag{}, true);
    }
    void Frames(int count) {
        while (count-- > 0) world->Update(1 / 60.f);
    }
};

// The same number of triggers without anything else.
std::shared_ptr<World> OnlyTriggers(int count) {
    SystemList systems;
    RegisterTransforms(systems);
    RegisterPhysics(systems);
    auto world = std::make_shared<World>("Triggers", systems);
    // One body at the origin stands in for the camera box of the full region, so the triggers have
    // something to be tested against.
    world->Create(LocalTransform{}, WorldTransform{}, PhysicsBody{}, PhysicsCollider::Box({}, {10, 10, 10}));
    for (int i = 0; i < count; ++i)
        world->Create(LocalTransform{Region::PlaceOf(i)}, WorldTransform{}, Buffer<StatefulTriggerEvent>(),
                      PhysicsCollider::Sphere({}, 16).With(CollisionResponse::RaiseTriggerEvents));
    return world;
}

RATIO("A frame with 300 spawners and 50 places against 350 triggers alone", 2, [] {
    auto region = std::make_shared<Region>(300, 50);
    auto triggers = OnlyTriggers(350);
    return Ratio{[=] { region->Frames(20); },
                 [=] {
                     for (int i = 0; i < 20; ++i) triggers->Update(1 / 60.f);
                 }};
});

// ---- Zones are loaded and unloaded during play

double Seconds(const std::function<void()>& work) {
    // The steady clock never runs backwards, so a change of the system time can't spoil a
    // measurement.
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

// The longest frame while a zone of 500 objects is loaded and unloaded, minus the time of an idle frame.
double LongestFrameOfAZone() {
    std::string text = "Zone section=1  ZoneDefinitionAuthoring RegionId=1 ZoneId=1\n";
    // 499 children and the zone itself make 500 objects. Every fifth child is a spawner, which
    // gives 100 spawners and 399 sprites.
    for (int i = 0; i < 499; ++i) {
        const Vector3 place = Region::PlaceOf(i);
        text += Format("    Spawner_Meadow_1 position={0},0,{1}  {2}\n", place.x, place.z,
                       i % 5 ? "Scenery  SpriteRenderer Sprite=rock Size=1,1" : "SpawnerAuthoring ZoneId=1");
    }
    // The current asset folder is remembered here, because the global setting is redirected to the
    // temporary folder while the scene is opened.
    const std::string folder = std::filesystem::temp_directory_path() / "wayfar-zone-bench", assets = Assets::Folder();
    std::filesystem::create_directories(folder);
    WriteFileWhole(folder + "/Zone.scene", text);

    // No spawners and no cloned places, so the idle frame that is subtracted later stays short.
    Region region(0, 0);
    World& world = *region.world;
    Assets::SetFolder(folder);
    const Entity scene = LoadEntityScene(world, SceneId::Of("Zone"), false);
    Assets::SetFolder(assets);
    // Index 1 corresponds to section=1 in the text written above.
    const Entity section = world.Get<SectionElement>(scene)[1].Section;
    std::vector<double> longest;
    for (int run = 0; run < 21; ++run) {
        // One second is a starting value above any expected idle frame, so the minimum replaces it
        // at once.
        double quiet = 1, frame = 0;
        for (int i = 0; i < 10; ++i) quiet = std::min(quiet, Seconds([&] { region.Frames(1); }));
        // Loading and unloading get 20 frames each, and the longest of the 40 counts. Ending with
        // the removal leaves the zone unloaded for the next run.
        for (bool isComing : {true, false}) {
            isComing ? world.Add(section, RequestSection{}) : world.Remove<RequestSection>(section);
            for (int i = 0; i < 20; ++i) frame = std::max(frame, Seconds([&] { region.Frames(1); }));
        }
        longest.push_back(frame - quiet);
    }
    std::filesystem::remove_all(folder);
    // Position 10 of 21 is the median, so a few runs disturbed by other processes don't decide the
    // result.
    std::ranges::nth_element(longest, longest.begin() + 10);
    return longest[10];
}

void Spin(double seconds) {
    // Waits by keeping the processor busy, since a sleep could last noticeably longer than asked.
    // Zero or a negative duration, possible when noise exceeds the measured work, returns at once.
    for (const auto begin = std::chrono::steady_clock::now();
         std::chrono::steady_clock::now() - begin < std::chrono::duration<double>(seconds);) {}
}

RATIO("Longest frame while a zone of 500 objects comes and goes, against 2 ms", 1, [] {
    // The measurement happens once, during setup. A longest frame of 3 ms is then replayed as 3 ms
    // against 2 ms, a ratio of 1.5.
    const double longest = LongestFrameOfAZone();
    return Ratio{[=] { Spin(longest); }, [] { Spin(0.002); }};
});

// The longest frame while 100 enemies are spawned at once, minus the time of an idle frame.
double LongestFrameOfArrivals() {
    auto& worlds = Session::Get().Scene->Resolve<WayfarWorldController>();
    // This times a frame of the whole program, not just of one world as in the zone test.
    auto frame = [] { return Seconds([] { Session::Get().Program.Frame(1 / 60.f); }); };
    std::vector<double> longest;
    for (int run = 0; run < 11; ++run) {
        // Each run gets a new world, so enemies of an earlier run neither slow this one down nor
        // count as arrived.
        worlds.Initialize(GameStates::InGame);
        World& world = *worlds.WorldInstance();
        const Entity spawner = world.Create(LocalTransform{}, WorldTransform{},
                                            EntitySpawnerComponent{{"Spawner_Meadow_3", Vector3(), true}});
        double quiet = 1, busy = 0;
        for (int i = 0; i < 30; ++i) quiet = std::min(quiet, frame());
        // Takes whichever prefab the pool lists first. The pool must not be empty by now, and it
        // is read only after the 30 idle frames have run.
        const Entity wolf = world.GetSingle<PoiPrefabPool>().EntityNameToPrefab.begin()->second;
        for (int i = 0; i < 100; ++i)
            world.Create(PendingSpawnComponent{.Prefab = wolf, .SpawnRange = 20, .Spawner = spawner, .Index = i});
        // The arrivals may be spread over several frames, so the slowest of 25 is taken.
        for (int i = 0; i < 25; ++i) busy = std::max(busy, frame());
        // Guards against a false good result: if the enemies failed to spawn, the frames would be
        // short for the wrong reason.
        if (world.CountOf<With<EnemyTag>>() < 100) throw Error("They have not come");
        longest.push_back(busy - quiet);
        worlds.Cleanup();
    }
    // Position 5 of 11 is the median.
    std::ranges::nth_element(longest, longest.begin() + 5);
    return longest[5];
}

RATIO("Longest frame while 100 enemies come, against 2 ms", 1, [] {
    const double longest = LongestFrameOfArrivals();
    return Ratio{[=] { Spin(longest); }, [] { Spin(0.002); }};
});

// ---- Visible figures

// Moving wolves, from their entities to the drawn picture.
struct Crowd {
    static constexpr int Most = 300;
    Engine::Scene Ground{"Crowd"};
    Renderer Picture{{1080, 1920}, 1};
    World* world = nullptr;
    std::vector<Entity> Wolves;
    // The wolves below this index are enabled and those from it on are disabled. It starts at Most
    // because they are created enabled.
    int Shown = Most;
    float Time = 0;

    Crowd() {
        Ground.MakeActive();
        Camera::SetScreen({1080, 1920});
        Object& eye = Object::Create("Eye");
        eye.SetPosition({0, 20, -20});
        eye.SetRotation(Quaternion::Euler({45, 0, 0}));
        eye.Add<Camera>().OrthographicSize = 12;
        auto& worlds = Session::Get().Scene->Resolve<WayfarWorldController>();
        worlds.Initialize(GameStates::InGame);
        world = worlds.WorldInstance();
        for (int i = 0; i < Most; ++i) {
            Wolves.push_back(world->Create(LocalTransform{}, WorldTransform{}, KeepsUprightTag{}, AgentBody{},
                                           AgentLocomotion{3}, AddressablePathComponent{"Enemy_Wolf"}));
        }
        // Figures are attached while frames run, so a few must pass before the check below. Show
        // later uses each link without testing it.
        for (int i = 0; i < 5; ++i) Frame(Most);
        for (Entity wolf : Wolves) {
            if (!world->Get<GameObjectHybridLink>(wolf).Value) throw Error("A wolf has no figure");
        }
    }
    // The world belongs to the shared controller, so it has to be released here before another
    // benchmark initialises one.
    ~Crowd() { Session::Get().Scene->Resolve<WayfarWorldController>().Cleanup(); }

    // Moves the boundary one wolf at a time: from 300 to 150 it disables 299 down to 150, and
    // going back it enables 150 up to 299. The count must lie between 0 and Most. Entity and
    // figure are switched together, or a hidden wolf would leave its figure standing.
    void Show(int count) {
        while (Shown != count) {
            const bool isMore = Shown < count;
            const Entity wolf = Wolves[isMore ? Shown : Shown - 1];
            world->SetEnabled(wolf, isMore);
            world->Get<GameObjectHybridLink>(wolf).Value->SetActive(isMore);
            Shown += isMore ? 1 : -1;
        }
    }
    void Frame(int count) {
        Show(count);
        Time += 1 / 60.f;
        for (int i = 0; i < count; ++i) {
            // Fifteen to a row: wolf 17 has x = -5 and z = -9, and circles around (-4, -9) with a
            // radius of 1.
            const float x = static_cast<float>(i % 15) - 7, z = static_cast<float>(i / 15) - 10;
            world->Edit<LocalTransform>(Wolves[i]).Position = {x * 0.8f + std::sin(Time), 0, z + std::cos(Time)};
            // This is the derivative of the position set above, so the reported velocity agrees
            // with the actual movement.
            world->Edit<AgentBody>(Wolves[i]).Velocity = {std::cos(Time), 0, -std::sin(Time)};
        }
        Session::Get().Program.Frame(1 / 60.f);
        // Drawn after the program's frame, so the picture shows the positions of this step.
        Picture.Draw();
    }
};

RATIO("A frame with 300 figures in sight against one with 150", 2.2, [] {
    auto crowd = std::make_shared<Crowd>();
    auto frames = [crowd](int count) {
        return [=] {
            // Both sides share one crowd, so the first of the ten frames also pays for switching
            // 150 wolves on or off.
            for (int i = 0; i < 10; ++i) crowd->Frame(count);
        };
    };
    return Ratio{frames(300), frames(150)};
});

// ---- Travel between regions

// One region is replaced by another behind a screen wipe of one second; the hero may move half a second after it has
// opened.
struct Bridge {
    // Both are seconds from the start of a crossing. Cross runs 60 frames up to Shut and 90 more
    // up to MayWalk.
    static constexpr double Shut = 1, MayWalk = 2.5;
    Engine::Scene Place{"Bridge"};
    WayfarWorldController& Worlds = Session::Get().Scene->Resolve<WayfarWorldController>();

    Bridge() {
        Place.MakeActive();
        Object& eye = Object::Create("Eye");
        eye.SetPosition({0, 20, -20});
        eye.SetRotation(Quaternion::Euler({45, 0, 0}));
        eye.Add<Camera>().OrthographicSize = 9;
        Worlds.Initialize(GameStates::InGame);
        // Visits both regions once, so work done only on a first visit stays out of later
        // measurements, and leaves region 1 current.
        CrossTwice();
    }
    ~Bridge() { Worlds.Cleanup(); }

    double Cross(const std::string& region) { // seconds of work until everything is loaded
        World& world = *Worlds.WorldInstance();
        auto& common = Session::Get().Scene->Resolve<UserCommonManager>();
        common.SetCurrentRegionId(region);
        // The result is the real time these 60 frames take to compute, not the second they
        // represent in the game.
        const double spent = Seconds([] { Frames(Shut); });
        int zones = 0;
        // Only zones whose section has finished loading are counted, so a zone that is merely
        // requested doesn't pass.
        world.ForEach<With<SectionLoaded>>(
            [&](const ZoneBlobComponent& zone) { zones += zone.RegionId == Name(region); });
        if (zones == 0) throw Error("Region {0} is not there when the flaps open", region);
        Frames(MayWalk - Shut);
        bool hasGround = false;
        // Looks for an entity that has both ground and navigation mesh and belongs to the scene of
        // the new region; ground left over from the old region doesn't count.
        world.ForEach([&](const SceneGround& ground, const NavMesh&) {
            hasGround |= ground.Scene == SceneId::Of(common.GetCurrentRegionHolderSceneName());
        });
        if (!hasGround) throw Error("Region {0} has no ground when he may walk", region);
        return spent;
    }
    double CrossTwice() {
        const double there = Cross("2");
        // Region 2 is entered first, in the line above, so the return to region 1 is a real
        // change. The slower direction is reported.
        return std::max(there, Cross("1"));
    }
    static void Frames(double seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 60); ++i) Session::Get().Program.Frame(1 / 60.f);
    }
};

RATIO("A region comes while the flaps are shut, against their second", 1, [] {
    // The temporary Bridge has already crossed twice in its constructor. It is destroyed at the
    // end of this statement, so the world is cleaned up before the spinning is timed.
    const double spent = Bridge().CrossTwice();
    return Ratio{[=] { Spin(spent); }, [] { Spin(Bridge::Shut); }};
});

RATIO("Memory after ten crossings, against that after the first", 1.03, [] {
    Bridge bridge;
    auto megabytes = [] { return static_cast<double>(mallinfo2().uordblks) / 1e6; };
    // Taken after the constructor's two crossings, so memory that is allocated once and kept is
    // already included.
    const double first = megabytes();
    for (int i = 0; i < 5; ++i) bridge.CrossTwice();
    const double last = megabytes();
    // Memory is turned into time so that a Ratio can compare it: 200 MB spin for 20 ms and 206 MB
    // for 20.6 ms, a ratio of 1.03.
    return Ratio{[=] { Spin(last / 1e4); }, [=] { Spin(first / 1e4); }};
});

} // namespace
} // namespace Game
