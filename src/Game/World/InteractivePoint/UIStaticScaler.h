#pragma once
// On a sign in the world: however far away the camera looks from, it stays as large on the screen, and can be tapped.

#include "Engine/Scene/Camera.h"

namespace Game {

class UIStaticScaler final : public Component {
public:
    float defaultCameraOrthographicSize = 8.8f; // at which it is as large as its template says
    REFLECT(UIStaticScaler, defaultCameraOrthographicSize)

    void Awake() override { initialScale = Owner().LocalScale(); }
    void LateUpdate() override {
        const Camera* camera = Camera::Main();
        if (!camera || camera->OrthographicSize == seenFrom) return;
        seenFrom = camera->OrthographicSize;
        Owner().SetLocalScale(initialScale * (seenFrom / defaultCameraOrthographicSize));
    }

private:
    Vector3 initialScale;
    float seenFrom = 0;
};

} // namespace Game
