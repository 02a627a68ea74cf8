/*
 * Declares a two-tab popup for one building plot and a list of balances that the salvage popup
 * uses as well. The popup's presenter owns a presenter for each tab, and the production one in
 * turn owns those of the building header and the balance list. Data goes down through the models,
 * and a callback goes with it so that a nested part can close the whole popup. Services are kept
 * as references, so they have to outlive the presenters.
 */
#pragma once
// Popup of mine and smelter: a tab for production, a tab for workers.
//
//     screens.OpenScreen<ManualResourceGeneratorAndWorkerBuildingPresenter>(BuildingPlotModel{"1", 1}).Forget();

#include "Game/Screens/TownScreens/ExcavationCells.h"
#include "Game/Screens/TownScreens/WorkerPanels.h"

namespace Game {

class RewardVfxCollectServices;

// Balances of a building's resources. Earned ones fly to the storage button.
struct StoreModel {
    // Each entry becomes a flying target and a row, and repeated ids aren't filtered here. The
    // callers pass each id once.
    std::vector<std::string> Currencies;
    // Must carry a `ButtonAnimation` if there are currencies, because that component is required
    // for each of them.
    Ref<Object> StorageButton;
};
class StorePresenter final : public BaseUIItemPresenter<ExcavationMaterialListAdapter, StoreModel> {
public:
    StorePresenter(RewardVfxCollectServices& flights, const WalletManager& wallet, IAssetInfo* info)
        : flights(flights), wallet(wallet), info(info) {}
    void BindData(const StoreModel& model) override;

private:
    RewardVfxCollectServices& flights;
    const WalletManager& wallet;
    IAssetInfo* info;
};

struct ManualResourceGeneratorBuildingModel {
    BuildingPlotModel Plot;
    // Handed on to the upgrade button. It refers to the popup's presenter, so it's only usable
    // while that one exists.
    std::function<void()> closeView;
};
class ManualResourceGeneratorBuildingView final : public TViewMono {
public:
    Ref<HeaderBuildingView> headerBuildingView;
    Ref<Button> upgradeButton;
    Ref<ExcavationMaterialListAdapter> storageItemAdapter;
    Ref<ExcavationAdapter> excavationAdapter;
    // Passed to the balance list as the place where collected currencies land.
    Ref<Object> storageButton;
    REFLECT(ManualResourceGeneratorBuildingView, headerBuildingView, upgradeButton, storageItemAdapter,
            excavationAdapter, storageButton)
};
class ManualResourceGeneratorBuildingPresenter final
    : public BaseUIItemPresenter<ManualResourceGeneratorBuildingView, ManualResourceGeneratorBuildingModel> {
public:
    ManualResourceGeneratorBuildingPresenter(Container& services, TownManager& towns,
                                             ResourceGeneratorManager& production, ScreenManager& screens)
        : services(services), towns(towns), production(production), screens(screens) {}
    void BindData(const ManualResourceGeneratorBuildingModel& model) override;
    void Dispose() override;

private:
    // Given to `ShowPart` together with the pointers below. The popup's presenter uses a form of
    // `ShowPart` that needs no container.
    Container& services;
    TownManager& towns;
    ResourceGeneratorManager& production;
    ScreenManager& screens;
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
    // Empty until the first `BindData`. It's disposed with the tab, but the pointer is kept for
    // the next binding.
    std::shared_ptr<StorePresenter> storePresenter;
};

class ManualResourceGeneratorAndWorkerBuildingView final : public FunctionBuildingView {
public:
    Ref<ManualResourceGeneratorBuildingView> resourceGeneratorBuildingView;
    Ref<WorkerManagementView> workerManagementView;
    REFLECT_DERIVED(ManualResourceGeneratorAndWorkerBuildingView, FunctionBuildingView, resourceGeneratorBuildingView,
                    workerManagementView)
};
class ManualResourceGeneratorAndWorkerBuildingPresenter final
    : public FunctionBuildingPresenter<ManualResourceGeneratorAndWorkerBuildingView, BuildingPlotModel> {
public:
    ManualResourceGeneratorAndWorkerBuildingPresenter(TownManager& towns, ResourceGeneratorManager& production)
        : towns(towns), production(production) {}
    Task<> BindData(const BuildingPlotModel& plot) override;
    void Dispose() override;

protected:
    // Extends the base class's bar with the selected tab and the callback that changes it.
    BuildingNavigationBarModel CreateNavigationBarModel(const BuildingPlotModel& plot) override;

private:
    void ShowPage(const BuildingPlotModel& plot);
    // Depends on `type`, so it gives a useful result only after `BindData` has set that.
    std::vector<std::string> HeaderCurrencies() const;

    TownManager& towns;
    ResourceGeneratorManager& production;
    // Stays `Unknown` until `BindData` reads it from the plot. The header and the worker tab take
    // it from here.
    ResourceBuildingType type = ResourceBuildingType::Unknown;
    // The single record of which tab is open: the bar and `ShowPage` both follow it.
    BuildingFooterTabKey page = BuildingFooterTabKey::Building;
    // Both tab presenters are disposed at a change of tab but not reset, so `Dispose` can meet one
    // whose tab is hidden.
    std::shared_ptr<ManualResourceGeneratorBuildingPresenter> resourceGeneratorBuildingPresenter;
    std::shared_ptr<WorkerManagementPresenter> workerManagementPresenter;
};

void RegisterGeneratorPopup();

} // namespace Game
