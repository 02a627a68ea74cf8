/*
 * Takes items from selection through the salvage queue to the claimed payout, and hosts the tabs
 * for star and rarity upgrades. The selection popup collects taps as pending changes and applies
 * them to the queue on confirmation. The salvage tab rebuilds its cells when the crafter's state
 * changes and updates the running time in between, while each cell looks up its own timing by item
 * id. Both refresh production on binding before they read the queue. The building popup shows one
 * tab at a time and sends the currencies that belong to it.
 */
#include "Game/Screens/TownScreens/SalvagePopups.h"

#include "Engine/Async/Timers.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Game/Screens/TownScreens/SpeedUp.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

// ---- Item of the queue

void ItemSalvageItemPresenter::BindData(const ItemSalvageItemModel& model) {
    // One cell type serves both purposes: without an item it becomes the button that opens the
    // selection.
    const bool isThing = model.Item != nullptr;
    View->Owner().Name = isThing ? model.Item->Id : "add";
    View->addButton->SetActive(!isThing);
    for (Object* part : {&View->icon->Owner(), &View->bgImage->Owner(), &View->timeText->Owner()})
        part->SetActive(isThing);
    // `ShowTime` only turns these marks on. Without the reset, a cell that is bound again for a
    // waiting item could keep the look of the running one.
    View->selectImage->SetActive(false);
    View->salvaging->SetActive(false);
    View->cover->SetActive(false);
    View->fillBar->FillAmount = 0;
    // Only the add cell reacts to taps; a queued item is removed through the selection popup.
    View->selectButton->SetEnabled(!isThing);
    if (!isThing) {
        subscriptions += View->selectButton->OnClick.Subscribe(model.openArrangeViewAction);
        return;
    }
    View->bgImage->Sprite = assets.GetAssetRarityBg(model.Item->Rarity);
    View->icon->Sprite = assets.GetIcon(model.Item->BlueprintId, StaticValue::AssetDefaultType::Item);
    ShowTime(*model.Item);
}

// Only the first item is being salvaged; the others show their total duration.
void ItemSalvageItemPresenter::ShowTime(const Item& item) {
    const auto& queue = towns.GetBuildingType<ItemSalvageBuilding>(ResourceBuildingType::Salvage)->Queue();
    // Matches by id, not by pointer, and skips entries without an item before reading the id. If
    // the item has already left the queue, the time text stays as it was.
    auto entry = std::ranges::find_if(queue, [&](const auto& one) { return one.Item1 && one.Item1->Id == item.Id; });
    if (entry == queue.end()) return;
    const double period = entry->Item2.Period();
    double left = period;
    if (entry == queue.begin()) {
        View->salvaging->SetActive(true);
        View->cover->SetActive(true);
        // With a period of 60 seconds and a cycle that began 45 seconds ago, 15 are left and the
        // bar is filled to 0.75. The clamp keeps the result within 0 and the period when the item
        // is overdue or the clock is behind the start.
        left = std::clamp(period - (Clock::UtcNow() - entry->Item2.LastEndCycleTime).TotalSeconds(), 0.0, period);
        // A period of 0 would divide by zero, so the bar stays empty then.
        View->fillBar->FillAmount = period > 0 ? static_cast<float>(1 - left / period) : 0;
    }
    // Rounded up, so 14.2 seconds show as 15 and zero appears only when nothing is left.
    View->timeText->Value = FormatNumberHelper::ToTimeString(TimeSpan::Seconds(std::ceil(left)));
}

// ---- Salvage tab

