/*
 * Declares the salvage building's popup, its salvage tab with the cells of the queue, and the
 * popup in which items are selected. The queue itself lives in the `ResourceGeneratorManager` that
 * the tab and the selection share, so neither calls the other with results: the selection changes
 * the queue, and the tab notices the new state. The building popup owns one presenter for each tab
 * and keeps the page. The balance list comes from the generator popup.
 */
#pragma once
// Popup of the salvage building: a tab that salvages items, and tabs for star and rarity upgrades. Items to salvage are
// selected in a second popup.
//
//     screens.OpenScreen<ItemSalvageBuildingPresenter>(BuildingPlotModel{"1", 3}).Forget();

#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/Screens/BaseBuilding/BuildingCells.h"
#include "Game/Screens/BaseBuilding/BuildingFrame.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemPicker.h"
#include "Game/Screens/ItemUpgrades/RarityTab.h"
#include "Game/Screens/ItemUpgrades/StarTab.h"
#include "Game/Screens/TownScreens/GeneratorPopup.h"

namespace Game {

class MiscParam;

// ---- Item of the queue; the last cell opens the selection

struct ItemSalvageItemModel {
    std::shared_ptr<Game::Item> Item; // null: a tap opens the selection
    // Used only by the cell without an item; the others leave it empty.
    std::function<void()> openArrangeViewAction{};
};
class ItemSalvageItemView final : public TViewMono {
public:
    Ref<Image> icon, bgImage, fillBar;
    Ref<Text> timeText;
    // `salvaging` and `cover` are on only for the item at the head of the queue, `addButton` only
    // for the last cell.
    Ref<Object> salvaging, cover, selectImage, addButton;
    Ref<Button> selectButton;
    REFLECT(ItemSalvageItemView, icon, bgImage, fillBar, timeText, salvaging, cover, selectImage, addButton,
            selectButton)
};
class ItemSalvageItemPresenter final : public BaseUIItemPresenter<ItemSalvageItemView, ItemSalvageItemModel> {
public:
    ItemSalvageItemPresenter(const AssetService& assets, TownManager& towns) : assets(assets), towns(towns) {}
    void BindData(const ItemSalvageItemModel& model) override;

private:
    // Needs the item to be in the building's queue; otherwise it changes nothing.
    void ShowTime(const Item& item);

    const AssetService& assets;
    TownManager& towns;
};
// Gives the grid a type with its own name, under which it can be registered and referred to by a
// view.
class ItemResourceGeneratorAdapter final
    : public BasicGridAdapter<ItemSalvageItemModel, ItemSalvageItemView, ItemSalvageItemPresenter> {};

// ---- Salvage tab

struct ItemSalvagerTabModel {
    BuildingPlotModel Plot;
    // Closes the popup around the tab. It's passed to the upgrade button.
    std::function<void()> CloseBuildingAction;
};
class ItemSalvagerTabView final : public TViewMono {
public:
    // May be missing. If it's there, the tab hides it.
    Ref<BuildingRequirementOrBonusAdapter> currentLevelBonus;
    Ref<HeaderBuildingView> headerBuildingView;
    Ref<Button> upgradeButton, claimPayout;
    // Two ways to shorten salvaging, one with a package and one with an ad. Both go away when the
    // queue is empty.
    Ref<PurchaseButton> fastFinishButton, watchAdsButton;
    Ref<Text> itemAmount;
    Ref<ExcavationMaterialListAdapter> storageItemAdapter;
    Ref<Object> storageButton;
    Ref<ItemResourceGeneratorAdapter> itemResourceGeneratorAdapter;
    REFLECT(ItemSalvagerTabView, currentLevelBonus, headerBuildingView, upgradeButton, claimPayout, fastFinishButton,
            watchAdsButton, itemAmount, storageItemAdapter, storageButton, itemResourceGeneratorAdapter)
};
class ItemSalvagerTabPresenter final : public BaseUIItemPresenter<ItemSalvagerTabView, ItemSalvagerTabModel> {
public:
    ItemSalvagerTabPresenter(Container& services, TownManager& towns, ResourceGeneratorManager& production,
                             ShopManager& shop, const MiscParam& params, const ItemCounterTypeToShardBlueprint& shards,
                             ScreenManager& screens)
        : services(services), towns(towns), production(production), shop(shop), params(params), shards(shards),
          screens(screens) {}
    void BindData(const ItemSalvagerTabModel& model) override;
    void Dispose() override;

private:
    // Rebuilds all cells, the count and the claim button, then calls `ShowTime`. Meant for changes
    // in the queue.
    void ShowQueue();
    // The cheap update for each tick: it touches the first cell and the two offers, and relies on
    // cells made by `ShowQueue`.
    void ShowTime();

