#pragma once
// Collision detection with trigger events (Enter, Stay, Exit); no rigid-body simulation. After every fixed step, the
// event buffer of each trigger is written anew.
//
//     world.Create(LocalTransform{place}, Buffer<StatefulTriggerEvent>{}, OnStatefulTriggerTag{},
//                  PhysicsCollider::Sphere({}, 3).With(CollisionResponse::RaiseTriggerEvents, Poi, Player));
//
//     ForEach<With<OnStatefulTriggerTag>>([](Entity who, const Buffer<StatefulTriggerEvent>& events) {
//         for (auto& event : events) if (event.State == StatefulEventState::Enter) Greet(event.GetOtherEntity(who));
//         });

#include "Engine/Base/Reflect.h"
#include "Engine/Entities/Entity.h"
#include "Engine/Physics/Collider.h"

namespace Engine {

class SystemList;

enum class MotionType : uint8_t { Dynamic = 0, Kinematic = 1, Static = 2 };

// Marks an entity with a collider as moving. Without it a collider is static, and two static ones never meet.
struct PhysicsBody {
    MotionType Motion = MotionType::Kinematic;
};

enum class StatefulEventState : uint8_t { Undefined = 0, Enter = 1, Stay = 2, Exit = 3 };
REFLECT_ENUM(StatefulEventState, Undefined, Enter, Stay, Exit)

// Two entities that overlap, or no longer do. One event per pair and step, ordered by the partners' entity numbers.
// Replacing a collider doesn't cause a new Enter; destroying or disabling an entity causes an Exit.
struct StatefulTriggerEvent {
    using Kind = BufferElement;
    Entity EntityA, EntityB;
    int32_t BodyIndexA = 0, BodyIndexB = 0;                              // index among the colliders of this step
    uint32_t ColliderKeyA = WholeCollider, ColliderKeyB = WholeCollider; // index of the sphere in a compound
    StatefulEventState State = StatefulEventState::Undefined;

    Entity GetOtherEntity(Entity entity) const { return entity == EntityA ? EntityB : EntityA; }
};

// On exactly while a trigger has events.
struct OnStatefulTriggerTag {
    using Kind = Enableable;
};

void RegisterPhysics(SystemList& systems);

} // namespace Engine
