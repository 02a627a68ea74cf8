// Leap of a caster to its target: the entity moves along the ground, its figure along a parabola.

#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Game/World/CombatSystem/Movers/Systems.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

struct MoveParabolCasterToAffectedTarget {
    float Height = 3, TravelDuration = 0.7f;
    bool IsOverrideSpeed = true; // only if TravelDuration is 0: speed instead of the caster's own
    float OverrideSpeed = 12;
    Name LandingSlotName;                // decoration slot of the caster that lands on the target
    float LandingDistanceFromTarget = 0; // distance to the target at landing
    REFLECT(MoveParabolCasterToAffectedTarget, Height, TravelDuration, IsOverrideSpeed, OverrideSpeed, LandingSlotName,
            LandingDistanceFromTarget)

    bool IsInitialized = false;
    // S is the share of the way, from 0 at the start to 1 at landing.
    float TimeElapsed = 0, S = 0;
    Vector3 Start, End, LandingSlotWorldOffset;

    // The end takes the height of the start, so the entity itself stays level: from (0, 0, 0) to a
    // goal at (4, 2, 6) it ends at (4, 0, 6). Only the figure rises.
    void InitPosition(Vector3 start, Vector3 end) {
        Start = start;
        End = {end.x, start.y, end.z};
        IsInitialized = true;
        TimeElapsed = S = 0;
    }
    // Zero at both ends and Height in the middle. With Height 3, S = 0.25 gives side -0.5 and a
    // height of 2.25.
    float CalculateParabolicHeight() const {
        const float side = 2 * S - 1;
        return Height * (1 - side * side);
    }
};
struct PlaceAtMoveParabolLandingPosition {}; // on an effect of the same caster

// Clean-up component: the caster in the air, and the initial offset of its figure.
// It outlives the effect until the offset is restored.
struct LeapCleanup {
    using Kind = Cleanup;
    Entity Caster;
    Vector2 VisualOffset;
};

// Handles leaps that end before landing. The first loop drops a leap whose effect has lost its
// caster; the second finds records left without a leap, puts the figure back and releases the
// record.
struct CleanupMoveParabolCasterToAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        ForEach<With<MoveParabolCasterToAffectedTarget>, Without<CasterComponent>>(
            [&](Entity effect) { world.Remove<MoveParabolCasterToAffectedTarget>(effect); });
        ForEach<Without<MoveParabolCasterToAffectedTarget>>([&](Entity effect, const LeapCleanup& leap) {
            // The figure may be gone along with the caster. The record is removed even then, or
            // IsLeaping would go on reporting this caster as in the air.
            if (auto* figure = FindView<VisualController>(world, leap.Caster))
                figure->MoveVisualOffset(leap.VisualOffset.y, leap.VisualOffset.x);
            world.Remove<LeapCleanup>(effect);
        });
    }
};

struct MoveParabolCasterToAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>.Before<CountdownTimeSystem>();

    void OnUpdate() override {
        ForEach([&](Entity effect, MoveParabolCasterToAffectedTarget& leap, const CasterComponent& by,
                    const AffectedTargetComponent& target) {
            const Entity caster = by.Value;
            // The LeapCleanup stays behind on purpose: without the leap beside it, the clean-up
            // system picks it up.
            if (!world.Has<LocalTransform>(caster)) return world.Remove<MoveParabolCasterToAffectedTarget>(effect);
            VisualController* figure = FindView<VisualController>(world, caster);
            if (!leap.IsInitialized) {
                Begin(leap, effect, caster, target.Value);
                // The offset is looked up before this effect gets its own record, so the search
                // meets only other leaps.
                world.Add(effect, LeapCleanup{caster, OffsetOnGround(caster, figure)});
            }
            // Repeated during the flight, so effects that get the mark later are placed too.
            // Without a landing distance the sum is the goal on the ground: goal x 10 and slot
            // offset 1.5 give End 8.5, and 8.5 + 1.5 is 10 again.
            PlaceMarkedEffectsAtLandingPosition(caster, leap.End + leap.LandingSlotWorldOffset);

            leap.TimeElapsed += Time().Delta;
            const float pace = leap.IsOverrideSpeed ? leap.OverrideSpeed : GetMovementSpeed(caster);
            // With a duration of 0.7, 0.35 s is half the way. Without one, the pace sets the share
            // per second and not metres: 12 gives 1.2, about 0.83 s for a leap of any length. The
            // lower limit of 0.01 keeps a caster with zero or negative speed from hanging in the
            // air forever.
            leap.S = ShareOf(leap.TravelDuration > std::numeric_limits<float>::epsilon()
                                 ? leap.TimeElapsed / leap.TravelDuration
                                 : leap.TimeElapsed * std::max(pace, 0.01f) / 10);
            world.Edit<LocalTransform>(caster).Position = Lerp(leap.Start, leap.End, leap.S);
            // The height is added to the stored offset, not to the current one, which already
            // contains the height of the last update.
            const Vector2 before = world.Get<LeapCleanup>(effect).VisualOffset;
            if (figure) figure->MoveVisualOffset(before.y + leap.CalculateParabolicHeight(), before.x);
            // At S = 1 the height is 0, so the line above has already put the figure back. That is
            // why the record can be removed below without restoring anything.
            if (leap.S < 1) return;
            // Runs after the final position is set, so the landing triggers find the caster at
            // End.
            CompleteTriggersOf<TriggerWhenParabolaLand>(world, world, caster);
            world.Remove<LeapCleanup>(effect);
            world.Remove<MoveParabolCasterToAffectedTarget>(effect);
        });
    }

