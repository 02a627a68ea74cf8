/*
 * Shows arrows that point to targets outside the camera's view. The system collects positions and
 * types at each update, borrows a view from the pool and attaches it to the current root screen.
 * The view turns each position into a direction from the screen's centre and hands place, angle
 * and icon to one arrow. When there is nothing to show, the view goes back to the pool.
 */
#include "Game/World/View/PointerTracker.h"

#include "Engine/Scene/Camera.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/World/WorldController/Groups.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

void PointerTrackerArrowView::Render(const std::string& icon, Vector2 place, float degrees) {
    Owner().SetActive(true);
    Owner().Get<RectTransform>()->AnchoredPosition = place;
    iconImage->Owner().SetActive(!icon.empty());
    iconImage->Sprite = icon;
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    // With an icon the arrow circles it at orbitRadius: 0 degrees is to the right, 90 above.
    // Without one it sits in the centre.
    arrowTransform->AnchoredPosition = Vector2{std::cos(angle), std::sin(angle)} * (icon.empty() ? 0 : orbitRadius);
    arrowTransform->Owner().SetLocalRotation(Quaternion::Euler({0, 0, degrees}));
}

void PointerTrackerView::RenderTargets(const std::vector<PointerTrackerRenderData>& targets, const Camera& camera) {
    size_t shown = 0;
    const Vector2 size = Owner().Get<RectTransform>()->Size();
    // Never negative, because std::clamp needs its lower bound not to exceed the upper. A width of
    // 1920 with a padding of 40 gives 920.
    const Vector2 limit{std::max(size.x / 2 - edgePadding, 0.f), std::max(size.y / 2 - edgePadding, 0.f)};
    for (const PointerTrackerRenderData& target : targets) {
        const Vector3 seen = camera.WorldToViewport(target.WorldPosition);
        // A target in view needs no arrow.
        if (seen.z >= 0 && seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1) continue;
        // A point behind the camera is projected mirrored, so its direction is reversed: x of 0.8
        // behind the camera gives -0.3, an arrow to the left.
        const Vector2 way = Vector2{seen.x - 0.5f, seen.y - 0.5f} * (seen.z < 0 ? -1.f : 1.f);
        // Arrows are copied from the template only when the existing ones run out, and are kept
        // for later updates.
        if (shown == arrows.size())
            arrows.push_back(*templateArrow->Owner().Copy(&Owner()).Get<PointerTrackerArrowView>());
        auto look = std::ranges::find(visualConfigs, target.Type, &PointerTrackerVisualConfig::Type);
        // An x of 1.5 in the viewport is 1 from the centre, or 1920 on a panel of that width, and
        // is clamped to 920. The axes are clamped separately; the angle uses the unclamped
        // direction.
        arrows[shown++]->Render(
            look == visualConfigs.end() ? "" : look->IconSprite,
            {std::clamp(way.x * size.x, -limit.x, limit.x), std::clamp(way.y * size.y, -limit.y, limit.y)},
            std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    }
    // Hides the arrows left over from an update with more targets.
    for (; shown < arrows.size(); ++shown) arrows[shown]->Owner().SetActive(false);
}

namespace {

// Shows the arrows above the current root screen while there are targets.
class PointerTrackerSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    explicit PointerTrackerSystem(ScreenManager& screens) : screens(screens) {}

    void OnUpdate() override {
        targets.clear();
        ForEach<IncludeDisabled, With<PointerTargetTag>>([&](Entity entity, const WorldTransform& place) {
            const auto* kind = world.Find<PointerTargetTypeComponent>(entity);
            targets.push_back({place.Position(), kind ? kind->Type : PointerTargetType::Default});
        });
        Object* root = screens.CurrentRootScreen;
        // Without targets, a root screen or a main camera the view is returned, and a later update
        // spawns one again.
        if (targets.empty() || !root || !Camera::Main()) return Release();
        if (!view) view = ObjectPoolManager::Instance().Spawn<PointerTrackerView>("PointerTrackerView", root);
        // The root screen may have changed since the view was spawned.
        if (view->Owner().Parent() != root) view->Owner().SetParent(root, Keep::Local);
        // Repeated at each update, since the screen may have gained children that would cover the
        // arrows.
        view->Owner().SetAsLast();
        view->RenderTargets(targets, *Camera::Main());
    }
    void OnStopRunning() override { Release(); }
    void OnDestroy() override { Release(); }

private:
    void Release() {
        if (view) ObjectPoolManager::Instance().Recycle(&view->Owner());
        // Cleared so that the view isn't recycled twice: OnUpdate, OnStopRunning and OnDestroy can
        // all call Release, one after another.
        view = nullptr;
    }

    ScreenManager& screens;
    std::vector<PointerTrackerRenderData> targets;
    Ref<PointerTrackerView> view;
};

} // namespace

void RegisterPointerTracker(SystemList& systems) {
    RegisterComponents<PointerTrackerArrowView, PointerTrackerView>();
    systems.Add<PointerTrackerSystem>();
}

} // namespace Game
