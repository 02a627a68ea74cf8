// Colliders with a size from a stat, growing ones, and colliders at a figure's weak point.

#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Foundation/REDIzar/ViewSystems/DecorationSlots.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/World/CombatSystem/Movers/Systems.h"
#include "Game/World/View/PhysicShapeTransfer.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

// Builds colliders from a base shape and rebuilds them as sizes or positions change. The
// converters at the end write a request, from which a system computes the size by a stat and adds
// the collider together with its EntityColliderData. The systems that extend or move colliders
// take that data as a fixed base: they change a copy and replace only the PhysicsCollider, so
// nothing adds up from update to update. Colliders inside a view are first linked to their unit
// and slot, then follow the slot.
struct EntityColliderBaseOnStatData {
    Name StatName;
    Foundation::SourceType SourceType = Foundation::SourceType::Caster; // owner of the stat
    Vector3 SizeMultiplier;                                             // of a box
    float RadiusMultiplier = 0;                                         // of a sphere
    bool IsDestroyOnHit = false;
    EntityColliderData Shape; // collider data except its size
};
struct ExtendBoxCollider {
    float ExtendAmount = 0; // growth in metres at the end of the duration
    // An axis that is not set keeps its base size.
    bool ExtendX = false, ExtendY = false, ExtendZ = false;
    REFLECT(ExtendBoxCollider, ExtendAmount, ExtendX, ExtendY, ExtendZ)
};
// Units with this mark are left out by MoveColliderOffsetToWeakPointSystem.
struct IgnoreMoveColliderToWeakPoint {};
struct InitedCollideRelativeToVisualTag {}; // the colliders in the unit's view know their owner

struct ColliderSizeBaseOnStatConvertSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        // The filter watches the request, not the stat: a later change of the stat alone does not
        // resize the collider.
        ForEach<Changed<EntityColliderBaseOnStatData>>([&](Entity who, const EntityColliderBaseOnStatData& request,
                                                           const AffectedTargetComponent& target,
                                                           const CasterComponent& caster) {
            const Entity source = request.SourceType == SourceType::Caster           ? caster.Value
                                  : request.SourceType == SourceType::AffectedTarget ? target.Value
                                                                                     : NoEntity;
            const StatHashMap* stats = world.Find<StatHashMap>(source);
            const StatDataElement* stat = stats ? stats->Find(request.StatName) : nullptr;
            // Without the stat there is no size to compute, so no collider is added.
            if (!stat) return;
            EntityColliderData shape = request.Shape;
            // With a stat of 3, a multiplier of (1, 2, 1) gives a box of (3, 6, 3), and a radius
            // multiplier of 0.5 gives a radius of 1.5. Both are computed for either shape; a box
            // request leaves the radius multiplier at 0.
            shape.Size = request.SizeMultiplier * stat->CurrentValue();
            shape.Radius = request.RadiusMultiplier * stat->CurrentValue();
            // The shape is stored beside the collider because the systems below rebuild from it.
            commands.Add(who, BuildCollider(shape), shape, Buffer<StatefulTriggerEvent>(), OnStatefulTriggerTag{});
            // Added in the off state; nothing in this system turns it on.
            if (request.IsDestroyOnHit) commands.AddSwitched(who, ForceCleanupTag{}, false);
        });
    }
};

// Extends a box over its duration; its rear edge stays in place.
struct ExtendBoxColliderSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        ForEach([&](const EntityColliderData& shape, const ExtendBoxCollider& extend, const Duration& duration,
                    PhysicsCollider& collider) {
            // After the end the box keeps its last size.
            if (duration.Value <= 0) return;
            // The remaining time counts down, so growth rises from 0 to the full amount: with an
            // amount of 6, a duration of 2 and 0.5 left, it is 6 * 1.5 / 2 = 4.5.
            const float more = extend.ExtendAmount * (duration.OriginValue - duration.Value) / duration.OriginValue;
            const Vector3 growth{extend.ExtendX ? more : 0, extend.ExtendY ? more : 0, extend.ExtendZ ? more : 0};
            EntityColliderData box = shape;
            box.ShapeType = PhysicsCollider::Shape::Box;
            box.Size += growth;
            // Half the growth keeps the rear edge fixed: a length of 2 around 0 spans -1 to 1;
            // grown by 4 it is 6 long around 2 and spans -1 to 5.
            box.Center += growth / 2;
            collider = BuildCollider(box);
        });
    }
};

// Moves a unit's collider to the weak point of its figure.
struct MoveColliderOffsetToWeakPointSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach<Without<IgnoreMoveColliderToWeakPoint>>(
            [&](Entity unit, const WeakPoint& weak, const EntityColliderData& shape, const WorldTransform& own) {
                const WorldTransform* place = world.Find<WorldTransform>(weak.WeakPointEntity);
                // Looked up for reading only; write access is taken below, when the centre really
                // differs.
                const PhysicsCollider* now = world.Find<PhysicsCollider>(unit);
                if (!place || !now) return;
                // A collider's centre is relative to its unit, so the world offset is turned back
                // by the unit's rotation. A point 2 units in front gives z = 2 whichever way the
                // unit faces.
                const Vector3 offset = Inverse(own.Value.Rotation()) * (place->Position() - own.Position());
                EntityColliderData moved = shape;
                // Leaves out the height, so the collider keeps the y of its base centre.
                moved.Center += Vector3{offset.x, 0, offset.z};
                if (!Approximately(now->Center, moved.Center)) world.Edit<PhysicsCollider>(unit) = BuildCollider(moved);
            });
    }
};

