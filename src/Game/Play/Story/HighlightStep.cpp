// Tutorial step that pauses the world and highlights a place in it: dark mask around it, and effects.

#include "Engine/Scene/Camera.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/RectTransform.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Game/Play/Story/Markers.h"
#include "Game/Play/Story/StorySteps.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// Settings of the step, plus IsShown, which is left out of REFLECT because it is progress at run
// time and not part of the step's data.
struct HighlightEntityTarget {
    struct EffectInfo {
        std::string EffectAddressablePath;
        Vector3 Offset; // from the target
        REFLECT(EffectInfo, EffectAddressablePath, Offset)
    };
    std::string TargetPath; // an object, or the entity that it represents (ITrackingTag)
    bool IsForce = false;   // with the dark mask
    std::vector<EffectInfo> Effects;
    bool IsShown = false;
    REFLECT(HighlightEntityTarget, TargetPath, IsForce, Effects)
};
// On a step: target entity, in place of TargetPath.
struct EntityTarget {
    Entity Value;
};

// Looks for the target at each update while the step is active, and sets up pause, mask and
// effects once it is found.
class HighlightWorldAreaSystem final : public StepSystem {
public:
    static constexpr auto Order = In<TaskSimulationSystemGroup>;

    HighlightWorldAreaSystem(WayfarWorldController& worlds, ScreenManager& screens)
        : worlds(worlds), screens(screens) {}

    void OnUpdate() override {
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>(
            [&](Entity task, HighlightEntityTarget& step) {
                if (world.IsOn<OnStateChanged>(task)) step.IsShown = false; // the step begins, perhaps again
                const auto spot = step.IsShown ? std::nullopt : SpotOf(task, step);
                // Leaves both when the highlight is already up and when the target can't be found
                // yet; in the second case the next update tries again.
                if (!spot) return;
                step.IsShown = true;
                // Created after the target is found, so that a missing target doesn't hold the
                // world paused. The subscription keeps a copy of the pointer and drops it when the
                // step's hold ends.
                auto pause = std::make_shared<WorldPause>(worlds, screens);
                HoldForStep(world, task, Subscription([pause]() mutable { pause.reset(); }));
                if (step.IsForce) ShowMask(task, *spot);
                // Effects don't depend on IsForce. A spot of (10, 0, 5) with an offset of (0, 2,
                // 0) puts the effect at (10, 2, 5).
                for (const auto& effect : step.Effects)
                    ShowForStep(world, task, effect.EffectAddressablePath).SetPosition(*spot + effect.Offset);
            });
    }

private:
    // An EntityTarget on the step wins over TargetPath. Otherwise the path is resolved, and the
    // entity behind the object is preferred to the object's own position as long as that entity
    // exists.
    std::optional<Vector3> SpotOf(Entity task, const HighlightEntityTarget& step) {
        if (const auto* target = world.Find<EntityTarget>(task)) return PlaceOf(target->Value);
        const bool isFirstLook = world.IsOn<OnStateChanged>(task);
        const Object* object = TutorialObjectCollection::GetObjectInstanceByPath(step.TargetPath, isFirstLook);
        if (!object) return std::nullopt;
        const auto* link = object->Get<ITrackingTag>();
        return link && world.Exists(link->GetEntity()) ? PlaceOf(link->GetEntity()) : object->Position();
    }

    void ShowMask(Entity task, Vector3 spot) {
        const Camera* camera = Camera::Main();
        // Without a camera or an overlay the mask is left out, while the pause and the effects
        // still apply.
        if (!camera || !screens.CurrentOverlayRoot) return;
        Object& mask = ShowForStep(world, task, "LightMask");
        mask.SetParent(screens.CurrentOverlayRoot);
        mask.SetLocalScale({1, 1, 1});
        mask.SetAsLast();
        // Has to follow SetParent, since the canvas is searched for among the mask's parents. The
        // spot then goes from world to screen pixels to the canvas's own coordinates, which may be
        // scaled differently.
        const auto& canvas = mask.GetInParents<Canvas>(true)->Owner().Require<RectTransform>();
        const Vector3 pixels = camera->WorldToScreen(spot);
        mask.Require<RectTransform>().AnchoredPosition = canvas.ScreenToLocal({pixels.x, pixels.y});
    }

    WayfarWorldController& worlds;
    ScreenManager& screens;
};

} // namespace

void RegisterHighlightSteps(SystemList& systems) {
    AddTaskWord<HighlightEntityTarget, ITaskActiveActionComponentConverter>("HighlightEntityTarget");
    systems.Add<HighlightWorldAreaSystem>();
}

} // namespace Game
