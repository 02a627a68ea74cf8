#pragma once
// Steps of tutorials that know the game: what begins them, what they wait for, and the stick.

#include "Engine/Entities/System.h"

namespace Game {

// Watches how a boss weakens. When its health falls below, whoever waits for the id hears FTUETriggerBySignal, once.
struct ListenStatComponent {
    Name Id;
    float HealCheck = 0;
    bool IsPercent = false; // a share of its greatest health, from 0 to 1
    REFLECT(ListenStatComponent, Id, HealCheck, IsPercent)
};

void RegisterStepTriggers(SystemList& systems);
void RegisterStepGoals(SystemList& systems);
void RegisterStickSteps(SystemList& systems);

} // namespace Game
