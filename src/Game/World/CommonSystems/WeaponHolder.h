#pragma once
// Holder of a unit's weapons: an entity that follows the unit's position, but not its rotation.

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

// `Target` is the World or a CommandBuffer. The caller adds the holder to the unit's linked group.
template<class Target> Entity CreateWeaponHolder(Target& target, Entity unit) {
    Entity holder = CreatePlaced(target);
    target.Add(holder, AttachPositionToAffectedTarget{}, AffectedTargetComponent{unit}, SourceComponent{holder},
               WeaponRootComponent{unit}, Buffer<LinkedEntity>{{holder}});
    target.Add(unit, WeaponHolderComponent{holder});
    return holder;
}

} // namespace Game
