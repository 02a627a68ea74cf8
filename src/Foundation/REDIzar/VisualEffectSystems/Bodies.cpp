// Converters for colliders and views of entities that abilities create.

#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"

namespace Foundation {

namespace {

// Holds the settings shared by the box, sphere and capsule converters. Their Convert methods build
// the shape and pass its dimensions to Add, which does the rest.
struct ColliderConverter : IAbilityActionComponentConverter {
    Vector3 Center;
    Engine::CollisionResponse CollisionResponse = Engine::CollisionResponse::RaiseTriggerEvents;
    // All 32 bits set: unless the data narrows the masks, the collider belongs to all layers and
    // collides with all of them.
    uint32_t ColliderBelongsTo = ~0u, ColliderCollidesWith = ~0u;
    bool IsDestroyOnHit = false;

protected:
    // `data` arrives by value with just the shape type and dimensions filled in. The shared fields
    // are copied into it here, so that the stored data and the live collider agree and
    // BuildCollider can make the same response and masks again.
    void Add(CommandBuffer& commands, Entity entity, const PhysicsCollider& shape, EntityColliderData data) const {
        data.Center = Center;
        data.CollisionResponse = CollisionResponse;
        data.ColliderBelongsTo = ColliderBelongsTo;
        data.ColliderCollidesWith = ColliderCollidesWith;
        commands.Add(entity, shape.With(CollisionResponse, ColliderBelongsTo, ColliderCollidesWith), data,
                     Buffer<StatefulTriggerEvent>());
        // Added with its switch off: the tag is in place from the start, and a hit can be
        // signalled by switching it.
        commands.AddSwitched(entity, OnStatefulTriggerTag{}, false);
        // Entities that should survive a hit don't get this tag at all, so its presence tells the
        // two kinds apart even while it is off.
        if (IsDestroyOnHit) commands.AddSwitched(entity, ForceCleanupTag{}, false);
    }
};
struct BoxColliderAuthoring : ColliderConverter {
    Vector3 Size{1, 1, 1};
    void Convert(CommandBuffer& commands, Entity entity) const override {
        Add(commands, entity, PhysicsCollider::Box(Center, Size),
            {.ShapeType = PhysicsCollider::Shape::Box, .Size = Size});
    }
    REFLECT(BoxColliderAuthoring, Size, Center, CollisionResponse, ColliderBelongsTo, ColliderCollidesWith,
            IsDestroyOnHit)
};
struct SphereColliderAuthoring : ColliderConverter {
    float Radius = 1, XZAngle = 360;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // The collider is a full sphere whatever the angle is; the sector is kept in the data
        // alone, in radians. The default of 360 degrees becomes about 6.28.
        Add(commands, entity, PhysicsCollider::Sphere(Center, Radius),
            {.ShapeType = PhysicsCollider::Shape::Sphere, .Radius = Radius, .XZAngle = XZAngle * DegToRad});
    }
    REFLECT(SphereColliderAuthoring, Radius, Center, XZAngle, CollisionResponse, ColliderBelongsTo,
            ColliderCollidesWith, IsDestroyOnHit)
};
struct CapsuleColliderAuthoring : ColliderConverter {
    float Radius = 1, Height = 1;
    Vector3 OrientationEuler;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // Offset from the centre to the middle of one cap. Height includes both caps, so the
        // radius is taken off: height 4 and radius 1 give 1, which puts the cap centres at 1 and
        // the tips at 2 from Center. The axis is the forward axis turned by OrientationEuler.
        Vector3 half = Quaternion::Euler(OrientationEuler) * Vector3::Forward() * (Height / 2 - Radius);
        Add(commands, entity, PhysicsCollider::Capsule(Center - half, Center + half, Radius),
            {.ShapeType = PhysicsCollider::Shape::Capsule, .Height = Height, .Radius = Radius});
    }
    REFLECT(CapsuleColliderAuthoring, Radius, Height, Center, OrientationEuler, CollisionResponse, ColliderBelongsTo,
            ColliderCollidesWith, IsDestroyOnHit)
};
struct PhysicBodyAuthoring : IAbilityActionComponentConverter {
    MotionType BodyMotionType = MotionType::Dynamic;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, PhysicsBody{BodyMotionType});
    }
    REFLECT(PhysicBodyAuthoring, BodyMotionType)
};
struct AssetPathAuthoring : IAbilityActionComponentConverter {
    std::string PrefabAssetName;
    bool IsUsingAddressable = true;
    // Throws on an empty name; Convert passes the name on without a check of its own.
    void OnRead() {
        if (PrefabAssetName.empty()) throw Error("AssetPathAuthoring has no PrefabAssetName");
    }
    void Convert(CommandBuffer& commands, Entity entity) const override {
        AddViewAssetPathComponent(commands, entity, PrefabAssetName, IsUsingAddressable);
    }
    REFLECT(AssetPathAuthoring, PrefabAssetName, IsUsingAddressable)
};
// The flag is read by IgnoreSysnTransformSystem in Triggers.cpp: if it is true, the affected
// target gets the component too.
struct IgnoreTransformConverter : IAbilityActionComponentConverter {
    bool IsAddForAffectTarget = false;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, IgnoreSysnTransformComponent{IsAddForAffectTarget});
    }
    REFLECT(IgnoreTransformConverter, IsAddForAffectTarget)
};

} // namespace

// The lambda picks the shape, and the response and masks are then applied in one place, so a new
// shape needs no more than its own case.
PhysicsCollider BuildCollider(const EntityColliderData& data) {
    auto shape = [&] {
        switch (data.ShapeType) {
        case PhysicsCollider::Shape::Box: return PhysicsCollider::Box(data.Center, data.Size);
        case PhysicsCollider::Shape::Capsule: {
            // Clamped at zero so that the end points can't change places. Height 1 and radius 1
            // would give -0.5; with 0 both points fall on Center and the capsule has the extent of
            // a sphere.
            const Vector3 half = Vector3::Up() * std::max(data.Height / 2 - data.Radius, 0.f);
            return PhysicsCollider::Capsule(data.Center - half, data.Center + half, data.Radius);
        }
        // Serves spheres and also any value without a case, so the lambda returns a collider on
        // all paths.
        default: return PhysicsCollider::Sphere(data.Center, data.Radius);
        }
    };
    return shape().With(data.CollisionResponse, data.ColliderBelongsTo, data.ColliderCollidesWith);
}

// The strings are the names used in data and are independent of the C++ types:
// IgnoreTransformConverter is registered under another name. Renaming a type is harmless to data,
// changing a string isn't.
void RegisterBodies() {
    ConverterNames("REDIzar.Systems.VisualEffectSystems.Components", "REDIzar")
        .Add<BoxColliderAuthoring>("BoxColliderAuthoring")
        .Add<SphereColliderAuthoring>("SphereColliderAuthoring")
        .Add<CapsuleColliderAuthoring>("CapsuleColliderAuthoring")
        .Add<PhysicBodyAuthoring>("PhysicBodyAuthoring")
        .Add<AssetPathAuthoring>("AssetPathAuthoring")
        .Add<IgnoreTransformConverter>("IgnoreSysnTransformAuthoring");
}

} // namespace Foundation
