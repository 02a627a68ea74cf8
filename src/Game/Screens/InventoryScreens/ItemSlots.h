/*
 * Declares three kinds of selection button, each as a model with its callback, a view with the
 * widgets, a presenter that copies the model into them, and an adapter that ties the three
 * together for a grid or list. The callback receives the model it belongs to, so one handler can
 * serve a whole list and still know which entry was tapped.
 */
#pragma once
// Small selection buttons: backpack presets, items, sort orders. The owner of the list handles the tap.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Text.h"
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Rules/UserData/Collectibles.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

class MiscParam;

struct PresetButtonModel {
    int PresetIndex = 0; // displayed from 1 on
    std::string PresetName;
    bool IsActive = false; // the current preset
    // Takes the enclosing type by reference, which is allowed here although the struct is still
    // incomplete.
    std::function<void(const PresetButtonModel&)> OnPress;
};
// Keeps a copy of its model, because the click reaches the view and not the presenter.
class PresetButtonView final : public TViewMono, public IPointerClick {
public:
    Ref<Text> id;
    Ref<Image> bgImg;
    REFLECT(PresetButtonView, id, bgImg)

    PresetButtonModel Model;
    void OnPointerClick(PointerEvent&) override;
};
class PresetButtonPresenter final : public BaseUIItemPresenter<PresetButtonView, PresetButtonModel> {
public:
    void BindData(const PresetButtonModel& model) override;
};
// Adds nothing to the template; it gives this combination a name under which it can be registered.
class PresetButtonListAdapter final
    : public BasicGridAdapter<PresetButtonModel, PresetButtonView, PresetButtonPresenter> {};

struct ItemUpgradeTabSlotModel {
    std::shared_ptr<Item> ItemData;
    // isChosen is the state after the tap, as kept by the view.
    std::function<void(const ItemUpgradeTabSlotModel&, bool isChosen)> OnClick;
};
class ItemUpgradeTabSlotView final : public TViewMono, public IPointerClick {
public:
    Ref<Image> imgBg, imgIcon, imgFrame;
    Ref<Text> txtLevel;
    REFLECT(ItemUpgradeTabSlotView, imgBg, imgIcon, imgFrame, txtLevel)

    ItemUpgradeTabSlotModel Model;
    bool isChoose = false; // toggled by each tap
    void OnPointerClick(PointerEvent&) override;
};
class ItemUpgradeTabSlotPresenter final : public BaseUIItemPresenter<ItemUpgradeTabSlotView, ItemUpgradeTabSlotModel> {
public:
    // Both arguments are kept as references, so they have to outlive the presenter.
    ItemUpgradeTabSlotPresenter(const RarityToAttributeBlueprint& rarities, const MiscParam& params)
        : rarities(rarities), params(params) {}
    void BindData(const ItemUpgradeTabSlotModel& model) override;

private:
    const RarityToAttributeBlueprint& rarities;
    const MiscParam& params;
};
class ItemUpgradeTabAdapter final
    : public BasicGridAdapter<ItemUpgradeTabSlotModel, ItemUpgradeTabSlotView, ItemUpgradeTabSlotPresenter> {};

struct SortingParamItemModel {
    // Also forms the key of the label: "Rarity" is looked up as "txt_Rarity", so a new sort order
    // needs a text under such a key.
    std::string Param; // sort order, such as "Rarity"
    bool IsSelected = false;
    std::function<void(const SortingParamItemModel&)> OnClick;
};
// Has no click handler or model of its own; the tap comes from the button, to which the presenter
// subscribes.
class SortingParamItemView final : public TViewMono {
public:
    Ref<Object> highlight;
    Ref<Button> button;
    Ref<Text> label;
    REFLECT(SortingParamItemView, highlight, button, label)
};
class SortingParamItemPresenter final : public BaseUIItemPresenter<SortingParamItemView, SortingParamItemModel> {
public:
    void BindData(const SortingParamItemModel& model) override;
};
// A list, whereas the presets and item slots use grids.
class SortingParamAdapter final
    : public BasicListAdapter<SortingParamItemModel, SortingParamItemView, SortingParamItemPresenter> {};

void RegisterItemSlots();

} // namespace Game
