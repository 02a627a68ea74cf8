// Enemy AI: target selection, chase, attack, return. The states are in EnemyLogic.h.
#include "Engine/Navigation/Agents.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/EnemyLogic/EnemyLogic.h"

namespace Game {

// Advances each enemy's AI once per frame, in one pass per state. The target positions are
// collected first, since the passes read them through Nearest and Sees. Each pass takes only
// enemies whose own state tag is on and the other four are off, so Switch must turn one tag off
// whenever it turns another on. The timers and the home position that link the passes are in
// EnemyAggroComponent, and movement is ordered through AgentBody. CrowdSystem runs after this
// system and can take over the walking of an enemy in attack range.
struct EnemyAggoSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnCreate() override { Require<CharacterTag, TeamOwnerId>(); }

    void OnUpdate() override {
        FindTargets();
        Guard();
        Notice();
        Reposition();
        Chase();
        ReturnHome();
    }

private:
    struct Target {
        Vector3 Place;
        float DistanceSq = std::numeric_limits<float>::infinity();
    };

    // Targets: units of the hero's team with AggroableTag, outside of towns.
    void FindTargets() {
        targets.clear();
        const Entity hero = world.SingleOrNone<Present<CharacterTag>>();
        // Without a hero the team is 0, so units of team 0 that pass the filter below would still
        // become targets.
        const int team = hero ? world.Get<TeamOwnerId>(hero).Value : 0;
        ForEach<With<AggroableTag>, Without<NeutralUnitTag, PlayerInTownTag>>(
            [&](const TeamOwnerId& owner, const WorldTransform& place) {
                if (owner.Value == team) targets.push_back(place.Value.T);
            });
    }
    // With no targets the distance stays infinite. Sees is then false, and Chase counts the enemy
    // as out of range.
    Target Nearest(Vector3 from) const {
        Target nearest;
        for (Vector3 place : targets) {
            const float distance = LengthSquared(place - from);
            if (distance < nearest.DistanceSq) nearest = {place, distance};
        }
        return nearest;
    }
    // Compares squares to save the root: with Detect 8, a target 7 away gives 49 < 64 and is seen,
    // while one exactly 8 away is not.
    bool Sees(const StatHashMap& stats, Vector3 from) const {
        const float detect = stats.Current(StatName::Detect);
        return Nearest(from).DistanceSq < detect * detect;
    }
    // An enemy without the MovementSpeed stat counts as mobile; only an existing value of 0 or
    // less roots it to the spot.
    static bool CanMove(const StatHashMap& stats) {
        const StatDataElement* speed = stats.Find(StatName::MovementSpeed);
        return !speed || speed->CurrentValue() > 0;
    }

    void Guard() {
        ForEach<With<GuardStateTag>, Without<AggroStateTag, ReturnGuardStateTag, RepositionStateTag, NoticingStateTag>>(
            [&](Entity who, EnemyAggroComponent& mind, const LocalTransform& place, const StatHashMap& stats,
                AgentBody& body) {
                if (Sees(stats, place.Position)) return Turn<GuardStateTag, NoticingStateTag>(who, mind);
                mind.CurrentRePositionTime += Time().Delta;
                if (mind.CurrentRePositionTime <= mind.RePositionThreshold) return;
                // An enemy that can't move restarts the wait and takes its present spot as its
                // position, so it never enters Reposition from here.
                if (!CanMove(stats)) {
                    mind.CurrentRePositionTime = 0;
                    mind.CurrentPosition = place.Position;
                    return;
                }
                const float x = GlobalRandom::Range(-mind.SpawnRange, mind.SpawnRange);
                const float z = GlobalRandom::Range(-mind.SpawnRange, mind.SpawnRange);
                // The spot lies in a square around the spawn point, not a circle: with SpawnRange
                // 4 a corner is about 5.7 away. The offset starts from SpawnPosition rather than
                // the last spot, so repeated walks don't drift away.
                mind.CurrentPosition = mind.SpawnPosition + Vector3{x, 0, z};
                body.SetDestination(mind.CurrentPosition);
                Switch<GuardStateTag, RepositionStateTag>(who);
            });
    }

    void Notice() {
        ForEach<With<NoticingStateTag>, Without<AggroStateTag, ReturnGuardStateTag, GuardStateTag, RepositionStateTag>,
                Without<DisableAggroTag>>([&](Entity who, EnemyAggroComponent& mind, const LocalTransform& place,
                                              const StatHashMap& stats, AgentBody& body) {
            if (Sees(stats, place.Position)) {
                // The timer rises while a target is seen and falls while none is. With a threshold
                // of 1 s, 0.6 s of sight and 0.2 s without leave 0.4 s, so a brief loss of sight
                // only delays the attack.
                mind.CurrentGuardTime += Time().Delta;
                if (mind.CurrentGuardTime <= mind.GuardThreshold) return;
                body.SetDestination(Nearest(place.Position).Place);
                Switch<NoticingStateTag, AggroStateTag>(who);
                Commands<BeginInitialization>().AddSwitched(who, AggroAlertSourceTag{mind.SpawnPointId}, true);
                Complete<TriggerEnterCasterAggro, TriggerOnCasterAggro>(who);
            } else if ((mind.CurrentGuardTime -= Time().Delta) <= 0) {
                mind.CurrentGuardTime = 0;
                body.SetDestination(mind.CurrentPosition);
                Switch<NoticingStateTag, ReturnGuardStateTag>(who);
            }
        });
    }

