/*
 * Lets the player exchange items of the inventory for drops near the hero. On the play screen a
 * timer collects the drops within reach and shows a button; a tap hands the list to the swap
 * screen, whose cards write the choice into two lists. The swap itself looks at the world again,
 * puts the given items down first and then takes at most as many drops as were really given.
 */
#include "Game/Screens/SwapItem/SwapItem.h"

#include "Engine/Async/Timers.h"
#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Screens/SwapItem/AssetPopups.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- Swap screen

void SwapItemScreenPresenter::OnViewReady() {
    View->swapButton->OnClick.Add([this] {
        SwapItems();
        CloseView();
    });
}

Task<> SwapItemScreenPresenter::BindData(const SwapItemScreenModel& model) {
    // The cards made by Fill add to these lists, so a screen that is bound again would otherwise
    // keep the old choice.
    currentItemsToSwapOut.clear();
    dropItemsToSwapIn.clear();
    Fill(*View->currentItemAdapter, inventory.GetAllAvailableItems(), currentItemsToSwapOut, false);
    Fill(*View->dropItemAdapter, model.itemsToSwap, dropItemsToSwapIn, true);
    UpdateSwapStatus();
    return {};
}

// `offered` is a copy because it is sorted here. `marked` must be a member, since the callbacks of
// the cards use the reference long after this method has returned.
void SwapItemScreenPresenter::Fill(SwapItemAdapter& list, Items offered, Items& marked, bool isBestFirst) {
    for (const auto& item : offered) items.CalculatePower(*item);
    // Needs the powers calculated above. Powers 5, 9, 7 become the keys -5, -9, -7 and give the
    // order 9, 7, 5 for drops; own items come weakest first. Equal powers keep their order.
    std::ranges::stable_sort(offered, {}, [isBestFirst](const auto& item) {
        return isBestFirst ? -item->CurrentPower : item->CurrentPower;
    });
    std::vector<BaseCardItemModel> cards;
    for (const auto& item : offered) {
        BaseCardItemModel card;
        card.item = item;
        card.onSelect = [this, item, &marked] {
            // An item counted twice would distort the numbers that unlock the swap button.
            if (!std::ranges::count(marked, item)) marked.push_back(item);
            UpdateSwapStatus();
        };
        card.onDeselect = [this, item, &marked] {
            std::erase(marked, item);
            UpdateSwapStatus();
        };
        cards.push_back(std::move(card));
    }
    list.InitItemAdapter(std::move(cards));
}

// The player can't take more items than he gives.
void SwapItemScreenPresenter::UpdateSwapStatus() {
    // Two drops for one own item give a red 2/1 and a locked button. One drop for two items gives
    // a green 1/2 and is allowed. With nothing chosen the text is green, too, but the button stays
    // locked.
    const size_t in = dropItemsToSwapIn.size(), out = currentItemsToSwapOut.size();
    Localize(View->swapText, DefaultTable, Texts::SwapDescFormat,
             Format(out < in ? "<color=red>{0}</color>/{1}" : "<color=green>{0}</color>/{1}", in, out));
    View->swapButton->Interactable = out >= in && out > 0;
}

