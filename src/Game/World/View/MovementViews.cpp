// Walking animation of units with a navigation agent, and the hero's dust trail.

#include "Game/World/View/MovementViews.h"
#include "Engine/Navigation/Agents.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/VisualController.h"

namespace Game {

// Through this link UpdateOutOfCombatTrailSystem finds the view from the hero's entity.
void OutOfCombatTrailView::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

void OutOfCombatTrailView::SetActive(bool isActive) {
    if (trailObject) trailObject->SetActive(isActive);
}

// Chooses between idle and walking at each update by the agent's velocity. Units with
// InActiveAgent are left out, so that another animation isn't overwritten here.
struct ControlMovementAnimationStateSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        ForEach<Without<InActiveAgent>>(
            [](const ViewLink<VisualController>& view, const AgentBody& body, const AgentLocomotion& walk) {
                // The link can be present while its view is not.
                if (!view.Value) return;
                VisualController& visual = *view.Value;
                constexpr float still = 1e-6f;
                const Vector3 speed = body.Velocity;
                // A stopped agent counts as standing even if some velocity is left. Otherwise one
                // axis above the threshold is enough to walk.
                if (body.IsStopped || std::max({std::abs(speed.x), std::abs(speed.y), std::abs(speed.z)}) <= still) {
                    visual.SetState(VisualController::Idle);
                } else {
                    // The pace comes from the locomotion's Speed, not from the momentary velocity.
                    visual.SetState(VisualController::Walk, walk.Speed);
                    visual.SetSpeed(walk.Speed);
                }
                // Also passed on while standing, when the vector may be zero.
                visual.SetDirection(speed);
            });
    }
};

namespace {

// Sets the trail anew at each update, so it returns by itself once the hero is alive and no enemy
// is in weapon range. This also ends the hidden state that Awake and OnDisable leave behind.
struct UpdateOutOfCombatTrailSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        ForEach<With<CharacterTag>>([&](Entity hero, const ViewLink<OutOfCombatTrailView>& view) {
            if (view.Value)
                view.Value->SetActive(!world.IsOn<DeathTag>(hero) && !world.IsOn<EnemyInWeaponRangeTag>(hero));
        });
    }
};

} // namespace

void RegisterMovementViews(SystemList& systems) {
    RegisterComponents<OutOfCombatTrailView>();
    systems.Add<ControlMovementAnimationStateSystem, UpdateOutOfCombatTrailSystem>();
}

} // namespace Game
