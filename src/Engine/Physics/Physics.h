#pragma once
// Tells triggers who has come in, who stays and who has left. Nothing is pushed or thrown here: things move by their
// own rules, and after every fixed step each trigger with a buffer for its events finds them rewritten.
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

// Says that an entity with a collider moves. Those without a body are static, and two static ones never meet.
struct PhysicsBody {
    MotionType Motion = MotionType::Kinematic;
};

enum class StatefulEventState : uint8_t { Undefined = 0, Enter = 1, Stay = 2, Exit = 3 };
REFLECT_ENUM(StatefulEventState, Undefined, Enter, Stay, Exit)

// Two entities that overlap, or have just ceased to. Each pair has one event a step, in the order of the partners'
// numbers; giving one of them another collider is no new meeting, and whoever is destroyed or disabled has left.
struct StatefulTriggerEvent {
    using Kind = BufferElement;
    Entity EntityA, EntityB;
    int32_t BodyIndexA = 0, BodyIndexB = 0;                              // among the colliders of this step
    uint32_t ColliderKeyA = WholeCollider, ColliderKeyB = WholeCollider; // which sphere of a compound
    StatefulEventState State = StatefulEventState::Undefined;

    Entity GetOtherEntity(Entity entity) const { return entity == EntityA ? EntityB : EntityA; }
};

// On exactly while a trigger has events.
struct OnStatefulTriggerTag {
    using Kind = Enableable;
};

void RegisterPhysics(SystemList& systems);

} // namespace Engine
