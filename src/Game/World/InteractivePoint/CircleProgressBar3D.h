#pragma once
// Radial progress bar in the world. The missing part is cut out, starting at the top.
//
//     progressBar  CircleProgressBar3D  SpriteRenderer Sprite=circle

#include "Engine/Animation/Tween.h"
#include "Engine/Render/SpriteRenderer.h"

namespace Game {

class CircleProgressBar3D final : public Component {
public:
    bool isClockwise = false; // direction of the cut
    REFLECT(CircleProgressBar3D, isClockwise)

    void SetActive(bool isActive) { Owner().SetActive(isActive); }
    void SetValue(float degrees); // of the missing part
    void SetValuePercent(float share);
    void StartProgress(float fromShare, float seconds); // until it is full
    void StartCooldown(float seconds, bool isLoop);     // until it is empty
    void EndCooldown();

    void OnDisable() override { tween.Kill(); }

private:
    void Run(float fromDegrees, float toDegrees, float seconds);

    std::shared_ptr<Material> look; // not shared
    Tween tween;
};

} // namespace Game
