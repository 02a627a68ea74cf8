/*
 * Takes the SystemList from the project container and hands that same list to the registration
 * function of each weapon feature, so the container must already be able to resolve it.
 */
#include "Game/World/CombatSystem/Weapons/Weapons.h"

#include "Game/World/CombatSystem/Weapons/Systems.h"

namespace Game {

void InstallWeapons(Container& project) {
    SystemList& systems = project.Resolve<SystemList>();
    RegisterSpecialWeapons(systems);
    RegisterWeaponAim(systems);
    RegisterWeaponAttachment(systems);
    RegisterWeaponFlight(systems);
    RegisterWeaponFlightInRange(systems);
    RegisterWeaponLifeSteal(systems);
    RegisterWeaponPass(systems);
    RegisterWeaponRing(systems);
    RegisterWeaponSize(systems);
    RegisterWeaponStates(systems);
}

} // namespace Game
