#include "Engine/UI/ScrollView.h"

#include "Engine/Scene/Scene.h"

namespace Engine {

namespace {

// Rubber-band effect: dragging beyond the end moves the content less and less, at most by the window's size.
float Stretch(float beyond, float window) {
    return (1 - 1 / (std::abs(beyond) * 0.55f / std::max(window, 1.f) + 1)) * window * (beyond < 0 ? -1.f : 1.f);
}

// Nested scroll views: a drag along an axis on which the inner view doesn't scroll, or has nothing to scroll, belongs to
// the one around it.
ScrollView* OuterViewFor(const ScrollView& inner, const PointerEvent& event) {
    const Vector2 moved = event.Position - event.PressPosition, room = inner.MaxPosition();
    const bool isSideways = std::abs(moved.x) > std::abs(moved.y);
    if (moved == Vector2{} || (isSideways ? room.x : room.y) >= 1) return nullptr;
    for (Object* around = inner.Owner().Parent(); around; around = around->Parent()) {
        auto* view = around->Get<ScrollView>();
        if (view && view->DragEnabled && (isSideways ? view->Horizontal : view->Vertical)) return view;
    }
    return nullptr;
}

} // namespace

Vector2 ScrollView::WindowSize() const { return Window().Size(); }

Vector2 ScrollView::Position() const {
    return Content ? Vector2{Horizontal ? -Content->AnchoredPosition.x : 0, Vertical ? Content->AnchoredPosition.y : 0}
                   : Vector2{};
}

Vector2 ScrollView::MaxPosition() const {
    if (!Content) return {};
    Vector2 room = Content->Size() - WindowSize();
    return {Horizontal ? std::max(room.x, 0.f) : 0, Vertical ? std::max(room.y, 0.f) : 0};
}

void ScrollView::MoveTo(Vector2 position) {
    if (!Content) return;
    placed = true;
    // The content starts at the upper left corner, whatever its anchors are.
    if (Horizontal) {
        Content->AnchorMin.x = Content->AnchorMax.x = Content->Pivot.x = 0;
        Content->AnchoredPosition.x = -position.x;
    }
    if (Vertical) {
        Content->AnchorMin.y = Content->AnchorMax.y = Content->Pivot.y = 1;
        Content->AnchoredPosition.y = position.y;
    }
}

void ScrollView::SetPosition(Vector2 position) {
    Vector2 max = MaxPosition();
    MoveTo({std::clamp(position.x, 0.f, max.x), std::clamp(position.y, 0.f, max.y)});
    Stop();
    OnPositionChanged();
}

Vector2 ScrollView::NormalizedPosition() const {
    Vector2 position = Position(), max = MaxPosition();
    return {max.x > 0 ? position.x / max.x : 0, max.y > 0 ? 1 - position.y / max.y : 1};
}

void ScrollView::SetNormalizedPosition(Vector2 normalized) {
    SetPosition(MaxPosition() * Vector2{Clamp01(normalized.x), 1 - Clamp01(normalized.y)});
}

void ScrollView::Update() {
    if (!Content) return;
    if (!std::exchange(placed, true)) MoveTo(last);
    float delta = Scene::UnscaledDelta();
    Vector2 position = Position(), max = MaxPosition();
    if (dragged) {
        if (delta > 0) Velocity = Lerp(Velocity, (position - last) / delta, std::min(delta * 10, 1.f));
    } else {
        auto move = [&](float& place, float& speed, float end) {
            float beyond = place < 0 ? place : place > end ? place - end : 0;
            if (beyond != 0) {
                // Springs back to the end, most of the way within 0.1 s.
                speed = 0;
                place =
                    Elastic && std::abs(beyond) > 0.5f ? place - beyond * (1 - std::exp(-12 * delta)) : place - beyond;
            } else if (speed != 0) {
                speed = Inertia && std::abs(speed) > 10 ? speed * std::pow(Slowdown, delta) : 0;
                place += speed * delta;
                if (!Elastic) place = std::clamp(place, 0.f, end);
            }
        };
        Vector2 next = position;
        move(next.x, Velocity.x, max.x);
        move(next.y, Velocity.y, max.y);
        if (next != position) MoveTo(next);
    }
    position = Position();
    if (position != last) {
        last = position;
        OnPositionChanged();
        OnScrolled.Invoke(NormalizedPosition());
    }
}

void ScrollView::OnPotentialDrag(PointerEvent& event) {
    // A touch that stops a gliding list clicks nothing. Below 100 units per second, the list glides by at most 3 mm.
    if (Length(Velocity) > 100) event.CanClick = false;
    Stop();
    // Fingers roll by up to 6 mm. That is still a tap, unless it scrolls this view or one around it.
    constexpr float roll = 96, scroll = 24;
    if (event.Dragged == Owner()) event.DragThreshold = {roll, roll};
    const Vector2 room = DragEnabled ? MaxPosition() : Vector2{};
    if (room.x >= 1) event.DragThreshold.x = std::min(event.DragThreshold.x, scroll);
    if (room.y >= 1) event.DragThreshold.y = std::min(event.DragThreshold.y, scroll);
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (ScrollView* outer = OuterViewFor(*this, event)) {
        event.Dragged = outer->Owner();
        return outer->OnBeginDrag(event);
    }
    dragged = DragEnabled;
    grip = Window().ScreenToLocal(event.Position);
    start = last = Position();
}

void ScrollView::OnDrag(PointerEvent& event) {
    // A drag handed over from another object begins here without OnBeginDrag.
    if (!dragged && DragEnabled) OnBeginDrag(event);
    if (!dragged) return;
    Vector2 moved = Window().ScreenToLocal(event.Position) - grip, max = MaxPosition(), window = WindowSize();
    Vector2 wanted = start + Vector2{Horizontal ? -moved.x : 0, Vertical ? moved.y : 0};
    auto hold = [&](float place, float end, float length) {
        float inside = std::clamp(place, 0.f, end);
        return Elastic && place != inside ? inside + Stretch(place - inside, length) : inside;
    };
    MoveTo({hold(wanted.x, max.x, window.x), hold(wanted.y, max.y, window.y)});
    OnPositionChanged();
}

void ScrollView::OnEndDrag(PointerEvent&) { dragged = false; }

void ScrollView::OnScroll(PointerEvent& event) {
    if (!WheelEnabled) return;
    Vector2 step = event.Scroll * WheelStep;
    SetPosition(Position() + (Vertical ? Vector2{step.x, -step.y} : Vector2{step.x - step.y, 0}));
}

} // namespace Engine
