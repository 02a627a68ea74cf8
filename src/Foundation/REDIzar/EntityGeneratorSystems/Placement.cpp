// Initial position and parent of entities that abilities create.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/Groups.h"

namespace Foundation {

namespace {
// Converts a world position to the local space of the entity's parent, if it has one.
Matrix4 InParentSpace(const World& world, Entity entity, const Matrix4& place) {
    // Without a parent, or with a parent that has no LocalTransform, the place is returned
    // unchanged. Otherwise the inverse of the parent's matrix is applied: under an unrotated
    // parent at (10, 0, 0) with scale 1, the place (12, 0, 0) becomes (2, 0, 0).
    const Parent* parent = world.Find<Parent>(entity);
    const LocalTransform* above = parent ? world.Find<LocalTransform>(parent->Value) : nullptr;
    return above ? Inverse(above->Matrix()) * place : place;
}
// A missing PositionOffset counts as zero, so callers can add the result without a check.
Vector3 OffsetOf(const World& world, Entity entity) {
    const PositionOffset* offset = world.Find<PositionOffset>(entity);
    return offset ? offset->Value : Vector3();
}
} // namespace

// Gives new entities their starting transform. The order of the blocks matters: positions are
// copied first, then random offsets are drawn, then offsets are added. An addition made before the
// copy would be overwritten by it.
struct SetupInitialPositionSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    // Each block handles one placement component, once, on new entities.
    void OnUpdate() override {
        ForEach<Changed<CopyCasterPosition>>([&](Entity who, const CopyCasterPosition&, const CasterComponent& caster,
                                                 LocalTransform& own) {
            // The caster may be gone by now; the entity then keeps the position it has.
            if (!world.Exists(caster.Value)) return;
            // Only the translation is taken, so the entity doesn't turn or scale with the caster.
            own.Position = InParentSpace(world, who, ComputeWorldMatrix(world, caster.Value)).T + OffsetOf(world, who);
        });
        // Position and rotation are chosen independently. Both flags default to false, so a cell
        // that sets neither copies nothing.
        ForEach<Changed<CopyAffectedTargetTransform>>([&](Entity who, const CopyAffectedTargetTransform& copy,
                                                          const AffectedTargetComponent& target, LocalTransform& own) {
            if (!world.Exists(target.Value)) return;
            // The whole matrix is converted, not just the position, so that the rotation is
            // relative to the parent too.
            Matrix4 place = InParentSpace(world, who, ComputeWorldMatrix(world, target.Value));
            if (copy.Position) own.Position = place.T + OffsetOf(world, who);
            if (copy.Rotation) own.Rotation = place.Rotation();
        });
        // Must stay above the next block, which then applies the drawn value in the same update.
        // The entity needs a PositionOffset to receive it; RandomOffsetConverter adds one together
        // with the range.
        ForEach<Changed<RandomPositionOffset>>([](const RandomPositionOffset& range, PositionOffset& offset) {
            offset.Value = GlobalRandom::Thread().NextFloat3(range.Min, range.Max);
        });
        // Entities with AttachPositionToAffectedTarget are left out, because
        // AttachToAffectedTargetSystem assigns the position of their source each frame, with the
        // source's offset included.
        ForEach<Changed<PositionOffset>, Without<AttachPositionToAffectedTarget>>(
            [](const PositionOffset& offset, LocalTransform& own) { own.Position += offset.Value; });
        // The range is read from the owner of the activation, not from the caster. It is a radius
        // and the scale a diameter: a range of 5 gives scale 10. Without a CastRangeComponent the
        // scale stays as it is.
        ForEach<Changed<ScaleByCastRangeTag>>(
            [&](const ScaleByCastRangeTag&, const ActivatedStateEntityOwner& owner, LocalTransform& own) {
                if (const CastRangeComponent* range = world.Find<CastRangeComponent>(owner.Value))
                    own.Scale = 2 * range->MaxValue;
            });
    }
};

// Ties entities to their target in one of two ways, as a child or by copying the position each
// frame, and detaches targets from their parents. It runs after the initial placement, so random
// offsets are already drawn when it reads them.
struct AttachToAffectedTargetSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>.After<SetupInitialPositionSystem>();

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        // The filter on Parent makes this a single step per entity: once the recorded Parent is
        // applied, the entity no longer matches. An entity that already has another parent is not
        // attached.
        ForEach<With<AttachToAffectedTarget, LocalTransform>, Without<Parent>>(
            [&](Entity who, const AffectedTargetComponent& target) {
                if (!world.Exists(target.Value)) return; // the target is gone: keep the position
                // As a child, the entity has a position relative to the target, so only the offset
                // remains. With no offset it sits exactly on the target.
                world.Edit<LocalTransform>(who).Position = OffsetOf(world, who);
                commands.Add(who, Parent{target.Value});
            });
        // Entities that only follow the position have a source that is moved each frame.
        ForEach<With<AttachPositionToAffectedTarget>>(
            [&](const SourceComponent& source, const AffectedTargetComponent& target) {
                if (!world.Has<LocalTransform>(source.Value) || !world.Has<LocalTransform>(target.Value)) return;
                // The source is the entity that moves, so its parent defines the local space and
                // its own offset is added, not those of the entity that carries the tag.
                Vector3 place = InParentSpace(world, source.Value, ComputeWorldMatrix(world, target.Value)).T;
                world.Edit<LocalTransform>(source.Value).Position = place + OffsetOf(world, source.Value);
            });
        // Acts on the target, not on the entity with the tag. Once the target has lost its Parent,
        // later frames do nothing.
        ForEach<With<UnAttachFromParent>>([&](const AffectedTargetComponent& target) {
            const WorldTransform* place = world.Find<WorldTransform>(target.Value);
            if (!place || !world.Has<Parent>(target.Value)) return;
            commands.Remove<Parent>(target.Value);
            // The world transform becomes the local one, so the target stays where it was: a child
            // at local (2, 0, 0) under an unrotated parent at (10, 0, 0) gets (12, 0, 0).
            // LocalTransform has a single scale, so the x axis stands for all three.
            commands.Add(target.Value,
                         LocalTransform{place->Position(), place->Value.Rotation(), place->Value.Scale().x});
        });
    }
};