private:
    // A second leap in the air keeps the offset from before the first one.
    Vector2 OffsetOnGround(Entity caster, const VisualController* figure) {
        Vector2 offset = figure ? figure->VisualOffset() : Vector2();
        ForEach([&](const LeapCleanup& leap) {
            // With a ground offset of 0.5 and an arc height of 2, the figure reads 2.5; taking
            // that as the ground would leave it floating after the second landing.
            if (leap.Caster == caster) offset = leap.VisualOffset;
        });
        return offset;
    }

    // Picks the goal in this order: the first usable entry in the effect's target list, the
    // affected target, the effect's own position, the caster's position. The last one makes a leap
    // on the spot.
    void Begin(MoveParabolCasterToAffectedTarget& leap, Entity effect, Entity caster, Entity target) {
        auto canBeReached = [&](Entity who) { return who != caster && world.Has<LocalTransform>(who); };
        Entity onto;
        if (const auto* targets = world.Find<TargetableElement>(effect)) {
            auto first = std::ranges::find_if(*targets, canBeReached, &TargetableElement::Value);
            if (first != targets->end()) onto = first->Value;
        }
        if (!onto && canBeReached(target)) onto = target;

        const Vector3 from = world.Get<LocalTransform>(caster).Position;
        const LocalTransform* own = world.Find<LocalTransform>(effect);
        const Vector3 goal = onto ? world.Get<LocalTransform>(onto).Position : own ? own->Position : from;
        leap.LandingSlotWorldOffset = GetLandingSlotWorldOffset(caster, leap.LandingSlotName, from);
        const float distance = leap.LandingDistanceFromTarget;
        // A distance counts only with a target entity. If it is zero, negative or not finite, the
        // slot is brought onto the goal instead.
        const bool keepsAway = onto && std::isfinite(distance) && distance > 0;
        leap.InitPosition(from, keepsAway ? CalculateLandingPosition(from, goal, distance)
                                          : goal - leap.LandingSlotWorldOffset);
    }

    // Measured on the ground, from the target back towards the caster. From x 0 to a target at x
    // 10 with distance 2 it lands at 8; a caster starting at 9 moves back to 8 as well.
    static Vector3 CalculateLandingPosition(Vector3 from, Vector3 target, float distance) {
        return target + Normalize(Vector3{from.x - target.x, 0, from.z - target.z}) * distance;
    }

    // Horizontal offset from the caster to the slot, taken once at take-off. It is zero if the
    // name is empty or the slot or its linked entity can't be found; the caster's own origin then
    // lands on the goal.
    Vector3 GetLandingSlotWorldOffset(Entity caster, Name name, Vector3 from) const {
        const auto* slots = name.Empty() ? nullptr : world.Find<DecorationSlot>(caster);
        if (!slots) return {};
        auto slot = std::ranges::find(*slots, name, &DecorationSlot::DecorationSlotName);
        if (slot == slots->end() || !world.Exists(slot->LinkedEntity)) return {};
        const Vector3 offset = ComputeWorldPosition(world, slot->LinkedEntity) - from;
        return {offset.x, 0, offset.z};
    }

    float GetMovementSpeed(Entity caster) const {
        const StatHashMap* stats = world.Find<StatHashMap>(caster);
        const StatDataElement* speed = stats ? stats->Find(StatName::MovementSpeed) : nullptr;
        return speed ? speed->CurrentValue() : 1;
    }

    void PlaceMarkedEffectsAtLandingPosition(Entity caster, Vector3 place) {
        ForEach<With<PlaceAtMoveParabolLandingPosition>>(
            [&](Entity effect, const CasterComponent& by, LocalTransform& own) {
                if (by.Value != caster) return;
                own.Position = place;
                // Without the mark the effect is placed once and is free to move afterwards.
                world.Remove<PlaceAtMoveParabolLandingPosition>(effect);
            });
    }
};

} // namespace

// Searches the clean-up records, since they name the caster and also cover a leap that was cut
// short but whose figure isn't restored yet. Knockback relies on this to stay off such a unit.
bool IsLeaping(World& world, Entity unit) {
    bool isLeaping = false;
    world.ForEach([&](const LeapCleanup& leap) { isLeaping |= leap.Caster == unit; });
    return isLeaping;
}

void RegisterLeap(SystemList& systems) {
    systems.Add<CleanupMoveParabolCasterToAffectedTargetSystem, MoveParabolCasterToAffectedTargetSystem>();
    CombatWords()
        .Add<ActionWord<MoveParabolCasterToAffectedTarget>>("MoveParabolCasterToAffectedTarget+_")
        .Add<MarkWord<PlaceAtMoveParabolLandingPosition>>("PlaceAtMoveParabolLandingPosition+_");
}

} // namespace Game
