// POI steps for presentation only: animations, VFX, music, chat boxes, toasts.

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Game/Rules/Services/SpawnVfx.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/World/InteractivePoint/GroundLoader.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POIModule/PoiViews.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

// The distance goes into x, so a negative value moves the figures to the left.
struct TweenMoveVisualController {
    Name TargetTag;
    float Distance = 0, Duration = 0; // metres to the right, seconds
    REFLECT(TweenMoveVisualController, TargetTag, Distance, Duration)
};
struct PlayAnimation {
    std::string AnimationName; // state of the figure
    Name TargetTag;
    REFLECT(PlayAnimation, AnimationName, TargetTag)
};
// Same fields as PlayAnimation, but a type of its own, because the type decides when the step
// runs: this one at initialisation, its base at activation. The handler takes the base, so both
// share Play.
struct SetupAnimationInitialState : PlayAnimation {
    REFLECT_DERIVED(SetupAnimationInitialState, PlayAnimation)
};
struct PlayBGM {
    Name BGMName;
    int Priority = 0;
    REFLECT(PlayBGM, BGMName, Priority)
};
struct ShowChatBox {
    std::vector<std::string> Message; // keys of localised texts
    float Duration = 1, Frequency = 0.5f;
    bool IsLoop = true, RandomMessage = false;
    Name TargetTag;
    REFLECT(ShowChatBox, Message, Duration, Frequency, IsLoop, RandomMessage, TargetTag)
};
// Differs from ShowChatBox only in running at initialisation. Both end in Say.
struct InitializeChatBox : ShowChatBox {
    REFLECT_DERIVED(InitializeChatBox, ShowChatBox)
};
struct ShowToastMessage {
    std::string Message;
    REFLECT(ShowToastMessage, Message)
};
enum class ChangeTriggerVisualType { Trigger, Complete };
REFLECT_ENUM(ChangeTriggerVisualType, Trigger, Complete)
struct ChangeTriggerVisual {
    ChangeTriggerVisualType State = ChangeTriggerVisualType::Trigger;
    Name TargetTag;
    REFLECT(ChangeTriggerVisual, State, TargetTag)
};
struct HideEntityView {
    Name TargetTag;
    REFLECT(HideEntityView, TargetTag)
};
struct PlayVfx {
    Name AddressablePath;
    float Duration = 0;
    Name TargetTag;
    REFLECT(PlayVfx, AddressablePath, Duration, TargetTag)
};
struct PlayVfxFromTargetToTarget {
    Name VfxPath, FromTargetTag, ToTargetTag;
    REFLECT(PlayVfxFromTargetToTarget, VfxPath, FromTargetTag, ToTargetTag)
};
struct ResizeCollider {
    static constexpr int Box = 0, Capsule = 1;
    Name TargetTag;
    float Range = 0;
    int ShapeType = Box; // gives a sphere; unknown values resize only the ring
    REFLECT(ResizeCollider, TargetTag, Range, ShapeType)
};

// Start and End are fixed when the effect is created, so it does not follow entities that move
// during the flight. The component is removed on arrival.
struct MoveFromToComponent {
    Vector3 Start, End;
    float Duration = 0, Elapsed = 0;
};
// The flight time in seconds serves both as the duration passed to CreateVfx and as the travel
// time, which keeps the two equal.
constexpr float flight = 2, effectScale = 2;

// Each handler resolves its tag to entities and then looks for the view it needs; a target without
// that view is skipped silently. The choice of ForTagged, ForActive or ForLiving decides which
// entities a step reaches, so it is part of the step's behaviour. The two services are held by
// reference and must outlive the system.
class PlaySceneryStepsSystem final : public StepSystem {
public:
    PlaySceneryStepsSystem(GameSoundServices& sounds, ToastMessageService& toasts) : sounds(sounds), toasts(toasts) {}

