#pragma once
// Components that most effects use: timers, source, team, tags.

#include "Foundation/REDIzar/AbilityMainFlow/Components.h"

namespace Foundation {

// ---- Timers. A running timer keeps its entity alive; an expired one is disabled.

// Countdown in battle time. On an ability: the running cooldown.
struct Duration {
    using Kind = Enableable;
    float Value = 0;       // seconds left
    float OriginValue = 0; // initial value in seconds
    REFLECT(Duration, Value, OriginValue)
};
// Timer on the world clock. Its end is set in the first frame in which it runs.
struct EndTimeComponent {
    using Kind = Enableable;
    float AmountTime = 0;
    double NextEndTimeValue = 0; // 0 or less: not set yet
    REFLECT(EndTimeComponent, AmountTime, NextEndTimeValue)
};

// ---- Effects

struct AbilityEffectId {
    float Probability = 0;
    Name Value;
};
// Probability of an effect: a number from 0 to 1, or a stat of the caster.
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
}; // the entity whose position and stats the effect uses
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
}; // free-form tag: "Enemy", "NPC"

struct UntargetableTag {
    using Kind = Enableable;
};
struct IgnoreCancelAndBlockAbilityTag {};

} // namespace Foundation