    Container& services;
    TownManager& towns;
    ResourceGeneratorManager& production;
    ShopManager& shop;
    const MiscParam& params;
    // The source of the balances shown on the tab: each shard named in it is listed, whether or
    // not the player owns some.
    const ItemCounterTypeToShardBlueprint& shards;
    ScreenManager& screens;
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
    // Empty until the first `BindData`, and disposed together with the tab.
    std::shared_ptr<StorePresenter> storePresenter;
};

// ---- Selection popup

struct ItemSalvageArrangeModel {
    // Has no fields: the popup finds its items by itself whenever it's bound.
    REFLECT(ItemSalvageArrangeModel)
};
class ItemSalvageArrangeView final : public FunctionBuildingView {
public:
    Ref<Button> confirmButton;
    // Both show the same count and limit. The second text is optional.
    Ref<Text> limitItemText, salvagingQueueLimitItemText;
    Ref<SortingFilterTabController> sortingFilterTabController;
    Ref<ItemSalvageArrangeGridAdapter> itemSalvageArrangeGridAdapter;
    REFLECT_DERIVED(ItemSalvageArrangeView, FunctionBuildingView, confirmButton, limitItemText,
                    salvagingQueueLimitItemText, sortingFilterTabController, itemSalvageArrangeGridAdapter)
};
// Unconfirmed selections are kept for the next time. Items in a backpack preset can't be selected, even if that preset
// isn't in use.
class ItemSalvageArrangePresenter final
    : public FunctionBuildingPresenter<ItemSalvageArrangeView, ItemSalvageArrangeModel> {
public:
    static constexpr PopupInfo Info{
        .Address = "ItemSalvageArrangeView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};

    ItemSalvageArrangePresenter(ResourceGeneratorManager& production, InventoryManager& inventory,
                                const UserDataManager& user, ToastMessageService& toasts)
        : production(production), inventory(inventory), user(user), toasts(toasts) {}
    Task<> BindData(const ItemSalvageArrangeModel& model) override;

private:
    bool ClosePanel() override { return CloseFilterPanel(*View); }
    using Items = std::vector<std::shared_ptr<Item>>;
    // The spare items from the user's data, weakest first. Items already in the queue are added
    // separately by `FindItems`.
    Items AvailableItems() const;
    void FindItems();
    // A pending change reverses the confirmed state. A queued item counts as selected until its id
    // is in `changed`, and a spare one counts as selected only while its id is there.
    bool IsSelected(const Item& item) const { return item.IsSalvaging != changed.contains(item.Id); }
    void ChangeItemSalvageState(const Item& item);
    void ShowLimit();
    // Works on the list made by `FindItems`, and writes the new state into the shared items as
    // well as into the queue.
    void Confirm();

    ResourceGeneratorManager& production;
    InventoryManager& inventory;
    const UserDataManager& user;
    ToastMessageService& toasts;
    // The pointers are shared with the inventory's data, so setting `IsSalvaging` through them is
    // seen elsewhere too.
    Items items;                     // items of the queue first
    // Holds ids and not pointers, so that it can be matched against a newly built `items` the next
    // time.
    OrderedSet<std::string> changed; // selected or deselected since the last confirmation
    // Number of `items` for which `IsSelected` holds. A tap moves it by one, and `FindItems`
    // counts it anew; code that alters `changed` in another way has to keep them in step.
    int totalActiveItem = 0;
};

// ---- Popup

class ItemSalvageBuildingView final : public FunctionBuildingView {
public:
    Ref<ItemSalvagerTabView> itemSalvagerTabView;
    Ref<ItemUpgradeStarBuildingTabView> starUpgradeStarTabView;
    Ref<ItemUpgradeRarityBuildingTabView> rarityUpgradeStarTabView;
    REFLECT_DERIVED(ItemSalvageBuildingView, FunctionBuildingView, itemSalvagerTabView, starUpgradeStarTabView,
                    rarityUpgradeStarTabView)
};
class ItemSalvageBuildingPresenter final
    : public FunctionBuildingPresenter<ItemSalvageBuildingView, BuildingPlotModel> {
public:
    // The three tables serve only to work out which currencies the header shows on the upgrade
    // tabs.
    ItemSalvageBuildingPresenter(const ItemStarUpgradeBlueprint& stars, const ItemRarityUpgradeBlueprint& rarities,
                                 const ItemCounterTypeToShardBlueprint& shards)
        : stars(stars), rarities(rarities), shards(shards) {}
    Task<> BindData(const BuildingPlotModel& plot) override;
    void Dispose() override;

protected:
    BuildingNavigationBarModel CreateNavigationBarModel(const BuildingPlotModel& plot) override;

private:
    bool ClosePanel() override { return CloseFilterPanel(*View); }
    void ShowPage(const BuildingPlotModel& plot);
    // Its body is in the source file, so it can be instantiated only there.
    template<class Table> std::vector<std::string> HeaderCurrencies(const Table& upgrades) const; // for the header bar

    const ItemStarUpgradeBlueprint& stars;
    const ItemRarityUpgradeBlueprint& rarities;
    const ItemCounterTypeToShardBlueprint& shards;
    // Read by the bar model and by `ShowPage`, and changed by a tap on a footer tab.
    BuildingFooterTabKey page = BuildingFooterTabKey::ItemSalvager;
    // Each of the three is empty until its tab is first shown. They're disposed together,
    // whichever tab is open.
    std::shared_ptr<ItemSalvagerTabPresenter> itemSalvagerTabPresenter;
    std::shared_ptr<ItemUpgradeStarBuildingTabPresenter> starUpgradeStarTabPresenter;
    std::shared_ptr<ItemUpgradeRarityBuildingTabPresenter> rarityUpgradeStarTabPresenter;
};

void RegisterSalvagePopups();

} // namespace Game
