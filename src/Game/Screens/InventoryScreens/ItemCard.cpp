/*
 * Fills item cards from an item and its table record. SetupCard does the part common to the card
 * presenters, and DisposeItemCardPresenter adds the selection mark and the tap.
 */
#include "Game/Screens/InventoryScreens/ItemCard.h"

#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/ItemService.h"

namespace Game {

void SetupCard(BaseItemCardView& view, const BaseCardItemModel& model, ItemService& items,
               const SynergyBlueprint& synergies) {
    Item& item = *model.item;
    const ItemRecord& record = *item.StaticData;
    view.starController->SetupStar(item.InitialLevel);
    view.icon->Sprite = record.Icon;
    view.background->Sprite = view.overlayBackground->Sprite = EnumText(item.Rarity);
    const SynergyRecord* synergy = synergies.TryGetValue(AssetService::GetPrimarySynergyId(&item));
    view.itemType->Owner().SetActive(synergy != nullptr);
    if (synergy) view.itemType->Sprite = synergy->Icon;

    // A cached power of 0 or less counts as not computed yet and is calculated after all. A cached
    // 0.4 rounds to 0 but is shown as 1.
    const bool isKnown = model.useCachedPower && item.CurrentPower > 0;
    const int power =
        isKnown ? std::max(1, ToInt(RoundHalfEven(item.CurrentPower, 0))) : ToInt(items.CalculatePower(item));
    view.powerText->Value = Format("<sprite name=\"CombatPower\"> {0}", power);
    view.levelText->Value = std::to_string(item.CurrentLevel);

    view.shapeImage->SetActive(!model.skipItemShape);
    if (!model.skipItemShape) ShowItemShape(*view.shapeImage, *view.shape, record);
}

// A tap doesn't switch the mark itself, unlike on the base card: it runs OnClick, and the mark
// follows IsSelected at the next bind.
void DisposeItemCardPresenter::BindData(const DisposeItemCardModel& model) {
    SetupData(model);
    View->selected->SetActive(model.IsSelected);
    subscriptions += View->selectButton->OnClick.Subscribe([model] {
        if (model.OnClick) model.OnClick();
    });
}

void RegisterItemCards() { RegisterComponents<BaseItemCardView, DisposeItemCardView, DisposeItemAdapter>(); }

} // namespace Game
