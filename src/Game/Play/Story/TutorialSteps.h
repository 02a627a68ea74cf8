#pragma once
// Tutorial steps that depend on the game: triggers, goals, joystick.

#include "Engine/Entities/System.h"

namespace Game {

// On a boss: fires FTUETriggerBySignal with this id once, when the boss's health falls below HealCheck.
struct ListenStatComponent {
    Name Id;
    float HealCheck = 0;
    bool IsPercent = false; // HealCheck is a share of the maximum health, 0 to 1
    REFLECT(ListenStatComponent, Id, HealCheck, IsPercent)
};

void RegisterStepTriggers(SystemList& systems);
void RegisterStepGoals(SystemList& systems);
void RegisterStickSteps(SystemList& systems);

} // namespace Game
