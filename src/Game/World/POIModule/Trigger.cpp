// Activation of POIs: the hero enters the ring, activates the POI, or leaves it.

#include "Foundation/TaskModule/TaskBase.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/InteractivePoint/GroundLoader.h"
#include "Game/World/POIModule/POIModule.h"

namespace Game {

// Builds the trigger zone of a POI, which raises events. A range of 3 gives the end points -3 and
// 3 on the x axis and a radius of 3, so the zone is longer along x than along z.
PhysicsCollider PoiTrigger(float range, uint32_t collidesWith) {
    return PhysicsCollider::Capsule({-range, 0, 0}, {range, 0, 0}, range)
        .With(CollisionResponse::RaiseTriggerEvents, PhysicLayerMask::POI, collidesWith);
}

namespace {

using Events = Buffer<StatefulTriggerEvent>;
// Activation pushes this track and cancelling lowers its priority. Both must use the same name to
// affect the same music.
constexpr auto music = StaticValue::SoundString::PoiBGM;

} // namespace

// Detects when the hero is in the ring of an idle POI or leaves an active one, and fails the latter after `CancelTime`.
class CheckActivePoiSystem final : public System {
public:
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    explicit CheckActivePoiSystem(GameSoundServices& sounds) : sounds(sounds) {}

    // State changes made through command buffers wait until EndSimulation, so the later steps
    // still see the old states. A POI that Leave marks now is therefore counted by Cancel in a
    // later update at the earliest.
    void OnUpdate() override {
        Enter();
        Leave();
        Cancel();
    }

private:
    void Enter() {
        ForEach<With<OnStatefulTriggerTag, InActiveState>,
                Without<FailedState, ActivatedState, CompletedState, ProductionPhase, CdPhase, TriggerPhase>>(
            [&](Entity who, PoiCommonComponent& place, const Events& events, const ViewLink<GroundLoader>& ring) {
                if (!ring.Value || !HeroStandsIn(world, who, events)) return;
                // One timer serves two purposes: time spent in the ring before activation and time
                // spent away after it. Each change of phase must reset it, or the next count would
                // start with the remains of the last.
                place.IntervalTimer = 0;
                // Both switches go into the same buffer, so that the POI does not stay in both
                // phases or in neither.
                Commands<EndSimulation>().Switch<TriggerPhase>(who, true);
                Commands<EndSimulation>().Switch<InActiveState>(who, false);
                ring.Value->SetImgInActive(false);
            });
    }

    // Skips POIs that already have PendingCancelPhase. Otherwise the timer would be reset in each
    // update while the hero is away, and the POI would never fail.
    void Leave() {
        ForEach<With<ActivatedState>,
                Without<FailedState, InActiveState, CompletedState, ProductionPhase, CdPhase, PendingCancelPhase>>(
            [&](Entity who, PoiCommonComponent& place, const Events& events, const ViewLink<GroundLoader>& ring) {
                if (!ring.Value || HeroStandsIn(world, who, events)) return;
                CommandBuffer& commands = Commands<EndSimulation>();
                place.IntervalTimer = 0;
                ring.Value->SetImgInActive(true);
                // If the trigger phase is still on, the POI goes back to idle without a countdown.
                // Otherwise the hero gets CancelTime seconds to return, and the tag makes the
                // arrow point back to the POI.
                if (world.IsOn<TriggerPhase>(who)) {
                    commands.Switch<TriggerPhase>(who, false);
                    EntitiesStateMachineHelper::TransitionToState<InActiveState>(commands, who);
                } else {
                    commands.Add(who, PendingCancelPhase{}, TrackingIndicatorTargetTag{place.CancelTime});
                }
            });
    }

