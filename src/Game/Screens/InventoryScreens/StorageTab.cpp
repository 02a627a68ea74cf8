/*
 * Draws cells with an icon and an amount, and fills the page of the player's currencies and
 * tickets with them. The page's BindData collects models from wallet and inventory and hands them
 * to the adapter, whose presenters draw one cell each. A tap on a cell leads from its button
 * through OnShowInfo to the IAssetInfo captured by TellWith.
 */
#include "Game/Screens/InventoryScreens/StorageTab.h"

#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/UserData/InventoryManager.h"

namespace Game {

std::function<void(const StorageItemModel&)> TellWith(IAssetInfo* info) {
    // Holds the bare pointer, so `info` must outlive the models that carry this callback.
    return [info](const StorageItemModel& thing) {
        if (info) info->ShowInfo({thing.Id, static_cast<float>(thing.Value), thing.AssetType}, thing.Level);
    };
}

void StorageItemPresenter::BindData(const StorageItemModel& model) {
    icons.Show(model.Id, model.AssetType, *View->icon, View->iconContainer,
               model.Level > 0 ? std::to_string(model.Level) : "");
    const std::string amount = CurrenciesHelper::NumberFormat(model.Value);
    // Level 2 and an amount shown as 15 give "Lv2 x15"; level 0 gives just "15".
    View->value->Value = model.Level >= 1 ? Format("Lv{0} x{1}", model.Level, amount) : amount;
    if (model.Enough) View->value->Color = *model.Enough ? Color{0.48f, 0.88f, 0.54f, 1} : Color{1, 0.35f, 0.3f, 1};
    // A cell without a button only displays its asset. The click handler keeps a copy of the
    // model, as it runs long after this call.
    if (auto* button = View->Owner().Get<Button>())
        subscriptions += button->OnClick.Subscribe([model] {
            if (model.OnShowInfo) model.OnShowInfo(model);
        });
}

void StorageTabScreenPresenter::BindData() {
    std::vector<StorageItemModel> owned;
    for (const auto& [id, currency] : wallet.GetAllBalances()) {
        const auto* record = currency->StaticData;
        // Leaves out zero balances, currencies without a record and those with no visible
        // category.
        if (currency->Get() != 0 && record && std::ranges::any_of(record->Categories, [&](const std::string& category) {
                return Contains(params.StorageVisibleCategories, category);
            }))
            owned.push_back({.Id = id, .Value = currency->Get(), .OnShowInfo = TellWith(info)});
    }
    // Tickets follow the currencies, one cell per group, without a check of their category.
    for (const TicketGroupInfo& group : inventory.GetTicketGroupCounts())
        owned.push_back({.Id = group.BlueprintId,
                         .AssetType = StaticValue::AssetDefaultType::Ticket,
                         .Value = group.Count,
                         .Level = group.Level,
                         .OnShowInfo = TellWith(info)});
    View->storageItemAdapter->InitItemAdapter(std::move(owned));
}

void RegisterStorageTab() { RegisterComponents<StorageItemView, StorageItemAdapter, StorageTabScreenView>(); }

} // namespace Game
