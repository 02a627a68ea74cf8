#pragma once
// Units and single effects in the game's world, as abilities make them.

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
    // With one word of a cell and its values.
    Entity Effect(Entity caster, Entity target, std::string_view word, std::string_view values = "") {
        CommandBuffer commands(World());
        Entity effect = commands.Create(CasterComponent{caster}, AffectedTargetComponent{target});
        const std::string cell = "[{\"$type\":\"WayfarWorld.CombatSystem.AbilitySystemExtension.Components." +
                                 std::string(word) + ", Game.Scripts\"" + std::string(values) + "}]";
        for (auto& converter : EntityConverter::ConvertJsonToComponentsData(cell)) converter->Convert(commands, effect);
        commands.Play();
        return effect;
    }
    // It lands in every frame until it is destroyed.
    Entity Strike(Entity attacker, Entity target, float damage) {
        return World().Create(CasterComponent{attacker}, AffectedTargetComponent{target}, InstantEffect{},
                              DealDamageTag{}, BackPackDealDamageTag{},
                              Buffer<ModifierAggregatorData>{{StatName::CalculateDamage, damage}});
    }
};

} // namespace Game
