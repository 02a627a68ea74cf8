#pragma once
// The storage is full, and something lies at the hero's feet. The play screen shows it; a tap opens an exchange: what he
// leaves here for what he takes along.

#include "Game/Screens/InventoryScreens/ItemCard.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class InventoryManager;
class MiscParam;
class WayfarWorldController;

class SwapItemAdapter final
    : public BasicGridAdapter<BaseCardItemModel, BaseItemCardView, BaseItemCardItemPresenter<>> {};

struct SwapItemScreenModel {
    std::vector<std::shared_ptr<Item>> itemsToSwap; // what lies there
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
    Items currentItemsToSwapOut, dropItemsToSwapIn; // in the order in which he chose them
};

// ---- The sign of it on the play screen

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
    void BindData() override; // looks about until nothing lies there any more
    void Dispose() override;  // and hides

private:
    void OnViewReady() override;
    void RefreshView();

    Container& container;
    ScreenManager& screens;
    WayfarWorldController& worlds;
    const MiscParam& params;
    std::shared_ptr<BaseItemCardItemPresenter<>> card;
    std::vector<std::shared_ptr<Item>> cachedItem; // within his reach
    std::string selectedItem;
    bool isShown = false;
};

void InstallSwapItem(Container& project);

} // namespace Game
