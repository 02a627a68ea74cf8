#pragma once
// Item card for selection lists. A tap selects or deselects it and notifies the owner.
//
//     class SwapItemAdapter final
//         : public BasicGridAdapter<BaseCardItemModel, BaseItemCardView, BaseItemCardItemPresenter<>> {};
//
// To show more, derive from the card's model, view and presenter.

#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Rules/UserData/Collectibles.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class ItemService;

struct BaseCardItemModel {
    std::shared_ptr<Item> item;
    std::function<void()> onSelect, onDeselect;
    bool lockSelection = false;  // taps are ignored
    bool canChangeStatus = true; // a tap changes the selection
    bool useCachedPower = false; // uses the last computed power, which is faster
    bool skipItemShape = false;
};

class BaseItemCardView : public TViewMono {
public:
    Ref<Text> powerText, levelText;
    Ref<Image> icon, background, overlayBackground, itemType;
    Ref<Object> selected, shapeImage, shape; // shape of the item in the backpack: `shape` is cloned for each cell
    Ref<Button> selectButton;
    Ref<StarMonoController> starController;
    REFLECT(BaseItemCardView, powerText, levelText, icon, background, overlayBackground, itemType, selected, shapeImage,
            shape, selectButton, starController)
};

// Fills the parts that all cards share.
void SetupCard(BaseItemCardView& view, const BaseCardItemModel& model, ItemService& items,
               const SynergyBlueprint& synergies);

template<std::derived_from<BaseItemCardView> TView = BaseItemCardView,
         std::derived_from<BaseCardItemModel> TModel = BaseCardItemModel>
class BaseItemCardItemPresenter : public BaseUIItemPresenter<TView, TModel> {
public:
    BaseItemCardItemPresenter(ItemService& items, const SynergyBlueprint& synergies)
        : items(items), synergies(synergies) {}

    void BindData(const TModel& model) override {
        SetupData(model);
        TView& view = *this->View;
        view.selected->SetActive(false);
        view.selectButton->SetEnabled(!model.lockSelection);
        if (model.lockSelection) return;
        this->subscriptions += view.selectButton->OnClick.Subscribe([this, model] {
            if (!model.canChangeStatus) return;
            this->View->selected->IsSetActive() ? OnDeselected(model) : OnSelected(model);
        });
    }

protected:
    void SetupData(const BaseCardItemModel& model) { SetupCard(*this->View, model, items, synergies); }
    virtual void OnSelected(const TModel& model) {
        this->View->selected->SetActive(true);
        if (model.onSelect) model.onSelect();
    }
    virtual void OnDeselected(const TModel& model) {
        this->View->selected->SetActive(false);
        if (model.onDeselect) model.onDeselect();
    }

private:
    ItemService& items;
    const SynergyBlueprint& synergies;
};

// ---- Cards of items to destroy

struct DisposeItemCardModel : BaseCardItemModel {
    bool IsSelected = false;
    std::function<void()> OnClick;
};
class DisposeItemCardView final : public BaseItemCardView {
public:
    REFLECT_DERIVED(DisposeItemCardView, BaseItemCardView)
};
class DisposeItemCardPresenter final : public BaseItemCardItemPresenter<DisposeItemCardView, DisposeItemCardModel> {
public:
    using BaseItemCardItemPresenter::BaseItemCardItemPresenter;
    void BindData(const DisposeItemCardModel& model) override;
};
class DisposeItemAdapter final
    : public BasicGridAdapter<DisposeItemCardModel, DisposeItemCardView, DisposeItemCardPresenter> {};

void RegisterItemCards();

} // namespace Game
