#pragma once
// Creatures that keep to the hero and fight beside him. While there is no enemy they stay near him; one who comes into
// their sight is theirs until he falls.

#include "Engine/Base/Math.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Entities/Entity.h"

namespace Game {

// While it is off, the pet has no mind of its own.
struct SummonedEntityPetBehavior {
    using Kind = Enableable;
    float EnemySearchRange = 10;
    float FollowDistance = 2; // from the hero
    Entity CurrentEnemyTarget;
    bool ForceFollowCaster = false; // it keeps to the hero and sees no enemy
    REFLECT(SummonedEntityPetBehavior, EnemySearchRange, FollowDistance)
};
// What it is up to: one of the two is on.
struct SummonedEntityFollowStateTag {
    using Kind = Enableable;
};
struct SummonedEntityAggroStateTag {
    using Kind = Enableable;
};

// It was sent to the left or right side of somebody, and stays there for a while.
struct SummonedEntityMovingToAffectedTargetSide {
    Entity ActivatedStateEntity; // of the ability that has sent it
    Entity Target;
    Vector3 Destination, LookPosition;
    float ExtraDistanceFromAttackableRange = 0;
    bool IsTriggered = false, IsReachSideTriggered = false; // what waited for it has been told
    bool HasReachedSide = false;
    float Cooldown = 0; // seconds that it still stays
    float EarlyTriggerTime = 0;
    bool ReleaseTargetOnComplete = false;
};

} // namespace Game
