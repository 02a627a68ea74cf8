// The game's damage pipeline (luck, armour, counter types, barriers), compared with plain arrays.

#include "Engine/Entities/Transform.h"
#include "Engine/Entities/Workers.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Ratio.h"

using namespace Game;

namespace {

// One attacker, many targets and one effect for each target. All are created in the constructor;
// Frames() only advances the world, so the measured time is that of the systems.
struct Blows {
    AbilityBlueprint abilities;
    Container services;
    SystemList systems;
    // Declared last and so destroyed first, while the services and systems it was created with
    // still exist.
    std::unique_ptr<World> world;

    // `count` hits in every frame, each on a different unit.
    Blows(int count, std::string_view word) {
        services.Bind<AbilityBlueprint>().FromInstance(abilities);
        RegisterTransforms(systems);
        RegisterPhysics(systems);
        RegisterGameState(systems);
        RegisterAbilityKit(systems);
        RegisterBarrier(systems);
        RegisterBlows(systems);
        RegisterDamageRecords(systems);
        RegisterUndying(systems);
        Workers::Shared().SetThreads(1);
        GlobalRandom::Seed(7);
        world = std::make_unique<World>("Bench", systems, &services);
        CreateGameState(*world, "InBattle");

        // The word is the type name of the damage modifier and the only difference between the two
        // worlds that are compared. The value 3 is also the damage in PlainBlows.
        const std::string cell =
            Format(R"([{{"$type":"{0}","StatModifiersData":[{{"components":[)"
                   R"({{"$type":"REDIzar.Systems.StatSystems.Components.DamageStatModifierData+_, REDIzar"}},)"
                   R"({{"$type":"REDIzar.Systems.StatSystems.Components.ScalableFloatMagnitudeCalculation+_, REDIzar",)"
                   R"("Value":3}}]}}]}}])",
                   word);
        const ConverterList words = EntityConverter::ConvertJsonToComponentsData(cell);
        // Units are created in the world at once, but the blows are only recorded here. Convert()
        // adds to a blow through the same buffer, so nothing of a blow is in the world before
        // Play().
        CommandBuffer commands(*world);
        // One blow in five is lucky and does half as much damage again. PlainBlows uses the same
        // 0.2 and 0.5.
        const Entity attacker = Unit({{"CriticalStrikeChance", 0.2f}, {"CriticalStrikeDamage", 0.5f}});
        for (int i = 0; i < count; ++i) {
            const Entity target = Unit({{"Health", 1e9f}, {"MaxHealth", 1e9f}, {"Armor", 0.1f}, {"MaxArmor", 0.6f}});
            world->Add(target, EnemyTag{"Dummy", 1, "Fleshy"});
            const Entity blow =
                commands.Create(CasterComponent{attacker}, AffectedTargetComponent{target}, InstantEffect{});
            for (auto& one : words) one->Convert(commands, blow);
        }
        commands.Play();
        Frames(10);
    }
    Entity Unit(StatHashMap stats) { return world->Create(std::move(stats), LocalTransform{}, WorldTransform{}); }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) world->Update(1 / 60.0f);
    }
};

// Both worlds have the same systems, stats and number of blows, so the ratio compares the two
// kinds of modifier and not two sets of systems.
RATIO("1,000 blows a frame with all steps of the game against the kit's plain ones", 1.5, [] {
    auto full = std::make_shared<Blows>(1000, "WayfarWorld.CombatSystem.AbilitySystemExtension.Components."
                                              "BackPackDamageStatModifierEntityAuthoring, Game.Scripts");
    auto plain = std::make_shared<Blows>(
        1000, "REDIzar.Systems.StatSystems.Components.DamageStatModifierEntityAuthoring, REDIzar");
    return Ratio{[=] { full->Frames(30); }, [=] { plain->Frames(30); }};
});

// The same calculation on plain arrays: luck, the target's luck, armour, health.
struct PlainBlows {
    // The numbers must match those that Blows gives its units, or the two sides no longer
    // calculate the same thing.
    struct One {
        float Damage = 3, Health = 1e9f, Armor = 0.1f, MaxArmor = 0.6f, Evasion = 0, MaxEvasion = 0;
    };
    std::vector<One> all = std::vector<One>(1000);

    // A damage of 3 becomes 4.5 with luck. Armour of 0.1, below its limit of 0.6, takes a tenth,
    // which leaves 2.7 or 4.05.
    void Frames(int count) {
        while (count-- > 0) {
            for (One& one : all) {
                float damage = one.Damage;
                if (GlobalRandom::NextFloat() < 0.2f) damage += damage * 0.5f;
                // The chance is 0 here, but the random number is still drawn, so that the step
                // takes its time as in the game.
                if (GlobalRandom::NextFloat() < std::min(one.Evasion, one.MaxEvasion)) continue;
                damage *= 1 - std::min(one.Armor, one.MaxArmor);
                // Limited to the health that is left, so it can't fall below 0. Floats near 1e9
                // are 64 apart, so such small blows round away and the targets never run out.
                one.Health -= std::min(one.Health, damage);
            }
        }
        // Hands on a result, so that the loop counts as work that is needed.
        Bench::Use(all.back().Health);
    }
};

RATIO("1,000 blows a frame against a plain loop over the same numbers", 30, [] {
    auto full = std::make_shared<Blows>(1000, "WayfarWorld.CombatSystem.AbilitySystemExtension.Components."
                                              "BackPackDamageStatModifierEntityAuthoring, Game.Scripts");
    auto plain = std::make_shared<PlainBlows>();
    return Ratio{[=] { full->Frames(30); }, [=] { plain->Frames(30); }};
});

} // namespace
