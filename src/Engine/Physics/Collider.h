#pragma once
// The bodies that things have for each other. Who overlaps whom is decided exactly and without margins; shapes that
// just touch do overlap, so a flat box on the ground meets whoever stands on it.
//
//     auto ring = PhysicsCollider::Sphere({0, 0, 0}, 10).With(CollisionResponse::RaiseTriggerEvents, Poi, Player);

#include "Engine/Base/Math.h"

namespace Engine {

enum class CollisionResponse : uint8_t { Collide = 0, CollideRaiseEvents = 1, RaiseTriggerEvents = 3, None = 254 };

struct SphereShape {
    Vector3 Center;
    float Radius = 0;
};

// The shape of an entity, in the space of its transform. A cheap value: put another one in its place at any time.
struct PhysicsCollider {
    enum class Shape : uint8_t { Box, Sphere, Capsule, Compound };

    Shape Type = Shape::Sphere;
    CollisionResponse Response = CollisionResponse::Collide;
    uint32_t BelongsTo = ~0u, CollidesWith = ~0u; // two meet when each belongs to what the other collides with
    Vector3 Center;
    Vector3 Extent;   // box: half its size; capsule: from the centre to the end of its inner segment
    float Radius = 0; // sphere, capsule
    std::shared_ptr<const std::vector<SphereShape>> Spheres; // compound

    static PhysicsCollider Box(Vector3 center, Vector3 size);
    static PhysicsCollider Sphere(Vector3 center, float radius);
    static PhysicsCollider Capsule(Vector3 from, Vector3 to, float radius); // round ends around both points
    static PhysicsCollider Compound(std::vector<SphereShape> spheres);

    PhysicsCollider With(CollisionResponse response, uint32_t belongsTo = ~0u, uint32_t collidesWith = ~0u) const;
};

// A collider where it stands in the world, ready to be compared with others. It must not outlive the collider.
struct PlacedCollider {
    PlacedCollider() = default;
    // Radii grow with the largest scale of the matrix, boxes with each.
    PlacedCollider(const PhysicsCollider& collider, const Matrix4& place);

    PhysicsCollider::Shape Type = PhysicsCollider::Shape::Sphere;
    Vector3 Center;
    Vector3 Axes[3]; // of length 1
    Vector3 Half;    // box: half its size along the axes
    Vector3 Span;    // capsule: from the centre to one end
    float Radius = 0;
    float Scale = 1;
    const std::vector<SphereShape>* Spheres = nullptr;
    Engine::Bounds Bounds; // a shape without any extent at all, such as an empty compound, has Min above Max

    SphereShape Part(size_t index) const; // a sphere of the compound, in the world
};

inline constexpr uint32_t WholeCollider = ~0u;

// Which spheres of compounds touch: the first pair found.
struct ColliderContact {
    uint32_t KeyA = WholeCollider, KeyB = WholeCollider;
};
std::optional<ColliderContact> Overlap(const PlacedCollider& a, const PlacedCollider& b);

// How far a ray goes until it meets the shape: 0 when it starts inside, none when it misses or would have to go
// further.
std::optional<float> Raycast(const PlacedCollider& shape, Vector3 from, Vector3 direction, float distance);

} // namespace Engine
