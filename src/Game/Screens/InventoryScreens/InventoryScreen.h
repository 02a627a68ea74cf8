#pragma once
// The open backpack, and below it what lies in store. The heart of the game.
//
//     screens.OpenScreen<InventoryScreenPresenter>(InventoryScreenModel{}).Forget();

#include "Game/Rules/Services/IAssetInfo.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Screens/HeroScreens/HeroPanel.h"
#include "Game/Screens/InventoryScreens/BackpackTab.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemCard.h"
#include "Game/Screens/InventoryScreens/SynergyBar.h"
#include "Game/Screens/Widgets/Tabs.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class IconLoadService;

// ---- What else one owns: metals, shards, tickets

struct StorageItemModel {
    std::string Id, AssetType = "Currency";
    int Value = 0, Level = 0;
    std::optional<bool> Enough; // colours the amount
    std::function<void(const StorageItemModel&)> OnShowInfo;
};
class StorageItemView final : public TViewMono {
public:
    Ref<Image> icon;
    Ref<Object> iconContainer;
    Ref<Text> value;
    REFLECT(StorageItemView, icon, iconContainer, value)
};
class StorageItemPresenter final : public BaseUIItemPresenter<StorageItemView, StorageItemModel> {
public:
    explicit StorageItemPresenter(const IconLoadService& icons) : icons(icons) {}
    void BindData(const StorageItemModel& model) override;

private:
    const IconLoadService& icons;
};
class StorageItemAdapter final : public BasicGridAdapter<StorageItemModel, StorageItemView, StorageItemPresenter> {};

class StorageTabScreenView final : public TViewMono {
public:
    Ref<StorageItemAdapter> storageItemAdapter;
    REFLECT(StorageTabScreenView, storageItemAdapter)
};

// ---- Things to be thrown away

class InventoryDestroyItemTabView final : public TViewMono {
public:
    Ref<DisposeItemAdapter> inventoryTabAdapter;
    Ref<SortingFilterTabController> sortingFilterTabController;
    Ref<Button> btnConfirm, btnCancel;
    REFLECT(InventoryDestroyItemTabView, inventoryTabAdapter, sortingFilterTabController, btnConfirm, btnCancel)
};

class CounterTabView final : public TViewMono {
public:
    Ref<Button> closeButton;
    REFLECT(CounterTabView, closeButton)
};

class InventoryUnlockBackpackChooseView final : public TViewMono {
public:
    Ref<Button> btnConfirm, btnClose;
    Ref<Text> currentSelect;
    Ref<UpgradeCostAdapter> costAdapter;
    REFLECT(InventoryUnlockBackpackChooseView, btnConfirm, btnClose, currentSelect, costAdapter)
};

class InventoryTabScreenView final : public TViewMono {
public:
    Ref<InventoryTabAdapter> inventoryTabAdapter;
    Ref<Object> functionButtonGroup, holderViewParent, darkBgBottom;
    Ref<Button> btnConfirm, btnRotate, btnBack, btnClose; // of what is being set
    Ref<Button> btnUnlockSlot, btnRemoveItem, btnCounter;
    Ref<Text> currentItemCount;
    Ref<CounterTabView> counterTabView;
    Ref<SynergyBarView> synergyBarView;
    Ref<SortingFilterTabController> sortingFilterTabController;
    Ref<InventoryDestroyItemTabView> destroyItemTabView;
    REFLECT(InventoryTabScreenView, inventoryTabAdapter, functionButtonGroup, holderViewParent, darkBgBottom,
            btnConfirm, btnRotate, btnBack, btnClose, btnUnlockSlot, btnRemoveItem, btnCounter, currentItemCount,
            counterTabView, synergyBarView, sortingFilterTabController, destroyItemTabView)
};

class InventoryScreenView final : public BaseView {
public:
    Ref<Button> btnBack;
    Ref<TabGroup> tabs; // the backpack, the hero, the storage
    Ref<BackpackTabView> backpackTabView;
    Ref<InventoryTabScreenView> inventoryTabScreenView;
    Ref<StorageTabScreenView> storageTabScreenView;
    Ref<HeroView> characterTabScreenView;
    Ref<Text> currentHeroPower;
    Ref<InventoryUnlockBackpackChooseView> inventoryUnlockBackpackChooseView;
    REFLECT_DERIVED(InventoryScreenView, BaseView, btnBack, tabs, backpackTabView, inventoryTabScreenView,
                    storageTabScreenView, characterTabScreenView, currentHeroPower, inventoryUnlockBackpackChooseView)
};

struct InventoryScreenModel {
    int TabIndex = 0; // which page
    REFLECT(InventoryScreenModel, TabIndex)
};

class InventoryScreenPresenter final : public BaseScreenPresenter<InventoryScreenView, InventoryScreenModel> {
public:
    InventoryScreenPresenter(Container& container, UserDataManager& user, const UnlockManager& unlocks,
                             InventoryManager& inventory, InventoryRuntimeDataManager& runtime,
                             InventoryMapController& map, BackpackService& backpack,
                             const ExpandInventoryBlueprint& expansions, const MiscParam& params, PayServices& pay,
                             TransactionManager& transactions, WalletManager& wallet, ToastMessageService& toasts,
                             IHandleLocalDataServices& saves, IAssetInfo* info)
        : container(container), user(user), unlocks(unlocks), inventory(inventory), runtime(runtime), map(map),
          backpack(backpack), expansions(expansions), params(params), pay(pay), transactions(transactions),
          wallet(wallet), toasts(toasts), saves(saves), info(info) {}

    void OnViewReady() override;
    Task<> BindData(const InventoryScreenModel& model) override;
    void Dispose() override;

private:
    void OpenTab(int index);
    void ClosePanels();
    void ShowCounters(bool show);
    void OpenInventoryTab();
    void OpenStorageTab();
    void BindDataAdapter(const InventoryItemFilterService::Items& items);
    void OnShowInfo(const std::string& itemId);
    Task<> OnExpandInventory();

    void OnUnlockSlot();
    void ShowCostOfCells();
    void FinishUnlocking();

    void OpenDestroyTab();
    void CloseDestroyTab();
    void ShowDisposables(const InventoryItemFilterService::Items& items);

    Container& container;
    UserDataManager& user;
    const UnlockManager& unlocks;
    InventoryManager& inventory;
    InventoryRuntimeDataManager& runtime;
    InventoryMapController& map;
    BackpackService& backpack;
    const ExpandInventoryBlueprint& expansions;
    const MiscParam& params;
    PayServices& pay;
    TransactionManager& transactions;
    WalletManager& wallet;
    ToastMessageService& toasts;
    IHandleLocalDataServices& saves;
    IAssetInfo* info; // none in a test
    std::shared_ptr<BackpackTabPresenter> grid;
    std::shared_ptr<HeroPresenter> hero;
    std::shared_ptr<SynergyBarPresenter> synergyBar;
    std::vector<std::shared_ptr<CounterIconPresenter>> terms; // of the page that tells who is afraid of what
    int currentTab = -1;
};

void InstallInventoryScreens(Container& project);

} // namespace Game
