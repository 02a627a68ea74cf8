#pragma once
// Buttons that stay upright for a player who turns his phone.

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
    // As if the phone were held so, until the detector looks again.
    void RotateScreen(DeviceOrientation orientation) { detectRotateOrientation->state = orientation; }

private:
    Subscription subscription;
};

} // namespace Kit
