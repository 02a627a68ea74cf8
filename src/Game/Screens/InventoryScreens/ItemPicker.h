#pragma once
// Things to pick from, as cards: a tap chooses one or lets it go, a longer one shows it from close by.
//
//     View->picker->ShowSections(items, {                                     // those in the pack have a title of their own
//         [this](const Item& item) { return chosen == item.Id; },
//         [this](const std::shared_ptr<Item>& item) { Choose(item); }});
//
// Who is chosen is asked whenever a card is shown or tapped.

#include "Game/Screens/InventoryScreens/ItemCard.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class InventoryManager;

struct ItemChoice {
    std::function<bool(const Item&)> IsSelected;
    std::function<void(const std::shared_ptr<Item>&)> Select; // or lets it go
};

// A thing, the title of those below it, or an empty place behind a title or the last thing of a section.
struct ItemSalvageArrangeItemModel {
    std::shared_ptr<Game::Item> Item;
    std::string SectionTitle; // an entry of the texts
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

    std::function<void()> OnTap, OnHold; // none where there is no thing

    void Awake() override;
    void Update() override;
    void OnDisable() override { pressed = -1; }

private:
    double pressed = -1; // since when; below 0 there is no finger
    bool isHeld = false; // long enough: letting go is no tap any more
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
    // First what lies in the pack, then the others. The grid says how many cells there are to a row.
    void ShowSections(const Items& items, ItemChoice choice);
    static std::vector<ItemSalvageArrangeItemModel> BuildSectionedModels(const Items& items, int cellsPerRow,
                                                                         std::shared_ptr<const ItemChoice> choice);
};

void RegisterItemPicker();

} // namespace Game
