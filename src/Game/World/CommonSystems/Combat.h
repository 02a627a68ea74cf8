#pragma once
// Helpers of the combat modules: converter names, trigger conditions used by several modules, stat lookups.

#include "Foundation/REDIzar/StatSystems/Modifiers.h"

namespace Game {

// CombatWords().Add<Sets<SpinRotation, IAbilityActionComponentConverter>>("SpinRotation+_");
inline ConverterNames CombatWords() {
    return {"WayfarWorld.CombatSystem.AbilitySystemExtension.Components", "Game.Scripts"};
}

struct TriggerOnWeaponCritAttack {};         // critical hit by the caster or one of his weapons
struct TriggerOnCounterWeaponAttacked {};    // the caster was hit by a weapon of the type that he reflects
struct TriggerWhenCasterReachAttackRange {}; // the caster has reached his attack range
struct TriggerWhenWeaponCompleteReturn {};   // the caster is a weapon, and has returned to its place

// Converters of plain components, tags and trigger conditions.
template<class Component> using ActionWord = Sets<Component, IAbilityActionComponentConverter>;
template<class Tag> using MarkWord = Adds<Tag, IAbilityActionComponentConverter>;
template<class Tag> using ConditionWord = Adds<Tag, ITriggerConditionActionConverter>;

// Marks a condition as met in all triggers of this caster. `Target` is the World or a CommandBuffer.
template<class Condition, class Target> void CompleteTriggersOf(World& world, Target& target, Entity caster) {
    world.ForEach<With<Condition>>([&](Entity trigger, const CasterComponent& by) {
        if (by.Value == caster) CompleteTrigger<Condition>(target, trigger);
    });
}

// Returns null if the entity doesn't have the stat.
inline const StatDataElement* FindStat(const World& world, Entity who, Name name) {
    const StatHashMap* stats = world.Find<StatHashMap>(who);
    return stats ? stats->Find(name) : nullptr;
}

// Combines a base value with a stat. A division by 0 returns the base value.
inline float Combine(float base, ModifierOperatorType join, float stat) {
    switch (join) {
    case ModifierOperatorType::Add: return base + stat;
    case ModifierOperatorType::Multiply: return base * stat;
    case ModifierOperatorType::Divide:
        return std::abs(stat) > std::numeric_limits<float>::epsilon() ? base / stat : base;
    case ModifierOperatorType::Override: return stat;
    }
    return base;
}
// Returns the base value if there is no such stat.
inline float CombineWithStat(float base, ModifierOperatorType join, const StatHashMap* stats, Name name) {
    const StatDataElement* stat = stats ? stats->Find(name) : nullptr;
    return stat ? Combine(base, join, stat->CurrentValue()) : base;
}

} // namespace Game
