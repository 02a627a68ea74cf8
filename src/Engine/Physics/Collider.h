#pragma once
// Collision shapes and exact tests between them. Shapes that just touch do overlap, so a flat box on the ground meets
// units that stand on it.
//
//     auto ring = PhysicsCollider::Sphere({0, 0, 0}, 10).With(CollisionResponse::RaiseTriggerEvents, Poi, Player);

#include "Engine/Base/Math.h"

namespace Engine {

enum class CollisionResponse : uint8_t { Collide = 0, CollideRaiseEvents = 1, RaiseTriggerEvents = 3, None = 254 };

struct SphereShape {
    Vector3 Center;
    float Radius = 0;
};

// The shape of an entity, in its local space. Cheap to copy and to replace.
struct PhysicsCollider {
    enum class Shape : uint8_t { Box, Sphere, Capsule, Compound };

    Shape Type = Shape::Sphere;
    CollisionResponse Response = CollisionResponse::Collide;
    uint32_t BelongsTo = ~0u, CollidesWith = ~0u; // two colliders meet if each belongs to what the other collides with
    Vector3 Center;
    Vector3 Extent;   // box: half its size; capsule: from the centre to one end of its segment
    float Radius = 0; // sphere, capsule
    std::shared_ptr<const std::vector<SphereShape>> Spheres; // compound

    static PhysicsCollider Box(Vector3 center, Vector3 size);
    static PhysicsCollider Sphere(Vector3 center, float radius);
    static PhysicsCollider Capsule(Vector3 from, Vector3 to, float radius); // the centres of its round ends
    static PhysicsCollider Compound(std::vector<SphereShape> spheres);

    PhysicsCollider With(CollisionResponse response, uint32_t belongsTo = ~0u, uint32_t collidesWith = ~0u) const;
};

// A collider with its position in the world, for tests with others. Must not outlive the collider.
struct PlacedCollider {
    PlacedCollider() = default;
    // Radii scale with the largest scale of the matrix, boxes along each axis.
    PlacedCollider(const PhysicsCollider& collider, const Matrix4& place);

    PhysicsCollider::Shape Type = PhysicsCollider::Shape::Sphere;
    Vector3 Center;
    Vector3 Axes[3]; // unit vectors
    Vector3 Half;    // box: half its size along the axes
    Vector3 Span;    // capsule: from the centre to one end
    float Radius = 0;
    float Scale = 1;
    const std::vector<SphereShape>* Spheres = nullptr;
    Engine::Bounds Bounds; // a compound without spheres has Min above Max

    SphereShape Part(size_t index) const; // a sphere of a compound, in world space
};

inline constexpr uint32_t WholeCollider = ~0u;

// Indices of the touching spheres of compounds: the first pair found.
struct ColliderContact {
    uint32_t KeyA = WholeCollider, KeyB = WholeCollider;
};
std::optional<ColliderContact> Overlap(const PlacedCollider& a, const PlacedCollider& b);

} // namespace Engine
