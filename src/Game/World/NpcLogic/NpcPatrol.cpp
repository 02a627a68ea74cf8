/*
 * Moves patrolling NPCs by switching each between standing and walking. The converter gives the
 * entity its patrol data with standing on and walking off; from then on the update's two loops
 * hand it back and forth. The standing loop runs a timer, picks a destination around the spawn
 * point and passes it to the AgentBody; the walking loop watches the distance, then stops the body
 * and resets both timers. Exactly one of the two switches must be on, as each loop demands one on
 * and the other off.
 */
#include "Engine/Scene/EntityScene.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Game/World/CommonSystems/AgentNavigationUtils.h"
#include "Game/World/NpcLogic/NpcLogic.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

struct NpcPatrolSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach<With<IdleStateTag>, Off<PatrolStateTag>>(
            [&](PatrolComponent& patrol, AgentBody& body, Switch<IdleStateTag> stands, Switch<PatrolStateTag> walks) {
                patrol.CurrentRePositionTime += Time().Delta;
                if (patrol.CurrentRePositionTime <= patrol.RePositionThreshold) return;
                stands.Off();
                walks.On();
                // An NPC that can't move still changes to walking, but CurrentPosition stays at
                // its spawn point, so the walking loop finds it arrived and sets it standing
                // again.
                if (!patrol.CanMove) return;
                patrol.CurrentPosition = patrol.SpawnPosition + NextStep(patrol);
                body.SetDestination(patrol.CurrentPosition);
            });
        ForEach<With<PatrolStateTag>, Off<IdleStateTag>>([&](PatrolComponent& patrol, const WorldTransform& place,
                                                             AgentBody& body, Switch<IdleStateTag> stands,
                                                             Switch<PatrolStateTag> walks) {
            // Squared distance, so arrival means closer than about 1.41 units.
            constexpr float arrivedSq = 2;
            patrol.IdleTime += Time().Delta;
            if (LengthSquared(patrol.CurrentPosition - place.Value.T) < arrivedSq) {
                body.Stop();
                patrol.CurrentRePositionTime = patrol.IdleTime = 0;
                stands.On();
                walks.Off();
            } else if (patrol.IdleTime > 1.5f * patrol.RePositionThreshold) {
                // With a threshold of 4 this happens after 6 seconds of walking. The next update
                // then measures a distance near 0 and takes the arrival branch.
                patrol.CurrentPosition = place.Value.T; // destination out of reach: stop here
            }
        });
    }

private:
    // Returns an offset from the spawn point. Without MoveRandomly it also flips the side for the
    // next call.
    static Vector3 NextStep(PatrolComponent& patrol) {
        const float range = patrol.SpawnRange;
        if (patrol.MoveRandomly) {
            const float x = GlobalRandom::Range(-range, range);
            return {x, 0, GlobalRandom::Range(-range, range)};
        }
        const float width = patrol.ExtendMoveRange ? 2 * range : range;
        const float side = patrol.MoveToPositiveEdge ? width : -width;
        if (!patrol.MoveToPositiveEdge) patrol.ExtendMoveRange = true;
        patrol.MoveToPositiveEdge = !patrol.MoveToPositiveEdge;
        return {side, 0, 0};
    }
};

} // namespace

void InstallNpcLogic(Container& project) {
    project.Resolve<SystemList>().Add<NpcPatrolSystem>();
    AddConverter<PatrolAuthoring>([](const PatrolAuthoring& patrol, Conversion& to) {
        const Vector3 place = to.Source.Position();
        to.Add(PatrolComponent{.SpawnPosition = place,
                               .CurrentPosition = place,
                               .SpawnRange = patrol.SpawnRange,
                               .RePositionThreshold = patrol.RePositionThreshold,
                               .MoveRandomly = patrol.MoveRandomly,
                               .CanMove = patrol.CanMove});
        to.Into.AddSwitched(to.Self, IdleStateTag{}, true);
        to.Into.AddSwitched(to.Self, PatrolStateTag{}, false);
        AgentNavigationUtils::SetupAgentNavigation(to.Into, to.Self, {.MovementSpeed = patrol.Speed, .RotateSpeed = 8});
        AddViewAssetPathComponent(to.Into, to.Self, patrol.View.empty() ? to.Source.Name : patrol.View, true);
    });
}

} // namespace Game