    void OnUpdate() override {
        // Unlike PlayAnimation below, this does not ask for ActivatedState, so that idle POIs get
        // their first pose too.
        WhenInitialized<SetupAnimationInitialState>([&](Entity, const PlayAnimation& step) {
            ForTagged(step.TargetTag, [&](Entity target) { Play(target, step); });
        });
        // Entities that are not POIs have no such state to check and always play.
        WhenActivated<PlayAnimation>([&](Entity, const PlayAnimation& step) {
            ForTagged(step.TargetTag, [&](Entity target) {
                // The tag matches all POIs of one type, but only the active chest opens.
                if (!world.Has<PoiCommonComponent>(target) || world.IsOn<ActivatedState>(target)) Play(target, step);
            });
        });
        WhenInitialized<InitializeChatBox>([&](Entity, const ShowChatBox& step) { Say(step); });
        WhenActivated<ShowChatBox>([&](Entity, const ShowChatBox& step) { Say(step); });
        WhenActivated<TweenMoveVisualController>([&](Entity, const TweenMoveVisualController& step) { Slide(step); });
        WhenActivated<PlayBGM>([&](Entity, const PlayBGM& step) { Play(step); });
        WhenCompleted<PlayBGM>([&](Entity, const PlayBGM& step) { Play(step); });
        WhenActivated<ShowToastMessage>([&](Entity, const ShowToastMessage& step) { toasts.ShowText(step.Message); });
        WhenActivated<ChangeTriggerVisual>([&](Entity, const ChangeTriggerVisual& step) {
            ForActive(step.TargetTag, [&](Entity target) {
                GroundLoader* ring = FindView<GroundLoader>(world, target);
                if (!ring) return;
                // Everything but Complete selects the trigger sprite.
                step.State == ChangeTriggerVisualType::Complete ? ring->SetCompleteSprite() : ring->SetTriggerSprite();
            });
        });
        WhenActivated<HideEntityView>([&](Entity, const HideEntityView& step) {
            ForActive(step.TargetTag, [&](Entity target) {
                if (VisualController* view = ViewOf(target)) view->HideFigures();
            });
        });
        WhenActivated<PlayVfx>([&](Entity, const PlayVfx& step) {
            ForTagged(step.TargetTag, [&](Entity target) {
                CreateVfx(world, step.AddressablePath, target, step.Duration, effectScale);
            });
        });
        WhenActivated<PlayVfxFromTargetToTarget>([&](Entity, const PlayVfxFromTargetToTarget& step) { Fly(step); });
        WhenActivated<ResizeCollider>([&](Entity, const ResizeCollider& step) { Resize(step); });
    }

private:
    // The controller of the whole view. Its parts may have their own, and the entity is linked to the last one only.
    VisualController* ViewOf(Entity target) const {
        // Null if there is no link, the object is gone or it has no controller of its own. Callers
        // must check.
        const auto* link = world.Find<GameObjectHybridLink>(target);
        return link && link->Value ? link->Value->Get<VisualController>() : nullptr;
    }

    void Play(Entity target, const PlayAnimation& step) {
        // A target may be linked to a single figure, to a group of figures or to both, so both are
        // tried. A group passes the state on to each controller among its children.
        if (auto* figure = FindView<VisualController>(world, target)) figure->SetState(step.AnimationName);
        if (auto* figures = FindView<BasePoiVisualController>(world, target)) figures->SetState(step.AnimationName);
    }
    void Play(const PlayBGM& step) { sounds.PushBackGroundMusic(step.BGMName.View(), step.Priority); }

    void Say(const ShowChatBox& step) {
        // Show cancels the bubble's running timer, so a later step replaces the earlier one,
        // including its loop.
        ForLiving(step.TargetTag, [&](Entity target) {
            if (auto* bubble = FindView<UIChatBoxDecor>(world, target))
                bubble->Show(step.Message, step.Duration, step.Frequency, step.IsLoop, step.RandomMessage);
        });
    }

    void Slide(const TweenMoveVisualController& step) {
        ForTagged(step.TargetTag, [&](Entity target) {
            if (VisualController* view = ViewOf(target)) view->MoveFigures({step.Distance, 0, 0}, step.Duration);
        });
    }

