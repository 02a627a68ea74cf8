#pragma once
// Keeps the on-screen size of a sign in the world constant at every camera zoom, so that it can always be tapped.

#include "Engine/Scene/Camera.h"

namespace Game {

class UIStaticScaler final : public Component {
public:
    float defaultCameraOrthographicSize = 8.8f; // at which the template's own scale applies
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
