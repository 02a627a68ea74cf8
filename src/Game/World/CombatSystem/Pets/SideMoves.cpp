// Effect that sends a summon to the left or right side of its target, where it stays for a while before its AI
// continues. Triggers of the same ability can wait for its approach or arrival.

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/CombatSystem/Pets/Systems.h"
#include "Game/World/View/MovementViews.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

// Condition of triggers that wait for the arrival. TriggerWhenCasterReachAttackRange is the one
// for the approach.
struct TriggerWhenSummonedEntityReachAffectedTargetSide {};

// On the effect.
struct SummonedEntityForceMoveToAffectedTargetSide {
    // Becomes the Cooldown of the move, which starts to run on arrival and not when the summon is
    // sent.
    float WaitDuration = 0;
    float ExtraDistanceFromAttackableRange = 0; // added to the summon's attack range
    float EarlyTriggerTime = 0;                 // seconds before arrival at which the approach is reported
    bool ReleaseTargetOnComplete = false;       // returns to the hero afterwards
    REFLECT(SummonedEntityForceMoveToAffectedTargetSide, WaitDuration, ExtraDistanceFromAttackableRange,
            EarlyTriggerTime, ReleaseTargetOnComplete)
};

// Prefers the position of the target's weak point and falls back to the target itself. An empty
// result means that there is no position to go to, which Begin refuses and IsThere treats as a
// lost target.
std::optional<Vector3> PlaceOf(const World& world, Entity target) {
    const WeakPoint* weak = world.Find<WeakPoint>(target);
    const WorldTransform* place = weak ? world.Find<WorldTransform>(weak->WeakPointEntity) : nullptr;
    if (!place) place = world.Find<WorldTransform>(target);
    return place ? std::optional(place->Position()) : std::nullopt;
}

// The sides lie along the world's x axis, at the target's z and the summon's own height. From (1,
// 0, 0) to a target at (4, 1, 2) with distance 2, left is (2, 0, 2) and right is (6, 0, 2); the
// squared distances are 5 and 29, so left is chosen. A tie goes to the right.
Vector3 NearestSide(Vector3 from, Vector3 target, float distance) {
    const Vector3 left{target.x - distance, from.y, target.z}, right{target.x + distance, from.y, target.z};
    return DistanceSquared(from, left) < DistanceSquared(from, right) ? left : right;
}

struct SummonedEntityForceMoveToAffectedTargetSideSystem final : System {
    // After the pet AI, so that a destination set here is not replaced by the AI in the same
    // update.
    static constexpr auto Order = In<GameAbilityFixedUpdateSystemGroup>.After<SummonedEntityPetBehaviorSystem>();

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](Entity effect, const SummonedEntityForceMoveToAffectedTargetSide& order,
                    const SourceComponent& source, const CasterComponent& caster, const AffectedTargetComponent& target,
                    const ActivatedStateEntityOwner& state) {
            // The order is used up whatever the outcome, also if the summon cannot be sent.
            commands.Remove<SummonedEntityForceMoveToAffectedTargetSide>(effect);
            // The effect may come from the summon itself or from something it has made; in the
            // second case its caster is taken as the summon.
            const Entity summon = IsSummon(source.Value) ? source.Value : caster.Value;
            if (!Begin(commands, summon, order, target.Value, state.Value)) Cancel(commands, state.Value);
        });
        ForEach<Without<DeathTag>>([&](Entity summon, SummonedEntityMovingToAffectedTargetSide& move,
                                       const CasterComponent& caster, ChaseTargetEntity& chase, AgentBody& body,
                                       LocalTransform& own, const WorldTransform& place) {
            // The summon walks first and waits afterwards. Until it has arrived, neither the hold
            // nor the countdown is reached. With a WaitDuration of 0 the move ends in the same
            // update as the arrival.
            if (!IsThere(summon, move, chase, body, place.Position())) return;
            Hold(body, own, move.LookPosition);
            if ((move.Cooldown -= Time().Delta) > 0) return;
            if (move.ReleaseTargetOnComplete) chase.Value = caster.Value;
            RestorePetBehavior(commands, summon, move.ReleaseTargetOnComplete);
            commands.Remove<SummonedEntityMovingToAffectedTargetSide>(summon);
        });
    }

