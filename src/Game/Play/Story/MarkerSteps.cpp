// Systems of the markers that Markers.h describes.

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Game/Play/Story/ArrowNavigation.h"
#include "Game/Play/Story/Markers.h"
#include "Game/Play/Story/StorySteps.h"
#include "Game/Screens/Widgets/Behaviours.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/WorldMap/Components.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// ---- Arrow above all screens

class SpawnArrowNavigationSystem final : public ShowingSystem {
public:
    explicit SpawnArrowNavigationSystem(ScreenManager& screens) : screens(screens) {}
    void OnUpdate() override {
        WhenShown<SpawnArrowComponent>([&](Entity task, const SpawnArrowComponent& step) {
            Place(ShowForStep(world, task, step.AddressablePath), step);
        });
    }

private:
    // Places the arrow on the screen or in the world. A template without RectTransform takes the
    // world branch even if IsUIObj is set.
    void Place(Object& arrow, const SpawnArrowComponent& step) {
        arrow.SetParent(screens.CurrentOverlayRoot);
        arrow.SetLocalScale({1, 1, 1});
        auto* rect = step.IsUIObj ? arrow.Get<RectTransform>() : nullptr;
        if (rect) {
            // The anchor comes first, because the anchored position is measured from it.
            UIUtilities::SetAnchor(*rect, step.Anchor);
            rect->AnchoredPosition = {step.Position.x, step.Position.y};
        } else {
            arrow.SetPosition(step.Position);
        }
        // Set after placing, so that the animation finds the arrow at its final position.
        if (auto* animation = arrow.Get<IAnimation>()) animation->IsReady = true;
        auto* navigation = step.TargetGameObjectPath.empty() ? nullptr : arrow.Get<ArrowNavigation>();
        if (navigation) navigation->InitTarget(step.TargetGameObjectPath);
    }

    ScreenManager& screens;
};

// ---- Arrow at the hero's feet

// On a step whose target has been found.
struct ActivatedTrackingIndicatorTag {};
// On the entity to which the arrow points because of a step.
struct TrackedByStep {
    std::string Target;
    bool IsTemporary = false; // created for the arrow only
};

// Keeps the arrow's target in line with the steps in three passes: explicit clean-ups, steps that
// are no longer active, then active steps whose target hasn't been found. Removal comes before
// adding, so a target given up and requested again in one update ends up tracked.
class SetupTrackingIndicatorTargetSystem final : public StepSystem {
public:
    void OnUpdate() override {
        WhenCompleted<CleanupTrackingIndicatorTargetTag>(
            [&](Entity, const CleanupTrackingIndicatorTargetTag& step) { Forget(step.Target); });
        ForEach<With<ActivatedTrackingIndicatorTag>, Without<ActivatedState>>(
            [&](Entity task, const ActivateTrackingIndicatorTargetTag& step) {
                world.Remove<ActivatedTrackingIndicatorTag>(task); // the step may begin again
                // Without IsCleanupOnComplete the arrow outlives its step, until a
                // CleanupTrackingIndicatorTargetTag with the same Target completes.
                if (step.IsCleanupOnComplete) Forget(step.Target);
            });
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState, ActivatedTrackingIndicatorTag>>(
            [&](Entity task, const ActivateTrackingIndicatorTargetTag& step) {
                // The mark is added only on success, so a step whose target doesn't exist yet is
                // tried again at the next update.
                if (Follow(step, world.Has<StepShows>(task))) world.Add(task, ActivatedTrackingIndicatorTag{});
            });
    }

private:
    // Removes one tracked entity with this target, the first that is found; an unknown target
    // changes nothing.
    void Forget(const std::string& target) {
        Entity found;
        ForEach<IncludeDisabled>([&](Entity who, const TrackedByStep& tracked) {
            if (!found && tracked.Target == target) found = who;
        });
        if (!found) return;
        // An entity made for the arrow has no other use and goes entirely. One that belongs to the
        // game loses just the two components.
        if (world.Get<TrackedByStep>(found).IsTemporary) return world.Destroy(found);
        world.Remove<TrackingIndicatorTargetTag>(found);
        world.Remove<TrackedByStep>(found);
    }

