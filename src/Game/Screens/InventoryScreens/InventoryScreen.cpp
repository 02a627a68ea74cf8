/*
 * Runs the inventory screen: creates its parts once, opens one tab at a time and reacts to hero
 * changes, popups and app pauses. OnViewReady makes the parts, BindData subscribes and opens the
 * first tab, and OpenTab clears the previous tab before it fills the next. The item map is shared
 * with other code, so the popup callback set in BindData is removed in Dispose.
 */
#include "Game/Screens/InventoryScreens/InventoryScreen.h"

#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Game/Screens/InventoryModule/CommonServices.h"
#include "Game/Screens/InventoryModule/InventoryModule.h"
#include "Game/Screens/InventoryModule/InventoryRuntimeDataManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/Screens/InventoryScreens/CharacterTab.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"
#include "Game/Screens/InventoryScreens/ItemPicker.h"
#include "Game/Screens/InventoryScreens/ItemSlots.h"
#include "Game/Screens/InventoryScreens/ItemUpgradePreview.h"
#include "Game/Screens/InventoryScreens/ModifierPopups.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ApplicationVersionService.h"

namespace Game {

void InventoryScreenPresenter::OnViewReady() {
    MakePart(container, grid, *View->backpackTabView);
    MakePart(container, cells, *View->inventoryUnlockBackpackChooseView);
    MakePart(container, items, *View->inventoryTabScreenView);
    MakePart(container, hero, *View->characterTabScreenView);
    MakePart(container, storage, *View->storageTabScreenView);
    // The position of a tab among its siblings is its number in OpenTab, so reordering the tabs
    // changes what they open.
    View->tabs->OnChange.Add([this](const Tab& tab) { OpenTab(tab.Owner().SiblingIndex()); });
    View->inventoryTabScreenView->btnUnlockSlot->OnClick.Add([this] { cells->Show(); });
}

Task<> InventoryScreenPresenter::BindData(const InventoryScreenModel& model) {
    subscriptions += Signals().Subscribe<UpdatePowerSignal>(
        [this](const UpdatePowerSignal& news) { View->currentHeroPower->Value = std::to_string(news.Power); });
    subscriptions += Signals().Subscribe<InitPlayerSignal>([this] { // another hero was selected, with his own backpack
        ShowPower();
        // Sets currentTab to -1 and passes on the old number, because OpenTab ignores a tab that
        // is already open. With tab 0 open, this rebuilds tab 0.
        OpenTab(std::exchange(currentTab, -1));
    });
    // The hero may have been promoted in a popup that was in front.
    subscriptions += Screens().CurrentActiveScreen.SubscribeSkipFirst([this, isCovered = false](auto front) mutable {
        if (front.get() != this) {
            isCovered = true;
        } else if (std::exchange(isCovered, false)) {
            ShowPower();
            if (currentTab == 1) OpenTab(std::exchange(currentTab, -1));
        }
    });
    subscriptions += Signals().Subscribe<ApplicationPauseSignal>([this](ApplicationPauseSignal news) {
        // LetGo is true only if an item was held, so a pause without one causes no save here.
        if (news.IsPaused && grid->LetGo()) saves.SaveNow(); // the app may be killed in the background
    });
    map.OpenDetailPopup = [this](const std::string& id) {
        const InventoryItemDetailModel detail{map.Inventory.GetSpecificItem(id)};
        Screens().OpenScreen<InventoryItemDetailPresenter>(detail).Forget();
    };
    grid->Show();
    ShowPower();
    powerWhenOpened = user.PlayerPower();
    // Makes OpenTab run even if the requested tab has the number that was open last.
    currentTab = -1;
    OpenTab(model.TabIndex);
    return {};
}

void InventoryScreenPresenter::Dispose() {
    LeaveTab();
    items->ForgetFilter();
    map.OpenDetailPopup = nullptr;
    currentTab = -1;
    // Position rules take effect when the world runs again: the player sees what his new arrangement has brought.
    user.CountPowerOnceAllActs(user.PlayerPower() != powerWhenOpened).Forget();
    Signals().Fire<RefreshNoticeSignal>();
}

// Undoes one thing per call: a held item goes back first, and only without one is an open filter
// panel closed. True means that something was closed.
bool InventoryScreenPresenter::ClosePanel() {
    const Ref<ItemHolderViewController> held = map.Runtime.CurrentSelectItemView;
    if (!held) return CloseFilterPanel(*View);
    held->OnCloseView(); // returns to its cells
    return true;
}

void InventoryScreenPresenter::LeaveTab() {
    cells->Dispose();
    items->Dispose();
    hero->Dispose();
    grid->ClearData();
}

void InventoryScreenPresenter::ShowPower() {
    View->currentHeroPower->Value = std::to_string(user.CalculateCurrentHeroPower(false));
}

void InventoryScreenPresenter::OpenTab(int index) {
    // Stores the new number and compares with the old one in a single step; the same tab again
    // changes nothing.
    if (index == std::exchange(currentTab, index)) return;
    LeaveTab();
    View->tabs->Open(index);
    if (index == 0) {
        items->Show();
        // The order matters: the grid must exist before the preset puts items on it, and the cells
        // can take the items' rarity only after that.
        grid->SpawnMapGrid(true);
        map.ShowPreset();
        grid->UpdateSlotsImage();
    }
    if (index == 1) hero->Show({user.GetSelectedCharacterId(), true});
    if (index == 2) storage->Show();
}

// Sets up the module for a project container: signals and bindings, then the components and
// screens that its views are made of.
void InstallInventoryScreens(Container& project) {
    DeclareInventorySignals(project.Signals());
    project.Bind<GameDataState>();
    InstallInventoryModule(project);
    RegisterHeroScreens(); // used by the hero tab
    RegisterItemWidgets();
    RegisterInventoryLists();
    RegisterInventoryTabScreen();
    RegisterItemCards();
    RegisterItemPicker();
    RegisterItemSlots();
    RegisterItemUpgradePreview();
    RegisterModifierPopups();
    RegisterStorageTab();
    RegisterSynergyBar();
    RegisterComponents<InventoryBackpackSlotView, BackpackTabView, InventoryUnlockBackpackChooseView,
                       CharacterTabScreenView, InventoryScreenView, InventoryItemDetailView, ShowDetailView,
                       AbilityPageItemView, AbilityPagAdapter>();
    RegisterScreens<InventoryScreenPresenter, InventoryItemDetailPresenter, ShowItemDetailViewPresenter>();
}

} // namespace Game
