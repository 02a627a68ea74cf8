#pragma once
// Detects the device's orientation.

#include "Engine/Async/Observable.h"
#include "Engine/Scene/Component.h"

namespace Kit {

enum class DeviceOrientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, FaceUp, FaceDown };

class DetectRotateOrientation final : public Component {
public:
    static inline DeviceOrientation Device = DeviceOrientation::Portrait; // set by the platform layer

    Observable<DeviceOrientation> state = Device;
    void Update() override { state = Device; }
    REFLECT(DetectRotateOrientation)
};

} // namespace Kit
