// Thorn wall: a trail of round nodes behind the effect's target, which blocks the hero until the effect ends.

#include "Engine/Navigation/Agents.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Play/Bosses/Systems.h"

namespace Game {

namespace {

// The reflected fields are settings of the ability; those below them are the running state of one
// wall.
struct BloomQueenThornWall {
    // The radius sets the size of a node, the distance the target must cover before the next one,
    // and the scale of the bush.
    float NodeRadius = 0, PeriodToSpawnNode = 0;
    REFLECT(BloomQueenThornWall, NodeRadius, PeriodToSpawnNode)

    float CurrentPeriodTime = 0;
    bool IsInitialized = false;
    int CurrentNodeCount = 0;
};
// Place of the target when the wall began. It stays fixed while the target moves on, and all nodes
// are stored relative to it.
struct StartWallPosition {
    Vector3 Value;
};
struct CompoundSphere { // a node, relative to the start of the wall
    using Kind = BufferElement;
    float Radius = 0;
    Vector3 Center;
};

struct BloomQueenThornWallSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach([&](Entity wall, BloomQueenThornWall& thorns, const AffectedTargetComponent& target) {
            const WorldTransform* place = world.Find<WorldTransform>(target.Value);
            if (!place) return;
            // True only on the first update that finds the target's transform. The first node is
            // placed at once, the second after a full period at the earliest.
            if (!std::exchange(thorns.IsInitialized, true)) {
                thorns.CurrentPeriodTime = thorns.PeriodToSpawnNode;
                // Added directly and not through the commands, because Grow and the distance check
                // below read it in this same update.
                world.Add(wall, StartWallPosition{place->Position()});
                if (auto* own = world.TryEdit<LocalTransform>(wall)) own->Position = place->Position();
                commands.Add(wall, EntityColliderData{.ColliderBelongsTo = ~0u, .ColliderCollidesWith = ~0u},
                             Buffer<StatefulTriggerEvent>());
                // Starts switched off, so BloomQueenThornWallBlockPlayerSystem passes over the
                // wall until the tag is switched on.
                commands.AddSwitched(wall, OnStatefulTriggerTag{}, false);
                Grow(commands, wall, thorns, place->Position());
            }
            // No new node while the target is within the last one.
            const Vector3 last =
                world.Get<StartWallPosition>(wall).Value + world.Get<CompoundSphere>(wall).back().Center;
            const bool isStill = Distance(place->Position(), last) < thorns.NodeRadius;
            // The timer stands on the left so that it also runs while the target rests. With a
            // period of 0.5 and a rest of 2 seconds it is long below zero, and a node grows as
            // soon as the target is a radius away from the last one.
            if ((thorns.CurrentPeriodTime -= Time().Delta) > 0 || isStill) return;
            thorns.CurrentPeriodTime = thorns.PeriodToSpawnNode;
            Grow(commands, wall, thorns, place->Position());
        });
    }

private:
    // Adds one node: its entry in the buffer, a new collider for the whole wall, and a bush scaled
    // to the node's diameter.
    void Grow(CommandBuffer& commands, Entity wall, BloomQueenThornWall& thorns, Vector3 place) {
        ++thorns.CurrentNodeCount;
        auto& nodes = world.Ensure<CompoundSphere>(wall);
        // With a start at (4, 0, 2) and the target at (7, 0, 2) the centre is (3, 0, 0). The first
        // node has a centre of zero.
        nodes.push_back({thorns.NodeRadius, place - world.Get<StartWallPosition>(wall).Value});
        // The compound is built anew from all nodes, since the new collider takes the place of the
        // old one.
        std::vector<SphereShape> spheres;
        for (const CompoundSphere& node : nodes) spheres.push_back({node.Center, node.Radius});
        // The collider raises trigger events and doesn't hold the hero back by itself;
        // BloomQueenThornWallBlockPlayerSystem does that from these events.
        commands.Add(wall, PhysicsCollider::Compound(std::move(spheres))
                               .With(CollisionResponse::RaiseTriggerEvents, PhysicLayerMask::AbilityEffect,
                                     PhysicLayerMask::Player));
        // The bush that shows the node is destroyed together with the wall.
        const Entity bush = commands.Create(LocalTransform{place, {}, 2 * thorns.NodeRadius}, WorldTransform{},
                                            AddressablePathComponent{"BloomQueenThorn"});
        // Runs at playback, when the bush exists. If the wall has ended in the meantime, nothing
        // else would remove the bush, so it is destroyed here.
        commands.Run([wall, bush](World& world) {
            if (!world.Exists(wall)) return world.Destroy(bush);
            auto& group = world.Ensure<LinkedEntity>(wall);
            // A new group begins with the wall itself, as the root of what is destroyed together.
            if (group.empty()) group.push_back({wall});
            group.push_back({bush});
        });
    }
};

// Pushes the hero out of each node that he overlaps. Heights are ignored.
struct BloomQueenThornWallBlockPlayerSystem final : System {
    // The agents have moved the hero by now, so the correction comes after his step and before
    // physics sees his place.
    static constexpr auto Order = In<SimulationGroup>.First().After<MoveAgentsSystem>().Before<FixedStepGroup>();

    void OnUpdate() override {
        ForEach<With<BloomQueenThornWall, OnStatefulTriggerTag>>([&](Entity wall, const StartWallPosition& start,
                                                                     const Buffer<StatefulTriggerEvent>& events,
                                                                     const Buffer<CompoundSphere>& nodes) {
            for (const StatefulTriggerEvent& event : events) {
                const Entity hero = event.GetOtherEntity(wall);
                const AgentShape* shape = world.Find<AgentShape>(hero);
                // An Exit event still names the hero, but he has left the wall.
                const bool isInside =
                    event.State == StatefulEventState::Enter || event.State == StatefulEventState::Stay;
                if (!isInside || !shape || !world.Has<CharacterTag>(hero)) continue;
                Vector3& place = world.Edit<LocalTransform>(hero).Position;
                // The nodes are taken in turn, and each push starts from the place the former one
                // left. The radii are added so that the hero's edge, not his middle, stops at the
                // thorns.
                for (const CompoundSphere& node : nodes)
                    PushOut(place, start.Value + node.Center, node.Radius + shape->Radius);
            }
        });
    }

private:
    // Moves the place straight away from the middle until it lies on the circle. With a radius of
    // 2 and the hero 1.5 away, way is scaled by 0.5 / 1.5 and adds the missing 0.5.
    static void PushOut(Vector3& place, Vector3 middle, float radius) {
        const Vector3 way{place.x - middle.x, 0, place.z - middle.z};
        const float distance = Length(way);
        if (distance >= radius) return;
        // At the very middle there is no direction and the division would fail, so the hero is put
        // out along x.
        place += distance < 0.001f ? Vector3{radius, 0, 0} : way * ((radius - distance) / distance);
    }
};

} // namespace

void RegisterThornWall(SystemList& systems) {
    systems.Add<BloomQueenThornWallBlockPlayerSystem, BloomQueenThornWallSystem>();
    CombatWords().Add<ActionWord<BloomQueenThornWall>>("BloomQueenThornWall+_");
}

} // namespace Game
