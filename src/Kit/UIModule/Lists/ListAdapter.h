#pragma once
// Typed lists and grids on top of the virtualised `RecycledList`: only visible items have cells.
//
//     class MailListAdapter final : public BasicListAdapter<Mail, MailItemView, MailItemPresenter> {};
//
//     Ref<MailListAdapter> mailList;                          // a widget of the screen's view, bound by its name
//
//     View->mailList->InitItemAdapter(mails);                 // as often as there is something new
//
// ItemPresenter.h shows how the view and the presenter of an item are written. Cells look like the list's Template, or
// like the view's own file. The presenters' services come from the scene's container unless another one is passed.
//
// - The models are copied. A visible list keeps its scroll position, and so does a list on a covered screen. Any other
//   list starts at its beginning.
// - Each item has its own presenter from its first appearance until the next InitItemAdapter.
// - A cell that moves to another item ends the binding of its last presenter.
// - The members of Engine/UI/RecycledList.h can be used as well: ScrollTo, Spacing, Snapping …

#include "Kit/UIModule/ItemPresenter.h"
#include "Kit/UIModule/Lists/CellTemplate.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Kit {

template<class TModel, class TView, class TPresenter> class BasicListAdapter : public RecycledList {
public:
    void InitItemAdapter(std::vector<TModel> newModels,
                         Container& newContainer = InjectionUtils::GetCurrentContainer()) {
        if (!Template) Template = MakeCellTemplate(*this, TypeName<TView>(), ClassOf<TView>());
        container = &newContainer;
        models = std::make_shared<std::vector<TModel>>(std::move(newModels));
        DisposePresenters();
        presenters.resize(models->size());
        SetCount(static_cast<int>(models->size()), KeepsPlace(*this));
    }
    const std::vector<TModel>& Models() const { return *models; }
    // Null for an item that has not been visible yet.
    TPresenter* GetPresenterAtIndex(int index) const {
        return index >= 0 && index < static_cast<int>(presenters.size()) ? presenters[index].get() : nullptr;
    }
    // Binds all visible cells again.
    void ForceUpdateFullVisibleItems() { RebindVisible(); }

    void Update() override {
        retired.clear();
        RecycledList::Update();
    }
    void OnDestroy() override {
        DisposePresenters();
        RecycledList::OnDestroy();
    }
    std::string_view CellView() const override {
        RegisterComponents<TView>();
        return TypeName<TView>();
    }

private:
    struct ItemCell final : ListCell {
        std::weak_ptr<TPresenter> Presenter; // the last one
    };

    std::unique_ptr<ListCell> CreateCell(int index) override {
        auto cell = std::make_unique<ItemCell>();
        static_cast<ListCell&>(*cell) = *RecycledList::CreateCell(index);
        return cell;
    }

    void UpdateCell(ListCell& anyCell) override {
        auto& cell = static_cast<ItemCell&>(anyCell);
        auto* view = cell.template Get<TView>();
        if (!view || cell.Index >= static_cast<int>(presenters.size())) return;
        auto bound = models; // a copy, since binding an item may refill the list
        std::shared_ptr<TPresenter> presenter = presenters[cell.Index];
        if (!presenter) presenter = presenters[cell.Index] = container->Create<TPresenter>();
        auto last = cell.Presenter.lock();
        if (last && last != presenter && last->View.Get() == view) last->LeaveView();
        cell.Presenter = presenter;
        presenter->SetView(*view);
        presenter->Show((*bound)[cell.Index]);
    }

    // Retired presenters live until the next Update: the button that refills the list may belong to one of them.
    void DisposePresenters() {
        for (auto& presenter : std::exchange(presenters, {})) {
            if (!presenter) continue;
            presenter->LeaveView();
            retired.push_back(std::move(presenter));
        }
    }

    std::shared_ptr<std::vector<TModel>> models = std::make_shared<std::vector<TModel>>();
    std::vector<std::shared_ptr<TPresenter>> presenters, retired; // by item index
    Container* container = nullptr;
};

// A grid: CellsPerRow cells in a row, or as many of CellWidth as fit.
template<class TModel, class TView, class TPresenter> class BasicGridAdapter
    : public BasicListAdapter<TModel, TView, TPresenter> {
public:
    BasicGridAdapter() { this->CellsPerRow = 0; }
};

} // namespace Kit
