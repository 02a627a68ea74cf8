/*
 * Declares the view, model and presenter of the inventory screen. The presenter owns one
 * sub-presenter for each part of the view and passes the shared item map and user data between
 * them by switching tabs. Its parts are empty until OnViewReady has run, so BindData and the tab
 * methods need that call first.
 */
#pragma once
// Inventory screen with three tabs: backpack with storage list, hero, currencies.
//
//     screens.OpenScreen<InventoryScreenPresenter>(InventoryScreenModel{}).Forget();

#include "Game/Screens/HeroScreens/HeroPanel.h"
#include "Game/Screens/InventoryScreens/BackpackTab.h"
#include "Game/Screens/InventoryScreens/InventoryTabScreen.h"
#include "Game/Screens/InventoryScreens/StorageTab.h"
#include "Game/Screens/InventoryScreens/UnlockCells.h"
#include "Game/Screens/Widgets/Tabs.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class InventoryScreenView final : public BaseView {
public:
    Ref<Button> btnBack;
    Ref<TabGroup> tabs; // backpack, hero, currencies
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
    // Counted from 0, in the order of the tab buttons.
    int TabIndex = 0; // the tab to open
    REFLECT(InventoryScreenModel, TabIndex)
};

class InventoryScreenPresenter final : public BaseScreenPresenter<InventoryScreenView, InventoryScreenModel> {
public:
    InventoryScreenPresenter(Container& container, UserDataManager& user, InventoryMapController& map,
                             IHandleLocalDataServices& saves)
        : container(container), user(user), map(map), saves(saves) {}

    void OnViewReady() override;
    Task<> BindData(const InventoryScreenModel& model) override;
    void Dispose() override;

private:
    // Returns false when there was neither a held item nor an open filter panel to close.
    bool ClosePanel() override;
    // Does nothing if the tab is already open; reset currentTab to -1 to force a rebuild.
    void OpenTab(int index);
    void LeaveTab();
    void ShowPower();

    Container& container;
    UserDataManager& user;
    // Outlives a single opening of the screen, so callbacks placed in it must be removed in
    // Dispose.
    InventoryMapController& map;
    IHandleLocalDataServices& saves;
    std::shared_ptr<BackpackTabPresenter> grid;
    std::shared_ptr<InventoryUnlockBackpackChoosePresenter> cells;
    std::shared_ptr<InventoryTabScreenPresenter> items;
    std::shared_ptr<HeroPresenter> hero;
    std::shared_ptr<StorageTabScreenPresenter> storage;
    // -1 while no tab is open.
    int currentTab = -1;
    // Compared with the player's power in Dispose, to tell whether this visit has changed it.
    int powerWhenOpened = 0;
};

void InstallInventoryScreens(Container& project);

} // namespace Game
