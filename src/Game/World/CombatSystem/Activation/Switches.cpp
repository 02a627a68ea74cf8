// Effects that disable AI or walking animation of their target, or show its range.
// Also the sector filter of round effects.

#include "Engine/Scene/Object.h"
#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/World/CombatSystem/Activation/Systems.h"
#include "Game/World/View/MovementViews.h"

namespace Game {

namespace {

// Turns marks on effects into changes of their targets. The systems look for the empty mark
// structs, take the target from AffectedTargetComponent, then switch components through command
// buffers or send an event to the target's view. A range goes from the state's CastRangeComponent
// through SetGeneratorRangeEvent to CastRangeListener, which scales a circle. Disabling AI takes a
// pair of systems: one records the target on the effect, the other undoes the change with that
// record. The sector filter stands apart and only removes trigger events.
struct TemporaryDisableAggro {}; // disables the target's AI for the duration of the effect
// The target keeps InActiveAgent when this effect ends; here only an effect with RemoveInActiveTag
// takes it off.
struct AddInActiveTag {};
struct RemoveInActiveTag {};
struct SetGeneratorRangeByAbilityCastRange {};
struct DisableGeneratorRange {};

struct SetGeneratorRangeEvent {
    // A radius, which the listener doubles. 0 shrinks the circle to nothing.
    float RangeValue = 0;
};
// Circle in a unit's view that shows a range. Its unscaled diameter is 1.
class CastRangeListener final : public Component, public IViewMonoListener {
public:
    REFLECT(CastRangeListener)
    void RegisterEvent(ListenerCollector& listeners) override {
        listeners.Subscribe<SetGeneratorRangeEvent>([circle = Ref(this)](const SetGeneratorRangeEvent& event) {
            // The circle is 1 wide at scale 1, so the scale equals the diameter: range 5 gives 10.
            const float size = 2 * event.RangeValue;
            if (circle) circle->Owner().SetLocalScale({size, size, size});
        });
    }
};

struct DisableAggroSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<TemporaryDisableAggro, Duration>>([&](Entity effect, const AffectedTargetComponent& target) {
            commands.Switch<EnemyAggroComponent>(target.Value, false);
            // The record lets EnableAggroSystem find the target once the effect's ordinary
            // components are gone.
            world.Add(effect, TargetOf<TemporaryDisableAggro>{target.Value});
        });
    }
};
// An effect without Duration counts as ended. Overlapping effects aren't counted: when one ends,
// AI is switched on, and DisableAggroSystem switches it off again while another still has its
// Duration.
struct EnableAggroSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<With<TemporaryDisableAggro>, Without<Duration>>(
            [&](const AffectedTargetComponent& target) { commands.Switch<EnemyAggroComponent>(target.Value, true); });
        // Asks for the record alone, so it also finds effects that have lost their mark. Removing
        // the record stops the repetition.
        ForEach<Without<Duration>>([&](Entity effect, const TargetOf<TemporaryDisableAggro>& target) {
            commands.Switch<EnemyAggroComponent>(target.Value, true);
            commands.Remove<TargetOf<TemporaryDisableAggro>>(effect);
        });
    }
};

struct InActiveTagSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<AddInActiveTag>>(
            [&](const AffectedTargetComponent& target) { commands.Add(target.Value, InActiveAgent{}); });
        // Queued after the additions, so the removal wins when a target gets both in one update.
        ForEach<With<RemoveInActiveTag>>(
            [&](const AffectedTargetComponent& target) { commands.Remove<InActiveAgent>(target.Value); });
    }
};

struct SetGeneratorRangeByAbilityCastRangeSystems final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach<With<SetGeneratorRangeByAbilityCastRange>>(
            [&](const AffectedTargetComponent& target, const ActivatedStateEntityOwner& state) {
                // Without a range on the state no event is sent, and the circle keeps its size.
                if (const CastRangeComponent* range = world.Find<CastRangeComponent>(state.Value))
                    Show(target.Value, range->MaxValue);
            });
        ForEach<With<DisableGeneratorRange>>([&](const AffectedTargetComponent& target) { Show(target.Value, 0); });
    }

private:
    void Show(Entity unit, float range) {
        EventViewExtension::TryEnqueueViewEvent(world, unit, SetGeneratorRangeEvent{range});
    }
};

// Runs before all readers of the trigger events.
struct SphereAngleFilterSystem final : System {
    static constexpr auto Order = In<GameAbilityFixedUpdateSystemGroup>.First();

    void OnUpdate() override {
        ForEach<With<OnStatefulTriggerTag>>([&](Entity effect, const EntityColliderData& shape,
                                                Buffer<StatefulTriggerEvent>& events) {
            // 0 or a full circle: no sector
            if (shape.ShapeType != PhysicsCollider::Shape::Sphere || !(shape.XZAngle > 0) || shape.XZAngle >= 2 * Pi)
                return;
            const Matrix4 place = ComputeWorldMatrix(world, effect);
            const Vector3 apex = place.T + shape.Center, forward = Normalize(place.Z);
            // Cosine of half the sector: about 0.71 for 90 degrees. A body 30 degrees off the axis
            // has 0.87 and stays; one at 60 degrees has 0.5, and its event is removed.
            const float least = std::cos(shape.XZAngle / 2);
            events.RemoveIf([&](const StatefulTriggerEvent& event) {
                const Entity other = event.GetOtherEntity(effect);
                if (!world.Has<LocalTransform>(other)) return false;
                const Vector3 way = ComputeWorldPosition(world, other) - apex;
                // A body exactly at the apex has no direction and stays. The comparison is in
                // three dimensions, so the sector is a cone around the forward axis.
                return LengthSquared(way) > 0 && Dot(Normalize(way), forward) < least;
            });
        });
    }
};

} // namespace

void RegisterSwitches(SystemList& systems) {
    RegisterComponents<CastRangeListener>();
    systems.Add<DisableAggroSystem, EnableAggroSystem, InActiveTagSystem, SetGeneratorRangeByAbilityCastRangeSystems,
                SphereAngleFilterSystem>();
    CombatWords()
        .Add<MarkWord<AddInActiveTag>>("AddInActiveTag")
        .Add<MarkWord<DisableGeneratorRange>>("DisableGeneratorRange")
        .Add<MarkWord<RemoveInActiveTag>>("RemoveInActiveTag")
        .Add<MarkWord<SetGeneratorRangeByAbilityCastRange>>("SetGeneratorRangeByAbilityCastRange+_")
        .Add<MarkWord<TemporaryDisableAggro>>("TemporaryDisableAggro+_");
}

} // namespace Game
