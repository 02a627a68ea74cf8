/*
 * Declares model, view and presenter for the rows of two grids, and an adapter type that ties each
 * trio together. The model carries the selection flag and the tap callback, so a row decides
 * nothing itself: a tap goes out through the callback, and the screen answers with newly built
 * models. The slot view has no presenter here; the screen fills it directly.
 */
#pragma once
// Cells of the expedition screen: map tickets and expedition modifiers.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Data/Blueprints/Basics.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

class AssetService;

struct ExpeditionMapTicketModel { // a stack of tickets of the same kind and level
    std::string Id;               // of its first ticket
    std::string Icon;
    // Count starts at 0 because FillMaps adds one for each ticket, the first included, so three
    // equal tickets end at 3.
    int Level = 1, Count = 0;
    Game::Rarity Rarity = Game::Rarity::Common;
    bool IsSelected = false;
    std::function<void(const std::string& id)> OnClicked;
};
class ExpeditionMapTicketView final : public TViewMono {
public:
    Ref<Button> btnRow;
    Ref<Image> imgRarity, imgIcon;
    Ref<Object> imgSelectedOverlay, imgChecked;
    Ref<Text> txtLevel, txtCount;
    REFLECT(ExpeditionMapTicketView, btnRow, imgRarity, imgIcon, imgSelectedOverlay, imgChecked, txtLevel, txtCount)
};
class ExpeditionMapTicketPresenter final
    : public BaseUIItemPresenter<ExpeditionMapTicketView, ExpeditionMapTicketModel> {
public:
    explicit ExpeditionMapTicketPresenter(const AssetService& assets) : assets(assets) {}
    void BindData(const ExpeditionMapTicketModel& map) override;

private:
    // Held by reference, so the service must outlive the presenter.
    const AssetService& assets;
};
class ExpeditionMapTicketGridAdapter final
    : public BasicGridAdapter<ExpeditionMapTicketModel, ExpeditionMapTicketView, ExpeditionMapTicketPresenter> {};

struct ExpeditionModifierItemModel {
    // Value is finished text such as "15%" for a share of 0.15, and is passed as an argument to
    // the localized Name.
    std::string Id, Name, Icon, Value;
    bool IsSelected = false;
    std::function<void(const std::string& id)> OnClicked;
};
class ExpeditionModifierItemView final : public TViewMono {
public:
    Ref<Button> btnRow;
    Ref<Image> imgIcon;
    Ref<Object> imgSelectedOverlay, imgChecked;
    Ref<Text> txtName;
    REFLECT(ExpeditionModifierItemView, btnRow, imgIcon, imgSelectedOverlay, imgChecked, txtName)
};
class ExpeditionModifierItemPresenter final
    : public BaseUIItemPresenter<ExpeditionModifierItemView, ExpeditionModifierItemModel> {
public:
    void BindData(const ExpeditionModifierItemModel& modifier) override;
};
class ExpeditionModifierGridAdapter final
    : public BasicGridAdapter<ExpeditionModifierItemModel, ExpeditionModifierItemView,
                              ExpeditionModifierItemPresenter> {};

// Slot for a modifier.
class ModifierSlotView final : public TViewMono {
public:
    // ShowSlots shows either the plus or the modifier's icon, never both.
    Ref<Object> imgIconPlus;
    Ref<Image> imgIconModifier;
    Ref<Button> btnSlot;
    REFLECT(ModifierSlotView, imgIconPlus, imgIconModifier, btnSlot)
};

} // namespace Game
