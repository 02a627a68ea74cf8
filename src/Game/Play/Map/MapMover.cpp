/*
 * Pans and scales a map inside a window. Drags, glides, centring and zoom all end in MoveTo, the
 * one place that writes the map's position, so the clamp there holds for each of them. Drags and
 * GlideTo leave a speed that Update damps and applies frame by frame; a new touch cancels it.
 */
#include "Game/Play/Map/MapMover.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/EventSystem.h"

namespace Game {

std::optional<float> PinchOf(const PointerEvent& drag) {
    const auto touches = EventSystem::Current().Touches();
    if (touches.size() < 2) return std::nullopt;
    const Touch& other = touches[drag.Finger == touches[0].Finger ? 1 : 0];
    // The other finger counts as still during this event. If the fingers were 200 apart and this
    // one moves 20 outwards, the factor is 220 / 200 = 1.1.
    const Vector2 now = drag.Position - other.Position, before = now - drag.Delta;
    return Length(before) > 1 && Length(now) > 1 ? Length(now) / Length(before) : 1;
}

float MapMover::Scale() const { return zoomHandlerView ? zoomHandlerView->Owner().LocalScale().x : 1; }

void MapMover::Reset() {
    speed = {};
    Zoom((uxConfig.minScale + uxConfig.maxScale) / 2);
    MoveTo({});
}

void MapMover::CenterOn(Vector2 place) {
    speed = {};
    MoveTo(place * -1.f);
}

// Starts a glide whose inertia ends exactly at `place`.
void MapMover::GlideTo(Vector2 place) {
    // Update damps before it moves, so the steps add up to speed * d / (1 - d). With d = 0.9 that
    // is 9 times the speed, hence a ninth of the distance here.
    speed = (place * -1.f - mapImageHolder->AnchoredPosition) * (1 / uxConfig.dragDamp - 1);
}

void MapMover::Zoom(float scale) {
    if (!zoomHandlerView) return;
    scale = std::clamp(scale, uxConfig.minScale, uxConfig.maxScale);
    zoomHandlerView->Owner().SetLocalScale({scale, scale, 1});
    // Zooming out narrows the limits, so the old position has to be clamped again.
    MoveTo(mapImageHolder->AnchoredPosition);
}

// Clamped: the window never shows anything beyond the map's edge.
void MapMover::MoveTo(Vector2 position) {
    const float scale = Scale();
    const Vector2 map = mapImageHolder->Size(), window = Window().Size();
    // Positions are in unscaled map units. A map of 1000 at scale 2 in a window of 800 may move
    // (2000 - 800) / 4 = 300 either way; a map smaller than the window stays centred.
    const Vector2 limit{std::max((map.x * scale - window.x) / (2 * scale), 0.f),
                        std::max((map.y * scale - window.y) / (2 * scale), 0.f)};
    mapImageHolder->AnchoredPosition = {std::clamp(position.x, -limit.x, limit.x),
                                        std::clamp(position.y, -limit.y, limit.y)};
}

void MapMover::OnPointerDown(PointerEvent&) {
    speed = {};
    OnTouched();
}

void MapMover::OnDrag(PointerEvent& event) {
    if (const auto pinch = PinchOf(event)) return Zoom(Scale() * *pinch);
    isHeld = true;
    speed =
        (Window().ScreenToLocal(event.Position) - Window().ScreenToLocal(event.Position - event.Delta)) * (1 / Scale());
    MoveTo(mapImageHolder->AnchoredPosition + speed);
}

void MapMover::OnScroll(PointerEvent& event) { Zoom(Scale() * std::pow(1.1f, event.Scroll.y)); }

void MapMover::Update() {
    if (std::exchange(isHeld, false) || speed == Vector2()) return;
    speed = speed * uxConfig.dragDamp;
    if (EventSystem::Current().IsTouched() || Length(speed) < uxConfig.stopThreshold)
        speed = {};
    else
        MoveTo(mapImageHolder->AnchoredPosition + speed);
}

} // namespace Game
