// Rotation: fixed, towards a position, or continuous.

#include "Engine/Scene/Scene.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Game/World/CombatSystem/Movers/Movers.h"
#include "Game/World/CombatSystem/Movers/Systems.h"

namespace Game {

// The declaration is enough here: the type is only named in an Order below.
struct TransferAimingToTargetSystem;

namespace {

struct RotateToTargetPosition {
    bool OverrideYawOffset = false;
    float YawOffsetDegrees = 0; // without OverrideYawOffset: -90, so the entity's right side points to the target
    REFLECT(RotateToTargetPosition, OverrideYawOffset, YawOffsetDegrees)
};
struct ProjectileSlowRotation {
    float DegreesPerSecond = 20;
    Vector3 Axis{0, 1, 0}; // local axis
    REFLECT(ProjectileSlowRotation, DegreesPerSecond, Axis)
};

struct RotateToTargetPositionSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.After<TransferAimingToTargetSystem>();

    void OnUpdate() override {
        ForEach([&](const TargetPosition& target, const RotateToTargetPosition& turn, LocalTransform& own,
                    const WorldTransform* place, const Parent* parent) {
            // The target is a world position, so the world position of the entity is preferred.
            // The local one serves only while there is no WorldTransform.
            Vector3 way = target.Value - (place ? place->Position() : own.Position);
            // Flattened, so the entity turns about the vertical axis and doesn't tilt towards a
            // higher or lower target.
            way.y = 0;
            const float distance = LengthSquared(way);
            // This is the squared length. A target straight above, below or at the entity gives no
            // direction, and a position that isn't finite would spoil the rotation; both keep the
            // old one.
            if (!std::isfinite(distance) || distance <= std::numeric_limits<float>::epsilon()) return;
            const float offset = turn.OverrideYawOffset ? turn.YawOffsetDegrees : -90;
            // The right factor acts first: look at the target, then turn by the offset about the
            // world's up axis.
            own.Rotation = Quaternion::AngleAxis(offset, Vector3::Up()) * Quaternion::LookRotation(way);
            // The rotation so far is in world space, but LocalTransform is relative to the parent.
            // With the parent at 90 degrees and 30 wanted, the child gets -60.
            if (const WorldTransform* above = parent ? world.Find<WorldTransform>(parent->Value) : nullptr)
                own.Rotation = Inverse(above->Value.Rotation()) * own.Rotation;
        });
    }
};

struct ProjectileSlowRotationSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([delta = Time().Delta](const ProjectileSlowRotation& turn, LocalTransform& own) {
            // A zero axis can't be normalized.
            if (LengthSquared(turn.Axis) <= std::numeric_limits<float>::epsilon()) return;
            // Multiplied on the right, so the axis turns along with the entity. Each step adds to
            // the current rotation: 20 degrees per second over 0.05 s is 1 degree.
            own.Rotation = own.Rotation * Quaternion::AngleAxis(turn.DegreesPerSecond * delta, Normalize(turn.Axis));
        });
    }
};

struct SpinRotationSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach([delta = Time().Delta](SpinRotation& spin, LocalTransform& own) {
            // The speed is in degrees, the angle in radians: 120 degrees per second over 0.05 s
            // adds 6 degrees, about 0.105.
            spin.CurrentAngle += spin.DegreesPerSecond * delta * DegToRad;
            // Built from the angle alone, so any tilt or rotation set elsewhere is overwritten.
            // Angle 0 looks along +z, a quarter turn along +x.
            own.Rotation = Quaternion::LookRotation({std::sin(spin.CurrentAngle), 0, std::cos(spin.CurrentAngle)});
        });
    }
};

// Continuous rotation of a scene object without an entity.
class SpinRotationMono final : public Component {
public:
    float DegreesPerSecond = 0;
    bool IsActive = true;
    REFLECT(SpinRotationMono, DegreesPerSecond, IsActive)

    void Update() override {
        // Multiplied on the left, so it turns about the world's up axis even if the object is
        // tilted, and keeps that tilt.
        if (IsActive && DegreesPerSecond != 0)
            Owner().SetRotation(Quaternion::AngleAxis(DegreesPerSecond * Scene::Delta(), Vector3::Up()) *
                                Owner().Rotation());
    }
};

} // namespace

struct ForceRotationSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>.Before<SendMoversSystem>();

    // Sets the same angles again at each update, so a rotation written by an earlier system
    // doesn't last. Entities with AttachPositionToAffectedTarget are left out.
    void OnUpdate() override {
        ForEach<Without<AttachPositionToAffectedTarget>>([](const ForceRotation& turn, LocalTransform& own) {
            own.Rotation = Quaternion::Euler(turn.TargetEulerAngles);
        });
    }
};

void RegisterRotations(SystemList& systems) {
    // SpinRotationMono belongs to scene objects and has its own Update, so it is registered as a
    // component and needs neither a system nor a word.
    RegisterComponents<SpinRotationMono>();
    systems.Add<ForceRotationSystem, ProjectileSlowRotationSystem, RotateToTargetPositionSystem, SpinRotationSystem>();
    CombatWords()
        .Add<ActionWord<ForceRotation>>("ForceRotation+_")
        .Add<ActionWord<ProjectileSlowRotation>>("ProjectileSlowRotation+_")
        .Add<ActionWord<RotateToTargetPosition>>("RotateToTargetPosition")
        .Add<ActionWord<SpinRotation>>("SpinRotation+_");
}

} // namespace Game
