// Aim of a caster: the target of its find-target step, its weak point, or a named decoration slot.

#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"

namespace Foundation {

// Sets the aim of a caster from the targets its step has found. A valid aim is kept unless the
// settings override it; otherwise each target is resolved to a point, which may be a named slot, a
// weak point or the target itself, and the result is put on the caster through deferred commands.
struct AttachAimingSystem final : System {
    static constexpr auto Order = In<FinalizeFindTargetGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](Entity step, const AttachAimingComponent& settings, const Buffer<TargetableElement>& targets,
                    const CasterComponent& caster) {
            if (targets.empty() && !world.IsOn<FindTargetTagComponent>(step)) return; // the step is not searching yet
            const AimingComponent* now = world.Find<AimingComponent>(caster.Value);
            // An aim is only kept while its entity is enabled and has a transform, and while the
            // step has targets.
            if (now && !targets.empty() && !settings.Override && world.Has<WorldTransform>(now->Value) &&
                world.IsEnabled(now->Value))
                return;
            const WorldTransform* own = world.Find<WorldTransform>(caster.Value);
            // Used if no target yields a point: no entity, but the last known position, else the
            // caster's own, else the default vector.
            AimingComponent aim{NoEntity, now ? now->LastPosition : own ? own->Position() : Vector3()};
            for (TargetableElement target : targets) {
                Entity point = PointOf(target.Value, settings);
                const WorldTransform* place = world.Find<WorldTransform>(point);
                // There is no break, so the last target with a transform wins.
                if (place) aim = {point, place->Position()};
            }
            commands.Add(caster.Value, aim);
        });
    }

    Entity PointOf(Entity target, const AttachAimingComponent& settings) {
        const Buffer<DecorationSlot>* slots =
            settings.IsTargetSpecifiedPoint ? world.Find<DecorationSlot>(target) : nullptr;
        if (slots) {
            auto slot = std::find_if(slots->begin(), slots->end(), [&](auto& slot) {
                return slot.DecorationSlotName == settings.SpecifiedPointName;
            });
            // Once a target has slots, an unknown name gives no point at all; it doesn't fall back
            // to the weak point.
            return slot == slots->end() ? NoEntity : slot->LinkedEntity;
        }
        const WeakPoint* weak = settings.IsTargetWeakPoint ? world.Find<WeakPoint>(target) : nullptr;
        return weak && weak->WeakPointEntity ? weak->WeakPointEntity : target;
    }
};

void RegisterAiming(SystemList& systems) {
    systems.Add<AttachAimingSystem>();
    ConverterNames("WayfarWorld.CombatSystem.AbilitySystemExtension.Components", "Game.Scripts")
        .Add<Sets<AttachAimingComponent, ITimelineActionComponentConverter>>("AttachAimingComponent+_");
}

} // namespace Foundation
