#pragma once
// Internal header of this module: registration functions and shared helpers.

#include "Foundation/REDIzar/Groups.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// ---- Components of a weapon that has left its position

struct WeaponMovingToAffectedTargetInRange {
    Vector3 LocalDestination;        // in the holder's local space at the start of the flight
    Vector3 localToWorldDestination; // the same position in world space
    float CurrentWaitDuration = 0, WaitDuration = 0;
    float MovementSpeed = 0, AttackRange = 0;
    REFLECT(WeaponMovingToAffectedTargetInRange, LocalDestination, localToWorldDestination, CurrentWaitDuration,
            WaitDuration, MovementSpeed, AttackRange)
};
struct WeaponMovingBackToLocal {
    float MovementSpeed = 0;
    REFLECT(WeaponMovingBackToLocal, MovementSpeed)
};

// Completes a condition in all waiting triggers of several weapons, in `ForEach` order.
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
