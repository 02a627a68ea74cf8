/*
 * Draws the bar by setting the angle of its missing part on a material, either directly or from a
 * tween. Only one tween runs at a time: whatever sets a new state kills the old one first.
 */
#include "Game/World/InteractivePoint/CircleProgressBar3D.h"

namespace Game {

void CircleProgressBar3D::SetValue(float degrees) {
    if (!look) Owner().Require<SpriteRenderer>().Material = look = std::make_shared<Material>();
    look->Floats = {{"_Arc1", isClockwise ? degrees : 0}, {"_Arc2", isClockwise ? 0 : degrees}, {"_Angle", 90}};
}

void CircleProgressBar3D::SetValuePercent(float share) {
    tween.Kill();
    // A share of 0.25 leaves 270 degrees missing.
    SetValue((1 - std::clamp(share, 0.f, 1.f)) * 360);
}

void CircleProgressBar3D::Run(float fromDegrees, float toDegrees, float seconds) {
    SetActive(true);
    tween.Kill();
    SetValue(fromDegrees);
    tween = Tween::Float(fromDegrees, toDegrees, seconds, [this](float degrees) { SetValue(degrees); })
                .SetEase(Ease::Linear)
                .SetOwner(Ref(this));
}

// From a share of 0.5 the gap shrinks from 180 degrees to 0.
void CircleProgressBar3D::StartProgress(float fromShare, float seconds) { Run((1 - fromShare) * 360, 0, seconds); }

void CircleProgressBar3D::StartCooldown(float seconds, bool isLoop) {
    Run(0, 360, seconds);
    // -1 repeats without end, until `EndCooldown` or disabling kills the tween.
    if (isLoop) tween.SetLoops(-1);
}

void CircleProgressBar3D::EndCooldown() {
    tween.Kill();
    SetActive(false);
}

} // namespace Game
