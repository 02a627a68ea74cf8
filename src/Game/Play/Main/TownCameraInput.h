#pragma once
// Lies over the whole screen while the player looks over the town: a finger pushes the ground about, two or the wheel
// bring it nearer. Let go, it glides on.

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
    float minZoom = 9, maxZoom = 25, border = 12; // metres: half the height that is seen; from the town's middle
    float dragDamp = 0.9f, stopThreshold = 0.01f; // of each sixtieth of a second; metres in it
    REFLECT(TownCameraInputHandler, minZoom, maxZoom, border, dragDamp, stopThreshold)

    void Look(World& world, CameraController& camera); // from now on

    void Update() override;
    void OnPointerDown(PointerEvent&) override { speed = {}; }
    void OnDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override { Zoom(std::pow(0.9f, event.Scroll.y)); }

private:
    void Zoom(float factor);
    void Move(Vector2 way); // metres on the ground

    Ref<VirtualCamera> townCam;
    Vector3 middle; // of the town
    Vector2 speed;
    bool isHeld = false;
};

} // namespace Game
