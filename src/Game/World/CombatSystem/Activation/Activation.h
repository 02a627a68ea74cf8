#pragma once
// Ability activation: triggers, the queue of an enemy's abilities, target selection.

#include "Engine/Base/Name.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Inject/Container.h"

namespace Game {

// Periodic trigger condition: met at once, then after each period.
struct TriggerAfterFixedCooldown {
    float CooldownSeconds = 10, DurationSeconds = 0; // the period is the sum of both
    float RemainingTime = 0;
    bool HasTriggeredOnce = false;
    REFLECT(TriggerAfterFixedCooldown, CooldownSeconds, DurationSeconds)
};

// Target finder: all agents within this distance of the caster, in metres.
struct FindAllAgentInsideFixedRange {
    float Range = 0;
    REFLECT(FindAllAgentInsideFixedRange, Range)
};

void InstallActivation(Container& project);

} // namespace Game
