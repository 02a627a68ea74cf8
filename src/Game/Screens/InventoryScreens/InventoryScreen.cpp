#include "Game/Screens/InventoryScreens/InventoryScreen.h"

#include "Engine/Base/Log.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/CommonServices.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"
#include "Game/Screens/InventoryScreens/ItemPicker.h"
#include "Game/Screens/InventoryScreens/ItemSlots.h"
#include "Game/Screens/InventoryScreens/ItemUpgradePreview.h"
#include "Game/Screens/InventoryScreens/ModifierPopups.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ApplicationVersionService.h"

namespace Game {

namespace Texts = StaticValue::Localize;

namespace {
// The button is golden while there is a cell to be had. The others tell when he gets more.
void ShowWhetherCellsWait(Button& more, const BackpackService& backpack) {
    MakeGolden(more, *more.Label(), backpack.GetUnlockableSlotCount() > 0);
}
} // namespace

void InventoryScreenPresenter::OnViewReady() {
    grid = container.Create<BackpackTabPresenter>();
    grid->SetView(*View->backpackTabView);
    hero = container.Create<HeroPresenter>();
    hero->SetView(*View->characterTabScreenView);
    synergyBar = container.Create<SynergyBarPresenter>();
    synergyBar->SetView(*View->inventoryTabScreenView->synergyBarView);

    View->btnBack->OnClick.Add([this] { CloseView(); });
    View->tabs->OnChange.Add([this](const Tab& tab) { OpenTab(tab.Owner().SiblingIndex()); });

    InventoryTabScreenView& tab = *View->inventoryTabScreenView;
    auto held = [this](Button& button, auto action) {
        button.OnClick.Add([this, action] {
            if (runtime.CurrentSelectItemView) action(*runtime.CurrentSelectItemView);
        });
    };
    held(*tab.btnConfirm, [](ItemHolderViewController& item) { item.OnPlaceItem(true); });
    held(*tab.btnRotate, [](ItemHolderViewController& item) { item.RotateItem(); });
    held(*tab.btnBack, [](ItemHolderViewController& item) { item.ReturnToStorage(); });
    held(*tab.btnClose, [](ItemHolderViewController& item) { item.OnCloseView(); });
    tab.btnUnlockSlot->OnClick.Add([this] { OnUnlockSlot(); });
    tab.btnRemoveItem->OnClick.Add([this] { OpenDestroyTab(); });
    tab.btnCounter->OnClick.Add([this] { ShowCounters(true); });
    for (CounterIconView* icon : tab.counterTabView->Owner().GetAllInChildren<CounterIconView>(true)) {
        terms.push_back(container.Create<CounterIconPresenter>());
        terms.back()->SetView(*icon);
        terms.back()->Show({});
    }
    tab.counterTabView->closeButton->OnClick.Add([this] { ShowCounters(false); });

    View->inventoryUnlockBackpackChooseView->btnConfirm->OnClick.Add([this] {
        backpack.OnUpgradeBackpack().Forget();
        FinishUnlocking();
    });
    View->inventoryUnlockBackpackChooseView->btnClose->OnClick.Add([this] { FinishUnlocking(); });

    InventoryDestroyItemTabView& destroy = *tab.destroyItemTabView;
    destroy.btnConfirm->OnClick.Add([this] {
        backpack.DisposeChosenItem();
        CloseDestroyTab();
        Signals().Fire<RefreshInventorySignal>();
    });
    destroy.btnCancel->OnClick.Add([this] { CloseDestroyTab(); });
}

Task<> InventoryScreenPresenter::BindData(const InventoryScreenModel& model) {
    subscriptions += Signals().Subscribe<UpdatePowerSignal>(
        [this](const UpdatePowerSignal& news) { View->currentHeroPower->Value = std::to_string(news.Power); });
    subscriptions += Signals().Subscribe<RefreshInventorySignal>([this] {
        if (currentTab == 0) BindDataAdapter(View->inventoryTabScreenView->sortingFilterTabController->FilterItems());
    });
    subscriptions += Signals().Subscribe<CreateItemViewPermissionSignal>([this](CreateItemViewPermissionSignal news) {
        View->inventoryTabScreenView->darkBgBottom->SetActive(!news.canCreate);
        View->inventoryTabScreenView->btnUnlockSlot->Owner().SetActive(news.canCreate);
    });
    subscriptions += Signals().Subscribe<InitPlayerSignal>([this] { // another one has come along
        if (currentTab == 1) hero->Show({user.GetSelectedCharacterId(), true});
    });
    subscriptions += Signals().Subscribe<RefreshSlotPresenterSignal>([this] { ShowCostOfCells(); });
    subscriptions += Signals().Subscribe<ApplicationPauseSignal>([this](ApplicationPauseSignal news) {
        if (!news.IsPaused || !runtime.CurrentSelectItemView) return;
        grid->LetGo(); // he may never come back to it
        saves.SaveNow();
    });
    View->currentHeroPower->Value = std::to_string(user.CalculateCurrentHeroPower(false));
    map.OpenDetailPopup = [this](const std::string& id) { OnShowInfo(id); };
    grid->Show();
    currentTab = -1;
    OpenTab(model.TabIndex);
    return {};
}

void InventoryScreenPresenter::Dispose() {
    if (View) {
        ClosePanels();
        SortingFilterTabController& bar = *View->inventoryTabScreenView->sortingFilterTabController;
        bar.OnSortingFilterChanged = nullptr;
        bar.dropDownContent->SetActive(false);
        bar.Reset();
    }
    if (grid) grid->ClearData();
    if (hero) hero->Dispose();
    map.OpenDetailPopup = nullptr;
    runtime.ClearCost();
    currentTab = -1;
    user.CountPowerOnceAllActs().Forget();
    Signals().Fire<RefreshNoticeSignal>();
}

// ---- Pages

void InventoryScreenPresenter::OpenTab(int index) {
    if (index == std::exchange(currentTab, index)) return;
    ClosePanels();
    grid->ClearData();
    View->tabs->Open(index);
    if (index == 0) OpenInventoryTab();
    index == 1 ? hero->Show({user.GetSelectedCharacterId(), true}) : hero->Dispose();
    if (index == 2) OpenStorageTab();
}

// What lies over the page does not wait there for the next time.
void InventoryScreenPresenter::ClosePanels() {
    InventoryTabScreenView& tab = *View->inventoryTabScreenView;
    if (View->inventoryUnlockBackpackChooseView->Owner().IsSetActive()) FinishUnlocking();
    if (tab.destroyItemTabView->Owner().IsSetActive()) CloseDestroyTab();
    if (tab.counterTabView->Owner().IsSetActive()) ShowCounters(false);
}

void InventoryScreenPresenter::ShowCounters(bool show) {
    View->inventoryTabScreenView->counterTabView->Owner().SetActive(show);
    Signals().Fire(show ? HandleManuallyCurrencyHeaderSignal{"CounterTab"}
                        : HandleManuallyCurrencyHeaderSignal{.IsReturnToCurrentLocation = true});
}

void InventoryScreenPresenter::OpenInventoryTab() {
    InventoryTabScreenView& tab = *View->inventoryTabScreenView;
    runtime.SetFunctionButtonGroup(tab.functionButtonGroup);
    runtime.SetActiveFunctionButtonGroupView(false);
    runtime.BackpackGridTransform = tab.holderViewParent;
    Signals().Fire(CreateItemViewPermissionSignal{true});
    tab.sortingFilterTabController->OnSortingFilterChanged = [this](auto items) { BindDataAdapter(items); };
    BindDataAdapter(tab.sortingFilterTabController->FilterItems());
    synergyBar->Show();
    ShowWhetherCellsWait(*View->inventoryTabScreenView->btnUnlockSlot, backpack);

    grid->SpawnMapGrid(true);
    for (const auto& [id, placement] : user.GetCurrentPreset())
        map.CreateHolderView(placement, tab.holderViewParent).PutBack();
    grid->UpdateSlotsImage();
}

void InventoryScreenPresenter::BindDataAdapter(const InventoryItemFilterService::Items& items) {
    InventoryTabScreenView& tab = *View->inventoryTabScreenView;
    const int used = static_cast<int>(inventory.GetStorageItems().size()), room = inventory.GetInventorySlotCount();
    tab.currentItemCount->Value = Format("{0}/{1}", used, room);

    std::vector<InventoryTabItemModel> cells;
    for (const auto& item : items) {
        cells.push_back({.InventoryItem = item,
                         .CreateItemView = [this](const Item& taken) -> ItemHolderViewController& {
                             return map.CreateHolderView({taken.Id, taken.BlueprintId, ItemRotation::Up, -1},
                                                         runtime.BackpackGridTransform);
                         },
                         .OnClick = [this](const auto& tapped) { OnShowInfo(tapped->Id); }});
    }
    for (int i = used; i < room; ++i) cells.push_back({.SlotType = SlotType::IsEmpty});
    cells.push_back({.SlotType = SlotType::IsFunction, .OnFunctionTrigger = [this] { OnExpandInventory().Forget(); }});
    tab.inventoryTabAdapter->InitItemAdapter(std::move(cells));
    synergyBar->Show();
}

void InventoryScreenPresenter::OnShowInfo(const std::string& itemId) {
    Screens()
        .OpenScreen<InventoryItemDetailPresenter>(InventoryItemDetailModel{inventory.GetSpecificItem(itemId)})
        .Forget();
}

Task<> InventoryScreenPresenter::OnExpandInventory() {
    const ExpandSlotRecord& next = expansions.GetDataById(inventory.GetInventoryLevel());
    if (inventory.GetInventorySlotCount() >= params.DefaultInventoryCount + unlocks.GetAdditionalInventorySlotCap()) {
        toasts.ShowText(Texts::ToastMesInventorySlotCap);
        co_return;
    }
    try {
        co_await pay.MakePayments(next.Cost, StaticValue::Location::ExpandInventory);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Info("The inventory stays as it is: {0}", error.what()); // the player has been told
        co_return;
    }
    inventory.ExpandInventory(next.SlotCount);
    if (expansions.ContainsKey(next.Level + 1)) inventory.UpgradeInventoryLevel();
    Signals().Fire<RefreshInventorySignal>();
}

// ---- More cells

void InventoryScreenPresenter::OnUnlockSlot() {
    Signals().Fire(HandleManuallyCurrencyHeaderSignal{ScreenId() + "/UnlockSlot", {StaticValue::CurrencyType::Gold}});
    Signals().Fire(OnUpgradeBackpackSignal{true});
    backpack.RefreshCanOpenSlot();
    grid->SetUnLockStatus(true);
    ShowCostOfCells();
    View->inventoryUnlockBackpackChooseView->Owner().SetActive(true);
}

void InventoryScreenPresenter::ShowCostOfCells() {
    InventoryUnlockBackpackChooseView& chooser = *View->inventoryUnlockBackpackChooseView;
    if (const int more = backpack.GetUnlockableSlotCount()) {
        Localize(chooser.currentSelect, DefaultTable, Texts::UnlockSlotsFormat,
                 Format("{0}/{1}", backpack.GetChooseCount(), more));
    } else {
        Localize(chooser.currentSelect, DefaultTable, "txt_LevelUpToGetMore");
    }
    chooser.costAdapter->Show(backpack.GetCurrentListCostRecord(), transactions);
    chooser.btnConfirm->Interactable = backpack.GetChooseCount() > 0;
}

void InventoryScreenPresenter::FinishUnlocking() {
    runtime.ClearCost();
    runtime.ListSlotCanUnlock.clear();
    grid->SetUnLockStatus(false);
    Signals().Fire(OnUpgradeBackpackSignal{false});
    Signals().Fire(HandleManuallyCurrencyHeaderSignal{.IsReturnToCurrentLocation = true});
    View->inventoryUnlockBackpackChooseView->Owner().SetActive(false);
    ShowWhetherCellsWait(*View->inventoryTabScreenView->btnUnlockSlot, backpack);
}

// ---- Throwing away

void InventoryScreenPresenter::OpenDestroyTab() {
    InventoryDestroyItemTabView& tab = *View->inventoryTabScreenView->destroyItemTabView;
    runtime.ListItemDisposed.clear();
    tab.Owner().SetActive(true);
    View->inventoryTabScreenView->btnUnlockSlot->Owner().SetActive(false);
    tab.sortingFilterTabController->ItemSourceProvider = [this] { return user.GetSpareItems(); };
    tab.sortingFilterTabController->OnSortingFilterChanged = [this](auto items) { ShowDisposables(items); };
    ShowDisposables(tab.sortingFilterTabController->FilterItems());
}

void InventoryScreenPresenter::CloseDestroyTab() {
    runtime.ListItemDisposed.clear();
    View->inventoryTabScreenView->destroyItemTabView->Owner().SetActive(false);
    View->inventoryTabScreenView->btnUnlockSlot->Owner().SetActive(true);
}

void InventoryScreenPresenter::ShowDisposables(const InventoryItemFilterService::Items& items) {
    std::vector<DisposeItemCardModel> cards;
    for (const auto& item : items) {
        DisposeItemCardModel card;
        card.item = item;
        card.IsSelected = Contains(runtime.ListItemDisposed, item->Id);
        card.OnClick = [this, items, id = item->Id] {
            Contains(runtime.ListItemDisposed, id) ? backpack.RemoveFromDisposeList(id) : backpack.AddToDisposeList(id);
            ShowDisposables(items);
        };
        cards.push_back(std::move(card));
    }
    View->inventoryTabScreenView->destroyItemTabView->inventoryTabAdapter->InitItemAdapter(std::move(cards));
}

// ---- Storage

void StorageItemPresenter::BindData(const StorageItemModel& model) {
    icons.Show(model.Id, model.AssetType, *View->icon, View->iconContainer,
               model.Level > 0 ? std::to_string(model.Level) : "");
    const std::string amount = CurrenciesHelper::NumberFormat(model.Value);
    View->value->Value = model.Level >= 1 ? Format("Lv{0} x{1}", model.Level, amount) : amount;
    if (model.Enough) View->value->Color = *model.Enough ? Color{0.48f, 0.88f, 0.54f, 1} : Color{1, 0.35f, 0.3f, 1};
    if (auto* button = View->Owner().Get<Button>())
        subscriptions += button->OnClick.Subscribe([model] {
            if (model.OnShowInfo) model.OnShowInfo(model);
        });
}

void InventoryScreenPresenter::OpenStorageTab() {
    auto tell = [this](const StorageItemModel& thing) {
        if (info) info->ShowInfo({thing.Id, static_cast<float>(thing.Value), thing.AssetType});
    };
    std::vector<StorageItemModel> owned;
    for (const auto& [id, currency] : wallet.GetAllBalances()) {
        const auto* record = currency->StaticData;
        if (currency->Get() != 0 && record && std::ranges::any_of(record->Categories, [&](const std::string& category) {
                return Contains(params.StorageVisibleCategories, category);
            }))
            owned.push_back({.Id = id, .Value = currency->Get(), .OnShowInfo = tell});
    }
    for (const TicketGroupInfo& group : inventory.GetTicketGroupCounts())
        owned.push_back({.Id = group.BlueprintId,
                         .AssetType = "Ticket",
                         .Value = group.Count,
                         .Level = group.Level,
                         .OnShowInfo = tell});
    View->storageTabScreenView->storageItemAdapter->InitItemAdapter(std::move(owned));
}

void InstallInventoryScreens(Container& project) {
    DeclareInventorySignals(project.Signals());
    project.Bind<GameDataState>();
    RegisterHeroScreens(); // one of the pages
    RegisterItemWidgets();
    RegisterInventoryLists();
    RegisterItemCards();
    RegisterItemPicker();
    RegisterItemSlots();
    RegisterItemUpgradePreview();
    RegisterModifierPopups();
    RegisterSynergyBar();
    RegisterComponents<InventoryBackpackSlotView, BackpackTabView, StorageItemView, StorageItemAdapter,
                       StorageTabScreenView, InventoryDestroyItemTabView, CounterTabView,
                       InventoryUnlockBackpackChooseView, InventoryTabScreenView, InventoryScreenView,
                       InventoryItemDetailView, ShowDetailView, AbilityPageItemView, AbilityPagAdapter>();
    RegisterScreens<InventoryScreenPresenter, InventoryItemDetailPresenter, ShowItemDetailViewPresenter>();
}

} // namespace Game
