#include "Engine/UI/Slider.h"

namespace Engine {

void Slider::Set(float value, bool notify) {
    value = std::clamp(value, std::min(Min, Max), std::max(Min, Max));
    if (WholeNumbers) value = static_cast<float>(RoundHalfEven(value));
    if (value == Value) return;
    Value = value;
    if (notify) OnChanged.Invoke(value);
}

float Slider::Normalized() const { return Max == Min ? 0 : Clamp01((Value - Min) / (Max - Min)); }

void Slider::Frame(DrawState& state) {
    Pressable::Frame(state);
    float share = Normalized();
    auto along = [&](Vector2& v) -> float& { return Vertical ? v.y : v.x; };
    if (Fill) along(Fill->AnchorMin) = 0, along(Fill->AnchorMax) = share;
    if (Handle) along(Handle->AnchorMin) = along(Handle->AnchorMax) = share;
}

void Slider::OnPointerDown(PointerEvent& event) {
    Pressable::OnPointerDown(event);
    if (event.CanClick) Follow(event.Position);
}

// A press that clicks nothing, such as the second half of a double tap, may still become a swipe.
void Slider::OnPotentialDrag(PointerEvent& event) {
    if (event.CanClick) event.DragThreshold = {};
}

// A resting finger changes nothing: a listener may have limited the value, and would be notified in each frame.
void Slider::OnDrag(PointerEvent& event) {
    if (event.Delta != Vector2{}) Follow(event.Position);
}

void Slider::Follow(Vector2 pixels) {
    if (!CanInteract()) return;
    // The range of the handle's centre, so that the handle stays under the finger.
    Object* way = Handle ? Handle->Owner().Parent() : nullptr;
    RectTransform* rail = way ? way->Get<RectTransform>() : nullptr;
    if (!rail) rail = &Transform();
    Rect area = rail->Area();
    Vector2 place = rail->ScreenToLocal(pixels) - Vector2{area.x, area.y};
    float share = Vertical ? place.y / std::max(area.height, 1.f) : place.x / std::max(area.width, 1.f);
    Set(Lerp(Min, Max, Clamp01(share)));
}

} // namespace Engine
