#pragma once
// Collider data of entities made by abilities, kept so that the collider can be rebuilt in another size or place.

#include "Engine/Physics/Physics.h"

namespace Foundation {

// Physics layers for collision masks.
namespace PhysicLayerMask {
inline constexpr uint32_t Nothing = 0, Player = 1, POI = 2, Monster = 4, Zone = 8, Camera = 16, Portal = 32,
                          AbilityEffect = 64, Everything = 127;
}

// Collider shapes in the tables.
enum class ShapeType { Box, Sphere, Capsule };
REFLECT_ENUM(ShapeType, Box, Sphere, Capsule)

struct EntityColliderData {
    PhysicsCollider::Shape ShapeType = PhysicsCollider::Shape::Box;
    Engine::CollisionResponse CollisionResponse = Engine::CollisionResponse::RaiseTriggerEvents;
    uint32_t ColliderBelongsTo = 0, ColliderCollidesWith = 0;
    Vector3 Size, Center;
    float Height = 0, Radius = 0;
    float XZAngle = 0; // radians: for spheres, only hits in this sector in front count
};

// Creates the collider from its data. Capsules are vertical.
PhysicsCollider BuildCollider(const EntityColliderData& data);

void RegisterBodies(); // registers the converters

} // namespace Foundation
