#pragma once
// Gate to the next region: a bridge, broken until the player has unlocked it. A tap shows what is missing, or opens the
// world map.
//
//     gate position=34.4,0,4.1  RegionTransitGateAuthoring RegionID=1

#include "Engine/Animation/SkeletonView.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class ToastMessageService;
class UserCommonManager;

struct RegionTransitGateTag {
    int RegionID = 0; // the region in which the gate stands
    REFLECT(RegionTransitGateTag, RegionID)
};
struct RegionTransitGateAuthoring : Component {
    int RegionID = 0;
    REFLECT(RegionTransitGateAuthoring, RegionID)
};

class RegionTransition final : public InteractHandler {
public:
    Ref<SkeletonView> deck;
    REFLECT(RegionTransition, deck)

    void OnConstructed(ScreenManager& screens, UserCommonManager& common, ToastMessageService& toasts);
    void AfterBind() override { Show(IsOpen() ? "Mended" : "Idle"); }
    void OnEnterFocus() override;
    void OnStayFocus() override;
    void OnInteract() override;

private:
    bool BindEntityInternal(World& world, Entity entity) override;
    bool IsOpen() const;
    void Show(std::string_view animation);

    ScreenManager* screens = nullptr;
    UserCommonManager* common = nullptr;
    ToastMessageService* toasts = nullptr;
    int region = 0;
    bool isMended = false; // as displayed
};

void RegisterRegionGate();

} // namespace Game
