#pragma once
// When abilities act, and on whom: what they wait for, how several of them take turns, and how they choose their targets.

#include "Engine/Base/Name.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Inject/Container.h"

namespace Game {

// Met at once, and then again after every full period.
struct TriggerAfterFixedCooldown {
    float CooldownSeconds = 10, DurationSeconds = 0; // the period is both together
    float RemainingTime = 0;
    bool HasTriggeredOnce = false;
    REFLECT(TriggerAfterFixedCooldown, CooldownSeconds, DurationSeconds)
};

// Candidates are all agents within so many units of the caster.
struct FindAllAgentInsideFixedRange {
    float Range = 0;
    REFLECT(FindAllAgentInsideFixedRange, Range)
};

void InstallActivation(Container& project);

} // namespace Game
