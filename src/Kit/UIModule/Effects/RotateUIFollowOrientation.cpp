/*
 * Turns the listed objects about their z axis to match the device orientation. Start finds the
 * detector if none was assigned and subscribes to its state; each notification then starts a tween
 * per object. RotateScreen writes to that same state, so it needs the detector to be set.
 */
#include "Kit/UIModule/Effects/RotateUIFollowOrientation.h"

#include "Engine/Animation/Tween.h"

namespace Kit {

void RotateUIFollowOrientation::Start() {
    if (!detectRotateOrientation) detectRotateOrientation = Owner().Require<DetectRotateOrientation>();
    subscription = detectRotateOrientation->state.Subscribe(
        [this](DeviceOrientation orientation) { OnChangeOrientation(orientation); });
}

void RotateUIFollowOrientation::OnChangeOrientation(DeviceOrientation orientation) {
    float z = orientation == DeviceOrientation::PortraitUpsideDown ? 180
              : orientation == DeviceOrientation::LandscapeLeft    ? -90
              : orientation == DeviceOrientation::LandscapeRight   ? 90
                                                                   : 0;
    for (const Ref<Object>& object : listObjects) {
        if (!object) continue;
        Vector3 angles = object->LocalEuler();
        // The angle is an absolute target, so successive turns do not add up, and the object's own
        // x and y angles are kept.
        Tween::Rotate(*object, {angles.x, angles.y, z}, 0.5f);
    }
}

} // namespace Kit