private:
    bool IsSummon(Entity who) const { return world.Has<AgentBody>(who) || world.Has<SummonedEntityPetBehavior>(who); }
    // Used for the first destination and for its later updates, so both aim at the same distance.
    // An attack range of 3 with an extra of 0.5 gives 3.5.
    float SideDistance(Entity summon, float extra) const { return GetAttackRange(world, summon) + extra; }

    bool Begin(CommandBuffer& commands, Entity summon, const SummonedEntityForceMoveToAffectedTargetSide& order,
               Entity target, Entity state) {
        const WorldTransform* from = world.Find<WorldTransform>(summon);
        const auto to = PlaceOf(world, target);
        // A summon can make one side move at a time; a second order is refused, which cancels the
        // ability that gave it.
        if (!from || !to || !world.Has<AgentBody>(summon) ||
            world.Has<SummonedEntityMovingToAffectedTargetSide>(summon))
            return false;
        const Vector3 side =
            NearestSide(from->Position(), *to, SideDistance(summon, order.ExtraDistanceFromAttackableRange));
        // Destination, enemy and AI switch change together when the command runs. The values are
        // captured by copy because this function has returned by then. ForceFollowCaster is
        // cleared because the AI would otherwise drop the enemy as soon as it resumes.
        commands.Run([summon, side, target](World& world) {
            if (auto* body = world.TryEdit<AgentBody>(summon)) body->SetDestination(side);
            if (auto* mind = world.TryEdit<SummonedEntityPetBehavior>(summon)) {
                mind->CurrentEnemyTarget = target;
                mind->ForceFollowCaster = false;
                world.Switch<SummonedEntityPetBehavior>(summon, false);
            }
        });
        // The loop that carries out the move requires this component, so it is added here for
        // summons without pet AI as well.
        commands.Add(summon, ChaseTargetEntity{target});
        commands.Add(summon, SummonedEntityMovingToAffectedTargetSide{
                                 .ActivatedStateEntity = state,
                                 .Target = target,
                                 .Destination = side,
                                 .LookPosition = *to,
                                 .ExtraDistanceFromAttackableRange = order.ExtraDistanceFromAttackableRange,
                                 .Cooldown = order.WaitDuration,
                                 .EarlyTriggerTime = order.EarlyTriggerTime,
                                 .ReleaseTargetOnComplete = order.ReleaseTargetOnComplete});
        return true;
    }

    // Ends an ability whose summon can't be sent.
    void Cancel(CommandBuffer& commands, Entity state) {
        // Marks each entity linked to the activation for clean-up. An activation without such a
        // list is left unchanged.
        if (const auto* members = world.Find<LinkedEntity>(state)) {
            for (const LinkedEntity& member : *members) commands.AddSwitched(member.Value, ForceCleanupTag{}, true);
        }
    }

    // Moves the summon towards its destination. Returns true when it has arrived, or when the target is gone.
    bool IsThere(Entity summon, SummonedEntityMovingToAffectedTargetSide& move, ChaseTargetEntity& chase,
                 AgentBody& body, Vector3 from) {
        const auto target = PlaceOf(world, move.Target);
        if (target) {
            // The destination follows a moving target until the summon has arrived. From then on
            // it stays where it is, and just the point it looks at is updated.
            if (!move.HasReachedSide)
                move.Destination =
                    NearestSide(from, *target, SideDistance(summon, move.ExtraDistanceFromAttackableRange));
            move.LookPosition = *target;
            chase.Value = move.Target;
            const AgentLocomotion* walk = world.Find<AgentLocomotion>(summon);
            const float left = Distance(from, move.Destination);
            // Arrival is kept once reached, even if the target moves away. The tolerance is at
            // least 0.5 units: a StoppingDistance of 0.3 still gives 0.5, while 0.8 gives 0.82,
            // slightly more than the distance at which the agent halts.
            move.HasReachedSide |= left <= std::max(walk ? walk->StoppingDistance + 0.02f : 0.f, 0.5f);
            // Remaining distance divided by speed is the time to arrival. With 3 units left at
            // speed 6 that is 0.5 seconds, so an EarlyTriggerTime of 0.6 reports the approach now.
            // With 0 it is reported on arrival.
            if (move.HasReachedSide || left / GetMovementSpeed(summon, walk) < move.EarlyTriggerTime)
                Complete<TriggerWhenCasterReachAttackRange>(summon, move, move.IsTriggered);
        } else {
            // A lost target counts as reached, so that waiting triggers are completed and the
            // summon gets its AI back after the wait. LookPosition keeps the last known place.
            move.HasReachedSide = true;
            Complete<TriggerWhenCasterReachAttackRange>(summon, move, move.IsTriggered);
        }
        if (move.HasReachedSide)
            Complete<TriggerWhenSummonedEntityReachAffectedTargetSide>(summon, move, move.IsReachSideTriggered);
        else
            body.SetDestination(move.Destination);
        return move.HasReachedSide;
    }

    // The result is above zero in each case, as the caller divides by it. The agent's speed comes
    // first, then the stat, then 1.
    float GetMovementSpeed(Entity summon, const AgentLocomotion* walk) const {
        if (walk && walk->Speed > 0) return walk->Speed;
        const StatHashMap* stats = world.Find<StatHashMap>(summon);
        const float speed = stats ? stats->Current(StatName::MovementSpeed) : 0;
        return speed > 0 ? speed : 1;
    }

    // Completes triggers of the ability that has sent the summon, once.
    template<class Condition>
    void Complete(Entity summon, const SummonedEntityMovingToAffectedTargetSide& move, bool& isDone) {
        // The flag is set by the first call, whether or not a trigger matches, so later updates
        // skip the search.
        if (std::exchange(isDone, true)) return;
        auto& commands = Commands<EndSimulation>();
        world.ForEach<With<Condition>>(
            [&](Entity trigger, const CasterComponent& caster, const ActivatedStateEntityOwner& state) {
                // Both must match: the same summon may have triggers from other activations, and
                // those have to go on waiting.
                if (caster.Value == summon && state.Value == move.ActivatedStateEntity)
                    CompleteTrigger<Condition>(commands, trigger);
            });
    }

    static void Hold(AgentBody& body, LocalTransform& own, Vector3 look) {
        body.Stop();
        // Set after the stop, and meant for the facing: the body stays in place while its velocity
        // points at the target. Its own position as destination leaves no old way to resume.
        body.Velocity = look - own.Position;
        body.Destination = own.Position;
        LookAt(own, look);
    }

    void RestorePetBehavior(CommandBuffer& commands, Entity summon, bool isReleased) {
        const auto* mind = world.Find<SummonedEntityPetBehavior>(summon);
        // A summon without pet AI has nothing to restore.
        if (!mind) return;
        if (isReleased) {
            // Queued before the switch below, so the AI resumes with its enemy already cleared and
            // follows the hero.
            commands.Run([summon](World& world) {
                if (auto* mind = world.TryEdit<SummonedEntityPetBehavior>(summon)) {
                    mind->CurrentEnemyTarget = {};
                    mind->ForceFollowCaster = true;
                }
            });
        }
        commands.Switch<SummonedEntityPetBehavior>(summon, true);
        // The edit above has not run yet, so mind may still show the old enemy. That is why
        // isReleased is tested as well: a released summon goes to follow, another one to aggro if
        // it has an enemy.
        SetPetState(commands, world, summon, !isReleased && mind->CurrentEnemyTarget);
    }
};

