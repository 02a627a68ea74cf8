#pragma once
// Swap screen for a full inventory: exchange own items for drops near the hero. The play screen shows a button when
// there are any.

#include "Game/Screens/InventoryScreens/ItemCard.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class InventoryManager;
class MiscParam;
class WayfarWorldController;

class SwapItemAdapter final
    : public BasicGridAdapter<BaseCardItemModel, BaseItemCardView, BaseItemCardItemPresenter<>> {};

struct SwapItemScreenModel {
    std::vector<std::shared_ptr<Item>> itemsToSwap; // drops near the hero
};
class SwapItemScreenView final : public BaseView {
public:
    Ref<SwapItemAdapter> currentItemAdapter, dropItemAdapter;
    Ref<Button> swapButton;
    Ref<Text> swapText;
    REFLECT_DERIVED(SwapItemScreenView, BaseView, currentItemAdapter, dropItemAdapter, swapButton, swapText)
};

class SwapItemScreenPresenter final : public BasePopupPresenter<SwapItemScreenView, SwapItemScreenModel> {
public:
    static constexpr PopupInfo Info{.Address = "SwapItemScreenView", .IsEnableBlur = false};

    SwapItemScreenPresenter(InventoryManager& inventory, ItemService& items, const ItemDropBlueprint& drops,
                            WayfarWorldController& worlds)
        : inventory(inventory), items(items), drops(drops), worlds(worlds) {}
    void OnViewReady() override;
    Task<> BindData(const SwapItemScreenModel& model) override;

private:
    using Items = std::vector<std::shared_ptr<Item>>;

    void Fill(SwapItemAdapter& list, Items offered, Items& marked, bool isBestFirst);
    void UpdateSwapStatus();
    void SwapItems();

    InventoryManager& inventory;
    ItemService& items;
    const ItemDropBlueprint& drops;
    WayfarWorldController& worlds;
    Items currentItemsToSwapOut, dropItemsToSwapIn; // in order of selection
};

// ---- Button on the play screen

class SwapSuggestionView final : public TViewMono {
public:
    Ref<Text> itemCount;
    Ref<Button> swapItem;
    Ref<BaseItemCardView> baseItemCardView;
    REFLECT(SwapSuggestionView, itemCount, swapItem, baseItemCardView)
};
class SwapSuggestionPresenter final : public BaseUIItemPresenter<SwapSuggestionView> {
public:
    SwapSuggestionPresenter(Container& container, ScreenManager& screens, WayfarWorldController& worlds,
                            const MiscParam& params)
        : container(container), screens(screens), worlds(worlds), params(params) {}

    bool IsShown() const { return isShown; }
    void BindData() override; // checks regularly until there are no more drops
    void Dispose() override;  // also hides the button

private:
    void OnViewReady() override;
    void RefreshView();

    Container& container;
    ScreenManager& screens;
    WayfarWorldController& worlds;
    const MiscParam& params;
    std::shared_ptr<BaseItemCardItemPresenter<>> card;
    std::vector<std::shared_ptr<Item>> cachedItem; // drops within reach
    std::string selectedItem;
    bool isShown = false;
};

void InstallSwapItem(Container& project);

} // namespace Game
