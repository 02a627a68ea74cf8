// Orbits (circle, ellipse) around the target's initial position.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/World/CombatSystem/Movers/Systems.h"

namespace Game {

namespace {

// An ellipse; a circle has two equal radii.
struct MoveEllipse {
    float Speed = 0; // metres per second along the curve
    float RadiusA = 0, RadiusB = 0;
    float Angle = 0; // radians; 0 is the +x axis, a quarter turn the +z axis
    // Seconds. With 0 the orbit is removed at the first update, before it has moved the entity.
    float TotalTime = 0;
    bool Clockwise = false, IsRandomStartAngle = false, IsInitialized = false;
    float CurrentTime = 0;
    // Read once at the start, so the orbit doesn't follow a target that walks away.
    Vector3 CenterPosition;
    REFLECT(MoveEllipse, Speed, RadiusA, RadiusB, Angle, TotalTime, Clockwise, IsRandomStartAngle, IsInitialized,
            CurrentTime, CenterPosition)
};

struct MoveEllipseSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach([&, delta = Time().Delta](Entity who, MoveEllipse& orbit, LocalTransform& own,
                                          const AffectedTargetComponent& target, const CasterComponent& caster) {
            // Tested before the step, so the entity keeps its last place on the curve for one more
            // update. The removal is queued, not done at once.
            if (orbit.CurrentTime >= orbit.TotalTime) return commands.Remove<MoveEllipse>(who);
            if (!orbit.IsInitialized) {
                const WorldTransform* middle = world.Find<WorldTransform>(target.Value);
                // The target exists but has no world position yet: wait. CurrentTime stands still
                // meanwhile, so the orbit isn't shortened.
                if (!middle && world.Exists(target.Value)) return;
                orbit.IsInitialized = true;
                orbit.CenterPosition = middle ? middle->Position() : own.Position; // the target is dead already
                if (orbit.IsRandomStartAngle) orbit.Angle = GlobalRandom::NextFloat(0, 2 * Pi);
                // Stored on the caster, not on the orbiting entity. CopyCacheCenterPosition reads
                // it from its own target, so it finds this centre only when that target is this
                // caster.
                commands.Add(caster.Value, CacheCenterPosition{orbit.CenterPosition});
            }
            // Constant speed along the ellipse.
            const float bend =
                Length(Vector2{orbit.RadiusA * std::sin(orbit.Angle), orbit.RadiusB * std::cos(orbit.Angle)});
            // With both radii 0 there is no curve to follow and the division would fail. The angle
            // then stays, but the time below still runs, so the orbit ends as usual. Clockwise
            // turns from +x towards -z.
            if (bend > 0) orbit.Angle += orbit.Speed / bend * delta * (orbit.Clockwise ? -1 : 1);
            orbit.CurrentTime += delta;
            // Set from the centre, not added to the old position, so errors don't build up and the
            // height is that of the centre.
            own.Position = orbit.CenterPosition +
                           Vector3{orbit.RadiusA * std::cos(orbit.Angle), 0, orbit.RadiusB * std::sin(orbit.Angle)};
        });
    }
};

struct CopyCacheCenterPosition {}; // moves the entity to the centre of its target's last orbit

struct CopyCacheCenterPositionSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        // The Changed filter makes this a placement and not a pursuit: a centre cached later
        // doesn't by itself move the entity again.
        ForEach<Changed<CopyCacheCenterPosition>>(
            [&](const CopyCacheCenterPosition&, const AffectedTargetComponent& target, LocalTransform& own) {
                // Without a cached centre the entity stays where it is.
                if (const auto* center = world.Find<CacheCenterPosition>(target.Value)) own.Position = center->Value;
            });
    }
};

// Shared settings of the two authoring types, which differ only in their radii.
struct OrbitConverter : IAbilityActionComponentConverter {
    float Speed = 0, TotalTime = 0, StartAngle = 0; // StartAngle in degrees
    bool Clockwise = false, IsRandomStartAngle = false;

protected:
    // Turns degrees into radians here, since MoveEllipse calculates in radians throughout. Centre
    // and elapsed time keep their defaults, and MoveEllipseSystem fills them in at its first
    // update.
    void Add(CommandBuffer& commands, Entity entity, float radiusA, float radiusB) const {
        commands.Add(entity, MoveEllipse{.Speed = Speed,
                                         .RadiusA = radiusA,
                                         .RadiusB = radiusB,
                                         .Angle = StartAngle * DegToRad,
                                         .TotalTime = TotalTime,
                                         .Clockwise = Clockwise,
                                         .IsRandomStartAngle = IsRandomStartAngle});
    }
};
struct MoveCircleAuthoring : OrbitConverter {
    float Radius = 0;
    // Equal radii make the metres per radian constant: Radius 3 at Speed 6 turns by a steady 2
    // radians per second.
    void Convert(CommandBuffer& commands, Entity entity) const override { Add(commands, entity, Radius, Radius); }
    REFLECT(MoveCircleAuthoring, Speed, Radius, TotalTime, Clockwise, IsRandomStartAngle, StartAngle)
};
struct MoveEllipseAuthoring : OrbitConverter {
    float RadiusA = 0, RadiusB = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override { Add(commands, entity, RadiusA, RadiusB); }
    REFLECT(MoveEllipseAuthoring, Speed, RadiusA, RadiusB, TotalTime, Clockwise, IsRandomStartAngle, StartAngle)
};

} // namespace

// MoveEllipse gets no word of its own: ability data reaches it through the two authoring types,
// which convert the start angle.
void RegisterOrbits(SystemList& systems) {
    systems.Add<CopyCacheCenterPositionSystem, MoveEllipseSystem>();
    CombatWords()
        .Add<MarkWord<CopyCacheCenterPosition>>("CopyCacheCenterPosition")
        .Add<MoveCircleAuthoring>("MoveCircleAuthoring")
        .Add<MoveEllipseAuthoring>("MoveEllipseAuthoring");
}

} // namespace Game
