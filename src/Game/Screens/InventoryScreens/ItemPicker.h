#pragma once
// Item picker: a grid of cards. A tap selects or deselects an item, a long press opens its details.
//
//     View->picker->ShowSections(items, {    // items of the backpack get a section of their own
//         [this](const Item& item) { return chosen == item.Id; },
//         [this](const std::shared_ptr<Item>& item) { Choose(item); }});
//
// The first function tells whether an item is selected; it is called whenever a card is shown or tapped.

#include "Game/Screens/InventoryScreens/ItemCard.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class InventoryManager;

struct ItemChoice {
    std::function<bool(const Item&)> IsSelected;
    std::function<void(const std::shared_ptr<Item>&)> Select; // called for a tap: selects or deselects the item
};

// A cell: an item, the title of a section, or an empty cell that fills up a row.
struct ItemSalvageArrangeItemModel {
    std::shared_ptr<Game::Item> Item;
    std::string SectionTitle; // a localisation key
    std::shared_ptr<const ItemChoice> Choice;
};

class ItemSalvageArrangeItemView final : public TViewMono {
public:
    static constexpr float HoldToDetailSeconds = 0.2f;

    Ref<Object> cover, selectImage;
    Ref<Button> selectButton;
    Ref<BaseItemCardView> baseItemCardView;
    Ref<Text> sectionLabel;
    REFLECT(ItemSalvageArrangeItemView, cover, selectImage, selectButton, baseItemCardView, sectionLabel)

    std::function<void()> OnTap, OnHold; // null for cells without an item

    void Awake() override;
    void Update() override;
    void OnDisable() override { pressed = -1; }

private:
    double pressed = -1; // time of the press (Clock::RealTime); -1: not pressed
    bool isHeld = false; // the press became a long press: releasing it is no tap
};

class ItemSalvageArrangeItemPresenter final
    : public BaseUIItemPresenter<ItemSalvageArrangeItemView, ItemSalvageArrangeItemModel> {
public:
    ItemSalvageArrangeItemPresenter(ItemService& items, const SynergyBlueprint& synergies,
                                    const InventoryManager& inventory, ScreenManager& screens)
        : items(items), synergies(synergies), inventory(inventory), screens(screens) {}
    void BindData(const ItemSalvageArrangeItemModel& model) override;
    void Dispose() override;

private:
    void OpenItemDetail(const std::shared_ptr<Item>& item) const;

    ItemService& items;
    const SynergyBlueprint& synergies;
    const InventoryManager& inventory;
    ScreenManager& screens;
};

class ItemSalvageArrangeGridAdapter final
    : public BasicGridAdapter<ItemSalvageArrangeItemModel, ItemSalvageArrangeItemView,
                              ItemSalvageArrangeItemPresenter> {
public:
    using Items = std::vector<std::shared_ptr<Item>>;
    static constexpr float SectionHeaderRowHeight = 44;

    void ShowItems(const Items& items, ItemChoice choice);
    // First the items in a backpack, then the others. The number of columns comes from the grid.
    void ShowSections(const Items& items, ItemChoice choice);
    static std::vector<ItemSalvageArrangeItemModel> BuildSectionedModels(const Items& items, int cellsPerRow,
                                                                         std::shared_ptr<const ItemChoice> choice);
};

void RegisterItemPicker();

} // namespace Game
