/*
 * Gathers the registration of all parts of ability activation, from triggers and target finders to
 * the queue and stacks, so that the project needs a single call; each function adds its own
 * systems to the shared list.
 */
#include "Game/World/CombatSystem/Activation/Activation.h"

#include "Game/World/CombatSystem/Activation/Systems.h"

namespace Game {

void InstallActivation(Container& project) {
    SystemList& systems = project.Resolve<SystemList>();
    RegisterAimControl(systems);
    RegisterBlowTriggers(systems);
    RegisterFinders(systems);
    RegisterGrants(systems);
    RegisterKillTriggers(systems);
    RegisterQueue(systems);
    RegisterStacks(systems);
    RegisterStateTriggers(systems);
    RegisterSwitches(systems);
    RegisterTargetFilters(systems);
    RegisterTimeTriggers(systems);
    RegisterWeightedEffects(systems);
}

} // namespace Game
