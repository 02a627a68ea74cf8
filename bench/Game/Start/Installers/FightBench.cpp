// A large fight by the game's rules (luck, armour, barriers, buffs, knockback, weapons, effects), compared with the
// same fight by the ability kit's plain rules. `FIGHT=1000` in the environment prints the time of each system.

#include "Engine/Data/Files.h"
#include "Engine/Entities/Workers.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Damage/Damage.h"
#include "Game/World/CombatSystem/Movers/Movers.h"
#include "Game/World/CombatSystem/Weapons/Weapons.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"
#include "Ratio.h"
#include "Session.h"

namespace Game {
namespace {

// Sets two teams against each other and compares the frame time under the game's rules with that
// under the ability kit's. The constructor fills the system list, loads the ability table, builds
// the world from both, places the units and runs 240 frames, so the measured frames fall into a
// fight that is under way. The ability table is bound in a child container, which keeps it apart
// from the scene's own services.
struct Fight {
    std::unique_ptr<Container> services = Session::Get().Scene->CreateChild();
    AbilityBlueprint abilities;
    SystemList systems;
    // Declared last, so it is destroyed first, while the services, abilities and systems it was
    // built with still exist.
    std::unique_ptr<World> world;

    // Two rows of invulnerable units, each with enemies in reach.
    Fight(int units, bool isOfTheGame) {
        std::string table = ReadFile("tests/Foundation/REDIzar/Abilities.csv");
        RegisterTransforms(systems);
        RegisterPhysics(systems);
        RegisterGameState(systems);
        RegisterAbilityKit(systems);
        // These groups are added in both modes, so they don't contribute to the difference.
        systems.Add<InPauseAndInGameWayfarStateGroup, InPauseWayfarStateGroup, WayfarPresentGroup,
                    WayfarSimulationGroup>();
        if (isOfTheGame) {
            // The same hits, with the game's damage converter in place of the kit's.
            const std::string_view plain =
                "REDIzar.Systems.StatSystems.Components.DamageStatModifierEntityAuthoring, REDIzar";
            // Each pass replaces the first occurrence left. The loop ends because the new name
            // doesn't contain the old one.
            for (size_t at; (at = table.find(plain)) != table.npos;)
                table.replace(at, plain.size(),
                              "WayfarWorld.CombatSystem.AbilitySystemExtension.Components."
                              "BackPackDamageStatModifierEntityAuthoring, Game.Scripts");
            // The installers take a container, so this fight's system list is bound in a temporary
            // one for them. They have to run before the world is made from the list.
            Container doors;
            doors.Bind<SystemList>().FromInstance(systems);
            InstallDamage(doors);
            InstallMovers(doors);
            InstallWeapons(doors);
        }
        // The table is parsed only now, after the names in its text have been replaced.
        abilities.DeserializeFromCsv(table);
        services->Bind<AbilityBlueprint>().FromInstance(abilities);
        // Thread count and random seed belong to the whole process. Setting them in each
        // constructor gives both fights the same start.
        Workers::Shared().SetThreads(1);
        GlobalRandom::Seed(7);
        world = std::make_unique<World>(std::string(WayfarWorldName), systems, services.get());
        CreateGameState(*world, "InBattle");
        // Each pass adds one unit per team, so 1,000 units make 500 a side and an odd number loses
        // one.
        for (int i = 0; i < units / 2; ++i) {
            // The teams stand four deep with their front ranks 4 apart. Unit 5 has along 1.5 and
            // back 1.5, so team 1 gets (-1.5, 0, 1.5) and team 2 gets (5.5, 0, 1.5).
            const float along = static_cast<float>(i / 4) * 1.5f, back = static_cast<float>(i % 4) * 1.5f;
            Add(1, {-back, 0, along}, {"Shot", "Poison"});
            Add(2, {4 + back, 0, along}, {"Shot", "Heal"});
        }
        Frames(240);
    }
    void Add(int team, Vector3 place, std::initializer_list<Name> known) {
        const Entity unit = world->Create(LocalTransform{place}, WorldTransform{}, TeamOwnerId{team},
                                          StatHashMap{{"Health", 1e6f},
                                                      {"MaxHealth", 1e6f},
                                                      {"Armor", 0.1f},
                                                      {"MaxArmor", 0.6f},
                                                      {"Evasion", 0.1f},
                                                      {"MaxEvasion", 0.5f},
                                                      {"MovementSpeed", 4}},
                                          PhysicsCollider::Sphere({}, 0.5f), PhysicsBody{});
        // Units of both teams carry this tag; the sides are told apart by TeamOwnerId.
        world->Add(unit, EnemyTag{"Somebody", 1, "Fleshy"});
        // Abilities are requested through a buffer, not added here, so frames have to pass before
        // a unit can use them.
        auto& requests = world->Ensure<RequestAddOrUpgradeAbility>(unit);
        for (Name ability : known) requests.emplace_back(ability, 1);
    }
    void Frames(int count) {
        while (count-- > 0) world->Update(1 / 60.f);
    }
};

RATIO("A frame of 1,000 who fight as the game has it against the kit's own rules", 1.5, [] {
    if (const char* units = std::getenv("FIGHT")) {
        Fight fight(std::atoi(units), true);
        // Measuring starts after the constructor's 240 frames, so the printed times cover only the
        // 300 frames that follow. The normal comparison still runs afterwards.
        fight.world->Root().Measuring = true;
        fight.Frames(300);
        std::printf("%s\n", fight.world->Root().DescribeOrder().c_str());
    }
    auto game = std::make_shared<Fight>(1000, true), kit = std::make_shared<Fight>(1000, false);
    return Ratio{[=] { game->Frames(30); }, [=] { kit->Frames(30); }};
});

} // namespace
} // namespace Game
