#pragma once
// What blows are made of, and the conditions that they and other abilities leave on their target. A blow is an effect of
// an ability: its DealDamageTag says how hard it was, its BackPackDealDamageTag how it came to that.

#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// ---- Blows

enum class CounterHitResult { Neutral, Strong, Weak };
REFLECT_ENUM(CounterHitResult, Neutral, Strong, Weak)

struct BackPackDealDamageTag {
    Game::CounterType CounterType = Game::CounterType::Slash;
    bool HasCounterType = false; // a weapon struck whose kind matters to this enemy
    Game::CounterHitResult CounterHitResult = Game::CounterHitResult::Neutral;
    bool IsBarrierBlocked = false;
    REFLECT(BackPackDealDamageTag, CounterType, HasCounterType, CounterHitResult, IsBarrierBlocked)
};
struct ReflectDamageTag {}; // thrown back: nothing makes it harder, softer or miss

// Asks for a number over somebody who was hurt without a blow.
struct ShowFloatingDamageRequest {
    using Kind = Enableable;
    float Damage = 0;
    REFLECT(ShowFloatingDamageRequest, Damage)
};

// The one entity with both raises the damage of these abilities, as long as it is there.
struct AbilityDamageBonusData {
    float Multiplier = 1;
    REFLECT(AbilityDamageBonusData, Multiplier)
};
struct AbilityIdElement {
    using Kind = BufferElement;
    Name Value;
};

// A share of what a blow hurt heals somebody, in whole points; it goes with the blow.
void HealByBlow(World& world, Entity blow, Entity healed, float amount);

// While the caster's health is at or below that share of the whole, the hero's weapons have the ability.
struct LowHpStatBoost {
    float Threshold = 0.5f;
    bool IsActive = false;
    Name BuffAbilityId;
    int BuffLevel = 1;
    REFLECT(LowHpStatBoost, Threshold, IsActive, BuffAbilityId, BuffLevel)
};

// ---- Buffs and debuffs, known by their names

struct StatusEffectComponent { // on the effect
    Name StatusEffectName;
    bool IsSingleInstance = false; // once more only makes it last longer
    bool IsNegativeEffect = false;
    int MaxStack = 0; // 0: as many as there are
    REFLECT(StatusEffectComponent, StatusEffectName, IsSingleInstance, IsNegativeEffect, MaxStack)
};
struct StatusEffectTag { // on an effect: its name rises over the target
    Name StatusEffectName;
    REFLECT(StatusEffectTag, StatusEffectName)
};
struct StackedComponent {}; // on the effect: its target's stacks have counted it

// On the target: how often it has each of them.
struct StackCountComponent {
    using Kind = BufferElement;
    Entity StatusEffectEntity; // the newest, or the one that is refreshed
    Name StatusEffectName;
    int StackCount = 0;
    REFLECT(StackCountComponent, StatusEffectEntity, StatusEffectName, StackCount)
};
struct StatusEffectChangeElement { // what has changed since somebody last looked
    using Kind = BufferElement;
    StackCountComponent Value;
    float StackDuration = 0; // seconds to show
    bool IsReduce = false, IsNegativeEffect = false, IsSingleInstance = false;
};
struct OnStatusEffectChangeTag {
    using Kind = Enableable;
};
// The same for the hero, as the screens hear it. Whoever wants to keep the list copies it.
struct StatusEffectPresentationSignal {
    std::vector<StatusEffectChangeElement> Value;
};

// Ends an effect now; everything then goes as if its time had run out.
inline void EndDuration(CommandBuffer& commands, Entity effect, const Duration& duration) {
    commands.Add(effect, Duration{0, duration.OriginValue});
}

// ---- Where these steps of a blow stand: behind one another, before the stats of the target change.
struct AbilityDamageBonusSystem;
struct BackPackDealDamageSystem;
struct MonsterBarrierDamageSystem;
struct WriteLastDamageTakenSystem;

} // namespace Game