// Links colliders in a view to the unit and to the decoration slots that they follow.
struct AddCollideRelativerToVisualSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnCreate() override { Require<ViewLink<PhysicShapeTransfer>>(); }

    void OnUpdate() override {
        ForEach<Without<InitedCollideRelativeToVisualTag>>(
            [&](Entity unit, const ViewLink<VisualController>& figure, const DecorationSlotHybridLink& slots) {
                // The view may arrive later than the unit. Leaving before the tag is added means
                // another try on the next update.
                if (!figure.Value || !slots.Value) return;
                // Set before the check of objectHolder, so a figure without one counts as done and
                // is not tried again.
                world.Add(unit, InitedCollideRelativeToVisualTag{});
                if (!figure.Value->objectHolder) return;
                for (auto* part : figure.Value->objectHolder->GetAllInChildren<PhysicShapeTransfer>(true)) {
                    const auto* slot = slots.Value->GetSlotView(part->followSlotName);
                    const ColliderOwner* known = world.Find<ColliderOwner>(part->LinkedEntity);
                    // Passes over parts whose slot does not exist and parts already linked to this
                    // unit.
                    if (!slot || (known && known->Owner == unit)) continue;
                    world.Add(part->LinkedEntity, ColliderOwner{unit, slot->LinkedEntity});
                }
            });
    }
};

struct MoveCustomPhysicToDecorationSlotSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([&](const ColliderOwner& owner, const EntityColliderData& shape, const WorldTransform& own,
                    PhysicsCollider& collider) {
            const WorldTransform* place = world.Find<WorldTransform>(owner.FollowOwnerSlot);
            // While the slot has no transform, the collider stays where it was last.
            if (!place) return;
            const Vector3 offset = Inverse(own.Value.Rotation()) * (place->Position() - own.Position());
            EntityColliderData moved = shape;
            // Replaces the centre instead of shifting it as for the weak point: the base centre is
            // not used, and the height is 0.
            moved.Center = {offset.x, 0, offset.z};
            collider = BuildCollider(moved);
        });
    }
};

// Common settings of the two converters. It has no REFLECT of its own, so each derived converter
// must list these fields in its own; a field added here has to be added there too.
struct StatColliderConverter : IAbilityActionComponentConverter {
    Name StatName;
    Vector3 Center;
    // The type is qualified because the field has the same name, which would otherwise hide it
    // within the struct; the same goes for SourceType.
    Engine::CollisionResponse CollisionResponse = Engine::CollisionResponse::RaiseTriggerEvents;
    // All 32 bits set: no layer is excluded unless the data says so.
    uint32_t ColliderBelongsTo = ~0u, ColliderCollidesWith = ~0u;
    bool IsDestroyOnHit = false;
    Foundation::SourceType SourceType = Foundation::SourceType::Caster;

protected:
    // Leaves both multipliers at their defaults; each converter fills in the one for its shape.
    // The initialisers must keep the order of the fields in EntityColliderBaseOnStatData.
    EntityColliderBaseOnStatData Request(PhysicsCollider::Shape type) const {
        return {.StatName = StatName,
                .SourceType = SourceType,
                .IsDestroyOnHit = IsDestroyOnHit,
                .Shape = {.ShapeType = type,
                          .CollisionResponse = CollisionResponse,
                          .ColliderBelongsTo = ColliderBelongsTo,
                          .ColliderCollidesWith = ColliderCollidesWith,
                          .Center = Center}};
    }
};
struct SphereColliderSizeBaseOnStatAuthoring : StatColliderConverter {
    float RadiusMultiplier = 1, XZAngle = 360;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        auto request = Request(PhysicsCollider::Shape::Sphere);
        request.RadiusMultiplier = RadiusMultiplier;
        // Authored in degrees, stored in radians: 90 becomes about 1.57.
        request.Shape.XZAngle = XZAngle * DegToRad;
        commands.Add(entity, request);
    }
    REFLECT(SphereColliderSizeBaseOnStatAuthoring, StatName, RadiusMultiplier, Center, XZAngle, CollisionResponse,
            ColliderBelongsTo, ColliderCollidesWith, IsDestroyOnHit, SourceType)
};
struct BoxColliderSizeBaseOnStatAuthoring : StatColliderConverter {
    // With the default, each edge is as long as the value of the stat.
    Vector3 SizeMultiplier{1, 1, 1};
    void Convert(CommandBuffer& commands, Entity entity) const override {
        auto request = Request(PhysicsCollider::Shape::Box);
        request.SizeMultiplier = SizeMultiplier;
        commands.Add(entity, request);
    }
    REFLECT(BoxColliderSizeBaseOnStatAuthoring, StatName, SizeMultiplier, Center, CollisionResponse, ColliderBelongsTo,
            ColliderCollidesWith, IsDestroyOnHit, SourceType)
};

} // namespace

// EntityColliderBaseOnStatData gets no word: it is created only through the two converters, which
// choose the shape and its multiplier.
void RegisterColliders(SystemList& systems) {
    systems.Add<AddCollideRelativerToVisualSystem, ColliderSizeBaseOnStatConvertSystem, ExtendBoxColliderSystem,
                MoveColliderOffsetToWeakPointSystem, MoveCustomPhysicToDecorationSlotSystem>();
    CombatWords()
        .Add<BoxColliderSizeBaseOnStatAuthoring>("BoxColliderSizeBaseOnStatAuthoring")
        .Add<ActionWord<ExtendBoxCollider>>("ExtendBoxCollider+_")
        .Add<SphereColliderSizeBaseOnStatAuthoring>("SphereColliderSizeBaseOnStatAuthoring");
}

} // namespace Game
