#pragma once
// Locked zones: covered by the `Dim`, and not walkable. The player unlocks a zone for good by paying at the lamp at its
// edge.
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

// Button of the lamp, with the price.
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
    Subscription flame; // animation events of the lamp
};

void InstallZoneLocks(Container& project);

} // namespace Game
