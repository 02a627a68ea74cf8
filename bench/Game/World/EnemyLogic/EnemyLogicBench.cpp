// Enemy AI and movement: 500 enemies chase the hero, 1,000 haven't noticed him.

#include "Engine/Entities/Workers.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/Groups.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/EnemyLogic/EnemyLogic.h"
#include "Game/World/WorldController/WorldController.h"
#include "Ratio.h"

using namespace Game;

namespace {

// A hero and 1,500 enemies of one kind. The two worlds that are compared differ only in whether
// the enemies' aggro component is switched on at the start; the hero runs the same way in both.
struct Land {
    Container services;
    std::unique_ptr<World> world;
    Entity hero;
    float angle = 0;

    explicit Land(bool areAwake) {
        services.Bind<SystemList>();
        auto& systems = services.Resolve<SystemList>();
        RegisterTransforms(systems);
        RegisterNavigation(systems);
        RegisterGameState(systems);
        RegisterAbilityGroups(systems);
        InstallWorldController(services);
        InstallEnemyLogic(services);
        Workers::Shared().SetThreads(1);
        GlobalRandom::Seed(7);
        world = std::make_unique<World>(std::string(WayfarWorldName), systems, &services);
        CreateGameState(*world, "InBattle");

        hero = world->Create(CharacterTag{}, AggroableTag{}, TeamOwnerId{1}, LocalTransform{}, WorldTransform{});
        // With 60 for Detect, the hero's path stays in reach of the whole near field: its farthest
        // corner is 28.3 m from the centre of his circle, and 25 m more make 53.3. The others
        // start at x = 200, at least 155 m from him.
        EnemyLevelRecord row;
        row.MovementSpeed = 4, row.RotateSpeed = 8, row.Detect = 60, row.Range = 1.5f, row.SpawnScale = 1;
        row.OutRangeThreshold = 5, row.RePositionThreshold = 3;
        EnemyRecord wolf;
        wolf.AgentRadius = 0.4f;
        wolf.Levels = {row};
        const MiscParam params;
        const EnemyLevelModifierBlueprint levels;
        EnemyPrefabFactory factory(params, levels);
        for (int i = 0; i < 1500; ++i) {
            const float far = i < 500 ? 0 : 200; // within a field of 40 × 40 m, or out of sight
            // Rows of 25 with 1.5 m between neighbours: enemy 499, the last of the near ones,
            // stands at x = 36 and z = 28.5.
            const Vector3 place{far + 1.5f * static_cast<float>(i % 25), 0, 1.5f * static_cast<float>(i / 25 % 25)};
            const Entity enemy = factory.CreateEntity(*world, {wolf, 1}, {"Field", place, "Wolf", 4});
            // Set again after creation, so that the enemy starts exactly at its place.
            world->Edit<LocalTransform>(enemy).Position = place;
            world->Switch<EnemyAggroComponent>(enemy, areAwake);
        }
        Frames(120);
    }
    // The hero runs in a circle, so that nobody reaches him.
    void Frames(int count) {
        while (count-- > 0) {
            // With a radius of 25 m, this step is 0.25 m a frame or 15 m a second, against the
            // enemies' speed of 4.
            angle += 0.01f;
            world->Edit<LocalTransform>(hero).Position =
                Vector3{20 + 25 * std::cos(angle), 0, 20 + 25 * std::sin(angle)};
            world->Update(1 / 60.f);
        }
    }
};

// Each run continues where the last one ended, with the hero further along his circle.
RATIO("500 enemies after the hero and 1,000 on guard, against the same standing still", 16, [] {
    auto awake = std::make_shared<Land>(true), still = std::make_shared<Land>(false);
    return Ratio{[=] { awake->Frames(20); }, [=] { still->Frames(20); }};
});

} // namespace
