#pragma once
// Spawns visual effects (VFX) that follow a target and destroy themselves after a duration.
//
//     CreateVfx(world, "Fx_LevelUp", hero, 1, 2);

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"

namespace Game {

namespace StaticValue {
inline constexpr char EnemySpawnVfxId[] = "spawnvfx";
}

// `Out` is the World or a CommandBuffer.
template<class Out>
Entity CreateVfx(Out& out, Name address, Entity target, float duration, Vector3 position, float scale = 1) {
    Entity effect = CreatePlaced(out);
    out.Add(effect, LocalTransform{position, {}, scale});
    out.Add(effect, AddressablePathComponent{address});
    out.Add(effect, Duration{duration, duration});
    out.Add(effect, ActivatedStateEntityOwner{}); // no owner: removed when its duration is over
    out.Add(effect, AttachPositionToAffectedTarget{});
    out.Add(effect, SourceComponent{effect});
    out.Add(effect, AffectedTargetComponent{target});
    return effect;
}
// Starts at the target's current position.
inline Entity CreateVfx(World& world, Name address, Entity target, float duration, float scale = 1) {
    const LocalTransform* place = world.Find<LocalTransform>(target);
    return CreateVfx(world, address, target, duration, place ? place->Position : Vector3(), scale);
}

} // namespace Game
