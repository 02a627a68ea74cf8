#pragma once
// Tells which way up the player holds his phone, for buttons that turn with it.

#include "Engine/Async/Observable.h"
#include "Engine/Scene/Component.h"

namespace Kit {

enum class DeviceOrientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, FaceUp, FaceDown };

class DetectRotateOrientation final : public Component {
public:
    static inline DeviceOrientation Device = DeviceOrientation::Portrait; // set by whoever hears of it from the phone

    Observable<DeviceOrientation> state = Device;
    void Update() override { state = Device; }
    REFLECT(DetectRotateOrientation)
};

} // namespace Kit
