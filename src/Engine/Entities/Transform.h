#pragma once
// Where things stand. Writing LocalTransform is all that moving takes; the world matrices of the frame are computed
// once, after the fixed step, and on the spot by whoever cannot wait for that.

#include "Engine/Base/Math.h"
#include "Engine/Entities/World.h"

namespace Engine {

class SystemList;

// Relative to the parent, if there is one.
struct LocalTransform {
    Vector3 Position;
    Quaternion Rotation;
    float Scale = 1;

    Vector3 Forward() const { return Rotation * Vector3::Forward(); }
    Matrix4 Matrix() const { return Matrix4::Trs(Position, Rotation, Scale); }
};
// As of the last computation; the identity until the first.
struct WorldTransform {
    Matrix4 Value;
    Vector3 Position() const { return Value.T; }
};
// A last stretch or turn that children do not inherit.
struct PostTransform {
    Matrix4 Value;
};
// Whoever loses his parent stays where he last was, and stands on his own from then on.
struct Parent {
    Entity Value;
};
// The children of an entity, entered by the transform step. Those that have died or found another parent stay in the list
// until the next one comes. Templates are not in it unless somebody puts them there.
struct Child {
    using Kind = BufferElement;
    Entity Value;
    bool operator==(const Child&) const = default;
};

// The matrix as everything stands now, along all parents.
Matrix4 ComputeWorldMatrix(const World& world, Entity entity);
inline Vector3 ComputeWorldPosition(const World& world, Entity entity) { return ComputeWorldMatrix(world, entity).T; }

void RegisterTransforms(SystemList& systems);

} // namespace Engine