struct SummonedEntityMovingToAffectedTargetSideVisualFacingSystem final : System {
    // Runs after the movement animation, so that the direction set here is the one that remains.
    static constexpr auto Order = In<WayfarPresentGroup>.After<ControlMovementAnimationStateSystem>();

    void OnUpdate() override {
        ForEach([&](const SummonedEntityMovingToAffectedTargetSide& move, const LocalTransform& own,
                    const ViewLink<VisualController>& figure) {
            const auto target = PlaceOf(world, move.Target);
            // While the summon walks, its figure is left to the movement animation. It turns to
            // the target after arrival, for as long as the target has a position.
            if (move.HasReachedSide && target && figure.Value) figure.Value->SetDirection(*target - own.Position);
        });
    }
};

} // namespace

void RegisterSideMoves(SystemList& systems) {
    systems.Add<SummonedEntityForceMoveToAffectedTargetSideSystem,
                SummonedEntityMovingToAffectedTargetSideVisualFacingSystem>();
    // Two of these words create the same component, so content may use either name for the same
    // effect.
    CombatWords()
        .Add<ActionWord<SummonedEntityForceMoveToAffectedTargetSide>>("SummonedEntityForceMoveToAffectedTargetSide+_")
        .Add<ActionWord<SummonedEntityForceMoveToAffectedTargetSide>>("SummonedEntityMovingToAffectedTargetSide+_")
        .Add<ConditionWord<TriggerWhenSummonedEntityReachAffectedTargetSide>>(
            "TriggerWhenSummonedEntityReachAffectedTargetSide+_");
}

} // namespace Game
