/*
 * Declares two popups that each join a view of scene references, a model handed in on opening and
 * a presenter that fills the view from the model. The list popup is filled once per binding and
 * keeps no state of its own. The reroll popup stays open over several rerolls, so it keeps its
 * sub-presenters and a flag for the running request as members.
 */
#pragma once
// Popups for item modifiers: list of possible ones, and reroll.

#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemNumbers.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class ItemRerollService;

// ---- Possible modifiers

struct StatsModifyListModel {
    std::shared_ptr<Game::Item> Item;
};
class StatsModifyListPopupView final : public BaseView {
public:
    Ref<Button> btnClose;
    Ref<ModifierStatAdapter> adapter;
    REFLECT_DERIVED(StatsModifyListPopupView, BaseView, btnClose, adapter)
};
class StatsModifyListPopupPresenter final : public BasePopupPresenter<StatsModifyListPopupView, StatsModifyListModel> {
public:
    static constexpr PopupInfo Info{.Address = "StatsModifyListPopupView", .IsEnableBlur = false, .IsOverlay = true};

    explicit StatsModifyListPopupPresenter(ItemService& items) : items(items) {}
    Task<> BindData(const StatsModifyListModel& model) override;

private:
    ItemService& items;
};

// ---- Reroll; locked modifiers stay

struct RerollPopupModel {
    std::shared_ptr<Game::Item> Item;
    // Optional; called whenever CloseView runs, once the base class has done its part.
    std::function<void()> OnClose;
};
class RerollPopupView final : public BaseView {
public:
    Ref<Text> nameTxt;
    Ref<ModifierStatAdapter> modifierStatAdapter;
    Ref<Button> rerollBtn, closeBtn;
    Ref<InventoryTabItemView> itemView;
    Ref<UpgradeCostAdapter> nornalCostAdapter;
    REFLECT_DERIVED(RerollPopupView, BaseView, nameTxt, modifierStatAdapter, rerollBtn, closeBtn, itemView,
                    nornalCostAdapter)
};
class RerollPopupPresenter final : public BasePopupPresenter<RerollPopupView, RerollPopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "RerollPopupView", .IsEnableBlur = false};

    RerollPopupPresenter(Container& container, ItemRerollService& rerolls) : container(container), rerolls(rerolls) {}
    void OnViewReady() override;
    Task<> BindData(const RerollPopupModel& model) override;
    void CloseView() override;

private:
    // Redraws card and extras from the item in the model; used on binding and after a reroll.
    void ShowItem();
    Task<> RerollModifer();

    Container& container;
    ItemRerollService& rerolls;
    std::shared_ptr<InventoryTabItemPresenter> card;
    // Also the source of the locked modifiers that RerollModifer passes to the service.
    std::shared_ptr<ItemExtrasPresenter> extras;
    // True from the tap until Reroll has returned; taps in between are ignored.
    bool isPaying = false;
};

void RegisterModifierPopups();

} // namespace Game
