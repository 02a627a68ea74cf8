// Scaling of the ability kit: a frame of battle with twice as many units. `BATTLE=2000` in the environment prints the
// time of each system.

#include "Engine/Base/Log.h"
#include "Engine/Entities/Workers.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Ratio.h"

#include <fstream>
#include <sstream>

using namespace Foundation;

namespace {

// A world with all the systems of a battle. The world gets a pointer to `services` and is declared
// last, so it is destroyed before the things it uses.
struct Arena {
    AbilityBlueprint abilities;
    Container services;
    SystemList systems;
    std::unique_ptr<World> world;

    Arena() {
        // The path is relative, so the bench has to be started in the root directory of the
        // project.
        std::ifstream file("tests/Foundation/REDIzar/Abilities.csv");
        std::stringstream text;
        text << file.rdbuf();
        abilities.DeserializeFromCsv(text.str());
        services.Bind<AbilityBlueprint>().FromInstance(abilities);
        RegisterTransforms(systems);
        RegisterPhysics(systems);
        RegisterGameState(systems);
        RegisterAbilityKit(systems);
        // One thread, so that the ratio shows how the work grows and not how well it spreads over
        // the cores.
        Workers::Shared().SetThreads(1);
        // A fixed seed gives every arena the same random numbers to start with.
        GlobalRandom::Seed(7);
        world = std::make_unique<World>("Bench", systems, &services);
        CreateGameState(*world, "InBattle");
    }
    // The unit doesn't have its abilities yet when this returns: they are only requested, at level
    // 1, and the systems act on the requests in later frames.
    void Add(int team, Vector3 place, std::initializer_list<Name> known) {
        Entity unit =
            world->Create(LocalTransform{place}, WorldTransform{}, TeamOwnerId{team},
                          StatHashMap{{"Health", 1e6f}, {"MaxHealth", 1e6f}, {"Armor", 5}, {"MovementSpeed", 4}},
                          PhysicsCollider::Sphere({}, 0.5f), PhysicsBody{});
        auto& requests = world->Ensure<RequestAddOrUpgradeAbility>(unit);
        for (Name ability : known) requests.emplace_back(ability, 1);
    }
    void Frames(int count) {
        // Steps of a sixtieth of a second, so 60 frames are one second of battle.
        for (int i = 0; i < count; ++i) world->Update(1 / 60.0f);
    }
};

// Two rows of invulnerable units, each with enemies in reach.
std::shared_ptr<Arena> Fight(int units) {
    auto arena = std::make_shared<Arena>();
    for (int i = 0; i < units / 2; ++i) {
        // Each side stands four deep, 1.5 metres apart, and a larger battle only gets longer. Pair
        // 5 has along = 1.5 and back = 1.5, which puts the units at (-1.5, 0, 1.5) and (5.5, 0,
        // 1.5). The front rows are always 4 metres apart, so the number of enemies in reach hardly
        // depends on the size.
        float along = float(i / 4) * 1.5f, back = float(i % 4) * 1.5f;
        arena->Add(1, {-back, 0, along}, {"Shot", "Poison"});
        arena->Add(2, {4 + back, 0, along}, {"Shot", "Heal"});
    }
    // Four seconds of battle pass first, so that the requests are handled and the fight is under
    // way when the timing starts.
    arena->Frames(240);
    return arena;
}

// Each unit casts an ability with three triggers every second.
std::shared_ptr<Arena> Cast(int casters) {
    auto arena = std::make_shared<Arena>();
    for (int i = 0; i < casters; ++i) {
        arena->Add(1, {float(i), 0, 0}, {"Combo"});
        // One frame after every 16 casters, beginning with the first. With 250 of them that makes
        // 16 frames, with 1,000 it makes 63. Otherwise all would start together and cast in the
        // same frames.
        if (i % 16 == 0) arena->Frames(1); // spread over several frames
    }
    arena->Frames(240);
    return arena;
}

// Builds both arenas before the timing and then lets each run for 60 frames. That is a whole
// second, the period of the casters, so each run includes one cast of every unit wherever in the
// second it falls.
template<class Make> Ratio Growth(Make make, int few, int many) {
    auto large = make(many), small = make(few);
    return {[=] { large->Frames(60); }, [=] { small->Frames(60); }};
}

RATIO("A battle of 2,000 units against one of 500", 6, [] {
    // Prints a profile first when the variable is set, and then goes on with the usual comparison.
    // A value that isn't a number becomes 0 and gives a battle without units.
    if (const char* units = std::getenv("BATTLE")) {
        auto arena = Fight(std::atoi(units));
        // Switched on only after `Fight` has returned, so its 240 warm-up frames don't count in
        // the times of the systems.
        arena->world->Root().Measuring = true;
        auto begin = std::chrono::steady_clock::now();
        arena->Frames(300);
        std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - begin;
        std::printf("%s units: %.2f ms a frame, %zu entities\n%s\n", units, time.count() / 300, arena->world->Count(),
                    arena->world->Root().DescribeOrder().c_str());
    }
    return Growth(Fight, 500, 2000);
});
// Casters stand in a line a metre apart and all in one team, so four times as many bring four
// times the casts, but no denser crowd.
RATIO("1,000 casters of three triggers a second against 250", 4.4, [] { return Growth(Cast, 250, 1000); });

} // namespace