void ItemSalvagerTabPresenter::BindData(const ItemSalvagerTabModel& model) {
    const BuildingPlotModel& plot = model.Plot;
    // Brings the queue and payouts up to date before the cells and the claim button are built from
    // them.
    production.RefreshResourceGeneratorSystem(ResourceBuildingType::Salvage);
    const BuildingInfo& house = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex)->BuildingInfo;
    ShowPart(services, headerBuildingPresenter, *View->headerBuildingView,
             HeaderBuildingModel{house.BuildingBlueprintId, house.Level});
    subscriptions += BindUpgradeButton(*View->upgradeButton, towns, screens, plot, model.CloseBuildingAction);
    // The bonus list isn't used on this tab, and a view may come without it.
    if (View->currentLevelBonus) View->currentLevelBonus->Owner().SetActive(false);

    std::vector<std::string> stored;
    // Different item types can share a shard, and some rows have none. Each shard gets one
    // balance.
    for (const auto& [type, row] : shards) {
        if (!row.Shard.empty() && !Contains(stored, row.Shard)) stored.push_back(row.Shard);
    }
    ShowPart(services, storePresenter, *View->storageItemAdapter, StoreModel{std::move(stored), View->storageButton});

    subscriptions += View->claimPayout->OnClick.Subscribe(
        [this] { production.ClaimAll(ResourceBuildingType::Salvage, View->claimPayout->Owner()); });
    // The current state is skipped on subscribing because `ShowQueue` is called directly below.
    auto& salvage = *towns.GetBuildingType<ItemSalvageBuilding>(ResourceBuildingType::Salvage);
    // Deferred: the state changes in the middle of the crafter's update.
    subscriptions += salvage.CraftState.SubscribeSkipFirst(
        [this](CraftState) { subscriptions += Timer::NextFrame([this] { ShowQueue(); }); });
    // Comes before the timers, so that the cells exist when the first tick rebinds one of them.
    ShowQueue();
    // Production goes first, since `ShowTime` reads the time left from it.
    const auto refresh = [this] {
        production.RefreshResourceGeneratorSystem(ResourceBuildingType::Salvage);
        ShowTime();
    };
    subscriptions += Timer::Every(1, refresh);
    // Also in the frame in which an item is done, so that nobody pays gems for a finished one.
    subscriptions += Timer::EveryFrame([this, refresh] {
        // There may be no completion time, which means there's nothing to wait for. The refresh
        // runs only once that time is reached, so the other frames cost just a comparison.
        const auto end = production.GetNearestCompleteTime(ResourceBuildingType::Salvage);
        if (end && Clock::UtcNow() >= *end) refresh();
    });
}

// The balance list holds its own subscriptions, which have to end with the tab's. It's empty if
// the tab was never bound.
void ItemSalvagerTabPresenter::Dispose() {
    if (storePresenter) storePresenter->Dispose();
    BaseUIItemPresenter::Dispose();
}

void ItemSalvagerTabPresenter::ShowQueue() {
    std::vector<ItemSalvageItemModel> cells;
    // Empty entries are dropped here, so they neither get a cell, which would look like an add
    // button, nor count towards the limit.
    for (const auto& item : production.GetItemSalvaging()) {
        if (item) cells.push_back({item});
    }
    // Counted before the add cell is appended. Two items with a limit of 5 show as "2/5" but fill
    // three cells.
    View->itemAmount->Value = Format("{0}/{1}", cells.size(), production.GetItemSalvageCap());
    cells.push_back(
        {nullptr, [this] { screens.OpenScreen<ItemSalvageArrangePresenter>(ItemSalvageArrangeModel{}).Forget(); }});
    View->itemResourceGeneratorAdapter->InitItemAdapter(std::move(cells));
    // The claim button is there only while something waits to be claimed.
    View->claimPayout->Owner().SetActive(!production.GetPayouts(ResourceBuildingType::Salvage).empty());
    ShowTime();
}

void ItemSalvagerTabPresenter::ShowTime() {
    // Only the first item's time moves, so one cell is enough. It exists even with an empty queue,
    // because `ShowQueue` puts the add cell at the end.
    View->itemResourceGeneratorAdapter->Rebind(0);
    // With nothing in the queue there's no time to sell, so both offers are hidden.
    if (production.GetItemSalvaging().empty()) {
        View->fastFinishButton->Owner().SetActive(false);
        View->watchAdsButton->Owner().SetActive(false);
        return;
    }
    const double left = production.GetItemSalvageTotalTimeLeft(Clock::UtcNow());
    // Captures the manager itself, not this presenter, so the callback doesn't depend on the tab
    // still being there when a purchase completes.
    auto bought = [&production = production](float seconds) { production.ReduceActiveItemSalvageTime(seconds); };
    SellTime(*View->fastFinishButton, shop, {params.SpeedUpSalvagePackageId}, left, bought);
    SellFilm(*View->watchAdsButton, shop, {params.SpeedUpSalvageAdsPackageId}, left, bought);
}

// ---- Selection popup

ItemSalvageArrangePresenter::Items ItemSalvageArrangePresenter::AvailableItems() const {
    Items available = user.GetSpareItems();
    // The weakest items come first, and items of equal power keep the order in which they were
    // delivered.
    std::ranges::stable_sort(available, {}, &Item::CurrentPower);
    return available;
}

