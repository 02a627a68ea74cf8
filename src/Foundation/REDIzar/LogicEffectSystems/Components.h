#pragma once
// What effects do to whom: their timers, their source, teams and marks that many systems look at.

#include "Foundation/REDIzar/AbilityMainFlow/Components.h"

namespace Foundation {

// ---- Timers. One that runs keeps its entity alive; switching itself off is how it says that it has ended.

// Counts down while the battle goes on. On an ability it is the running cooldown.
struct Duration {
    using Kind = Enableable;
    float Value = 0;       // seconds left
    float OriginValue = 0; // the whole length
    REFLECT(Duration, Value, OriginValue)
};
// Waits for a moment of the world's clock, fixed when the timer is first seen running.
struct EndTimeComponent {
    using Kind = Enableable;
    float AmountTime = 0;
    double NextEndTimeValue = 0; // 0 or less: not fixed yet
    REFLECT(EndTimeComponent, AmountTime, NextEndTimeValue)
};

// ---- Effects

struct AbilityEffectId {
    float Probability = 0;
    Name Value;
};
// The chance that the effect comes about: a number, or a stat of the caster.
struct AbilityProbability {
    float Value = 0;
    bool IsBaseOnStat = false;
    Name StatName;
};
struct AffectedTargetTypeElement {
    using Kind = BufferElement;
    TargetType Value = TargetType::None;
};

enum class SourceType { Caster, AffectedTarget, Self };
REFLECT_ENUM(SourceType, Caster, AffectedTarget, Self)
struct SourceComponent {
    Entity Value;
}; // through whom the effect acts
struct SourceTypeComponent {
    SourceType Value = SourceType::Caster;
    REFLECT(SourceTypeComponent, Value)
};

enum class TeamType { None, Character, Monster };
REFLECT_ENUM(TeamType, None, Character, Monster)
struct TeamOwnerId {
    int Value = 0;
};
struct TagComponent {
    Name Value;
}; // free-form: "Enemy", "NPC"

struct UntargetableTag {
    using Kind = Enableable;
};
struct IgnoreCancelAndBlockAbilityTag {};

} // namespace Foundation
