/*
 * Keeps one indicator view for each tracking signal received and removes it on the matching
 * untrack signal. After the camera has moved, each indicator is tested against the viewport: a
 * visible point hides its indicator, any other puts it on a circle in the point's direction, with
 * the arrow turned the same way.
 */
#include "Game/Play/Map/Minimap.h"

#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Template.h"
#include "Game/World/WorldMap/Components.h"

namespace Game {

void IndicatorHandler::RotateArrow(float degrees) {
    const float angle = degrees * DegToRad;
    arrow->AnchoredPosition = Vector2{std::cos(angle), std::sin(angle)} * 25;
    arrow->Owner().SetLocalEuler({0, 0, degrees});
}

void MinimapHandler::OnConstructed(SignalBus& signals) {
    subscriptions += signals.Subscribe<TrackingPointSignal>([this](const auto& point) { OnGetSignal(point); });
    subscriptions += signals.Subscribe<UnTrackPointSignal>([this](const auto& point) { OnUnTrackPoint(point); });
}

void MinimapHandler::OnGetSignal(const TrackingPointSignal& point) {
    auto& view = Instantiate<IndicatorHandler>("Indicator", &Owner());
    const std::pair<PointTypeOption, Name> icons[] = {{PointTypeOption::Boss, boss},
                                                      {PointTypeOption::Miner, miner},
                                                      {PointTypeOption::Dungeon, dungeon},
                                                      {PointTypeOption::Town, building}};
    for (const auto& [type, icon] : icons) {
        // Without a match or a configured icon, the sprite of the template stays.
        if (EnumText(type) == point.Type && !icon.Empty()) view.SetIcon(icon.ToString());
    }
    indicators.push_back({point.Id, point.Position, view});
}

void MinimapHandler::OnUnTrackPoint(const UnTrackPointSignal& point) {
    auto found = std::ranges::find(indicators, point.Id, &Indicator::Id);
    if (found == indicators.end()) return;
    // The view can be destroyed before its entry is, so the reference is tested first.
    if (found->View) found->View->Owner().Destroy();
    indicators.erase(found);
}

void MinimapHandler::LateUpdate() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    for (const Indicator& indicator : indicators) UpdateMinimapIndicator(indicator, *camera);
}

void MinimapHandler::UpdateMinimapIndicator(const Indicator& indicator, const Camera& camera) const {
    const Vector3 seen = camera.WorldToViewport(indicator.Position);
    const bool isOutOfView = seen.x < 0 || seen.x > 1 || seen.y < 0 || seen.y > 1;
    indicator.View->Owner().SetActive(isOutOfView);
    if (!isOutOfView) return;
    // Viewport offsets are shares of the screen, so they are scaled by the view's extents to get a
    // true angle. With half extents 2 by 1, a point at (1.5, 1.5) gives (2, 1), which is about 27
    // degrees and not 45.
    const Vector2 half = camera.HalfView(seen.z);
    const Vector2 way = Normalize(Vector2{(seen.x - 0.5f) * half.x, (seen.y - 0.5f) * half.y});
    // Half the width of this object, less a margin of 50 units for icon and arrow.
    const float radius = Owner().Get<RectTransform>()->Width() / 2 - 50;
    indicator.View->Owner().Get<RectTransform>()->AnchoredPosition = way * radius;
    indicator.View->RotateArrow(std::atan2(way.y, way.x) * RadToDeg);
}

} // namespace Game
