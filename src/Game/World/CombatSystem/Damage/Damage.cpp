/*
 * Declares the signal for status effect presentation, then resolves the one SystemList of the
 * container and hands it to each register function in turn, so that a new group of damage systems
 * takes effect only once its register function is called here.
 */
#include "Game/World/CombatSystem/Damage/Damage.h"

#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

void InstallDamage(Container& project) {
    project.DeclareSignal<StatusEffectPresentationSignal>();
    SystemList& systems = project.Resolve<SystemList>();
    RegisterBarrier(systems);
    RegisterBlind(systems);
    RegisterBlows(systems);
    RegisterConditions(systems);
    RegisterDamageRecords(systems);
    RegisterEnemyStart(systems);
    RegisterFeel(systems);
    RegisterFigures(systems);
    RegisterHeals(systems);
    RegisterHitEffects(systems);
    RegisterLowHealth(systems);
    RegisterModifierVisuals(systems);
    RegisterMonsterModifiers(systems);
    RegisterPassStats(systems);
    RegisterStamina(systems);
    RegisterStatTimes(systems);
    RegisterStatusEffects(systems);
    RegisterStun(systems);
    RegisterUndying(systems);
}

} // namespace Game
