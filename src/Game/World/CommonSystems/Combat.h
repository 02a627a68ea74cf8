#pragma once
// What the modules of combat share: under which names tables know their words, and conditions that more than one of them
// can meet.

#include "Foundation/REDIzar/StatSystems/Modifiers.h"

namespace Game {

// CombatWords().Add<Sets<SpinRotation, IAbilityActionComponentConverter>>("SpinRotation+_");
inline ConverterNames CombatWords() {
    return {"WayfarWorld.CombatSystem.AbilitySystemExtension.Components", "Game.Scripts"};
}

struct TriggerOnWeaponCritAttack {};         // a critical blow of the caster, or of one of his weapons
struct TriggerOnCounterWeaponAttacked {};    // the caster was hit by the kind of weapon that he answers to
struct TriggerWhenCasterReachAttackRange {}; // the caster has come near enough to strike
struct TriggerWhenWeaponCompleteReturn {};   // the caster is a weapon and hangs in its place again

// How words are registered: data as it stands in a cell, a mark, a condition of a trigger.
template<class Component> using ActionWord = Sets<Component, IAbilityActionComponentConverter>;
template<class Tag> using MarkWord = Adds<Tag, IAbilityActionComponentConverter>;
template<class Tag> using ConditionWord = Adds<Tag, ITriggerConditionActionConverter>;

// Marks a condition met in all triggers of this caster that wait for it: at once, or by a list of commands.
template<class Condition, class Target> void CompleteTriggersOf(World& world, Target& target, Entity caster) {
    world.ForEach<With<Condition>>([&](Entity trigger, const CasterComponent& by) {
        if (by.Value == caster) CompleteTrigger<Condition>(target, trigger);
    });
}

// Null when he has no such stat, or none at all.
inline const StatDataElement* FindStat(const World& world, Entity who, Name name) {
    const StatHashMap* stats = world.Find<StatHashMap>(who);
    return stats ? stats->Find(name) : nullptr;
}

// A base value and a stat, as a table joins them. Divided by nothing, the base stays.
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
// The same with a stat of somebody, who may not have it: then the base stays.
inline float CombineWithStat(float base, ModifierOperatorType join, const StatHashMap* stats, Name name) {
    const StatDataElement* stat = stats ? stats->Find(name) : nullptr;
    return stat ? Combine(base, join, stat->CurrentValue()) : base;
}

} // namespace Game
