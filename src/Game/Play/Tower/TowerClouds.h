#pragma once
// Cloud animation of the tower screen: two banks of clouds close in on the displayed floor, then single clouds drift by.

#include "Engine/Animation/Tween.h"
#include "Engine/Base/Subscription.h"
#include "Engine/UI/RectTransform.h"

namespace Game {

class TowerClouds final : public Component {
public:
    Ref<RectTransform> cloudRoot, cloudTop, cloudBottom; // area of the drifting clouds, and the two banks
    std::vector<Ref<RectTransform>> cloudFlyItems;
    REFLECT(TowerClouds, cloudRoot, cloudTop, cloudBottom, cloudFlyItems)

    void CloseIn();
    void OnDisable() override { Stop(); }

private:
    void Stop();
    void WaitForNext();
    void Drift();
    void Cross(RectTransform& cloud);

    std::vector<Vector2> places; // final positions of the banks
    Subscription next;
};

} // namespace Game
