#pragma once
// Components of hits and of status effects (buffs, debuffs). A hit is an effect entity with a `DealDamageTag`
// (strength) and a `BackPackDealDamageTag` (details).

#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// ---- Hits

enum class CounterHitResult { Neutral, Strong, Weak };
REFLECT_ENUM(CounterHitResult, Neutral, Strong, Weak)

struct BackPackDealDamageTag {
    Game::CounterType CounterType = Game::CounterType::Slash;
    bool HasCounterType = false; // the weapon's type is strong or weak against this enemy, or neutral
    Game::CounterHitResult CounterHitResult = Game::CounterHitResult::Neutral;
    bool IsBarrierBlocked = false;
    REFLECT(BackPackDealDamageTag, CounterType, HasCounterType, CounterHitResult, IsBarrierBlocked)
};
struct ReflectDamageTag {}; // reflected damage: no critical hit, armour or miss

// Requests a floating damage number for damage without a hit.
struct ShowFloatingDamageRequest {
    using Kind = Enableable;
    float Damage = 0;
    REFLECT(ShowFloatingDamageRequest, Damage)
};

// Damage bonus of the game mode: the only entity with both components multiplies the damage of these abilities.
struct AbilityDamageBonusData {
    float Multiplier = 1;
    REFLECT(AbilityDamageBonusData, Multiplier)
};
struct AbilityIdElement {
    using Kind = BufferElement;
    Name Value;
};

// Heals `healed` when the hit is applied. Whole points only; dropped when the hit is cancelled.
void HealByBlow(World& world, Entity blow, Entity healed, float amount);

// While the caster's health is at or below that share of MaxHealth, the hero's weapons have the ability.
struct LowHpStatBoost {
    float Threshold = 0.5f;
    bool IsActive = false;
    Name BuffAbilityId;
    int BuffLevel = 1;
    REFLECT(LowHpStatBoost, Threshold, IsActive, BuffAbilityId, BuffLevel)
};

// ---- Status effects (buffs, debuffs), identified by name

struct StatusEffectComponent { // on the effect
    Name StatusEffectName;
    bool IsSingleInstance = false; // a repeated effect extends the first one
    bool IsNegativeEffect = false;
    int MaxStack = 0; // 0: unlimited
    REFLECT(StatusEffectComponent, StatusEffectName, IsSingleInstance, IsNegativeEffect, MaxStack)
};
struct StatusEffectTag { // on an effect: shows its name above the target
    Name StatusEffectName;
    REFLECT(StatusEffectTag, StatusEffectName)
};
struct StackedComponent {}; // on an effect: it is included in the stack count

// On the target: number of stacks per status effect.
struct StackCountComponent {
    using Kind = BufferElement;
    Entity StatusEffectEntity; // the newest effect, or the one that is extended
    Name StatusEffectName;
    int StackCount = 0;
    REFLECT(StackCountComponent, StatusEffectEntity, StatusEffectName, StackCount)
};
struct StatusEffectChangeElement { // changes since the last presentation
    using Kind = BufferElement;
    StackCountComponent Value;
    float StackDuration = 0; // remaining seconds, for the display
    bool IsReduce = false, IsNegativeEffect = false, IsSingleInstance = false;
};
struct OnStatusEffectChangeTag {
    using Kind = Enableable;
};
// Status effect changes of the hero, for screens. The list is only valid during the signal.
struct StatusEffectPresentationSignal {
    std::vector<StatusEffectChangeElement> Value;
};

// Ends an effect as if its time had run out.
inline void EndDuration(CommandBuffer& commands, Entity effect, const Duration& duration) {
    commands.Add(effect, Duration{0, duration.OriginValue});
}

// ---- Systems that others name in `Before` or `After`: the steps of a hit, in their order, before stats change
struct AbilityDamageBonusSystem;
struct BackPackDealDamageSystem;
struct MonsterBarrierDamageSystem;
struct WriteLastDamageTakenSystem;

} // namespace Game
