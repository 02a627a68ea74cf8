#pragma once
// The signs over the town's plots. A tap opens what can be done there, and the camera goes to see it; what the house has
// produced hangs over the sign and is taken with a tap of its own.

#include "Engine/Base/Subscription.h"
#include "Engine/UI/Text.h"
#include "Game/Play/Town/Components.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class AssetService;
class ToastMessageService;

// Produce that waits: the thing of which there is most, and how many others there are.
class ShowPayout final : public Component {
public:
    Ref<Image> icon;
    Ref<Text> MostPayoutAmount, AdditionalPayout;
    Ref<Button> btn;
    REFLECT(ShowPayout, icon, MostPayoutAmount, AdditionalPayout, btn)

    void Show(const std::vector<PayoutRecord>& payouts, const AssetService& assets);
};

class BaseBuildingInteractHandler : public InteractHandler {
public:
    Ref<ShowPayout> claimPanel;
    REFLECT(BaseBuildingInteractHandler, claimPanel)

    void OnConstructed(TownManager& towns, ResourceGeneratorManager& production, ScreenManager& screens,
                       ToastMessageService& toasts, const AssetService& assets);
    void Awake() override;
    void Update() override;
    void OnDisable() override { subscriptions.Clear(); }

    void AfterBind() override;
    void OnEnterFocus() override;
    void OnInteract() override;

protected:
    bool BindEntityInternal(World& world, Entity entity) override;
    virtual void Refresh(); // as soon as something has changed or is due
    BuildingSlot* Plot() const { return towns->GetBuildingSlotFromTown(plot.Id.ToString(), plot.Index); }
    ResourceBuildingType Type() const { return towns->GetResourceBuildingType(plot.Id.ToString(), plot.Index); }

    TownManager* towns = nullptr;
    ResourceGeneratorManager* production = nullptr;
    ScreenManager* screens = nullptr;
    ToastMessageService* toasts = nullptr;
    const AssetService* assets = nullptr;
    InteractionButtonSlotComponent plot;
    std::optional<DateTime> nextLook; // none: nothing will change by itself

private:
    Subscriptions subscriptions;
};

// While a house grows: the time that is left, for everybody to see.
class InBuild final : public BaseBuildingInteractHandler {
public:
    Ref<Text> timeToFinish;
    Ref<Image> progressBar;
    REFLECT_DERIVED(InBuild, BaseBuildingInteractHandler, timeToFinish, progressBar)

    void AfterBind() override;
    void OnExitFocus() override {}

private:
    void Refresh() override;

    int64_t totalBuildTime = 0; // since it was first seen
};

// Shows the plot above the popup that is opened for it.
void LookAtPlot(World& world, Entity plot);

void InstallBuildingHandlers(Container& project);

} // namespace Game
