#pragma once
// Slider: a number in a range, set by dragging, such as volume or amounts. If not touchable, it is a progress bar.

#include "Engine/UI/Button.h"

namespace Engine {

class Slider : public Pressable, public IPotentialDrag, public IDrag {
public:
    float Min = 0, Max = 1, Value = 0; // setting Value directly notifies nobody
    bool WholeNumbers = false, Vertical = false;
    Ref<RectTransform> Fill, Handle; // positioned in their parents by the value
    REFLECT_DERIVED(Slider, Pressable, Min, Max, Value, WholeNumbers, Vertical, Fill, Handle)

    Listeners<float> OnChanged;
    void Set(float value, bool notify = true); // clamped to the range
    float Normalized() const;                  // from 0 to 1

    void Frame(DrawState& state) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    void Follow(Vector2 pixels);
};

} // namespace Engine
