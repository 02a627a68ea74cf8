/*
 * Fills the list of modifiers an item can get, and runs the reroll of those it has. The reroll
 * popup builds its item card and extras once in OnViewReady, which has to come before ShowItem
 * uses them. BindData shows the item, and each tap goes through RerollModifer, which passes the
 * locks held by the extras to the service and then shows the item again.
 */
#include "Game/Screens/InventoryScreens/ModifierPopups.h"

#include "Engine/UI/EventSystem.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

Task<> StatsModifyListPopupPresenter::BindData(const StatsModifyListModel& model) {
    std::vector<ModifierStatItemModel> rows;
    // Rows are compared by record pointer, so a modifier found in three pools gives one row. It
    // shows the value of level 0, without a lock icon.
    for (const ItemModifierRecord* record : items.GetPossibleModifierPool(*model.Item)) {
        // A modifier can be in several of the item's pools.
        if (!std::ranges::count(rows, record, &ModifierStatItemModel::Record))
            rows.push_back({.Record = record, .StateValue = record->GetLevelValue(0), .ShowLockIcon = false});
    }
    View->adapter->InitItemAdapter(std::move(rows));
    return {};
}

void RerollPopupPresenter::OnViewReady() {
    View->rerollBtn->OnClick.Add([this] { RerollModifer().Forget(); });
    card = container.Create<InventoryTabItemPresenter>();
    card->SetView(*View->itemView);
    extras = container.Create<ItemExtrasPresenter>();
    extras->SetView(*View->modifierStatAdapter);
    extras->Price = View->nornalCostAdapter;
    extras->Rerolls = {View->rerollBtn};
}

Task<> RerollPopupPresenter::BindData(const RerollPopupModel& model) {
    Localize(View->nameTxt, DefaultTable, model.Item->StaticData->Name);
    ShowItem();
    return {};
}

void RerollPopupPresenter::ShowItem() {
    card->Show({.InventoryItem = Model->Item});
    extras->Show(Model->Item);
}

Task<> RerollPopupPresenter::RerollModifer() {
    // A tap during the wait below returns at once, so two rerolls of this popup never overlap.
    if (isPaying) co_return;
    const auto self = shared_from_this(); // the scene may be reloaded meanwhile
    isPaying = true;
    View->rerollBtn->Interactable = false;
    co_await rerolls.Reroll(Model->Item->Id, extras->Locked);
    isPaying = false;
    EventSystem::Current().IgnoreDoubleTap(); // a second tap would replace modifiers that nobody has seen
    // The view can be gone after the wait, as `self` keeps only the presenter alive.
    if (View) ShowItem();
}

void RerollPopupPresenter::CloseView() {
    BasePopupPresenter::CloseView();
    // Runs after the base class has closed the popup; the model and the callback may both be
    // empty.
    if (Model && Model->OnClose) Model->OnClose();
}

void RegisterModifierPopups() {
    RegisterComponents<StatsModifyListPopupView, RerollPopupView>();
    RegisterScreens<StatsModifyListPopupPresenter, RerollPopupPresenter>();
}

} // namespace Game
