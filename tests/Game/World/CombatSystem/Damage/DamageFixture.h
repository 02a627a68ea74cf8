#pragma once
// Fixture: units and single effects in the game's world.

#include "Engine/Entities/Transform.h"
#include "Foundation/REDIzar/Converters.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/Hits.h"
#include "Support/Worlds.h"

namespace Game {

struct DamageTest : WorldsTest {
    Entity Unit(StatHashMap stats, Vector3 place = {}) {
        return World().Create(std::move(stats), LocalTransform{place}, WorldTransform{});
    }
    // Creates an effect with one converter and its values.
    Entity Effect(Entity caster, Entity target, std::string_view word, std::string_view values = "") {
        CommandBuffer commands(World());
        Entity effect = commands.Create(CasterComponent{caster}, AffectedTargetComponent{target});
        const std::string cell = "[{\"$type\":\"WayfarWorld.CombatSystem.AbilitySystemExtension.Components." +
                                 std::string(word) + ", Game.Scripts\"" + std::string(values) + "}]";
        for (auto& converter : EntityConverter::ConvertJsonToComponentsData(cell)) converter->Convert(commands, effect);
        commands.Play();
        return effect;
    }
    // Creates a hit that is applied in each frame until it is destroyed.
    Entity Strike(Entity attacker, Entity target, float damage) {
        return World().Create(CasterComponent{attacker}, AffectedTargetComponent{target}, InstantEffect{},
                              DealDamageTag{}, BackPackDealDamageTag{},
                              Buffer<ModifierAggregatorData>{{StatName::CalculateDamage, damage}});
    }
};

} // namespace Game
