// Weapons that fly out and return all the time. `WEAPONS=2000` in the environment prints the time of each system.

#include "Engine/Entities/Workers.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"
#include "Game/World/CommonSystems/WeaponHolder.h"
#include "Ratio.h"

using namespace Game;

namespace {

// Arm() creates one lasting request for each weapon, with its target. Frames() throws a weapon by
// converting the strike onto that request again, so the number of requests stays the same however
// long it runs.
struct Armoury {
    AbilityBlueprint abilities;
    MiscParam params;
    Container services;
    SystemList systems;
    std::unique_ptr<World> world;
    ConverterList strike; // throws a weapon
    std::vector<Entity> requests;
    // The first request to be thrown in the next frame, from 0 to 59.
    size_t next = 0;

    // Four weapons per unit, and a trigger that waits for each weapon.
    explicit Armoury(int weapons) {
        services.Bind<AbilityBlueprint>().FromInstance(abilities);
        services.Bind<MiscParam>().FromInstance(params);
        RegisterTransforms(systems);
        RegisterPhysics(systems);
        RegisterGameState(systems);
        RegisterAbilityKit(systems);
        systems.Add<WayfarPresentGroup, WayfarSimulationGroup>();
        RegisterSpecialWeapons(systems);
        RegisterWeaponAim(systems);
        RegisterWeaponFlight(systems);
        RegisterWeaponFlightInRange(systems);
        RegisterWeaponLifeSteal(systems);
        RegisterWeaponPass(systems);
        RegisterWeaponRing(systems);
        RegisterWeaponSize(systems);
        RegisterWeaponStates(systems);
        // Parsed once, so that reading JSON isn't part of the measured frames.
        strike = EntityConverter::ConvertJsonToComponentsData(
            R"([{"$type":"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.)"
            R"(WeaponMoveToAffectedTargetInRange+_, Game.Scripts","WaitDuration":0.1}])");
        Workers::Shared().SetThreads(1);
        world = std::make_unique<World>(std::string(WayfarWorldName), systems, &services);
        CreateGameState(*world, "InBattle");
        // One unit for every four weapons, 4 m from the next: 2,000 weapons make 500 units. Other
        // numbers are rounded up, so 6 gives 8 weapons.
        for (int i = 0; i < weapons; i += 4) Arm({static_cast<float>(i), 0, 0});
        Frames(120);
    }
    // Creates a unit with its holder and four weapons, and a target 5 m in front of it that all
    // four share.
    void Arm(Vector3 place) {
        const Entity target = world->Create(LocalTransform{place + Vector3{0, 0, 5}}, WorldTransform{});
        const Entity unit = world->Create(LocalTransform{place}, WorldTransform{}, Buffer<LinkedEntity>());
        const Entity holder = CreateWeaponHolder(*world, unit);
        for (int i = 0; i < 4; ++i) {
            const Entity weapon =
                world->Create(LocalTransform{}, WorldTransform{}, WeaponInfo{}, WeaponOwner{unit},
                              WeaponHolderOwner{holder}, WeaponInit{}, Parent{holder},
                              StatHashMap{{"AttackRange", 1}, {"MovementSpeed", 20}, {"AttackSpeed", 1}});
            // The weapon itself, not its unit, is caster and source. The index in this list
            // decides the frame of the throw, so the four weapons of a unit start one after
            // another.
            requests.push_back(
                world->Create(CasterComponent{weapon}, SourceComponent{weapon}, AffectedTargetComponent{target}));
            world->Create(CasterComponent{weapon}, CompletedTriggerHashSet{}, TriggerWhenCasterReachAttackRange{},
                          TriggerWhenWeaponCompleteReturn{});
        }
    }
    // Every weapon is thrown once a second.
    void Frames(int count) {
        while (count-- > 0) {
            CommandBuffer commands(*world);
            // Takes every 60th request: 0, 60, 120 and so on in the first frame, then 1, 61, 121.
            // After 60 frames each has had its turn. Of 2,000 weapons, 33 or 34 start in a frame,
            // instead of all in one.
            for (size_t i = next; i < requests.size(); i += 60) {
                for (auto& word : strike) word->Convert(commands, requests[i]);
            }
            // Played before the update, so that the throws take part in this frame.
            commands.Play();
            next = (next + 1) % 60;
            world->Update(1 / 60.f);
        }
    }
};

// Four times as many weapons may take up to six times as long. This leaves room above linear
// growth, but quadratic growth would give 16.
RATIO("2,000 weapons that strike once a second against 500", 6, [] {
    // Measuring starts after the constructor, so the times cover these five seconds and not the
    // 120 frames of preparation. The ratio is still measured afterwards.
    if (const char* weapons = std::getenv("WEAPONS")) {
        Armoury armoury(std::atoi(weapons));
        armoury.world->Root().Measuring = true;
        armoury.Frames(300);
        std::printf("%s\n", armoury.world->Root().DescribeOrder().c_str());
    }
    auto many = std::make_shared<Armoury>(2000), few = std::make_shared<Armoury>(500);
    return Ratio{[=] { many->Frames(60); }, [=] { few->Frames(60); }};
});

} // namespace
