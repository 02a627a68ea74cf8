#pragma once
// Lists and grids of items: letters, the things in a bag, the offers of a shop. Ten thousand are as quick as ten, since
// only those in sight have cells.
//
//     class MailListAdapter final : public BasicListAdapter<Mail, MailItemView, MailItemPresenter> {};
//
//     Ref<MailListAdapter> mailList;                          // a widget of the screen's view, bound by its name
//
//     View->mailList->InitItemAdapter(mails);                 // as often as there is something new
//
// That is all; ItemPresenter.h tells how the view and the presenter of an item are written. Cells look like the list's
// Template, or like the view's own file. The presenters' services come from the scene's container, or another one that
// is given.
//
// - The models are copied. A list in sight stays where it was scrolled to, and so does one on a screen that comes back
//   from under another. Any other one begins at its start.
// - Each item has a presenter of its own from when it first came into sight until the next InitItemAdapter.
// - A cell that goes on to another item ends what its last presenter had bound.
// - Everything that Engine/UI/RecycledList.h offers can be used as well: ScrollTo, Spacing, Snapping …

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
    // Null for an item that has not been in sight yet.
    TPresenter* GetPresenterAtIndex(int index) const {
        return index >= 0 && index < static_cast<int>(presenters.size()) ? presenters[index].get() : nullptr;
    }
    // Binds all cells in sight once more.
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
        auto bound = models; // the item may fill the list anew while it is bound
        std::shared_ptr<TPresenter> presenter = presenters[cell.Index];
        if (!presenter) presenter = presenters[cell.Index] = container->Create<TPresenter>();
        auto last = cell.Presenter.lock();
        if (last && last != presenter && last->View.Get() == view) last->LeaveView();
        cell.Presenter = presenter;
        presenter->SetView(*view);
        presenter->Show((*bound)[cell.Index]);
    }

    // They stay for the rest of the frame: the button that fills the list anew may be one of theirs.
    void DisposePresenters() {
        for (auto& presenter : std::exchange(presenters, {})) {
            if (!presenter) continue;
            presenter->LeaveView();
            retired.push_back(std::move(presenter));
        }
    }

    std::shared_ptr<std::vector<TModel>> models = std::make_shared<std::vector<TModel>>();
    std::vector<std::shared_ptr<TPresenter>> presenters, retired; // by their items
    Container* container = nullptr;
};

// The same in rows: CellsPerRow, or as many of CellWidth as there is room for.
template<class TModel, class TView, class TPresenter> class BasicGridAdapter
    : public BasicListAdapter<TModel, TView, TPresenter> {
public:
    BasicGridAdapter() { this->CellsPerRow = 0; }
};

} // namespace Kit
