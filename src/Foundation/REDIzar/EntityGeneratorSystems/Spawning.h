#pragma once
// What abilities put into the world: copies spawned around somebody, and where each of them stands.

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"

namespace Foundation {

struct SimpleFloatRange {
    float min = 0, max = 0;
    REFLECT(SimpleFloatRange, min, max)
};

// Makes copies on a ring around its entity, again in every frame in which no timer holds it back.
struct EntitySpawner {
    Entity EntityPrefab;
    float SpawnChance = 1;
    bool IsDrop = false;     // the copies belong to the caster's team and to no activation
    bool IsSetChild = false; // they move with the spawner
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
struct ScaleByCastRangeTag {};            // as wide as the ability reaches
struct AttachToAffectedTarget {};         // becomes its child
struct AttachPositionToAffectedTarget {}; // follows its place without turning with it
struct UnAttachFromParent {};             // releases the target from its parent
struct AttachToAffectedTargetDecorationSlot {
    Name SlotName;
    bool Rotation = true;
    REFLECT(AttachToAffectedTargetDecorationSlot, SlotName, Rotation)
};

// The ground on which things may walk about; one for the world.
struct WorldBorderComponent {
    float Left = 0, Right = 0, Back = 0, Front = 0;
};

void RegisterSpawning(SystemList& systems); // and its converters
void RegisterMovers(SystemList& systems);

struct SpawnEntitiesSystem;
struct SetupInitialPositionSystem;
struct SendMoversSystem; // gives those their direction that go straight on

} // namespace Foundation
