/*
 * Binds the small selection buttons and passes taps on to the callback in their model. Presets and
 * item slots keep a copy of the model in the view and handle the pointer click there, while a sort
 * order subscribes to its button during binding. A missing callback makes the tap do nothing
 * beyond the view's own change.
 */
#include "Game/Screens/InventoryScreens/ItemSlots.h"

#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void PresetButtonView::OnPointerClick(PointerEvent&) {
    const PresetButtonModel model = Model; // copied: the list may be refilled meanwhile
    if (model.OnPress) model.OnPress(model);
}

void PresetButtonPresenter::BindData(const PresetButtonModel& model) {
    View->Model = model;
    View->id->Value = std::to_string(model.PresetIndex + 1);
    View->bgImg->Color = model.IsActive ? Color{1, 1, 1, 1} : Color{0.5f, 0.5f, 0.5f, 1};
}

void ItemUpgradeTabSlotView::OnPointerClick(PointerEvent&) {
    // Flipped before the call, so the handler gets the new state: true for the first tap.
    isChoose = !isChoose;
    const ItemUpgradeTabSlotModel model = Model;
    if (model.OnClick) model.OnClick(model, isChoose);
}

void ItemUpgradeTabSlotPresenter::BindData(const ItemUpgradeTabSlotModel& model) {
    View->Model = model;
    // ItemData must be set; there is no null check.
    const Item& item = *model.ItemData;
    const RarityToAttributeRecord& rarity = rarities.GetDataById(item.Rarity);
    Color theme = ExtensionServices::ConvertStringToColor(rarity.HexColorCode);
    // Replaces the alpha of the rarity colour, so the background is half transparent whatever the
    // record says.
    theme.a = 0.5f;
    View->imgBg->Color = theme;
    View->imgIcon->Sprite = item.StaticData->Icon;
    View->imgFrame->Sprite = params.FrameAddress + rarity.Color;
    View->txtLevel->Value = std::to_string(item.CurrentLevel);
}

void SortingParamItemPresenter::BindData(const SortingParamItemModel& model) {
    View->highlight->SetActive(model.IsSelected);
    Localize(View->label, DefaultTable, Format("txt_{0}", model.Param));
    // Captures the model by value, since the reference passed in may be gone by the time of the
    // tap.
    subscriptions += View->button->OnClick.Subscribe([model] {
        if (model.OnClick) model.OnClick(model);
    });
}

void RegisterItemSlots() {
    RegisterComponents<PresetButtonView, PresetButtonListAdapter, ItemUpgradeTabSlotView, ItemUpgradeTabAdapter,
                       SortingParamItemView, SortingParamAdapter>();
}

} // namespace Game