// Rebuilds the list from the queue and the spare items, then fits the pending changes to it.
// Counting has to come last, since `IsSelected` depends on `changed`.
void ItemSalvageArrangePresenter::FindItems() {
    production.RefreshResourceGeneratorSystem(ResourceBuildingType::Salvage);
    items = production.GetItemSalvaging();
    std::erase(items, nullptr);
    const Items available = AvailableItems();
    items.insert(items.end(), available.begin(), available.end());
    // Pending ids whose items are gone are forgotten. If A and B were tapped and B has been
    // salvaged since, only A stays pending and the confirm button doesn't react to B.
    OrderedSet<std::string> stillThere;
    for (const auto& item : items) {
        if (changed.contains(item->Id)) stillThere.insert(item->Id);
    }
    changed = std::move(stillThere);
    totalActiveItem =
        static_cast<int>(std::ranges::count_if(items, [this](const auto& item) { return IsSelected(*item); }));
}

Task<> ItemSalvageArrangePresenter::BindData(const ItemSalvageArrangeModel& model) {
    BindFrame(model);
    FindItems();
    ShowLimit();
    SortingFilterTabController& bar = *View->sortingFilterTabController;
    // Hands out the list found on binding, so sorting and filtering work on the same items that
    // `Confirm` goes through.
    bar.ItemSourceProvider = [this] { return items; };
    bar.OnSortingFilterChanged = [this](const Items& shown) {
        View->itemSalvageArrangeGridAdapter->ShowItems(
            shown, {[this](const Item& item) { return IsSelected(item); },
                    [this](const std::shared_ptr<Item>& item) { ChangeItemSalvageState(*item); }});
    };
    bar.SetSortProfiles(InventoryItemSortProfiles::SalvageDefaultProfiles());
    // Comes after the provider, the callback and the sort profiles are set, so that it can work
    // with all three.
    bar.Reset();
    // Changes are applied only here. Closing the popup in another way leaves them pending.
    subscriptions += View->confirmButton->OnClick.Subscribe([this] {
        Confirm();
        CloseView();
    });
    return {};
}

void ItemSalvageArrangePresenter::ShowLimit() {
    const std::string limit = Format("{0}/{1}", totalActiveItem, production.GetItemSalvageCap());
    View->limitItemText->Value = limit;
    if (View->salvagingQueueLimitItemText) View->salvagingQueueLimitItemText->Value = limit;
    // Without a pending change there's nothing to confirm, even if items are in the queue.
    View->confirmButton->Interactable = !changed.empty();
}

void ItemSalvageArrangePresenter::ChangeItemSalvageState(const Item& item) {
    const bool isSelected = IsSelected(item);
    // The limit stops only additions. With 5 of 5 selected, a tap on a sixth item shows the toast,
    // while a tap on a selected one brings the count to 4.
    if (!isSelected && totalActiveItem >= production.GetItemSalvageCap())
        return toasts.ShowText("toast_mes_bench_full");
    // A second tap on the same item takes back the first: the id is inserted once and then erased,
    // which leaves the item in its confirmed state.
    if (!changed.erase(item.Id)) changed.insert(item.Id);
    totalActiveItem += isSelected ? -1 : 1;
    ShowLimit();
}

// Items that were deselected return first, so that the queue has room.
void ItemSalvageArrangePresenter::Confirm() {
    for (bool isAdded : {false, true}) {
        for (const auto& item : items) {
            // Skips items without a pending change, items that belong to the other pass, and items
            // that have left the inventory. In the first pass, `isAdded` is false, so only those
            // with `IsSalvaging` set go on.
            if (!changed.contains(item->Id) || item->IsSalvaging == isAdded || !inventory.HaveItem(item->Id)) continue;
            // Has to happen in the first pass already: once a removed item's flag is cleared, the
            // second pass would take it for a new one and append it again.
            changed.erase(item->Id);
            item->IsSalvaging = isAdded;
            if (!isAdded) {
                production.RemoveItemSequenceResourceGenerator(item->Id);
                continue;
            }
            production.AppendItemSequenceResourceGenerator(item);
            // Sent once for each added item, at the moment it's queued and not when it's finished.
            // Removing an item sends nothing back.
            Signals().Fire(
                TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::SalvageItem, {item->BlueprintId}, 1});
        }
    }
    // Also drops the ids that the loop skipped, such as those of items no longer owned.
    changed.clear();
}

