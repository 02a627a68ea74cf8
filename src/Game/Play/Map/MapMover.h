#pragma once
// On the window of a map: lets a finger push it about, and two fingers or the wheel make it larger. Let go, it glides on.

#include "Engine/Async/Event.h"
#include "Engine/Base/Reflect.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/RectTransform.h"

namespace Game {

struct UXConfig {
    float minScale = 1, maxScale = 1;
    float dragDamp = 0.9f, stopThreshold = 0.3f; // of each sixtieth of a second; units in it
    REFLECT(UXConfig, minScale, maxScale, dragDamp, stopThreshold)
};

// How much nearer a finger's drag brings what lies between it and another one, which may rest; none while there is no other.
std::optional<float> PinchOf(const PointerEvent& drag);

class MapMover final : public Component, public IPointerDown, public IBeginDrag, public IDrag, public IScroll {
public:
    Ref<RectTransform> zoomHandlerView, mapImageHolder; // without a zoom the map keeps its size
    UXConfig uxConfig;
    REFLECT(MapMover, zoomHandlerView, mapImageHolder, uxConfig)

    Event<> OnTouched;

    void Reset(); // the middle of the map, at its middle size
    void CenterOn(Vector2 place);
    void GlideTo(Vector2 place); // into the middle
    void Zoom(float scale);

    void Update() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent&) override {}
    void OnDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

private:
    RectTransform& Window() const { return *Owner().Get<RectTransform>(); }
    float Scale() const;
    void MoveTo(Vector2 position);

    Vector2 speed; // units in a sixtieth of a second
    bool isHeld = false;
};

} // namespace Game
