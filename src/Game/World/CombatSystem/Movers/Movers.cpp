/*
 * Wires up ability movement: InstallMovers resolves one SystemList from the container and passes
 * the same list to the Register function of each family of movers in turn.
 */
#include "Game/World/CombatSystem/Movers/Movers.h"

#include "Game/World/CombatSystem/Movers/Systems.h"

namespace Game {

void InstallMovers(Container& project) {
    SystemList& systems = project.Resolve<SystemList>();
    RegisterBezierMover(systems);
    RegisterColliders(systems);
    RegisterDashes(systems);
    RegisterDestinations(systems);
    RegisterKnockback(systems);
    RegisterLeap(systems);
    RegisterOrbits(systems);
    RegisterParabolaMover(systems);
    RegisterRotations(systems);
    RegisterSizes(systems);
    RegisterStraightMovers(systems);
}

} // namespace Game
