#pragma once
// Rotates UI objects to stay upright when the device is turned.

#include "Engine/Scene/Object.h"
#include "Kit/Utilities/DetectRotateOrientation.h"

namespace Kit {

class RotateUIFollowOrientation final : public Component {
public:
    std::vector<Ref<Object>> listObjects;
    Ref<DetectRotateOrientation> detectRotateOrientation;
    REFLECT(RotateUIFollowOrientation, listObjects, detectRotateOrientation)

    void Start() override;
    void OnChangeOrientation(DeviceOrientation orientation);
    // Overrides the orientation until the detector's next update.
    void RotateScreen(DeviceOrientation orientation) { detectRotateOrientation->state = orientation; }

private:
    Subscription subscription;
};

} // namespace Kit
