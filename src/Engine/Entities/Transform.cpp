/*
 * Keeps world matrices in step with LocalTransform, PostTransform and Parent. The first system
 * enters new children in their parents' lists; the second then detaches orphans and recomputes
 * roots and changed children, with Descend carrying matrices down those lists. ComputeWorldMatrix
 * instead climbs the parents and stores nothing. Both ways leave an ancestor's PostTransform out
 * of what its children get, and both stop at a limited depth, so a cycle of parents can't hang
 * them.
 */
#include "Engine/Entities/Transform.h"

#include "Engine/Entities/System.h"

namespace Engine {

namespace {

// The entity's matrix of the last transform step, without its PostTransform.
Matrix4 LastPlace(const World& world, Entity entity) {
    const Matrix4& place = world.Get<WorldTransform>(entity).Value;
    const PostTransform* post = world.Find<PostTransform>(entity);
    // The stored matrix is M * Post, so multiplying by the inverse on the right leaves M, the
    // space of the children.
    return post ? place * Inverse(post->Value) : place;
}

} // namespace

Matrix4 ComputeWorldMatrix(const World& world, Entity entity) {
    if (!world.Has<LocalTransform>(entity)) {
        const WorldTransform* known = world.Find<WorldTransform>(entity);
        return known ? known->Value : Matrix4();
    }
    Matrix4 matrix;
    Entity at = entity;
    // The limit ends cycles of parents.
    for (int depth = 0; depth <= 64; ++depth) {
        const Parent* parent = world.Find<Parent>(at);
        // The parent has gone, but the entity hasn't been detached yet. Its last matrix already
        // contains all ancestors, so the climb ends here.
        if (parent && !world.Exists(parent->Value) && world.Has<WorldTransform>(at)) {
            matrix = LastPlace(world, at) * matrix;
            break;
        }
        if (const LocalTransform* local = world.Find<LocalTransform>(at)) matrix = local->Matrix() * matrix;
        if (!parent) break;
        at = parent->Value;
    }
    if (const PostTransform* post = world.Find<PostTransform>(entity)) matrix = matrix * post->Value;
    return matrix;
}

namespace {

// Adds new children to their parents' lists.
struct CollectChildrenSystem final : System {
    static constexpr auto Order = In<TransformGroup>;

    void OnUpdate() override {
        ForEach<Changed<Parent>>([&](Entity who, const Parent& parent) {
            if (!world.Exists(parent.Value)) return;
            Buffer<Child>& children = world.Ensure<Child>(parent.Value);
            // Also removes children that were destroyed or have another parent by now.
            children.RemoveIf([&](Child child) {
                const Parent* now = world.Find<Parent>(child.Value);
                return !now || now->Value != parent.Value || child.Value == who;
            });
            // An older entry of this child was dropped above, so writing its Parent again still
            // leaves one entry.
            children.push_back({who});
        });
    }
};

// Computes the world matrices of entities that have moved, and of their descendants.
struct ComputeTransformsSystem final : System {
    static constexpr auto Order = In<TransformGroup>.After<CollectChildrenSystem>();

    void OnUpdate() override {
        ForEach<With<LocalTransform, WorldTransform>>([&](Entity who, const Parent& parent) {
            if (world.Exists(parent.Value)) return;
            Matrix4 place = LastPlace(world, who);
            // Turns the place in the world into a local one, with x as the scale in all
            // directions. Once Parent is gone, the loops below treat the entity as a root.
            world.Edit<LocalTransform>(who) = {place.T, place.Rotation(), place.Scale().x};
            world.Remove<Parent>(who);
        });
        // A root without children depends on nothing but itself, so this loop can be spread.
        ForEach<Without<Parent, Child, PostTransform>, Changed<LocalTransform>, Parallel>(
            [](const LocalTransform& local, WorldTransform& result) { result.Value = local.Matrix(); });
        ForEach<Without<Parent, Child>, Changed<LocalTransform, PostTransform>>(
            [](const LocalTransform& local, const PostTransform& post, WorldTransform& result) {
                result.Value = local.Matrix() * post.Value;
            });
        // Computes a child twice if it moved together with its parent, which is cheaper than sorting.
        ForEach<Without<Parent>, Changed<LocalTransform, PostTransform>>(
            [&](Entity who, const Buffer<Child>&, const LocalTransform&) { Descend(who, Matrix4(), 0); });
        ForEach<Changed<LocalTransform, PostTransform, Parent>>(
            [&](Entity who, const Parent& parent, const LocalTransform&) {
                Descend(who, MatrixBelow(parent.Value), 0);
            });
    }

    void Descend(Entity who, const Matrix4& above, int depth) {
        const LocalTransform* local = world.Find<LocalTransform>(who);
        // An entity without a LocalTransform passes the space above on unchanged, and its own
        // WorldTransform isn't written.
        const Matrix4 matrix = local ? above * local->Matrix() : above;
        if (WorldTransform* result = local ? world.TryEdit<WorldTransform>(who) : nullptr) {
            const PostTransform* post = world.Find<PostTransform>(who);
            result->Value = post ? matrix * post->Value : matrix;
        }
        if (depth == 64 || !world.Has<Child>(who)) return;
        for (Child child : world.Get<Child>(who)) {
            const Parent* parent = world.Find<Parent>(child.Value);
            // The list may still name children that were destroyed or moved to another parent;
            // these must not be placed below this one.
            if (parent && parent->Value == who) Descend(child.Value, matrix, depth + 1);
        }
    }

    // World matrix of the parent without its PostTransform: the space of its children.
    Matrix4 MatrixBelow(Entity parent) {
        Matrix4 matrix;
        // Each step multiplies on the left: without rotation or scale, a parent at x = 2 below one
        // at x = 10 gives 12.
        for (int depth = 0; depth < 64 && world.Exists(parent); ++depth) {
            if (const LocalTransform* local = world.Find<LocalTransform>(parent)) matrix = local->Matrix() * matrix;
            const Parent* next = world.Find<Parent>(parent);
            if (!next) break;
            parent = next->Value;
        }
        return matrix;
    }
};

} // namespace

void RegisterTransforms(SystemList& systems) { systems.Add<CollectChildrenSystem, ComputeTransformsSystem>(); }

} // namespace Engine
