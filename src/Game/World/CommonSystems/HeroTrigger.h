#pragma once
// Makes an entity notice when the hero comes, stays and goes; it finds that in its buffer of trigger events.
//
//     AddHeroTrigger(world, lamp, PhysicsCollider::Sphere({}, 2.5f));

#include "Engine/Entities/World.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"

namespace Game {

inline void AddHeroTrigger(World& world, Entity entity, const PhysicsCollider& shape) {
    world.Add(entity, shape.With(CollisionResponse::RaiseTriggerEvents, PhysicLayerMask::POI, PhysicLayerMask::Player));
    world.Add(entity, Buffer<StatefulTriggerEvent>());
    world.AddSwitched(entity, OnStatefulTriggerTag{}, false);
}

} // namespace Game
