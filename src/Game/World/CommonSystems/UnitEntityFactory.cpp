/*
 * Assembles what heroes and enemies share: view, weapon holder, stats, navigation and ability
 * requests. Derived factories add their own tags, body and team to the returned unit. Stats and
 * abilities are copied into the entity's components, so the build data is only needed during the
 * call.
 */
#include "Game/World/CommonSystems/UnitEntityFactory.h"

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/World/CommonSystems/WeaponHolder.h"

namespace Game {

Entity UnitFactoryBase::CreateUnit(World& world, const Build& build) {
    Entity unit = CreatePlaced(world);
    world.Add(unit, EntityName{build.EntityName}, AnimationTriggerComponent{});
    AddViewAssetPathComponent(world, unit, build.View, true);

    Entity holder = CreateWeaponHolder(world, unit);
    // CreateWeaponHolder leaves the linking to its caller; the unit comes first in its own group.
    world.Add(unit, Buffer<LinkedEntity>{{unit}, {holder}});
    if (build.IsTemplate) world.Add(unit, TemplateTag{});

    StatHashMap stats;
    for (const auto& [name, value] : build.Stats) stats.Add(name, value);
    world.Add(unit, std::move(stats));

    // Only a negative speed selects the body without navigation; a speed of 0 still sets up an
    // agent.
    if (build.Walks.MovementSpeed >= 0) {
        AgentNavigationUtils::SetupAgentNavigation(world, unit, build.Walks);
    } else {
        AgentNavigationUtils::SetupAgentBody(world, unit, build.Walks.Radius);
    }
    auto& requests = world.Ensure<RequestAddOrUpgradeAbility>(unit);
    // Abilities are only requested here, so the caller must not expect them on the unit yet.
    for (const auto& ability : build.Abilities)
        requests.emplace_back(ability.AbilityName, ability.AbilityLevel, Name(), build.IsTemplate);
    return unit;
}

void UnitFactoryBase::AddBody(World& world, Entity entity, Vector3 size, uint32_t belongsTo, uint32_t collidesWith) {
    world.Add(entity, PhysicsCollider::Box({}, size).With(CollisionResponse::Collide, belongsTo, collidesWith));
    world.Add(entity, EntityColliderData{.CollisionResponse = CollisionResponse::Collide,
                                         .ColliderBelongsTo = belongsTo,
                                         .ColliderCollidesWith = collidesWith,
                                         .Size = {1, 1, 2}});
    world.Add(entity, PhysicsBody{});
}

} // namespace Game
