#pragma once
// List with several cell types. Each model names its template and its presenter:
//
//     struct ShopLine : MultiplePrefabsModel { … };
//     struct BigOffer final : ShopLine {
//         std::string_view PrefabName() const override { return "BigOfferView"; }
//         ItemPresenterType PresenterType() const override { return PresenterTypeOf<BigOfferPresenter>(); }
//     };
//     class BigOfferPresenter : public BaseUIItemPresenter<OfferView, std::shared_ptr<ShopLine>> { … };
//
//     class ShopListAdapter final : public MultiplePrefabsListAdapter<ShopLine, OfferView> {};
//     View->shopList->InitItemAdapter(lines);                  // std::vector<std::shared_ptr<ShopLine>>
//
// Cells are reused only for items with the same template and presenter, and keep their presenter.

#include "Kit/UIModule/ItemPresenter.h"
#include "Kit/UIModule/Lists/CellTemplate.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Kit {

// A presenter class as a value, so that a model can name it.
struct ItemPresenterType {
    TypeKey Base = nullptr; // the BaseUIItemPresenter of its view and model, to check the type
    std::shared_ptr<void> (*Create)(Container& container) = nullptr;
    bool operator==(const ItemPresenterType&) const = default;
};
template<class P> ItemPresenterType PresenterTypeOf() {
    using Base = decltype([]<class... T>(BaseUIItemPresenter<T...>*) -> BaseUIItemPresenter<T...>* {
        return nullptr;
    }(static_cast<P*>(nullptr)));
    return {KeyOf<std::remove_pointer_t<Base>>(), [](Container& container) -> std::shared_ptr<void> {
                return std::shared_ptr<std::remove_pointer_t<Base>>(container.Create<P>());
            }};
}

struct MultiplePrefabsModel {
    virtual ~MultiplePrefabsModel() = default;
    virtual std::string_view PrefabName() const = 0; // the address of the cell's template
    virtual ItemPresenterType PresenterType() const = 0;
};

// The part of these lists that does not depend on the model type.
class MixedList : public RecycledList {
public:
    std::vector<Ref<Object>> itemPrefabs;      // templates within the view's file, by name
    bool prefabControlsDefaultItemSize = true; // false: all items have the same length
    REFLECT_DERIVED(MixedList, RecycledList, itemPrefabs, prefabControlsDefaultItemSize)

protected:
    struct Cell final : ListCell {
        std::string Prefab;
        ItemPresenterType Type;
        std::shared_ptr<void> Presenter;
    };
    void ShowItems(std::vector<const MultiplePrefabsModel*> items, const ComponentClass& view);
    std::unique_ptr<ListCell> CreateCell(int index) override;
    bool IsRecyclable(const ListCell& cell, int index) const override;

private:
    Object& PrefabOf(std::string_view name, const ComponentClass& view);

    std::vector<const MultiplePrefabsModel*> items;
    std::map<std::string, Ref<Object>, std::less<>> prefabs;
};

template<class TModel, class TView> class MultiplePrefabsListAdapter : public MixedList {
public:
    using Item = std::shared_ptr<TModel>;
    using Presenter = BaseUIItemPresenter<TView, Item>;

    void InitItemAdapter(std::vector<Item> newModels, Container& newContainer = InjectionUtils::GetCurrentContainer()) {
        auto last = std::exchange(models, std::make_shared<std::vector<Item>>(std::move(newModels)));
        container = &newContainer;
        byIndex.assign(models->size(), nullptr);
        std::vector<const MultiplePrefabsModel*> items;
        for (const Item& item : *models) items.push_back(item.get());
        ShowItems(std::move(items), ClassOf<TView>());
    }
    const std::vector<Item>& Models() const { return *models; }
    // The presenter that showed the item last; null when it has not been visible since the list was filled. Presenters
    // stay with their cells, so that of an invisible item may show another item by now.
    Presenter* GetPresenterAtIndex(int index) const {
        return index >= 0 && index < static_cast<int>(byIndex.size()) ? byIndex[index] : nullptr;
    }
    std::vector<Presenter*> GetPresenters() const { // of the visible items, in order
        std::vector<Presenter*> all;
        for (ListCell* cell : VisibleCells()) {
            if (auto* presenter = GetPresenterAtIndex(cell->Index)) all.push_back(presenter);
        }
        return all;
    }
    void ForceUpdateFullVisibleItems() { RebindVisible(); }

    void OnDestroy() override {
        for (auto& presenter : presenters) presenter->Dispose();
        MixedList::OnDestroy();
    }

private:
    void UpdateCell(ListCell& anyCell) override {
        auto& cell = static_cast<Cell&>(anyCell);
        auto* view = cell.template Get<TView>();
        if (!view || cell.Index >= static_cast<int>(models->size())) return;
        auto bound = models; // a copy, since binding an item may refill the list
        if (!cell.Presenter) {
            if (cell.Type.Base != KeyOf<Presenter>())
                throw Error("{0}: the presenter of {1} is for another view or model", Owner().Path(), cell.Prefab);
            cell.Presenter = cell.Type.Create(*container);
            presenters.push_back(std::static_pointer_cast<Presenter>(cell.Presenter));
            presenters.back()->SetView(*view);
        }
        auto* presenter = static_cast<Presenter*>(cell.Presenter.get());
        byIndex[cell.Index] = presenter;
        presenter->Show((*bound)[cell.Index]);
    }

    std::shared_ptr<std::vector<Item>> models = std::make_shared<std::vector<Item>>();
    std::vector<std::shared_ptr<Presenter>> presenters; // one for each cell
    std::vector<Presenter*> byIndex;                    // one for each item
    Container* container = nullptr;
};

} // namespace Kit
