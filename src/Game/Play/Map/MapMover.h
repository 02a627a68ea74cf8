#pragma once
// Pan and zoom of a map: drag (with inertia), pinch or wheel. Belongs on the window that shows the map.

#include "Engine/Async/Event.h"
#include "Engine/Base/Reflect.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/RectTransform.h"

namespace Game {

struct UXConfig {
    float minScale = 1, maxScale = 1;
    float dragDamp = 0.9f, stopThreshold = 0.3f; // per frame (1/60 s): share of speed that is kept; units
    REFLECT(UXConfig, minScale, maxScale, dragDamp, stopThreshold)
};

// Pinch gesture: the factor by which this drag changes the distance between two fingers. None with a single finger.
std::optional<float> PinchOf(const PointerEvent& drag);

class MapMover final : public Component, public IPointerDown, public IBeginDrag, public IDrag, public IScroll {
public:
    Ref<RectTransform> zoomHandlerView, mapImageHolder; // without zoomHandlerView there is no zoom
    UXConfig uxConfig;
    REFLECT(MapMover, zoomHandlerView, mapImageHolder, uxConfig)

    Event<> OnTouched;

    void Reset(); // centre of the map, middle zoom
    void CenterOn(Vector2 place);
    void GlideTo(Vector2 place); // to the window's centre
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

    Vector2 speed; // units per frame (1/60 s)
    bool isHeld = false;
};

} // namespace Game
