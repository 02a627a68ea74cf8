#pragma once
// Components of pets: summons with an AI that follow the hero and attack enemies in range.
// A pet keeps its target until it is dead.

#include "Engine/Base/Math.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Entities/Entity.h"

namespace Game {

// AI of a pet. Disabled while something else controls the pet.
struct SummonedEntityPetBehavior {
    using Kind = Enableable;
    float EnemySearchRange = 10;
    float FollowDistance = 2; // distance to the hero
    Entity CurrentEnemyTarget;
    bool ForceFollowCaster = false; // follows the hero and ignores enemies
    REFLECT(SummonedEntityPetBehavior, EnemySearchRange, FollowDistance)
};
// AI state: exactly one of the two is enabled.
struct SummonedEntityFollowStateTag {
    using Kind = Enableable;
};
struct SummonedEntityAggroStateTag {
    using Kind = Enableable;
};

// The pet was sent to the left or right side of a target and stays there for `Cooldown` seconds.
struct SummonedEntityMovingToAffectedTargetSide {
    Entity ActivatedStateEntity; // activation of the ability that has sent it
    Entity Target;
    Vector3 Destination, LookPosition;
    float ExtraDistanceFromAttackableRange = 0;
    bool IsTriggered = false, IsReachSideTriggered = false; // the waiting triggers have been completed
    bool HasReachedSide = false;
    float Cooldown = 0; // remaining seconds
    float EarlyTriggerTime = 0;
    bool ReleaseTargetOnComplete = false;
};

} // namespace Game
