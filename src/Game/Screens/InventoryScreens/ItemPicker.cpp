/*
 * Fills a grid with item cards and tells a tap from a long press on them. The adapter builds one
 * model per cell, with a single selection callback pair shared between the cells that hold items;
 * the presenter binds a model to a view, and the view measures the press and calls OnTap or
 * OnHold. The grid stores no selection of its own: the cover on a card follows what the owner's
 * IsSelected answers.
 */
#include "Game/Screens/InventoryScreens/ItemPicker.h"

#include "Engine/Base/Clock.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- Card

void ItemSalvageArrangeItemView::Awake() {
    selectButton->OnClick.Add([this] {
        // Reads and clears the flag in one step, so the click that ends a long press is dropped
        // once. It has to arrive before Update sees the release, since Update clears the flag too.
        if (std::exchange(isHeld, false) || !OnTap) return;
        const auto tap = OnTap; // copied: the card may be bound again by the call
        tap();
    });
}

void ItemSalvageArrangeItemView::Update() {
    if (!selectButton->IsPressed() || !selectButton->CanInteract()) {
        pressed = -1;
        isHeld = false;
    } else if (pressed < 0) {
        // The first frame of a press just records the time. With a press seen at 10.0 seconds, the
        // hold fires in the first Update at or after 10.2.
        pressed = Clock::RealTime();
    } else if (!isHeld && OnHold && Clock::RealTime() - pressed >= HoldToDetailSeconds) {
        // Set before the call, so that the hold fires once per press.
        isHeld = true;
        const auto hold = OnHold;
        hold();
    }
}

void ItemSalvageArrangeItemPresenter::BindData(const ItemSalvageArrangeItemModel& model) {
    const bool isThing = model.Item != nullptr;
    View->baseItemCardView->Owner().SetActive(isThing);
    View->selectImage->SetActive(isThing);
    View->selectButton->SetEnabled(isThing);
    // The order of the test matters: titles and filler cells have no Choice, so it may be read
    // only once an item is known to exist.
    View->cover->SetActive(isThing && model.Choice->IsSelected(*model.Item));
    if (View->sectionLabel) {
        View->sectionLabel->Owner().SetActive(!model.SectionTitle.empty());
        if (!model.SectionTitle.empty()) Localize(View->sectionLabel, DefaultTable, model.SectionTitle);
    }
    if (!isThing) return;
    BaseCardItemModel card;
    card.item = model.Item;
    card.useCachedPower = card.skipItemShape = true;
    SetupCard(*View->baseItemCardView, card, items, synergies);
    View->baseItemCardView->selectButton->SetEnabled(false); // the cell handles the tap
    // The selection is asked for again after Select, as the owner may refuse the item. The
    // captured pointers keep item and choice alive during the call, and the view is checked
    // because Select may have removed it.
    View->OnTap = [view = View, item = model.Item, choice = model.Choice] {
        choice->Select(item);
        if (view) view->cover->SetActive(choice->IsSelected(*item));
    };
    View->OnHold = [this, item = model.Item] { OpenItemDetail(item); };
}

void ItemSalvageArrangeItemPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    // OnHold captures this presenter, so the view must not keep the callback after the presenter
    // is disposed.
    if (View) View->OnTap = View->OnHold = nullptr;
}

void ItemSalvageArrangeItemPresenter::OpenItemDetail(const std::shared_ptr<Item>& item) const {
    // Prefers the inventory's own object for this id; an item that isn't stored there is shown as
    // it was passed in.
    const auto shown = inventory.HaveItem(item->Id) ? inventory.GetSpecificItem(item->Id) : item;
    screens.OpenScreen<InventoryItemDetailPresenter>(InventoryItemDetailModel{shown, true, true}).Forget();
}

// ---- Grid

void ItemSalvageArrangeGridAdapter::ShowItems(const Items& items, ItemChoice choice) {
    const auto shared = std::make_shared<const ItemChoice>(std::move(choice));
    std::vector<ItemSalvageArrangeItemModel> models;
    models.reserve(items.size());
    for (const auto& item : items) models.push_back({item, "", shared});
    InitItemAdapter(std::move(models));
}

void ItemSalvageArrangeGridAdapter::ShowSections(const Items& items, ItemChoice choice) {
    InitItemAdapter(BuildSectionedModels(items, CellsPerRow, std::make_shared<const ItemChoice>(std::move(choice))));
    // Titles stand at the start of a row, so one look per row finds them. The minimum step of 1
    // keeps the loop moving if the grid reports 0 columns.
    for (size_t i = 0; i < Models().size(); i += std::max(CellsPerRow, 1)) {
        if (!Models()[i].SectionTitle.empty()) SetItemSize(static_cast<int>(i), SectionHeaderRowHeight);
    }
}

std::vector<ItemSalvageArrangeItemModel>
ItemSalvageArrangeGridAdapter::BuildSectionedModels(const Items& items, int cellsPerRow,
                                                    std::shared_ptr<const ItemChoice> choice) {
    std::vector<ItemSalvageArrangeItemModel> models;
    // Adds empty cells up to the end of the row. With 4 columns, 3 equipped and 5 other items, the
    // titles land on cells 0 and 8, the items on 4 to 6 and 12 to 16. With one column or fewer
    // nothing is added, which also avoids a remainder by zero.
    const auto fillRow = [&] {
        while (cellsPerRow > 1 && models.size() % cellsPerRow) models.emplace_back();
    };
    for (const bool isEquipped : {true, false}) {
        // A group without items gets no title.
        if (std::ranges::none_of(items, [=](const auto& item) { return item->IsEquipped == isEquipped; })) continue;
        fillRow();
        models.push_back({nullptr, isEquipped ? Texts::Equipped : Texts::UnequippedItems});
        fillRow();
        for (const auto& item : items) {
            if (item->IsEquipped == isEquipped) models.push_back({item, "", choice});
        }
    }
    return models;
}

void RegisterItemPicker() { RegisterComponents<ItemSalvageArrangeItemView, ItemSalvageArrangeGridAdapter>(); }

} // namespace Game