    // False while the target doesn't exist.
    bool Follow(const ActivateTrackingIndicatorTargetTag& step, bool isFirstLook) {
        Entity who;
        std::optional<Vector3> place;
        if (step.TargetType == TrackingTargetType::Poi) {
            place = PlaceOfPoint(step.Target);
        } else if (const Object* object = TutorialObjectCollection::GetObjectInstanceByPath(step.Target, isFirstLook)) {
            // The position is taken even when the object has a linked entity, as that entity may
            // turn out to be unusable below.
            place = object->Position();
            if (auto* link = object->Get<InitGameObjectHybridLink>())
                who = link->LinkedEntity;
            else if (auto* own = object->Get<EntityBehaviour>())
                who = own->LinkedEntity;
        }
        if (!place) return false;
        // True for map points, for objects without an entity and for disabled entities. The arrow
        // then points at a new entity that stays where the target was at this moment; an enabled
        // entity is tracked directly.
        const bool isTemporary = !world.IsEnabled(who);
        if (isTemporary)
            who = world.Create(EntityName{"TutorialTarget"}, LocalTransform{*place},
                               WorldTransform{Matrix4::Trs(*place, {}, 1)});
        world.Add(who, TrackingIndicatorTargetTag{-1, step.DistanceDisable});
        world.Add(who, TrackedByStep{step.Target, isTemporary});
        return true;
    }

    // Position of a map point, also in a zone that is not loaded.
    std::optional<Vector3> PlaceOfPoint(Name id) {
        std::optional<Vector3> place;
        ForEach<IncludeDisabled>([&](const Buffer<InteractivePointBlob>& points) {
            for (const InteractivePointBlob& point : points) {
                if (!place && point.PointId == id) place = point.Position;
            }
        });
        return place;
    }
};

// ---- Other objects

struct SpawnGameObjectSystem final : ShowingSystem {
    static constexpr auto Order = In<TaskPresentationSystemGroup>.First(); // the same step may point at the object

    void OnUpdate() override {
        WhenShown<SpawnGameObjectTag>([&](Entity task, const SpawnGameObjectTag& step) {
            Object& shown = ShowForStep(world, task, step.ObjectAddress);
            Object* parent = TutorialObjectCollection::GetObjectInstanceByPath(step.Parent);
            // Without the parent the object still appears, at the place its template gives it.
            if (!parent) return;
            shown.SetParent(parent);
            shown.SetLocalScale({1, 1, 1});
            shown.SetRotation({}); // upright, although the parent may be tilted
            // The offset is added along the world's axes, so the parent's rotation and scale don't
            // affect it: a parent at (4, 0, 2) and an offset of (0, 1, 0) give (4, 1, 2).
            shown.SetPosition(parent->Position() + step.LocalPosition);
        });
    }
};

} // namespace

void RegisterMarkerSteps(SystemList& systems) {
    RegisterComponents<ArrowNavigation, TrackingMono>();
    AddTaskWord<SpawnArrowComponent, ITaskActiveActionComponentConverter>("SpawnArrowComponent");
    AddTaskWord<ActivateTrackingIndicatorTargetTag, ITaskActiveActionComponentConverter>(
        "ActivateTrackingIndicatorTargetTag");
    // Uses the converter for completion, unlike the other words here, because this step acts when
    // it is completed and not when it begins.
    AddTaskWord<CleanupTrackingIndicatorTargetTag, ITaskCompleteActionComponentConverter>(
        "CleanupTrackingIndicatorTargetTag");
    AddTaskWord<SpawnGameObjectTag, ITaskActiveActionComponentConverter>("SpawnGameObjectTag");
    systems.Add<SpawnArrowNavigationSystem, SetupTrackingIndicatorTargetSystem, SpawnGameObjectSystem>();
}

} // namespace Game
