#pragma once
// A zone that is locked lies under the Dim, and its ground bears nobody. At its edge stands a dark lamp; whoever pays its
// oil lights it, the Dim runs away from it, and the zone is open for good.
//
//     Zone_3 section=3 position=-80,0,80  ZoneDefinitionAuthoring RegionId=1 ZoneId=3
//         lamp position=33.4,0,-2.6  UnlockPointAuthoring

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Play/Map/Components.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"

namespace Game {

class AssetService;
class IAssetInfo;
class PayServices;
class RegionBlueprint;
class ToastMessageService;

struct UnlockPointAuthoring : Component {};

// The lamp.
class UnlockPoint final : public InteractHandler {
public:
    Ref<Image> icon; // of the currency
    REFLECT(UnlockPoint, icon)

    void OnConstructed(PayServices& pay, UserCommonManager& common, WalletManager& wallet, ToastMessageService& toasts,
                       const AssetService& assets, const RegionBlueprint& regions, IAssetInfo& info,
                       SignalBus& signals);
    bool CanShowButton() const override { return !IsOpen(); }
    bool InteractCondition() const override { return IsEnough() && InteractHandler::InteractCondition(); }
    void OnEnterFocus() override;
    void OnInteract() override;
    void AfterBind() override;
    void OnDisable() override {
        subscriptions.Clear();
        flame = {};
    }

private:
    bool BindEntityInternal(World& world, Entity entity) override;
    bool IsOpen() const;
    bool IsEnough() const;
    const CostRecord& ShownCost() const;
    void ShowCost();
    Task<> Unlock();
    void ShowFlame() const;

    PayServices* pay = nullptr;
    UserCommonManager* common = nullptr;
    WalletManager* wallet = nullptr;
    ToastMessageService* toasts = nullptr;
    const AssetService* assets = nullptr;
    const RegionBlueprint* regions = nullptr;
    IAssetInfo* info = nullptr;
    SignalBus* signals = nullptr;
    UnlockZonePointComponent point;
    std::vector<CostRecord> costs;
    bool isPaying = false;
    Subscriptions subscriptions;
    Subscription flame; // its lamp catches fire
};

void InstallZoneLocks(Container& project);

} // namespace Game
