#pragma once
// Signs above the town's building slots. A tap opens the building's popup; produced resources are claimed with a tap on
// their own icon.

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

// Unclaimed resources of a building: the largest amount, and the number of other kinds.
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
    virtual void Refresh(); // after a change, and at `nextLook`
    BuildingSlot* Plot() const { return towns->GetBuildingSlotFromTown(plot.Id.ToString(), plot.Index); }
    ResourceBuildingType Type() const { return towns->GetResourceBuildingType(plot.Id.ToString(), plot.Index); }

    TownManager* towns = nullptr;
    ResourceGeneratorManager* production = nullptr;
    ScreenManager* screens = nullptr;
    ToastMessageService* toasts = nullptr;
    const AssetService* assets = nullptr;
    InteractionButtonSlotComponent plot;
    std::optional<DateTime> nextLook; // of the next Refresh; none: only after a change

private:
    Subscriptions subscriptions;
};

// Sign of a building under construction: the remaining time, visible from everywhere.
class InBuild final : public BaseBuildingInteractHandler {
public:
    Ref<Text> timeToFinish;
    Ref<Image> progressBar;
    REFLECT_DERIVED(InBuild, BaseBuildingInteractHandler, timeToFinish, progressBar)

    void AfterBind() override;
    void OnExitFocus() override {}

private:
    void Refresh() override;

    int64_t totalBuildTime = 0; // ticks, from the moment when the sign was bound
};

// Moves the camera so that the slot is visible above its popup.
void LookAtPlot(World& world, Entity plot);

void InstallBuildingHandlers(Container& project);

} // namespace Game
