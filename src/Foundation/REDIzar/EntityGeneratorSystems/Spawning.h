#pragma once
// Spawning by abilities: copies on a ring around an entity, and their initial position and parent.

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"

namespace Foundation {

struct SimpleFloatRange {
    float min = 0, max = 0;
    REFLECT(SimpleFloatRange, min, max)
};

// Spawns copies on a ring around its entity, each frame unless a timer is running.
struct EntitySpawner {
    Entity EntityPrefab;
    float SpawnChance = 1;
    bool IsDrop = false;     // the copies get the caster's team and belong to no activation
    bool IsSetChild = false; // the copies move with the spawner
    bool IsLookSpawnerRotation = false, IsResetRotationAfterSpawn = false, IsSetStartAngle = false,
         IsSetRotationSpawner = true;
    float SpawnerRadius = 0;
    SimpleIntRange AmountRange{1, 1};
    SimpleFloatRange StartAngleRange, AngleStepRange; // radians
    SimpleFloatRange PositionStepRange;
    float CurrentAngle = 0;
    int Clockwise = 1;
    REFLECT(EntitySpawner, EntityPrefab, SpawnChance, IsDrop, IsSetChild, IsLookSpawnerRotation,
            IsResetRotationAfterSpawn, IsSetStartAngle, IsSetRotationSpawner, SpawnerRadius, AmountRange,
            StartAngleRange, AngleStepRange, PositionStepRange, CurrentAngle, Clockwise)
};

struct CopyCasterPosition {};
struct CopyAffectedTargetTransform {
    bool Position = false, Rotation = false;
    REFLECT(CopyAffectedTargetTransform, Position, Rotation)
};
struct PositionOffset {
    Vector3 Value;
    REFLECT(PositionOffset, Value)
};
struct RandomPositionOffset {
    Vector3 Min, Max;
};
struct ScaleByCastRangeTag {};            // scales the entity to the ability's cast range
struct AttachToAffectedTarget {};         // makes the entity a child of the target
struct AttachPositionToAffectedTarget {}; // follows the target's position, but not its rotation
struct UnAttachFromParent {};             // removes the target from its parent
struct AttachToAffectedTargetDecorationSlot {
    Name SlotName;
    bool Rotation = true;
    REFLECT(AttachToAffectedTargetDecorationSlot, SlotName, Rotation)
};

// Limits random destinations of abilities. Scenes may have several; the nearest one counts.
struct WorldBorderComponent {
    float Left = 0, Right = 0, Back = 0, Front = 0;
};

void RegisterSpawning(SystemList& systems); // also registers its converters
void RegisterMovers(SystemList& systems);

struct SpawnEntitiesSystem;
struct SetupInitialPositionSystem;
struct SendMoversSystem; // sets the initial direction of entities that move straight

} // namespace Foundation
