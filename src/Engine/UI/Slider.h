#pragma once
// A number between two ends, set by dragging: volume, amounts to buy. Without touches it serves as a progress bar.

#include "Engine/UI/Button.h"

namespace Engine {

class Slider : public Pressable, public IPotentialDrag, public IDrag {
public:
    float Min = 0, Max = 1, Value = 0; // Value written directly: nobody is told
    bool WholeNumbers = false, Vertical = false;
    Ref<RectTransform> Fill, Handle; // follow the value inside their parents
    REFLECT_DERIVED(Slider, Pressable, Min, Max, Value, WholeNumbers, Vertical, Fill, Handle)

    Listeners<float> OnChanged;
    void Set(float value, bool notify = true); // kept between the ends
    float Normalized() const;                  // from 0 to 1

    void Frame(DrawState& state) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.UseDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;

private:
    void Follow(Vector2 pixels);
};

} // namespace Engine