    void Cancel() {
        ForEach<With<PendingCancelPhase>, Present<ActivatedState>, Without<CompletedState, ProductionPhase, CdPhase>>(
            [&](Entity who, PoiCommonComponent& place, const Events& events, const ViewLink<GroundLoader>& ring,
                Switch<ActivatedState> active) {
                CommandBuffer& commands = Commands<EndSimulation>();
                // Coming back in time clears the whole countdown: after 4 of 5 seconds away, the
                // next absence starts at 0 again.
                if (HeroStandsIn(world, who, events)) {
                    commands.Remove<TrackingIndicatorTargetTag>(who);
                    commands.Remove<PendingCancelPhase>(who);
                    place.IntervalTimer = 0;
                    return;
                }
                if ((place.IntervalTimer += Time().Delta) < place.CancelTime) return;
                place.IntervalTimer = 0;
                // Written directly, while FailedState waits in the buffer, so code that reacts to
                // the failure already finds its reason.
                place.FinalState = PoiCommonComponent::State::Cancel;
                commands.Remove<PendingCancelPhase>(who);
                active.Off();
                commands.Switch<FailedState>(who, true);
                // Activation had set the zone to ActiveRange. It returns to TriggerRange here, and
                // the ring follows below.
                commands.Add(who, PoiTrigger(place.TriggerRange));
                sounds.ChangeBgmPriority(music, 0);
                // The failure is complete at this point. A missing ring loses only the visual
                // reset.
                if (!ring.Value) return;
                ring.Value->SetLoaderValue(0);
                ring.Value->SetImgInActive(true);
                ring.Value->Resize(place.TriggerRange);
                ring.Value->SetActiveSprite(false);
            });
    }

    GameSoundServices& sounds;
};

// Activates a POI when the hero has stood in its ring for `TriggerTime`, or when the player taps its button.
class PoiTriggerPhaseSystem final : public System {
public:
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    explicit PoiTriggerPhaseSystem(GameSoundServices& sounds) : sounds(sounds) {}

    void OnUpdate() override {
        ForEach<With<TriggerPhase>,
                Without<ActivatedState, InActiveState, FailedState, CompletedState, ProductionPhase>>(
            [&](Entity who, PoiCommonComponent& place, const Events& events, const ViewLink<GroundLoader>& ring) {
                if (!ring.Value) return;
                // Leaving early discards all progress: the timer and the loader return to 0 and
                // the POI becomes idle again.
                if (!HeroStandsIn(world, who, events)) {
                    place.IntervalTimer = 0;
                    ring.Value->SetLoaderValue(0);
                    Commands<BeginSimulation>().Switch<TriggerPhase>(who, false);
                    Commands<BeginSimulation>().Switch<InActiveState>(who, true);
                    return;
                }
                // Returns before the timer, so standing in the ring never activates such a POI and
                // its loader does not fill. The request counts only while the hero is inside,
                // because of the check above.
                if (place.TriggerType == PoiTriggerType::ManualClick) {
                    if (world.Has<RequestActivePoi>(who)) Activate(who, place, *ring.Value);
                    return;
                }
                place.IntervalTimer += Time().Delta;
                // With a TriggerTime of 2, half a second fills a quarter of the ring. A
                // TriggerTime of 0 shows a full ring without dividing, and the next line activates
                // the POI in the same update.
                ring.Value->SetLoaderValue(place.TriggerTime > 0 ? place.IntervalTimer / place.TriggerTime : 1);
                if (place.IntervalTimer >= place.TriggerTime) Activate(who, place, *ring.Value);
            });
    }

private:
    // The common end of waiting and tapping. The request is removed so that an old tap cannot
    // activate the POI again later. Collider and ring both take ActiveRange, so from now on the
    // hero has to leave that range, not TriggerRange, before CheckActivePoiSystem starts the
    // countdown.
    void Activate(Entity who, const PoiCommonComponent& place, GroundLoader& ring) {
        CommandBuffer& commands = Commands<BeginSimulation>();
        EntitiesStateMachineHelper::TransitionToState<ActivatedState>(commands, who);
        commands.Switch<TriggerPhase>(who, false);
        commands.Remove<RequestActivePoi>(who);
        commands.Add(who, PoiTrigger(place.ActiveRange));
        ring.Resize(place.ActiveRange);
        ring.SetActiveSprite(true);
        sounds.PushBackGroundMusic(music, BGMPriority::PoiBgm);
    }

    GameSoundServices& sounds;
};

void RegisterPoiTrigger(SystemList& systems) { systems.Add<CheckActivePoiSystem, PoiTriggerPhaseSystem>(); }

} // namespace Game
