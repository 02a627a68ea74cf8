// Swoop attack of a hovering enemy: it drops to the ground, dashes to where the hero stood, strikes, rises and flies back.
// Its AI is off meanwhile.

#include "Engine/Navigation/Agents.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/World/View/MovementViews.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

struct SwoopTowardCasterAggro {}; // on an effect
// State of a swoop, on the enemy. Both flags are off during the dash, IsAnimating is on during the
// strike and IsReturning on the way back. They are never on together.
struct SwoopTowardCasterAggroTag {
    Vector3 OriginalPosition, TargetPosition;
    float OriginalSpeed = 1, OriginalHeight = 0; // metres by which its figure hovers above the ground
    float AnimationTimer = 0;                    // seconds left of the strike
    bool IsAnimating = false, IsReturning = false;
};

struct SwoopTowardCasterAggroInitSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    // Without a hero the marks stay on their effects, and the swoops start once there is one. The
    // aim is read once, so a hero who moves away afterwards isn't followed.
    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<With<CharacterTag, WorldTransform>>();
        if (!hero) return;
        const Vector3 aim = world.Get<WorldTransform>(hero).Position();
        ForEach<With<SwoopTowardCasterAggro>>([&](Entity effect, const AffectedTargetComponent& target) {
            // Removed before the checks, so an effect on an unsuitable enemy is dropped and not
            // tried again.
            world.Remove<SwoopTowardCasterAggro>(effect);
            const Entity enemy = target.Value;
            // A second swoop during the first would save the doubled speed and a place on the way
            // as the original ones.
            if (world.Has<SwoopTowardCasterAggroTag>(enemy) || !world.Has<EnemyAggroComponent>(enemy) ||
                !world.Has<AgentLocomotion>(enemy) || !world.Has<WorldTransform>(enemy))
                return;
            // The target keeps the height of the enemy: from (2, 5, 1) to a hero at (8, 0, 9) it
            // is (8, 5, 9).
            const Vector3 from = world.Get<WorldTransform>(enemy).Position(), to{aim.x, from.y, aim.z};
            if (world.Has<AggroStateTag>(enemy)) world.Switch<AggroStateTag>(enemy, false);
            world.Switch<EnemyAggroComponent>(enemy, false);
            world.Add(enemy, DisableAggroTag{});
            auto& walk = world.Edit<AgentLocomotion>(enemy);
            // A speed of 3 gives a dash at 6 and a return at 3. Speeds below 1 are taken as 1.
            const float speed = std::max(walk.Speed, 1.f);
            walk.Speed = 2 * speed;
            world.Edit<AgentBody>(enemy).SetDestination(to);
            auto* figure = FindView<VisualController>(world, enemy);
            // The hover height has to be read before the figure is lowered below. An enemy without
            // a figure swoops all the same, with height 0.
            world.Add(enemy, SwoopTowardCasterAggroTag{from, to, speed, figure ? figure->VisualOffset().y : 0});
            if (figure) figure->MoveVisualOffset(0, 0, 0.4f);
        });
    }
};

struct SwoopTowardCasterAggroTrackSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        ForEach([&](Entity enemy, SwoopTowardCasterAggroTag& swoop, const WorldTransform& place, AgentBody& body,
                    AgentLocomotion& walk) {
            // Compares squared distances on the ground: 1.5 means about 1.22 m from the target,
            // 0.5 about 0.71 m from the original place.
            auto isNear = [&](Vector3 point, float squared) {
                const Vector3 way = place.Position() - point;
                return way.x * way.x + way.z * way.z < squared;
            };
            auto* figure = FindView<VisualController>(world, enemy);
            // The strike is tested first, because its agent has been stopped and the other
            // branches would take that for an arrival. A dash that is blocked early strikes where
            // it came to a halt.
            if (swoop.IsAnimating) {
                if ((swoop.AnimationTimer -= Time().Delta) > 0) return;
                swoop.IsAnimating = false;
                swoop.IsReturning = true;
                world.Remove<InActiveAgent>(enemy);
                body.SetDestination(swoop.OriginalPosition);
                if (figure) figure->MoveVisualOffset(swoop.OriginalHeight, 0, 0.6f);
            } else if (swoop.IsReturning) {
                // If its place is occupied, it ends where it had to stop.
                if (isNear(swoop.OriginalPosition, 0.5f) || body.IsStopped) End(enemy);
            } else if (isNear(swoop.TargetPosition, 1.5f) || body.IsStopped) {
                body.Stop();
                // Restored before the strike, so the way back is flown at normal speed.
                walk.Speed = swoop.OriginalSpeed;
                world.Add(enemy, InActiveAgent{});
                swoop.AnimationTimer = figure ? Strike(*figure) : 1;
                swoop.IsAnimating = true;
            }
        });
    }

private:
    // Starts the attack and returns its length in seconds. The track is read after SetState, so
    // that it is the attack's. Without a skeleton or a current track the strike lasts 1 second.
    static float Strike(VisualController& figure) {
        figure.SetState(VisualController::Attack, 1, 0, true);
        const auto now = figure.skeletonAnimation ? figure.skeletonAnimation->Animation().Current(0) : nullptr;
        return now ? now->Duration() : 1;
    }

    void End(Entity enemy) {
        world.Remove<InActiveAgent>(enemy);
        // A hit during the swoop may have changed its AI state. With two states at once it would do nothing for ever.
        world.Switch<GuardStateTag>(enemy, false);
        world.Switch<NoticingStateTag>(enemy, false);
        world.Switch<RepositionStateTag>(enemy, false);
        world.Switch<ReturnGuardStateTag>(enemy, false);
        // The state is put in order before the AI is switched on, so the AI starts with aggro as
        // its one state among these five.
        world.Switch<AggroStateTag>(enemy, true);
        world.Switch<EnemyAggroComponent>(enemy, true);
        world.Remove<DisableAggroTag>(enemy);
        // From here on the enemy can swoop again. The caller's reference to the tag must not be
        // used after this.
        world.Remove<SwoopTowardCasterAggroTag>(enemy);
    }
};

} // namespace

void RegisterSwoop(SystemList& systems) {
    systems.Add<SwoopTowardCasterAggroInitSystem, SwoopTowardCasterAggroTrackSystem>();
    CombatWords().Add<MarkWord<SwoopTowardCasterAggro>>("SwoopTowardCasterAggro");
}

} // namespace Game
