#pragma once
// The holder on which a unit's weapons hang: an entity of its own that is always where the unit is, but does not turn
// with it.

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

// `Target` is the World or a CommandBuffer. The unit's linked group still has to get the holder.
template<class Target> Entity CreateWeaponHolder(Target& target, Entity unit) {
    Entity holder = CreatePlaced(target);
    target.Add(holder, AttachPositionToAffectedTarget{}, AffectedTargetComponent{unit}, SourceComponent{holder},
               WeaponRootComponent{unit}, Buffer<LinkedEntity>{{holder}});
    target.Add(unit, WeaponHolderComponent{holder});
    return holder;
}

} // namespace Game
