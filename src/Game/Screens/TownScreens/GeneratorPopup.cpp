/*
 * Fills a building popup that switches between a production tab and a worker tab. Binding the
 * popup settles the page, reads the building type and sends the header currencies, in that order;
 * then one method ends both tabs and shows the selected one. The production tab turns the crafters
 * of its type into rows and passes the currencies of the unlocked ones to a balance list. That
 * list redraws itself when a followed balance changes. The page outlives a tab switch because it's
 * a member of the popup's presenter.
 */
#include "Game/Screens/TownScreens/GeneratorPopup.h"

#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/Services/IAssetInfo.h"
#include "Game/Rules/Services/RewardVfxCollectServices.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Screens/HeroScreens/RequirementRows.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

void StorePresenter::BindData(const StoreModel& model) {
    for (const std::string& id : model.Currencies)
        subscriptions += flights.RegisterAssetFlyingTarget(PaymentTypes::Currency, id,
                                                           model.StorageButton->Require<ButtonAnimation>());
    // The currency list is copied into the lambda, since `model` is only a reference and the
    // lambda is handed on to be called after this method has returned.
    auto show = [this, currencies = model.Currencies, tell = TellWith(info)] {
        std::vector<StorageItemModel> stock;
        for (const std::string& id : currencies)
            stock.push_back({.Id = id, .Value = AmountOwned(wallet, id), .OnShowInfo = tell});
        View->InitItemAdapter(std::move(stock));
    };
    FollowBalances(wallet, model.Currencies, show, subscriptions);
    // Fills the list once directly, so that it doesn't depend on a change of balance to appear.
    show();
}

// ---- Production

void ManualResourceGeneratorBuildingPresenter::BindData(const ManualResourceGeneratorBuildingModel& model) {
    const BuildingPlotModel& plot = model.Plot;
    const BuildingInfo& house = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex)->BuildingInfo;
    const ResourceBuildingType type = towns.GetBuildingRecord(house.BuildingBlueprintId).BuildingType;
    // Comes before the crafters are read below, so that the rows are built from the refreshed
    // state.
    production.RefreshResourceGeneratorSystem(type);
    ShowPart(services, headerBuildingPresenter, *View->headerBuildingView,
             HeaderBuildingModel{house.BuildingBlueprintId, house.Level});
    subscriptions += BindUpgradeButton(*View->upgradeButton, towns, screens, plot, model.closeView);

    std::vector<std::string> stored;
    std::vector<ExcavationItemModel> rows;
    // Unlocked crafters come first, so locked rows end up at the bottom. With an unlocked crafter
    // that yields ore and gold and a locked one that yields bars, there are two rows, but only ore
    // is stored: gold is excluded by its id and bars by the lock.
    for (bool isUnlocked : {true, false}) {
        for (ResourceCrafterData* crafter : production.GetResourceCrafterDatas(type, isUnlocked)) {
            rows.push_back({crafter, !isUnlocked});
            for (const PayoutRecord& output : crafter->StaticData->Output) {
                const bool isStored = isUnlocked && output.AssetType == PaymentTypes::Currency &&
                                      output.PayoutAssetId != StaticValue::CurrencyType::Gold;
                // Several crafters can yield the same currency. Keeping the first mention gives
                // each currency one balance and one flying target.
                if (isStored && !Contains(stored, output.PayoutAssetId)) stored.push_back(output.PayoutAssetId);
            }
        }
    }
    ShowPart(services, storePresenter, *View->storageItemAdapter, StoreModel{std::move(stored), View->storageButton});
    View->excavationAdapter->InitItemAdapter(std::move(rows));
}

// The nested balance list has subscriptions of its own, so they're ended here along with those of
// the tab. It doesn't exist before the first binding, hence the check.
void ManualResourceGeneratorBuildingPresenter::Dispose() {
    if (storePresenter) storePresenter->Dispose();
    BaseUIItemPresenter::Dispose();
}

// ---- Popup