// ---- Popup

BuildingNavigationBarModel ItemSalvageBuildingPresenter::CreateNavigationBarModel(const BuildingPlotModel& plot) {
    BuildingNavigationBarModel bar = FunctionBuildingPresenter::CreateNavigationBarModel(plot);
    bar.SelectedFooterTabKey = page;
    bar.OnFooterTabSelected = [this, plot](BuildingFooterTabKey selected) {
        // Leaves without touching `page`, because this key stands for no tab.
        if (selected == BuildingFooterTabKey::Back) return CloseView();
        page = selected;
        ShowPage(plot);
    };
    return bar;
}

Task<> ItemSalvageBuildingPresenter::BindData(const BuildingPlotModel& plot) {
    // Set before the frame and the page are built, since both the bar model and `ShowPage` use it.
    // Outside of entering, the last tab is kept.
    if (IsEntered()) page = BuildingFooterTabKey::ItemSalvager;
    BindFrame(plot);
    ShowPage(plot);
    return {};
}

// Works for the star and the rarity table alike, as it needs only entries with `CostRecords`. The
// result keeps the order in which the currencies are first met.
template<class Table>
std::vector<std::string> ItemSalvageBuildingPresenter::HeaderCurrencies(const Table& upgrades) const {
    std::vector<std::string> paid;
    auto add = [&](const std::string& id) {
        if (!id.empty() && !Contains(paid, id)) paid.push_back(id);
    };
    for (const auto& [key, upgrade] : upgrades) {
        for (const auto& cost : upgrade.CostRecords) {
            if (cost.PaymentType != PaymentTypes::Currency) continue;
            // This id is a placeholder for whichever shard an item needs, so it's replaced by all
            // of them. With costs of coins and the placeholder, and rows for S1, S2 and S1, the
            // header lists coins, S1 and S2.
            if (cost.CostAssetId != StaticValue::CurrencyType::ShardType) {
                add(cost.CostAssetId);
                continue;
            }
            for (const auto& [type, row] : shards) add(row.Shard); // the shard depends on the item
        }
    }
    return paid;
}

void ItemSalvageBuildingPresenter::ShowPage(const BuildingPlotModel& plot) {
    Dispose(); // ends the subscriptions of the other tabs
    // Any key other than these two shows the salvage tab.
    const bool isStar = page == BuildingFooterTabKey::StarUpgrade,
               isRarity = page == BuildingFooterTabKey::RarityUpgrade;
    View->itemSalvagerTabView->Owner().SetActive(!isStar && !isRarity);
    View->starUpgradeStarTabView->Owner().SetActive(isStar);
    View->rarityUpgradeStarTabView->Owner().SetActive(isRarity);
    HandleManuallyCurrencyHeaderSignal header{ScreenId()};
    if (isStar) header.CurrencyNames = HeaderCurrencies(stars);
    if (isRarity) header.CurrencyNames = HeaderCurrencies(rarities);
    if (!isStar && !isRarity) header.CurrencyNames = {StaticValue::CurrencyType::Gem}; // speeds up salvaging
    Signals().Fire(std::move(header));
    if (isStar)
        ShowPart(starUpgradeStarTabPresenter, *View->starUpgradeStarTabView);
    else if (isRarity)
        ShowPart(rarityUpgradeStarTabPresenter, *View->rarityUpgradeStarTabView);
    else
        ShowPart(itemSalvagerTabPresenter, *View->itemSalvagerTabView,
                 ItemSalvagerTabModel{plot, [this] { CloseView(); }});
}

// Called at each change of tab as well, so the popup's own subscriptions aren't touched. A tab
// that was never opened has no presenter yet.
void ItemSalvageBuildingPresenter::Dispose() {
    if (itemSalvagerTabPresenter) itemSalvagerTabPresenter->Dispose();
    if (starUpgradeStarTabPresenter) starUpgradeStarTabPresenter->Dispose();
    if (rarityUpgradeStarTabPresenter) rarityUpgradeStarTabPresenter->Dispose();
}

void RegisterSalvagePopups() {
    // The cell, its grid and the salvage tab are components inside a screen; the two popups below
    // are opened as screens themselves.
    RegisterComponents<ItemResourceGeneratorAdapter, ItemSalvageItemView, ItemSalvagerTabView>();
    RegisterScreens<ItemSalvageArrangePresenter, ItemSalvageBuildingPresenter>();
}

} // namespace Game
