#pragma once
// Popup of mine and smelter: a tab for production, a tab for workers.
//
//     screens.OpenScreen<ManualResourceGeneratorAndWorkerBuildingPresenter>(BuildingPlotModel{"1", 1}).Forget();

#include "Game/Screens/TownScreens/ExcavationCells.h"
#include "Game/Screens/TownScreens/WorkerPanels.h"

namespace Game {

// Shows the balances of a building's resources while the subscriptions last. Earned ones fly to `storageButton`.
void ShowStore(ExcavationMaterialListAdapter& list, Object& storageButton, const std::vector<std::string>& currencies,
               Subscriptions& subscriptions);

struct ManualResourceGeneratorBuildingModel {
    BuildingPlotModel Plot;
    std::function<void()> closeView;
};
class ManualResourceGeneratorBuildingView final : public TViewMono {
public:
    Ref<HeaderBuildingView> headerBuildingView;
    Ref<Button> upgradeButton;
    Ref<ExcavationMaterialListAdapter> storageItemAdapter;
    Ref<ExcavationAdapter> excavationAdapter;
    Ref<Object> storageButton;
    REFLECT(ManualResourceGeneratorBuildingView, headerBuildingView, upgradeButton, storageItemAdapter,
            excavationAdapter, storageButton)
};
class ManualResourceGeneratorBuildingPresenter final
    : public BaseUIItemPresenter<ManualResourceGeneratorBuildingView, ManualResourceGeneratorBuildingModel> {
public:
    ManualResourceGeneratorBuildingPresenter(TownManager& towns, ResourceGeneratorManager& production)
        : towns(towns), production(production) {}
    void BindData(const ManualResourceGeneratorBuildingModel& model) override;

private:
    TownManager& towns;
    ResourceGeneratorManager& production;
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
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
    BuildingNavigationBarModel CreateNavigationBarModel(const BuildingPlotModel& plot) override;

private:
    void ShowPage(const BuildingPlotModel& plot);
    std::vector<std::string> HeaderCurrencies() const;

    TownManager& towns;
    ResourceGeneratorManager& production;
    ResourceBuildingType type = ResourceBuildingType::Unknown;
    BuildingFooterTabKey page = BuildingFooterTabKey::Building;
    std::shared_ptr<ManualResourceGeneratorBuildingPresenter> resourceGeneratorBuildingPresenter;
    std::shared_ptr<WorkerManagementPresenter> workerManagementPresenter;
};

void RegisterGeneratorPopup();

} // namespace Game
