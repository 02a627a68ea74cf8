#pragma once
// The parts of this module, for its door, and what they know of one another.

#include "Foundation/REDIzar/Groups.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// ---- On a weapon that has left its place for a moment

struct WeaponMovingToAffectedTargetInRange {
    Vector3 LocalDestination;        // as its holder saw it when the flight began
    Vector3 localToWorldDestination; // the same place in the world
    float CurrentWaitDuration = 0, WaitDuration = 0;
    float MovementSpeed = 0, AttackRange = 0;
    REFLECT(WeaponMovingToAffectedTargetInRange, LocalDestination, localToWorldDestination, CurrentWaitDuration,
            WaitDuration, MovementSpeed, AttackRange)
};
struct WeaponMovingBackToLocal {
    float MovementSpeed = 0;
    REFLECT(WeaponMovingBackToLocal, MovementSpeed)
};

// Marks a condition met in all triggers of several weapons, which stand in the order of a walk.
template<class Condition>
void CompleteTriggersOf(World& world, CommandBuffer& commands, const std::vector<Entity>& weapons) {
    if (weapons.empty()) return;
    world.ForEach<With<Condition>>([&](Entity trigger, const CasterComponent& by) {
        if (std::ranges::binary_search(weapons, by.Value)) CompleteTrigger<Condition>(commands, trigger);
    });
}

void RegisterSpecialWeapons(SystemList& systems);
void RegisterWeaponAim(SystemList& systems);
void RegisterWeaponAttachment(SystemList& systems);
void RegisterWeaponFlight(SystemList& systems);
void RegisterWeaponFlightInRange(SystemList& systems);
void RegisterWeaponLifeSteal(SystemList& systems);
void RegisterWeaponPass(SystemList& systems);
void RegisterWeaponRing(SystemList& systems);
void RegisterWeaponSize(SystemList& systems);
void RegisterWeaponStates(SystemList& systems);

} // namespace Game