void SwapItemScreenPresenter::SwapItems() {
    World* world = worlds.WorldInstance();
    const Entity hero = world ? world->SingleOrNone<Present<CharacterTag>>() : Entity{};
    if (!world || !world->Exists(hero)) return;

    // Checks again which drops still exist; the given items are dropped beside them.
    std::vector<std::pair<std::shared_ptr<Item>, Ref<ItemDropEntityBehaviour>>> taken;
    // Only collects here; items are put down and drops removed after the loop, not while the
    // entities are being visited. The result has the order of the world, not that of selection.
    world->ForEach<Without<ItemPickingUpComponent>>(
        [&](const DroppedLoot& loot, const ViewLink<ItemDropEntityBehaviour>& view) {
            auto item = std::dynamic_pointer_cast<Item>(loot.Payload);
            if (item && view.Value && std::ranges::count(dropItemsToSwapIn, item)) taken.emplace_back(item, view.Value);
        });
    size_t room = 0;
    for (const auto& item : currentItemsToSwapOut) {
        const ItemDropRecord* look = drops.TryGetValue(item->BlueprintId);
        if (!look)
            Log::Error("{0} cannot be left here: the table \"ItemDrop\" has no {1}", item->Id, item->BlueprintId);
        // An item that has no look on the ground, has left the inventory or is busy stays where it
        // is and makes no room.
        if (!look || !inventory.HaveItem(item->Id) || item->IsBusy()) continue;
        PutDownItem(*world, *look, item, hero);
        inventory.RemoveItemFromStorage(item->Id, "swap_item");
        ++room;
    }
    for (const auto& [item, view] : taken) {
        // `room` counts the items really put down: if three were selected but one was busy, only
        // two drops are taken and the rest stay on the ground.
        if (room == 0) break;
        if (inventory.HaveItem(item->Id)) continue;
        --room;
        inventory.AddItemToStorage(item, StaticValue::Location::Wayfar, true);
        view->CleanupEntityBehaviour();
    }
}

// ---- Button on the play screen

void SwapSuggestionPresenter::OnViewReady() {
    card = container.Create<BaseItemCardItemPresenter<>>();
    card->SetView(*View->baseItemCardView);
    subscriptions += View->swapItem->OnClick.Subscribe([this] {
        if (!cachedItem.empty()) screens.OpenScreen<SwapItemScreenPresenter>(SwapItemScreenModel{cachedItem}).Forget();
    });
}

void SwapSuggestionPresenter::BindData() {
    isShown = true;
    SetActiveView(true);
    subscriptions += Timer::Every(0.2, [this] { RefreshView(); });
    // Fills the button without waiting for the timer. It comes last because it ends in Dispose
    // when no drop is near, and that must undo the steps above.
    RefreshView();
}

void SwapSuggestionPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    isShown = false;
    SetActiveView(false);
    // With the id cleared, the next BindData draws the card again even if the same item is in
    // front.
    selectedItem.clear();
    cachedItem.clear();
}

void SwapSuggestionPresenter::RefreshView() {
    cachedItem.clear();
    World* world = worlds.WorldInstance();
    const Entity hero = world ? world->SingleOrNone<Present<CharacterTag>>() : Entity{};
    const auto* him = world ? world->Find<WorldTransform>(hero) : nullptr;
    if (him) {
        // Both sides of the comparison are squared, which saves the root: with a range of 3, a
        // drop at distance 2 gives 4 < 9 and counts.
        const float reach = params.EditItemDropRange * params.EditItemDropRange;
        world->ForEach<Without<ItemPickingUpComponent>>([&](const DroppedLoot& loot, const WorldTransform& place) {
            auto item = std::dynamic_pointer_cast<Item>(loot.Payload);
            if (item && LengthSquared(place.Value.T - him->Value.T) < reach) cachedItem.push_back(std::move(item));
        });
    }
    if (cachedItem.empty()) return Dispose();
    // The card shows the first drop and this text counts the others: three drops give "+2".
    View->itemCount->Value = cachedItem.size() > 1 ? Format("+{0}", cachedItem.size() - 1) : "";
    // Stores the new id and compares the old one, so the card is rebuilt only when another drop
    // comes to the front and not at each tick.
    if (std::exchange(selectedItem, cachedItem.front()->Id) == cachedItem.front()->Id) return;
    BaseCardItemModel shown;
    shown.item = cachedItem.front();
    shown.lockSelection = true;
    card->Show(shown);
}

void InstallSwapItem(Container&) {
    RegisterComponents<SwapItemAdapter, SwapItemScreenView, SwapSuggestionView>();
    RegisterScreens<SwapItemScreenPresenter>();
    RegisterAssetPopups();
}

} // namespace Game
