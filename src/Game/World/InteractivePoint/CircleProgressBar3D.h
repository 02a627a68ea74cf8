#pragma once
// A round picture in the world that fills, or empties, like a clock. What is missing is cut out from the top on.
//
//     progressBar  CircleProgressBar3D  SpriteRenderer Sprite=circle

#include "Engine/Animation/Tween.h"
#include "Engine/Render/SpriteRenderer.h"

namespace Game {

class CircleProgressBar3D final : public Component {
public:
    bool isClockwise = false; // the way in which it is cut out
    REFLECT(CircleProgressBar3D, isClockwise)

    void SetActive(bool isActive) { Owner().SetActive(isActive); }
    void SetValue(float degrees); // that are missing
    void SetValuePercent(float share);
    void StartProgress(float fromShare, float seconds); // until it is full
    void StartCooldown(float seconds, bool isLoop);     // until nothing is left
    void EndCooldown();

    void OnDisable() override { tween.Kill(); }

private:
    void Run(float fromDegrees, float toDegrees, float seconds);

    std::shared_ptr<Material> look; // its own
    Tween tween;
};

} // namespace Game
