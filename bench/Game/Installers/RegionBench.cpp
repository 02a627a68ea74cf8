// What a large region costs while the hero stands still in it: 300 spawners that sleep, and 50 places that wait for him.
// Nearly all of it is asking whether anybody touches their triggers, so that is what it is compared with.

#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/UserData/UserDataManager.h"
#include "Game/WayfarWorld/CommonSystems/HeroFactory.h"
#include "Game/WayfarWorld/POIModule/POIModule.h"
#include "Game/WayfarWorld/WorldController/WayfarWorldController.h"
#include "Ratio.h"
#include "Session.h"

namespace Game {
namespace {

// Measures frames of a battle world filled with the selected hero, a camera body, spawners and
// places, as a ratio to frames of a bare world with as many trigger spheres. The constructor takes
// systems, records and factories from the session's scene container and runs 30 frames, so the
// timed closures start from a world that has already been updated. Spawner triggers and bare
// triggers both get their positions from PlaceOf, which keeps the layouts comparable.
struct Region {
    std::unique_ptr<World> world;

    Region(int spawners, int places) {
        Container& services = *Session::Get().Scene;
        world = std::make_unique<World>(std::string(WayfarWorldName), services.Resolve<SystemList>(), &services);
        CreateGameState(*world, "InBattle");
        const Character& hero = *services.Resolve<UserDataManager>().GetSelectedCharacter();
        services.Resolve<HeroFactory>().CreateEntity(*world, {*hero.StaticData, hero.CurrentLevel});
        // The spawner triggers name the Camera layer in their filter, so this box, not the hero,
        // is the body they look for.
        world->Create(CameraTag{}, LocalTransform{}, WorldTransform{}, PhysicsBody{},
                      PhysicsCollider::Box({}, {10, 10, 10})
                          .With(CollisionResponse::Collide, PhysicLayerMask::Camera, PhysicLayerMask::Everything));
        for (int i = 0; i < spawners; ++i) AddSpawner(PlaceOf(i));
        // The row is taken by value, so clearing its model path below leaves the shared blueprint
        // as it was.
        PoiBlueprintRecord row = services.Resolve<MapEventPoiBlueprint>().GetDataById("Poi_hunt_meadow");
        row.ModelAssetPath.clear(); // figures belong to the one world that is shown
        const Entity place = services.Resolve<MapEventPoiFactory>().CreateEntity(*world, row, "1");
        // The factory builds one place and the loop clones it. Every sixth grid index is used, so
        // 50 places spread over the grid of the 300 spawners: i = 4 takes index 24, (78, 0, 12),
        // and lands on (83, 0, 17).
        for (int i = 0; i < places; ++i)
            world->Edit<LocalTransform>(world->Instantiate(place)).Position = PlaceOf(6 * i) + Vector3{5, 0, 5};
        Frames(30);
    }

    // Twelve metres apart, none so near that it would wake.
    static Vector3 PlaceOf(int index) {
        // Twenty to a row: index 25 gives column 5 and row 1, which is (90, 0, 12). With a radius
        // of 16 neighbouring spheres overlap, but the nearest still ends 14 short of the origin.
        return {30 + 12.f * static_cast<float>(index % 20), 0, 12.f * static_cast<float>(index / 20)};
    }

    void AddSpawner(Vector3 place) {
        // The spawner has to exist first, because its trigger is a separate entity that refers to
        // it through SpawnerOwnerTag.
        const Entity spawner = world->Create(LocalTransform{place}, WorldTransform{},
                                             EntitySpawnerComponent{{"Spawner_Meadow_1", place}, "1"});
        const Entity trigger =
            world->Create(LocalTransform{place}, WorldTransform{}, SpawnerOwnerTag{"Spawner_Meadow_1", spawner},
                          Buffer<StatefulTriggerEvent>(),
                          PhysicsCollider::Sphere({}, 16).With(CollisionResponse::RaiseTriggerEvents,
                                                               PhysicLayerMask::POI, PhysicLayerMask::Camera));
        world->AddSwitched(trigger, OnStatefulTriggerTag{}, false);
        world->AddSwitched(trigger, SpawnPointInitedTag{}, true);
    }
    void Frames(int count) {
        while (count-- > 0) world->Update(1 / 60.f);
    }
};

// As many triggers, and nothing else.
std::shared_ptr<World> OnlyTriggers(int count) {
    SystemList systems;
    // Only transforms and physics are registered, so no game system adds to the reference time.
    RegisterTransforms(systems);
    RegisterPhysics(systems);
    auto world = std::make_shared<World>("Triggers", systems);
    world->Create(LocalTransform{}, WorldTransform{}, PhysicsBody{}, PhysicsCollider::Box({}, {10, 10, 10}));
    for (int i = 0; i < count; ++i)
        world->Create(LocalTransform{Region::PlaceOf(i)}, WorldTransform{}, Buffer<StatefulTriggerEvent>(),
                      PhysicsCollider::Sphere({}, 16).With(CollisionResponse::RaiseTriggerEvents));
    return world;
}

RATIO("A frame with 300 spawners and 50 places against 350 triggers alone", 2, [] {
    auto region = std::make_shared<Region>(300, 50);
    auto triggers = OnlyTriggers(350);
    // The closures hold shared pointers, which keep both worlds alive for as long as the ratio is
    // being measured.
    return Ratio{[=] { region->Frames(20); },
                 [=] {
                     for (int i = 0; i < 20; ++i) triggers->Update(1 / 60.f);
                 }};
});

} // namespace
} // namespace Game
