// Lobbed projectiles: a parabola to a fixed position.

#include "Game/World/CombatSystem/Movers/Systems.h"

namespace Game {

namespace {

struct MoveParabolaToTarget {
    float Height = 0; // at the middle of the way
    bool IsResetRotateOnLand = false, IsOverrideSpeed = false;
    float OverrideSpeed = 1;
    // Running state from here on, left out of REFLECT below.
    bool IsInitialized = false;
    float TimeElapsed = 0, S = 0; // seconds; share of the way
    Vector3 Start, End;
    REFLECT(MoveParabolaToTarget, Height, IsResetRotateOnLand, IsOverrideSpeed, OverrideSpeed)

    void InitPosition(Vector3 start, Vector3 end) {
        // The path keeps this end for the whole flight, while arrival is measured against
        // TargetPosition. The two must stay equal for the projectile to land.
        Start = start;
        End = end;
        IsInitialized = true;
        TimeElapsed = S = 0;
    }
    // The camera looks down, so the arc also bends away from it (+z) to look high.
    Vector3 CalculateParabolicPoint() const {
        // The bend is 0 at both ends and largest in the middle. With Height 4, S = 0.25 adds 3
        // along +z and S = 0.5 adds the full 4.
        const float side = 2 * S - 1;
        return Lerp(Start, End, S) + Vector3::Forward() * (Height * (1 - side * side));
    }
};

struct MoveParabolaToTargetHeightBaseOnStat {
    Name StatName;
    float BaseHeight = 0;
    Foundation::ModifierOperatorType ModifierOperatorType = Foundation::ModifierOperatorType::Multiply;
    REFLECT(MoveParabolaToTargetHeightBaseOnStat, StatName, BaseHeight, ModifierOperatorType)
};

struct MoveParabolaToTargetHeightBaseOnStatSystem final : System {
    // After the stats have been passed on, so the height uses them, and before the mover, so the
    // first point of the arc already has it.
    static constexpr auto Order =
        In<AbilityVisualEffectGroup>.After<PassStatFromCasterSystem, PassStatFromAffectedTargetSystem>().Before<MoveParabolaToTargetSystem>();

    void OnUpdate() override {
        ForEach([&](Entity flyer, const MoveParabolaToTargetHeightBaseOnStat& height, const StatHashMap& stats,
                    MoveParabolaToTarget& arc) {
            arc.Height = CombineWithStat(height.BaseHeight, height.ModifierOperatorType, &stats, height.StatName);
            // Removed after one use: later changes of the stat don't reshape an arc in flight.
            world.Remove<MoveParabolaToTargetHeightBaseOnStat>(flyer);
        });
    }
};

// Inherits the stat settings, so ability data gives them and the flight settings side by side
// under one word.
struct ParabolaHeightConverter : IAbilityActionComponentConverter, MoveParabolaToTargetHeightBaseOnStat {
    bool IsResetRotateOnLand = false, IsOverrideSpeed = false;
    float OverrideSpeed = 1;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // The values are matched by position, so their order must be that of the first fields of
        // MoveParabolaToTarget. BaseHeight is the height until the stat system replaces it. The
        // second component is a copy of just the base part of this converter.
        commands.Add(entity, MoveParabolaToTarget{BaseHeight, IsResetRotateOnLand, IsOverrideSpeed, OverrideSpeed},
                     MoveParabolaToTargetHeightBaseOnStat(*this));
    }
    REFLECT_DERIVED(ParabolaHeightConverter, MoveParabolaToTargetHeightBaseOnStat, IsResetRotateOnLand, IsOverrideSpeed,
                    OverrideSpeed)
};

} // namespace

// Stands outside the unnamed namespace because the Order above names it before this definition.
struct MoveParabolaToTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach([&](Entity flyer, MoveParabolaToTarget& arc, LocalTransform& own, const TargetPosition& target,
                    const StatHashMap& stats) {
            // Closer than 0.1 m counts as landed. The test comes before the step, so landing
            // follows one update after the point that reached the target, and a projectile that
            // starts on its target lands without flying.
            if (DistanceSquared(own.Position, target.Value) < 0.01f) {
                CompleteTriggersOf<TriggerWhenParabolaLand>(world, commands, flyer);
                if (arc.IsResetRotateOnLand) own.Rotation = {};
                commands.Remove<MoveParabolaToTarget>(flyer);
                return;
            }
            if (!arc.IsInitialized) arc.InitPosition(own.Position, target.Value);
            const float pace = arc.IsOverrideSpeed ? arc.OverrideSpeed : stats.Current(StatName::MovementSpeed);
            arc.TimeElapsed += Time().Delta;
            // The pace is a share of the way, not metres: 5 gives 0.5 per second and so 2 s for
            // near and far targets alike. It applies to the whole elapsed time, so a changed speed
            // also shifts the way already covered.
            arc.S = ShareOf(pace / 10 * arc.TimeElapsed);
            const Vector3 next = arc.CalculateParabolicPoint(), step = next - own.Position;
            own.Position = next;
            // Faces along the step just made, bend included. A zero step has no direction, so the
            // old rotation stays.
            if (step != Vector3()) own.Rotation = Quaternion::LookRotation(step);
        });
    }
};

void RegisterParabolaMover(SystemList& systems) {
    systems.Add<MoveParabolaToTargetHeightBaseOnStatSystem, MoveParabolaToTargetSystem>();
    CombatWords()
        .Add<ActionWord<MoveParabolaToTarget>>("MoveParabolaToTargetAuthoring")
        .Add<ParabolaHeightConverter>("MoveParabolaToTargetHeightBaseOnStatAuthoring")
        .Add<ConditionWord<TriggerWhenParabolaLand>>("TriggerWhenParabolaLand+_");
}

} // namespace Game