BuildingNavigationBarModel
ManualResourceGeneratorAndWorkerBuildingPresenter::CreateNavigationBarModel(const BuildingPlotModel& plot) {
    BuildingNavigationBarModel bar = FunctionBuildingPresenter::CreateNavigationBarModel(plot);
    bar.SelectedFooterTabKey = page;
    // `plot` is captured by value because the callback is stored in the returned bar and runs long
    // after the parameter is gone.
    bar.OnFooterTabSelected = [this, plot](BuildingFooterTabKey selected) {
        page = selected;
        ShowPage(plot);
    };
    return bar;
}

Task<> ManualResourceGeneratorAndWorkerBuildingPresenter::BindData(const BuildingPlotModel& plot) {
    // Both the bar model and `ShowPage` read `page`, so it's settled first. When the popup isn't
    // being entered, the tab selected before is kept.
    if (IsEntered()) page = BuildingFooterTabKey::Building;
    BindFrame(plot);
    // `HeaderCurrencies` and the worker tab read this field, so it has to be set before the signal
    // and before `ShowPage`.
    type = towns.GetResourceBuildingType(plot.townId, plot.buildingSlotIndex);
    Signals().Fire(HandleManuallyCurrencyHeaderSignal{ScreenId(), HeaderCurrencies()});
    ShowPage(plot);
    return {};
}

// Inputs that the popup doesn't list among its products, and gems, which speed up production.
std::vector<std::string> ManualResourceGeneratorAndWorkerBuildingPresenter::HeaderCurrencies() const {
    std::vector<std::string> listed, spent;
    const auto crafters = production.GetResourceCrafterDatas(type);
    // All outputs are gathered before the first input is judged, because an input can be the
    // product of a later crafter. If the first one turns ore into bars and the second one yields
    // ore, ore is left out of the header.
    for (const ResourceCrafterData* crafter : crafters) {
        for (const PayoutRecord& output : crafter->StaticData->Output) listed.push_back(output.PayoutAssetId);
    }
    for (const ResourceCrafterData* crafter : crafters) {
        for (const CostRecord& cost : crafter->StaticData->Input) {
            if (!Contains(listed, cost.CostAssetId) && !Contains(spent, cost.CostAssetId))
                spent.push_back(cost.CostAssetId);
        }
    }
    spent.emplace_back(StaticValue::CurrencyType::Gem);
    return spent;
}

// Called on binding and on each selection of a tab. Only the `Worker` key leads to the worker tab;
// any other key shows production.
void ManualResourceGeneratorAndWorkerBuildingPresenter::ShowPage(const BuildingPlotModel& plot) {
    const bool isMaking = page != BuildingFooterTabKey::Worker;
    Dispose(); // ends the subscriptions of the other tab
    View->resourceGeneratorBuildingView->Owner().SetActive(isMaking);
    View->workerManagementView->Owner().SetActive(!isMaking);
    if (isMaking) {
        ShowPart(resourceGeneratorBuildingPresenter, *View->resourceGeneratorBuildingView,
                 ManualResourceGeneratorBuildingModel{plot, [this] { CloseView(); }});
        return;
    }
    // Looked up on each call, so the worker tab gets the level that the building has now.
    const BuildingInfo& house = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex)->BuildingInfo;
    ShowPart(workerManagementPresenter, *View->workerManagementView,
             WorkerManagementModel{type, house.BuildingBlueprintId, house.Level});
}

// Also runs at each change of tab, so it ends only what the tabs hold and leaves the popup's own
// subscriptions alone. Either pointer is empty until its tab has been shown.
void ManualResourceGeneratorAndWorkerBuildingPresenter::Dispose() {
    if (resourceGeneratorBuildingPresenter) resourceGeneratorBuildingPresenter->Dispose();
    if (workerManagementPresenter) workerManagementPresenter->Dispose();
}

void RegisterGeneratorPopup() {
    RegisterComponents<ManualResourceGeneratorBuildingView>();
    RegisterScreens<ManualResourceGeneratorAndWorkerBuildingPresenter>();
}

} // namespace Game
