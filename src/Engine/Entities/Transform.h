#pragma once
// Transform hierarchy. To move an entity, write its LocalTransform. World matrices are updated once a frame, after the
// fixed step; ComputeWorldMatrix gives the current one at any time.

#include "Engine/Base/Math.h"
#include "Engine/Entities/World.h"

namespace Engine {

class SystemList;

// Relative to the parent, if any.
struct LocalTransform {
    Vector3 Position;
    Quaternion Rotation;
    float Scale = 1;

    Vector3 Forward() const { return Rotation * Vector3::Forward(); }
    Matrix4 Matrix() const { return Matrix4::Trs(Position, Rotation, Scale); }
};
// As of the last transform step; the identity before the first.
struct WorldTransform {
    Matrix4 Value;
    Vector3 Position() const { return Value.T; }
};
// Additional scale or rotation that children don't inherit.
struct PostTransform {
    Matrix4 Value;
};
// If the parent is destroyed, the entity keeps its last place in the world and loses this component.
struct Parent {
    Entity Value;
};
// Buffer of an entity's children, filled by the transform step. Destroyed and moved children are only removed when the
// next child arrives. Templates are not listed unless somebody adds them.
struct Child {
    using Kind = BufferElement;
    Entity Value;
    bool operator==(const Child&) const = default;
};

// World matrix from the current LocalTransforms of the entity and all its parents.
Matrix4 ComputeWorldMatrix(const World& world, Entity entity);
inline Vector3 ComputeWorldPosition(const World& world, Entity entity) { return ComputeWorldMatrix(world, entity).T; }

void RegisterTransforms(SystemList& systems);

} // namespace Engine
