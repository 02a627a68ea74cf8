#pragma once
// A list whose items do not all look the same: headings between quests, a big offer among small ones. Each model names
// its template and its presenter:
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
// A cell is used again only for items of the same template and presenter, and keeps its presenter.

#include "Kit/UIModule/ItemPresenter.h"
#include "Kit/UIModule/Lists/CellTemplate.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Kit {

// A presenter's class as a value.
struct ItemPresenterType {
    TypeKey Base = nullptr; // the presenter of which view and model it is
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

// What these lists do without knowing their models.
class MixedList : public RecycledList {
public:
    std::vector<Ref<Object>> itemPrefabs;      // templates that stand in the view's file, by their names
    bool prefabControlsDefaultItemSize = true; // items are as long as their templates; else all are the same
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
    // The one that showed the item last; null when it has not been in sight since the list was filled. Presenters stay
    // with their cells, so that of an item out of sight may show another one by now.
    Presenter* GetPresenterAtIndex(int index) const {
        return index >= 0 && index < static_cast<int>(byIndex.size()) ? byIndex[index] : nullptr;
    }
    std::vector<Presenter*> GetPresenters() const { // of the items in sight, in their order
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
        auto bound = models; // the item may fill the list anew while it is bound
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
    std::vector<std::shared_ptr<Presenter>> presenters; // of all cells
    std::vector<Presenter*> byIndex;                    // of all items
    Container* container = nullptr;
};

} // namespace Kit
