/*
 * Declares the model, view and presenter of the item popup. The caller passes the item with its
 * switches in the model; the presenter connects the buttons in OnViewReady, fills the view in
 * BindData and reads the item through Shown() from then on. It keeps references to its services,
 * so these have to outlive it.
 */
#pragma once
// One item from close by: what it is and does, and what can be made of it.

#include "Game/InventoryModule/Items/InventoryMapController.h"
#include "Game/InventoryModule/UIs/InventoryTab.h"
#include "Game/Services/PayServices.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

struct InventoryItemDetailModel {
    // Shared, so that a running payment can hold on to the item and compare it with the one shown
    // later.
    std::shared_ptr<Item> InventoryItem;
    bool DisableFunction = false, DisableUpgrade = false; // it cannot be put on, or improved, from here
};

class InventoryItemDetailView final : public BaseView {
public:
    Ref<Button> btnBackToInventory, btnUpgrade, btnReroll, btnRerollAds, btnEquip;
    Ref<Text> upgradeButtonText, txtLevel, txtName, txtEquip;
    Ref<InventoryTabItemView> inventoryTabItemView;
    Ref<ModifierStatAdapter> modifierStatAdapter;
    Ref<UpgradeCostAdapter> upgradeCostAdapter, nornalCostAdapter;
    Ref<ItemStatAdapter> itemStatAdapter;
    Ref<Object> abilityContainer;
    // Sprite names for btnEquip: green while the item can be put on, red while it can be taken
    // off.
    Name btnGreen = "button_leaf", btnRed = "button_brick";
    // A field added to the view has to be named here as well, or reflection does not know it.
    REFLECT_DERIVED(InventoryItemDetailView, BaseView, btnBackToInventory, btnUpgrade, btnReroll, btnRerollAds,
                    btnEquip, upgradeButtonText, txtLevel, txtName, txtEquip, inventoryTabItemView, modifierStatAdapter,
                    upgradeCostAdapter, nornalCostAdapter, itemStatAdapter, abilityContainer, btnGreen, btnRed)
};

class InventoryItemDetailPresenter final
    : public BasePopupPresenter<InventoryItemDetailView, InventoryItemDetailModel> {
public:
    static constexpr PopupInfo Info{.Address = "InventoryItemDetailView", .IsEnableBlur = false, .IsOverlay = true};

    InventoryItemDetailPresenter(Container& container, InventoryRuntimeDataManager& runtime,
                                 InventoryMapController& map, InventoryManager& inventory, UserDataManager& user,
                                 ItemService& items, const ItemLevelToAttributeBlueprint& levels,
                                 const ItemModifierBlueprint& modifiers, const StatBlueprint& stats, PayServices& pay,
                                 TransactionManager& transactions, ToastMessageService& toasts)
        : container(container), runtime(runtime), map(map), inventory(inventory), user(user), items(items),
          levels(levels), modifiers(modifiers), stats(stats), pay(pay), transactions(transactions), toasts(toasts) {}

    void OnViewReady() override;
    Task<> BindData(const InventoryItemDetailModel& model) override;

private:
    // Dereferences without a check, so the model must hold an item whenever a method of this class
    // runs.
    Item& Shown() const { return *Model->InventoryItem; }
    // One of two separate limits: the table has no further row, or the player's cap is reached.
    // OnUpgrade asks for both to give the matching message.
    bool HasNextLevel() const;
    bool IsCapReached() const;
    std::vector<CostRecord> UpgradeCost() const;
    std::vector<CostRecord> RerollCost() const;

    void ShowItem();
    void ShowUpgrade();
    void ShowStats();
    void ShowModifiers();
    Task<> OnUpgrade();
    Task<> RerollModifer();
    void OnEquip();

    Container& container;
    InventoryRuntimeDataManager& runtime;
    InventoryMapController& map;
    InventoryManager& inventory;
    UserDataManager& user;
    ItemService& items;
    const ItemLevelToAttributeBlueprint& levels;
    const ItemModifierBlueprint& modifiers;
    const StatBlueprint& stats;
    PayServices& pay;
    TransactionManager& transactions;
    ToastMessageService& toasts;
    // Empty until OnViewReady has run.
    std::shared_ptr<InventoryTabItemPresenter> card;
    // The rows shown last. OnUpgrade sets new values in them instead of building the list again.
    std::vector<StatsItemModel> numbers;
    // Positions in the item's Modifiers, not ids, so the list is cleared in BindData.
    std::vector<int> lockModList; // extras that stay when the others are rolled again
    // Set from the start of a payment until it ends, across the await; upgrade and reroll both
    // refuse to start meanwhile.
    bool isPaying = false;
};

} // namespace Game