// Attaches an entity to a decoration slot of its target. Waits while the target's view doesn't exist yet.
struct AttachToAffectedTargetDecorationSystem final : System {
    // Runs before spawning because SpawnEntitiesSystem reads the spawner's WorldTransform; copies
    // made in the same frame then start from the slot.
    static constexpr auto Order = In<AbilityCommonSystemGroup>.First().Before<SpawnEntitiesSystem>();

    void OnUpdate() override {
        ForEach([&](Entity who, const AttachToAffectedTargetDecorationSlot& request,
                    const AffectedTargetComponent& target, LocalTransform& own, WorldTransform& place) {
            const Buffer<DecorationSlot>* slots = world.Find<DecorationSlot>(target.Value);
            if (!slots) return;
            // If several slots share the name, the first one in the buffer is used.
            auto slot = std::find_if(slots->begin(), slots->end(),
                                     [&](auto& slot) { return slot.DecorationSlotName == request.SlotName; });
            if (slot == slots->end() || !world.Exists(slot->LinkedEntity)) return;
            Matrix4 at = ComputeWorldMatrix(world, slot->LinkedEntity);
            // With rotation the entity becomes a child of the slot's entity and moves with it.
            // Without it, only the world translation is set, and no parent is added.
            if (request.Rotation) {
                // The world matrix is written here as well, so that systems later in the frame
                // already see the new place. The entity keeps its own scale.
                place.Value = Matrix4::Trs(at.T, at.Rotation(), place.Value.Scale());
                own = {{}, {}, own.Scale};
                world.Add(who, Parent{slot->LinkedEntity});
            } else {
                place.Value.T = at.T;
            }
            // Reached only on success. The early returns above leave the request in place, so the
            // slot is looked up again in the next update.
            world.Remove<AttachToAffectedTargetDecorationSlot>(who);
        });
    }
};

// ---- Converters

namespace {
template<class Component> using Mark = Adds<Component, IAbilityActionComponentConverter>;

// Adds the range and a zero PositionOffset together, since SetupInitialPositionSystem only draws
// for entities that have both.
struct RandomOffsetConverter : IAbilityActionComponentConverter {
    Vector3 Min, Max;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, RandomPositionOffset{Min, Max}, PositionOffset{});
    }
    REFLECT(RandomOffsetConverter, Min, Max)
};
// Both flags make the entity a child of the target; Position alone makes it follow the position
// only. With Position false nothing is added, whatever Rotation says.
struct AttachConverter : IAbilityActionComponentConverter {
    bool Position = true, Rotation = true;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        if (Position && Rotation) commands.Add(entity, AttachToAffectedTarget{});
        if (Position && !Rotation) commands.Add(entity, AttachPositionToAffectedTarget{});
    }
    REFLECT(AttachConverter, Position, Rotation)
};
} // namespace

// The names must match "$type" in the data exactly, including a suffix such as "+_". The first one
// is registered as "REDIzar.Systems.EntityGeneratorSystems.Components.CopyCasterPosition,
// REDIzar".
void RegisterPlacement(SystemList& systems) {
    systems.Add<SetupInitialPositionSystem, AttachToAffectedTargetSystem, AttachToAffectedTargetDecorationSystem>();
    ConverterNames("REDIzar.Systems.EntityGeneratorSystems.Components", "REDIzar")
        .Add<Mark<CopyCasterPosition>>("CopyCasterPosition")
        .Add<Sets<CopyAffectedTargetTransform, IAbilityActionComponentConverter>>("CopyAffectedTargetTransform")
        .Add<Sets<PositionOffset, IAbilityActionComponentConverter>>("PositionOffset+_")
        .Add<RandomOffsetConverter>("RandomPositionOffset+_")
        .Add<Mark<ScaleByCastRangeTag>>("SetScaleByCastRange")
        .Add<AttachConverter>("AttachToAffectedTarget+_")
        .Add<Mark<UnAttachFromParent>>("UnAttachFromParent")
        .Add<Sets<AttachToAffectedTargetDecorationSlot, IAbilityActionComponentConverter>>(
            "AttachToAffectedTargetDecorationSlot+_");
}

} // namespace Foundation
