// Target search by collision, for projectiles and areas.

#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"

namespace Foundation {

namespace {
// Contacts of an effect, until the filters have accepted or rejected them.
struct CacheTriggerEventElement {
    using Kind = BufferElement;
    Entity SourceEntity, OtherEntity;
};
} // namespace

// Hands the contacts of effects to the enabled steps of the same caster. It runs in the fixed
// update group, apart from the other filters, and appends, so contacts of several fixed updates
// can add up before the step is finalized.
struct FilterOnHitSystem final : System {
    static constexpr auto Order = In<GameAbilityFixedUpdateSystemGroup>;

    void OnUpdate() override {
        listeners.clear();
        // The target buffer is not read here. Naming it restricts the listeners to triggers that
        // have one, which the edits further down depend on.
        ForEach<With<FilterOnHit, FindTargetTagComponent>>(
            [&](Entity trigger, const CasterComponent& caster, const Buffer<TargetableElement>&) {
                listeners.push_back({caster.Value, trigger});
            });
        if (listeners.empty()) return;
        // Sorting by caster first puts the listeners of one caster side by side, which the binary
        // search below requires.
        std::sort(listeners.begin(), listeners.end());
        ForEach<With<OnStatefulTriggerTag>>([&](Entity effect, const Buffer<StatefulTriggerEvent>& events,
                                                const AbilityEffectId& id, const ActivatedStateEntityOwner& owner,
                                                const CasterComponent& caster) {
            // The default entity serves as the lowest second value, so the search lands on the
            // caster's first listener. With the pairs (1,4), (1,7) and (2,3), caster 1 reaches
            // triggers 4 and 7 and the loop stops at caster 2.
            auto first = std::lower_bound(listeners.begin(), listeners.end(), std::pair(caster.Value, Entity()));
            for (; first != listeners.end() && first->first == caster.Value; ++first)
                Tell(first->second, effect, events, id.Value, owner.Value);
        });
        // Targets can have been destroyed since an earlier update added them, so each list is
        // checked again, even if no new contact came in.
        for (auto [caster, trigger] : listeners) {
            KeepTargets(world.Edit<TargetableElement>(trigger), [&](Entity target) { return world.Exists(target); });
        }
    }

    // Adds the matching contacts of one effect to one listener. A local filter demands both the
    // same activation and the given effect id; otherwise any effect of the caster counts and the
    // id is ignored.
    void Tell(Entity trigger, Entity effect, const Buffer<StatefulTriggerEvent>& events, Name id, Entity state) {
        const FilterOnHit& filter = world.Get<FilterOnHit>(trigger);
        if (filter.IsLocal &&
            (world.Get<ActivatedStateEntityOwner>(trigger).Value != state || filter.FromAbilityEffectId != id))
            return;
        for (const StatefulTriggerEvent& event : events) {
            // Turns the state's number into its bit: number 1 becomes 2, which is Enter among the
            // flags. An undefined state has no bit and therefore passes the test below with any
            // filter.
            uint32_t flag = event.State == StatefulEventState::Undefined ? 0 : 1u << uint32_t(event.State);
            if (flag & ~uint32_t(filter.StateType)) continue;
            Entity other = event.GetOtherEntity(effect);
            const ColliderOwner* owner = world.Find<ColliderOwner>(other);
            // A hit on a separate collider counts as a hit on the unit that owns it, and the
            // untargetable check applies to that unit.
            Entity target = owner ? owner->Owner : other;
            if (world.IsOn<UntargetableTag>(target)) continue;
            world.Edit<TargetableElement>(trigger).push_back({target});
            world.Edit<CacheTriggerEventElement>(trigger).push_back({effect, other});
        }
    }

    std::vector<std::pair<Entity, Entity>> listeners; // (caster, listener), sorted
};

// Destroys a projectile that has hit an accepted target.
struct DestroyEntityOnHitSystem final : System {
    // The targets have passed all filters by now. The step may already be switched off by
    // FinalizeFindTargetSystem, which is why the query below does not ask for
    // FindTargetTagComponent.
    static constexpr auto Order = In<FinalizeFindTargetGroup>.After<FinalizeFindTargetSystem>();

    void OnUpdate() override {
        ForEach<With<FilterOnHit>>(
            [&](const Buffer<TargetableElement>& targets, Buffer<CacheTriggerEventElement>& hits) {
                for (const CacheTriggerEventElement& hit : hits) {
                    // Effects without ForceCleanupTag are left alone, so an effect opts in to
                    // ending on a hit by carrying the tag.
                    if (!targets.Contains({hit.OtherEntity}) || !world.Has<ForceCleanupTag>(hit.SourceEntity)) continue;
                    world.Switch<ForceCleanupTag>(hit.SourceEntity, true);
                    return;
                }
                hits.clear();
            });
    }
};

namespace {
struct OnHit : IFilterTargetConverter {
    bool IsLocal = true;
    Name FromAbilityEffectId;
    FlagStatefulEventState StateType = FlagStatefulEventState::Enter;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // The override tag keeps FindAllTargetSystem away from this trigger; that system would
        // clear the collected hits and list all units. The buffer has to exist before the first
        // contact, because FilterOnHitSystem edits it without adding it.
        commands.Add(entity, FilterOnHit{IsLocal, FromAbilityEffectId, StateType}, OverrideFindAllTargetTag{},
                     Buffer<CacheTriggerEventElement>());
    }
    REFLECT(OnHit, IsLocal, FromAbilityEffectId, StateType)
};
} // namespace

void RegisterOnHit(SystemList& systems) {
    systems.Add<FilterOnHitSystem, DestroyEntityOnHitSystem>();
    ConverterNames("REDIzar.Systems.TargetDetectionSystems.Components", "REDIzar").Add<OnHit>("FilterOnHit+Option");
}

} // namespace Foundation
