// Stepwise rotation of a movement direction, and spinning entities.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"

namespace Foundation {

namespace {
// Alternates between moving for RotateInterval and standing for IdleInterval, with a turn after
// each such cycle. The two timers hold the time left in the current cycle.
struct RotateMovementDirection {
    using Kind = Enableable;
    float IdleInterval = 0, RotateInterval = 0.1f, RotateSpeed = 0; // seconds, seconds, radians per step
    int RotateCount = -1;                                           // remaining steps; negative: endless
    int RotateDirection = 0;                                        // 0: not drawn yet
    float RotateTimer = 0, IdleTimer = 0;
};
struct Spinnable {
    float SpinRate = 1, SpinModificator = 0.1f, MaxSpinRate = 1; // degrees per step; its change per second; its maximum
    int InvertSpin = 1, ClockWise = 1;
};
} // namespace

struct RotateMovementDirectionSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([delta = Time().Delta](RotateMovementDirection& turn, Switch<RotateMovementDirection> turning,
                                       const WorldTransform& place, MovementDirection& direction) {
            // Drawn once and then kept, so all steps of an entity turn to the same side.
            if (turn.RotateDirection == 0) turn.RotateDirection = GlobalRandom::NextBool() ? 1 : -1;
            // The idle timer starts to count when this one has run out. With a RotateInterval of
            // 0.5 and an IdleInterval of 1, the entity moves for 0.5 seconds, stands for about 1
            // second and then sets off in a new direction.
            if ((turn.RotateTimer -= delta) > 0) return;
            // With an IdleInterval of 0 this is false at once, and the entity turns without
            // stopping.
            if ((turn.IdleTimer -= delta) > 0) {
                direction.Value = {};
                return;
            }
            turn.RotateTimer = turn.RotateInterval;
            turn.IdleTimer = turn.IdleInterval;
            float degrees = turn.RotateSpeed * static_cast<float>(turn.RotateDirection) * RadToDeg;
            // The angle is applied to the entity's present rotation, not to its last direction, so
            // steps add up as far as the rotation follows the movement.
            direction.Value =
                place.Value.Rotation() * Quaternion::AngleAxis(degrees, Vector3::Up()) * Vector3::Forward();
            // Decrements before the test: a count of 3 switches off after the third step. A start
            // at 0 or -1 goes further below zero and so doesn't end the turning.
            if (--turn.RotateCount == 0) turning.Off();
        });
    }
};

struct SpinSystem final : System {
    // SpinRate is an angle per step and isn't scaled by delta below, so the step rate of this
    // group determines how fast entities spin.
    static constexpr auto Order = In<GameAbilityFixedUpdateSystemGroup>;

    void OnUpdate() override {
        ForEach([delta = Time().Delta](Spinnable& spin, LocalTransform& own) {
            spin.SpinRate += delta * spin.SpinModificator * spin.InvertSpin;
            if (std::abs(spin.SpinRate) > spin.MaxSpinRate) {
                // Reflects the overshoot at the limit: with a maximum of 1, a rate of 1.02 becomes
                // 0.98. The formula needs the sign of the limit just crossed, so InvertSpin may be
                // flipped only afterwards.
                spin.SpinRate = 2 * spin.MaxSpinRate * spin.InvertSpin - spin.SpinRate;
                spin.InvertSpin = -spin.InvertSpin;
            }
            // The rate swings between plus and minus the maximum, but its absolute value is used:
            // the spin slows to 0 and speeds up again without changing its side, which ClockWise
            // sets.
            own.Rotation =
                own.Rotation * Quaternion::AngleAxis(std::abs(spin.SpinRate) * spin.ClockWise, Vector3::Up());
        });
    }
};

namespace {
// Cast to int for RotateMovementDirection, so the values are fixed: the signs multiply the angle,
// and 0 makes the system draw a side.
enum class RotateDirection { CounterClockwise = -1, Random = 0, Clockwise = 1 };
REFLECT_ENUM(RotateDirection, CounterClockwise, Random, Clockwise)

struct RotateConverter : IAbilityActionComponentConverter {
    float IdleInterval = 0, RotateIntervalSecond = 0.1f, RotateAngleDegree = 1;
    int RotateCount = -1;
    Foundation::RotateDirection RotateDirection = Foundation::RotateDirection::Random;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // Both timers start full, so the first turn comes after one whole move and idle phase, not
        // in the first update.
        commands.Add(entity, RotateMovementDirection{IdleInterval, RotateIntervalSecond, RotateAngleDegree * DegToRad,
                                                     RotateCount, static_cast<int>(RotateDirection),
                                                     RotateIntervalSecond, IdleInterval});
    }
    REFLECT(RotateConverter, IdleInterval, RotateIntervalSecond, RotateAngleDegree, RotateCount, RotateDirection)
};
struct SpinConverter : IAbilityActionComponentConverter {
    float SpinRate = 1, SpinModificator = 0.1f, MaxSpinRate = 1;
    bool IsClockWise = true;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // InvertSpin starts at 1, so a positive SpinModificator first raises the rate.
        commands.Add(entity, Spinnable{SpinRate, SpinModificator, MaxSpinRate, 1, IsClockWise ? 1 : -1});
    }
    REFLECT(SpinConverter, SpinRate, SpinModificator, MaxSpinRate, IsClockWise)
};
} // namespace

// Called from RegisterMovers, which declares it itself.
void RegisterTurns(SystemList& systems) {
    systems.Add<RotateMovementDirectionSystem, SpinSystem>();
    ConverterNames("REDIzar.Systems.VisualEffectSystems.Components", "REDIzar")
        .Add<RotateConverter>("RotateMovementDirection+_")
        .Add<SpinConverter>("Spinnable+_");
}

} // namespace Foundation
