#pragma once
// Off-screen indicator of the tracked map point: icon and arrow on a circle around the screen's centre.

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
    Ref<RectTransform> arrow; // circles around the icon
    REFLECT(IndicatorHandler, icon, arrow)

    void SetIcon(const std::string& sprite) { icon->Sprite = sprite; }
    void RotateArrow(float degrees);
};

class MinimapHandler final : public Component {
public:
    Name boss, miner, dungeon, building; // icons by point type; other types keep the template's
    REFLECT(MinimapHandler, boss, miner, dungeon, building)

    void OnConstructed(SignalBus& signals);
    void LateUpdate() override; // after the camera has moved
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
