#include "Engine/Entities/Transform.h"

#include "Engine/Entities/System.h"

namespace Engine {

Matrix4 ComputeWorldMatrix(const World& world, Entity entity) {
    const LocalTransform* local = world.Find<LocalTransform>(entity);
    if (!local) {
        const WorldTransform* known = world.Find<WorldTransform>(entity);
        return known ? known->Value : Matrix4();
    }
    Matrix4 matrix = local->Matrix();
    // A ring of parents must not hang the game.
    const Parent* parent = world.Find<Parent>(entity);
    for (int depth = 0; parent && depth < 64; ++depth) {
        const LocalTransform* above = world.Find<LocalTransform>(parent->Value);
        if (above) matrix = above->Matrix() * matrix;
        parent = world.Find<Parent>(parent->Value);
    }
    if (const PostTransform* post = world.Find<PostTransform>(entity)) matrix = matrix * post->Value;
    return matrix;
}

namespace {

// Enters new children into their parents' lists.
struct CollectChildrenSystem final : System {
    static constexpr auto Order = In<TransformGroup>;

    void OnUpdate() override {
        ForEach<Changed<Parent>>([&](Entity who, const Parent& parent) {
            if (!world.Exists(parent.Value)) return;
            Buffer<Child>& children = world.Ensure<Child>(parent.Value);
            if (!children.Contains({who})) children.push_back({who});
        });
    }
};

// Computes the matrices, parents before their children.
struct ComputeTransformsSystem final : System {
    static constexpr auto Order = In<TransformGroup>.After<CollectChildrenSystem>();

    void OnUpdate() override {
        ForEach<Without<Parent, Child, PostTransform>, Parallel>(
            [](const LocalTransform& local, WorldTransform& result) { result.Value = local.Matrix(); });
        ForEach<Without<Parent, Child>>([](const LocalTransform& local, const PostTransform& post, WorldTransform& result) {
            result.Value = local.Matrix() * post.Value;
        });
        // Whoever has children and no living parent is the top of a tree.
        ForEach([&](Entity who, const Buffer<Child>&, const Parent* parent) {
            if (!parent || !world.Exists(parent->Value)) Descend(who, Matrix4(), 0);
        });
        // Children whose parent has gone stand on their own.
        ForEach<Without<Child>>([&](Entity who, const Parent& parent, const LocalTransform&) {
            if (!world.Exists(parent.Value)) Descend(who, Matrix4(), 0);
        });
    }

    void Descend(Entity who, const Matrix4& above, int depth) {
        const LocalTransform* local = world.Find<LocalTransform>(who);
        const Matrix4 matrix = local ? above * local->Matrix() : above;
        if (WorldTransform* result = local ? world.TryEdit<WorldTransform>(who) : nullptr) {
            const PostTransform* post = world.Find<PostTransform>(who);
            result->Value = post ? matrix * post->Value : matrix;
        }
        if (depth == 64 || !world.Has<Child>(who)) return;
        // Those that have died or found another parent leave the list here.
        auto& children = const_cast<Buffer<Child>&>(world.Get<Child>(who));
        children.RemoveIf([&](Child child) {
            const Parent* parent = world.Find<Parent>(child.Value);
            return !parent || parent->Value != who;
        });
        for (Child child : children) Descend(child.Value, matrix, depth + 1);
    }
};

} // namespace

void RegisterTransforms(SystemList& systems) { systems.Add<CollectChildrenSystem, ComputeTransformsSystem>(); }

} // namespace Engine
