#pragma once
// What is remembered of a body that an ability made, so that others can rebuild it larger or elsewhere.

#include "Engine/Physics/Physics.h"

namespace Foundation {

// The game's names for who belongs to what; a collider's masks are made of them.
namespace PhysicLayerMask {
inline constexpr uint32_t Nothing = 0, Player = 1, POI = 2, Monster = 4, Zone = 8, Camera = 16, Portal = 32,
                          AbilityEffect = 64, Everything = 127;
}

// The shapes that tables may ask for.
enum class ShapeType { Box, Sphere, Capsule };
REFLECT_ENUM(ShapeType, Box, Sphere, Capsule)

struct EntityColliderData {
    PhysicsCollider::Shape ShapeType = PhysicsCollider::Shape::Box;
    Engine::CollisionResponse CollisionResponse = Engine::CollisionResponse::RaiseTriggerEvents;
    uint32_t ColliderBelongsTo = 0, ColliderCollidesWith = 0;
    Vector3 Size, Center;
    float Height = 0, Radius = 0;
    float XZAngle = 0; // radians: the sector in front of a sphere in which hits count
};

// The body once more, perhaps after a change of what is remembered. Capsules stand upright.
PhysicsCollider BuildCollider(const EntityColliderData& data);

void RegisterBodies(); // the converters

} // namespace Foundation
