#pragma once
// Over the screen of play: shows the way to the point that the player follows. While it is out of sight, a picture of
// its kind and an arrow stand on a circle around the middle.

#include "Engine/Inject/SignalBus.h"
#include "Engine/UI/Image.h"
#include "Game/World/WorldMap/Signals.h"

namespace Engine {
class Camera;
}

namespace Game {

class IndicatorHandler final : public Component {
public:
    Ref<Image> icon;
    Ref<RectTransform> arrow; // it circles the picture
    REFLECT(IndicatorHandler, icon, arrow)

    void SetIcon(const std::string& sprite) { icon->Sprite = sprite; }
    void RotateArrow(float degrees);
};

class MinimapHandler final : public Component {
public:
    Name boss, miner, dungeon, building; // pictures by kind; others keep the template's
    REFLECT(MinimapHandler, boss, miner, dungeon, building)

    void OnConstructed(SignalBus& signals);
    void LateUpdate() override; // when the camera has moved
    void OnDestroy() override { subscriptions.Clear(); }

private:
    struct Indicator {
        std::string Id;
        Vector3 Position;
        Ref<IndicatorHandler> View;
    };
    void OnGetSignal(const TrackingPointSignal& point);
    void OnUnTrackPoint(const UnTrackPointSignal& point);
    void UpdateMinimapIndicator(const Indicator& indicator, const Camera& camera) const;

    std::vector<Indicator> indicators;
    Subscriptions subscriptions;
};

} // namespace Game