    // Sends one effect from each source to a single destination. Three sources and two
    // destinations give three effects, all flying to the destination visited last.
    void Fly(const PlayVfxFromTargetToTarget& step) {
        Entity to;
        ForTagged(step.ToTargetTag, [&](Entity target) { to = target; }); // the last match
        // Checked before any effect is created: without a destination there would be effects that
        // go nowhere.
        if (!to) return;
        ForTagged(step.FromTargetTag, [&](Entity from) {
            const Entity effect = CreateVfx(world, step.VfxPath, from, flight, effectScale);
            // Both places are read now. From here on MoveFromToSystem moves the effect.
            world.Add(effect, MoveFromToComponent{PlaceOf(from), PlaceOf(to), flight});
        });
    }

    void Resize(const ResizeCollider& step) {
        ForActive(step.TargetTag, [&](Entity target) {
            // A target without a collider is left out altogether, and its ring keeps its size as
            // well.
            if (!world.Has<PhysicsCollider>(target)) return;
            // Uses the same shape as activation and cancelling do, so that the zone stays
            // consistent with theirs.
            if (step.ShapeType == ResizeCollider::Capsule) world.Add(target, PoiTrigger(step.Range));
            if (step.ShapeType == ResizeCollider::Box) {
                world.Add(target, PhysicsCollider::Sphere({}, step.Range)
                                      .With(CollisionResponse::RaiseTriggerEvents, PhysicLayerMask::POI,
                                            PhysicLayerMask::Everything));
            }
            // Outside the shape cases, so that the visible ring gets the new range whichever shape
            // was chosen.
            if (GroundLoader* ring = FindView<GroundLoader>(world, target)) ring->Resize(step.Range);
        });
    }

    GameSoundServices& sounds;
    ToastMessageService& toasts;
};

// Moves a VFX in a straight line from one entity to another.
struct MoveFromToSystem final : System {
    void OnUpdate() override {
        ForEach([&](Entity who, MoveFromToComponent& flight, LocalTransform& place) {
            flight.Elapsed += Time().Delta;
            // After 0.5 s of a 2 s flight the share is 0.25. The clamp stops a long frame from
            // overshooting: 2.1 s still gives 1. A duration of 0 counts as arrived, which also
            // avoids a division by zero.
            const float share = flight.Duration > 0 ? Clamp01(flight.Elapsed / flight.Duration) : 1;
            place.Position = Lerp(flight.Start, flight.End, share);
            // Removed only after the position was written, so the effect ends exactly at End.
            if (share >= 1) world.Remove<MoveFromToComponent>(who);
        });
    }
};

} // namespace

// The converter given to a word must match its handler in PlaySceneryStepsSystem: Initialize goes
// with WhenInitialized, Active with WhenActivated. PlayBGM has two converters and therefore two
// handlers. A new step needs both the word here and the handler there.
void RegisterSceneryOfPlaces(SystemList& systems) {
    using Initialize = ITaskInitializeComponentConverter;
    using Active = ITaskActiveActionComponentConverter;
    AddTaskWord<ChangeTriggerVisual, Active>("ChangeTriggerVisual");
    AddTaskWord<HideEntityView, Active>("HideEntityView");
    AddTaskWord<InitializeChatBox, Initialize>("InitializeChatBox");
    AddTaskWord<PlayAnimation, Active>("PlayAnimation");
    AddTaskWord<PlayBGM, Active, ITaskCompleteActionComponentConverter>("PlayBGM");
    AddTaskWord<PlayVfx, Active>("PlayVfx");
    AddTaskWord<PlayVfxFromTargetToTarget, Active>("PlayVfxFromTargetToTarget");
    AddTaskWord<ResizeCollider, Active>("ResizeCollider");
    AddTaskWord<SetupAnimationInitialState, Initialize>("SetupAnimationInitialState");
    AddTaskWord<ShowChatBox, Active>("ShowChatBox");
    AddTaskWord<ShowToastMessage, Active>("ShowToastMessage");
    AddTaskWord<TweenMoveVisualController, Active>("TweenMoveVisualController");
    systems.Add<PlaySceneryStepsSystem, MoveFromToSystem>();
}

} // namespace Game