    void Reposition() {
        // A squared distance, so the enemy has arrived within about 1.41 of the spot.
        constexpr float arrivedSq = 2;
        ForEach<With<RepositionStateTag>, Without<AggroStateTag, ReturnGuardStateTag, GuardStateTag, NoticingStateTag>>(
            [&](Entity who, EnemyAggroComponent& mind, const LocalTransform& place, const StatHashMap& stats,
                AgentBody& body) {
                if (Sees(stats, place.Position)) return Turn<RepositionStateTag, NoticingStateTag>(who, mind);
                if (!CanMove(stats)) {
                    // If the speed fell to 0 on the way, the enemy settles where it stands;
                    // otherwise it would wait here for an arrival that can't happen.
                    mind.CurrentPosition = place.Position;
                } else if (LengthSquared(mind.CurrentPosition - place.Position) >= arrivedSq) {
                    return;
                }
                body.Stop();
                mind.CurrentRePositionTime = 0;
                Switch<RepositionStateTag, GuardStateTag>(who);
            });
    }

    void Chase() {
        ForEach<With<AggroStateTag>, Without<GuardStateTag, ReturnGuardStateTag, RepositionStateTag, NoticingStateTag>,
                Without<DisableAggroTag>>([&](Entity who, EnemyAggroComponent& mind, LocalTransform& place,
                                              const StatHashMap& stats, AgentBody& body) {
            const Target target = Nearest(place.Position);
            const float detect = stats.Current(StatName::Detect), range = stats.Current(StatName::Range);
            // Only unbroken time outside the detection radius counts; one frame back inside sets
            // it to 0.
            mind.CurrentOutRangeTime =
                target.DistanceSq > detect * detect ? mind.CurrentOutRangeTime + Time().Delta : 0;
            if (mind.CurrentOutRangeTime > mind.OutRangeThreshold) {
                body.SetDestination(mind.CurrentPosition);
                Switch<AggroStateTag, ReturnGuardStateTag>(who);
            } else if (target.DistanceSq <= range * range) {
                // CrowdSystem has sent this enemy to a free spot. Stopping it here would cancel
                // that walk.
                if (const auto* step = world.Find<StepsAside>(who); step && step->IsWalking) return;
                // In attack range: stands still and faces the hero.
                const Vector3 way = target.Place - place.Position;
                body.Stop();
                // The arguments are x before z because yaw is measured from the z axis: a target
                // straight along +x gives 90 degrees, one along +z gives 0.
                place.Rotation = Quaternion::Euler({0, std::atan2(way.x, way.z) * RadToDeg, 0});
                if (CanMove(stats)) body.Velocity = way;
            } else if (!targets.empty()) {
                body.SetDestination(target.Place + Lane(who, target.Place - place.Position, range));
            }
        });
    }
    // Lateral offset of a chasing enemy, so that they don't clump together.
    static Vector3 Lane(Entity who, Vector3 way, float range) {
        const Vector3 aside = Normalize(Vector3{way.z, 0, -way.x});
        // Gives five lanes from -2 to 2 by entity index. Range 1.5 makes them 0.525 apart, and
        // from range 2 on they are 0.7 apart. The outermost offset stays below the range, so the
        // point aimed at is still within reach of the target. The cast to int keeps the left lanes
        // negative even if the index is unsigned.
        return aside * (static_cast<float>(static_cast<int>(who.Index % 5) - 2) * std::min(0.7f, range * 0.35f));
    }

    void ReturnHome() {
        ForEach<With<ReturnGuardStateTag>, Without<AggroStateTag, GuardStateTag, RepositionStateTag, NoticingStateTag>>(
            [&](Entity who, EnemyAggroComponent& mind, const WorldTransform& place, const StatHashMap& stats,
                AgentBody& body) {
                if (Sees(stats, place.Value.T)) return Turn<ReturnGuardStateTag, NoticingStateTag>(who, mind);
                // Arrival is read from IsStopped, not from a distance. While the body moves, the
                // spawn point replaces the destination set when the enemy turned back.
                if (!body.IsStopped) return body.SetDestination(mind.SpawnPosition);
                Switch<ReturnGuardStateTag, GuardStateTag>(who);
                Complete<TriggerEnterCasterGuard, TriggerOnCasterGuard>(who);
            });
    }

    template<class From, class To> void Switch(Entity who) {
        world.Switch<From>(who, false);
        world.Switch<To>(who, true);
    }
    template<class From, class To> void Turn(Entity who, EnemyAggroComponent& mind) {
        // Noticing has to start from 0. The timer is still above the threshold after an earlier
        // attack, and would otherwise let the enemy attack again without a pause.
        mind.CurrentGuardTime = 0;
        Switch<From, To>(who);
    }
    // Completes the ability triggers that wait for this state.
    template<class Waiting, class Condition> void Complete(Entity caster) {
        // Goes through all waiting triggers to find those of this caster, so it is meant for state
        // changes and not for every frame.
        ForEach<With<Waiting>>([&](Entity trigger, const CasterComponent& owner) {
            if (owner.Value == caster) CompleteTrigger<Condition>(Commands<BeginInitialization>(), trigger);
        });
    }

    // World positions, valid for the current frame only; FindTargets refills them.
    std::vector<Vector3> targets;
};

void RegisterEnemyAi(SystemList& systems) { systems.Add<EnemyAggoSystem>(); }

} // namespace Game
