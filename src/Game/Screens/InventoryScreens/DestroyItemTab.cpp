/*
 * Lets the player mark spare items and destroy them together. The marks are kept as ids in the
 * shared runtime list, and each tap changes that list and rebuilds the cards from it. Both buttons
 * end in Dispose, which empties the list, hides the panel and tells the opener.
 */
#include "Game/Screens/InventoryScreens/DestroyItemTab.h"

#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/BackpackService.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"

namespace Game {

void InventoryDestroyItemTabPresenter::OnViewReady() {
    subscriptions += View->btnConfirm->OnClick.Subscribe([this] {
        // Must run before Dispose, which clears the list of chosen items.
        backpack.DisposeChosenItem();
        Dispose();
        signals.Fire<RefreshInventorySignal>();
    });
    subscriptions += View->btnCancel->OnClick.Subscribe([this] { Dispose(); });
    View->sortingFilterTabController->ItemSourceProvider = [this] { return user.GetSpareItems(); };
    View->sortingFilterTabController->OnSortingFilterChanged = [this](auto items) { ShowItems(items); };
}

void InventoryDestroyItemTabPresenter::BindData(const std::function<void()>& whenClosed) {
    onClosed = whenClosed;
    runtime.ListItemDisposed.clear();
    SetActiveView(true);
    ShowItems(View->sortingFilterTabController->FilterItems());
}

void InventoryDestroyItemTabPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    // Makes a second call harmless: a panel that is already hidden doesn't report again.
    if (!View || !View->Owner().IsSetActive()) return;
    runtime.ListItemDisposed.clear();
    SetActiveView(false);
    // The callback is taken out before it is called, so it runs once per opening even if it leads
    // back here.
    if (const auto tell = std::exchange(onClosed, {})) tell();
}

void InventoryDestroyItemTabPresenter::ShowItems(const InventoryItemFilterService::Items& items) {
    std::vector<DisposeItemCardModel> cards;
    for (const auto& item : items) {
        DisposeItemCardModel card;
        card.item = item;
        card.IsSelected = Contains(runtime.ListItemDisposed, item->Id);
        card.OnClick = [this, items, id = item->Id] {
            Contains(runtime.ListItemDisposed, id) ? backpack.RemoveFromDisposeList(id) : backpack.AddToDisposeList(id);
            ShowItems(items);
        };
        cards.push_back(std::move(card));
    }
    View->inventoryTabAdapter->InitItemAdapter(std::move(cards));
}

} // namespace Game
