#pragma once
// The clouds around the tower. Two banks close in on the floor that is shown, and from then on others drift by.

#include "Engine/Animation/Tween.h"
#include "Engine/Base/Subscription.h"
#include "Engine/UI/RectTransform.h"

namespace Game {

class TowerClouds final : public Component {
public:
    Ref<RectTransform> cloudRoot, cloudTop, cloudBottom; // where the others drift, and the banks at their places
    std::vector<Ref<RectTransform>> cloudFlyItems;
    REFLECT(TowerClouds, cloudRoot, cloudTop, cloudBottom, cloudFlyItems)

    void CloseIn();
    void OnDisable() override { Stop(); }

private:
    void Stop();
    void WaitForNext();
    void Drift();
    void Cross(RectTransform& cloud);

    std::vector<Vector2> places; // of the banks
    Subscription next;
};

} // namespace Game
