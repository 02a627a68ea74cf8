/*
 * Helpers that the pet systems share: the distance from which a pet attacks, a turn toward a
 * point, and the change between following and fighting. They keep no state of their own but read
 * or write the pet's components. The change of state can act at once on the World or be recorded
 * in a CommandBuffer.
 */
#pragma once
// Internal header of this module: registration functions and shared helpers.

#include "Engine/Entities/System.h"
#include "Engine/Navigation/Agents.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Pets/Components.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

inline float GetAttackRange(const World& world, Entity pet) {
    const StatHashMap* stats = world.Find<StatHashMap>(pet);
    const float range = stats ? stats->Current(StatName::AttackRange) : 0;
    // Missing stats and a range of 0 or less both end here as 1.5.
    return range > 0 ? range : 1.5f;
}
inline void LookAt(LocalTransform& own, Vector3 to) {
    const Vector3 way = to - own.Position;
    // Height is left out, so the entity doesn't tilt. A point straight above or below gives no
    // direction, and the old rotation stays. A way along +x gives 90 degrees, along +z 0.
    if (way.x * way.x + way.z * way.z > std::numeric_limits<float>::epsilon())
        own.Rotation = Quaternion::Euler({0, std::atan2(way.x, way.z) * RadToDeg, 0});
}
// `Target` is the World or a CommandBuffer.
template<class Target> void SetPetState(Target& target, const World& world, Entity pet, bool isAggro) {
    // Both tags must be present, because they are switched as a pair: one goes on as the other
    // goes off.
    if (!world.Has<SummonedEntityFollowStateTag>(pet) || !world.Has<SummonedEntityAggroStateTag>(pet)) return;
    target.template Switch<SummonedEntityAggroStateTag>(pet, isAggro);
    target.template Switch<SummonedEntityFollowStateTag>(pet, !isAggro);
}

struct SummonedEntityPetBehaviorSystem;

void RegisterPetControl(SystemList& systems);
void RegisterSideMoves(SystemList& systems);

} // namespace Game
