#pragma once
// Camera control of the town overview: drag to pan (with inertia), pinch or wheel to zoom.

#include "Engine/Base/Reflect.h"
#include "Engine/UI/Pointer.h"
#include "Game/World/View/CameraController.h"

namespace Game {

class TownCameraInputHandler final : public Component,
                                     public ITakesTheRest,
                                     public IPointerDown,
                                     public IDrag,
                                     public IScroll {
public:
    float minZoom = 9, maxZoom = 25, border = 12; // metres: half the visible height; from the town's centre
    float dragDamp = 0.9f, stopThreshold = 0.01f; // per frame (1/60 s): share of speed that is kept; metres
    REFLECT(TownCameraInputHandler, minZoom, maxZoom, border, dragDamp, stopThreshold)

    void Look(World& world, CameraController& camera); // begins to control the town's camera

    void Update() override;
    void OnPointerDown(PointerEvent&) override { speed = {}; }
    void OnDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override { Zoom(std::pow(0.9f, event.Scroll.y)); }

private:
    void Zoom(float factor);
    void Move(Vector2 way); // metres on the ground

    Ref<VirtualCamera> townCam;
    Vector3 middle; // centre of the town
    Vector2 speed;
    bool isHeld = false;
};

} // namespace Game
