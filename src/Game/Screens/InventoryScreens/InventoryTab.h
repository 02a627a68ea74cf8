#pragma once
// Storage list below the backpack, with free capacity and a cell that buys more. A tap opens an item's details; a long
// press starts dragging it.

#include "Engine/UI/Toggle.h"
#include "Game/Screens/InventoryModule/InventoryItemFilterService.h"
#include "Game/Screens/InventoryModule/InventoryMapController.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class ItemService;
class PayServices;
struct GameDataState;

enum class SlotType { HasItem, IsEmpty, IsFunction };

struct InventoryTabItemModel {
    std::shared_ptr<Item> InventoryItem;
    Game::SlotType SlotType = Game::SlotType::HasItem;
    bool isDetail = false, IsSelected = false;
    std::function<ItemHolderViewController&(const Item&)> CreateItemView; // null: items can't be dragged
    std::function<void(const std::shared_ptr<Item>&)> OnClick;
    std::function<void()> OnFunctionTrigger;
};

class InventoryTabItemView final : public TViewMono,
                                   public IPointerDown,
                                   public IPointerUp,
                                   public IPointerExit,
                                   public IPointerClick {
public:
    Ref<Object> itemGroup, imgFunction, imgShape, imgShapeIcon;
    Ref<Image> imgBg, imgIcon, imgItemType;
    Ref<Text> txtLevel, txtPower;
    Ref<StarMonoController> starController;
    Ref<UpgradeCostAdapter> upgradeCostAdapter;
    Ref<Object> objIcon;  // the item can be upgraded
    Ref<Object> selected; // for selection lists
    float hoverThreshold = 0.2f;
    REFLECT(InventoryTabItemView, itemGroup, imgFunction, imgShape, imgShapeIcon, imgBg, imgIcon, imgItemType, txtLevel,
            txtPower, starController, upgradeCostAdapter, objIcon, selected, hoverThreshold)

    void OnConstructed(const GameDataState& allowed) { this->allowed = &allowed; }
    void Show(const InventoryTabItemModel& model);

    void Update() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerExit(PointerEvent&) override { pressed = -1; }
    void OnPointerClick(PointerEvent&) override;

private:
    void PickUp();

    const GameDataState* allowed = nullptr;
    InventoryTabItemModel Model;
    double pressed = -1; // time of the press (Clock::RealTime); -1: not pressed
    int finger = 0;
    Vector2 position;
};

class InventoryTabItemPresenter final : public BaseUIItemPresenter<InventoryTabItemView, InventoryTabItemModel> {
public:
    InventoryTabItemPresenter(ItemService& items, const InventoryManager& inventory,
                              const ExpandInventoryBlueprint& expansions, const SynergyBlueprint& synergies,
                              const TransactionManager& transactions)
        : items(items), inventory(inventory), expansions(expansions), synergies(synergies), transactions(transactions) {
    }
    void BindData(const InventoryTabItemModel& model) override;

private:
    ItemService& items;
    const InventoryManager& inventory;
    const ExpandInventoryBlueprint& expansions;
    const SynergyBlueprint& synergies;
    const TransactionManager& transactions;
};
class InventoryTabAdapter final
    : public BasicGridAdapter<InventoryTabItemModel, InventoryTabItemView, InventoryTabItemPresenter> {
public:
    bool ShowsAllItems() const; // without scrolling; empty cells may be further down
};

// ---- Sorting and filter panel

struct FilterParamItemModel {
    std::string Param; // a synergy id
    bool IsSelected = false;
    std::function<void(const std::string& id, bool isSelected)> OnClick;
};
class FilterParamItemView final : public TViewMono {
public:
    Ref<Toggle> toggle;
    Ref<Image> icon;
    REFLECT(FilterParamItemView, toggle, icon)
};
class FilterParamItemPresenter final : public BaseUIItemPresenter<FilterParamItemView, FilterParamItemModel> {
public:
    explicit FilterParamItemPresenter(const SynergyBlueprint& synergies) : synergies(synergies) {}
    void BindData(const FilterParamItemModel& model) override;

private:
    const SynergyBlueprint& synergies;
};
class FilterParamAdapter final
    : public BasicGridAdapter<FilterParamItemModel, FilterParamItemView, FilterParamItemPresenter> {};

class SortingFilterTabController final : public Component {
public:
    Ref<Button> sortButton, filterButton, btnClear;
    Ref<Object> sortingIcon, dropDownContent, toggleGroup;
    Ref<Text> label, modeText;
    Ref<FilterParamAdapter> filterAdapter, viewOnlyAdapter; // all synergies, selected synergies
    Ref<Toggle> weaponToggle, equipmentToggle;
    Name filterOn = "sign_filter_on", filterOff = "sign_filter";
    REFLECT(SortingFilterTabController, sortButton, filterButton, btnClear, sortingIcon, dropDownContent, toggleGroup,
            label, modeText, filterAdapter, viewOnlyAdapter, weaponToggle, equipmentToggle, filterOn, filterOff)

    std::function<void(InventoryItemFilterService::Items items)> OnSortingFilterChanged;
    std::function<InventoryItemFilterService::Items()> ItemSourceProvider; // null: all items that aren't equipped

    void OnConstructed(const InventoryItemFilterService& service) { this->service = &service; }
    void SetSortProfiles(std::vector<InventoryItemSortProfile> profiles); // the first one is the default
    InventoryItemFilterService::Items FilterItems();
    void Reset();
    bool ClosePanel(); // false: it is not open

    void Awake() override;
    void Update() override; // closes the panel on a touch outside

private:
    void ApplySorting(const InventoryItemSortProfile& profile);
    void ShowSorting(const InventoryItemSortProfile& profile);
    void ApplyFilter();
    void ShowPanel(bool show);
    void MakeRoom(int synergies);
    void ShowChosen();
    void Changed();

    const InventoryItemFilterService* service = nullptr;
    bool isReady = false; // was active once
    InventoryItemFilterState state;
    int extraRows = 0; // rows by which the panel was enlarged
    std::vector<InventoryItemSortProfile> sortProfiles = InventoryItemSortProfiles::InventoryDefaultProfiles();
};

// For IScreenPresenter::ClosePanel: closes the open filter panel of a view.
bool CloseFilterPanel(const Component& view);

void RegisterInventoryLists();

} // namespace Game
