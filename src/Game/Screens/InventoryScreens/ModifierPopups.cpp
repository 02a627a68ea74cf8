#include "Game/Screens/InventoryScreens/ModifierPopups.h"

#include "Game/Rules/UserData/ItemService.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void StatsModifyListPopupPresenter::OnViewReady() {
    View->btnClose->OnClick.Add([this] { CloseView(); });
}

Task<> StatsModifyListPopupPresenter::BindData(const StatsModifyListModel& model) {
    std::vector<ModifierStatItemModel> rows;
    for (const ItemModifierRecord* record : items.GetPossibleModifierPool(*model.Item)) {
        // Several of its pools may have it.
        if (!std::ranges::count(rows, record, &ModifierStatItemModel::Record))
            rows.push_back({.Record = record, .StateValue = record->GetLevelValue(0), .ShowLockIcon = false});
    }
    View->adapter->InitItemAdapter(std::move(rows));
    return {};
}

void RerollPopupPresenter::OnViewReady() {
    View->rerollBtn->OnClick.Add([this] { RerollModifer().Forget(); });
    View->closeBtn->OnClick.Add([this] { CloseView(); });
    card = container.Create<InventoryTabItemPresenter>();
    card->SetView(*View->itemView);
}

Task<> RerollPopupPresenter::BindData(const RerollPopupModel& model) {
    const int count = static_cast<int>(model.Item->Modifiers.size());
    std::erase_if(lockModList, [count](int index) { return index >= count; });
    Localize(View->nameTxt, DefaultTable, model.Item->StaticData->Name);
    ShowModifiers();
    return {};
}

void RerollPopupPresenter::ShowModifiers() {
    const Item& item = *Model->Item;
    card->Show({.InventoryItem = Model->Item});
    View->modifierStatAdapter->InitItemAdapter(RowsOfModifiers(item, modifiers, lockModList, [this](int index) {
        if (std::erase(lockModList, index) == 0) lockModList.push_back(index);
        ShowModifiers();
    }));
    const auto cost = item.Modifiers.empty() ? std::vector<CostRecord>() : rerolls.GetCost(item, lockModList);
    View->nornalCostAdapter->Show(cost, transactions);
    View->rerollBtn->Interactable = !item.Modifiers.empty() && !isPaying;
}

Task<> RerollPopupPresenter::RerollModifer() {
    if (isPaying) co_return;
    isPaying = true;
    View->rerollBtn->Interactable = false;
    co_await rerolls.Reroll(Model->Item->Id, lockModList);
    isPaying = false;
    if (View) ShowModifiers();
}

void RerollPopupPresenter::CloseView() {
    BasePopupPresenter::CloseView();
    if (Model && Model->OnClose) Model->OnClose();
}

void RegisterModifierPopups() {
    RegisterComponents<StatsModifyListPopupView, RerollPopupView>();
    RegisterScreens<StatsModifyListPopupPresenter, RerollPopupPresenter>();
}

} // namespace Game
