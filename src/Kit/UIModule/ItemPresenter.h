#pragma once
// Everything on a screen that is smaller than a screen: a cell of a list, a tab, a reward's icon. As with screens, the
// view names its widgets and the presenter fills them:
//
//     class MailItemView : public TViewMono {
//     public:
//         Ref<Text> txtTitle;
//         Ref<Button> btnClaim;
//         REFLECT(MailItemView, txtTitle, btnClaim)
//     };
//     class MailItemPresenter : public BaseUIItemPresenter<MailItemView, Mail> {
//     public:
//         explicit MailItemPresenter(MailBox& box) : box(box) {}
//         void BindData(const Mail& mail) override {
//             View->txtTitle->Value = mail.Title;
//             subscriptions += View->btnClaim->OnClick.Subscribe([this, id = mail.Id] { box.Claim(id); });
//         }
//     };
//
//     auto item = container.Create<MailItemPresenter>();
//     item->SetView(&list);                    // a new view below that object; SetView(view) takes one that is there
//     item->Show(mail);                        // as often as there is something new
//
// Lists move presenters from cell to cell: SetView and Show may follow each other in any order. The view is its
// parent's and outlives the presenter.

#include "Engine/Async/Event.h"
#include "Engine/Base/Subscription.h"
#include "Engine/Scene/Template.h"

namespace Kit {

using TViewMono = Component;

// For items that must know when they come into sight and go.
class BaseUIItemView : public TViewMono {
public:
    REFLECT(BaseUIItemView)
    Event<> OnEnabled, OnDisabled, OnDestroyed;

    void OnEnable() override { OnEnabled(); }
    void OnDisable() override { OnDisabled(); }
    void OnDestroy() override { OnDestroyed(); }
};

template<class TView, class... TModels> class BaseUIItemPresenter {
public:
    virtual ~BaseUIItemPresenter() = default;

    Ref<TView> View;
    std::string PrefabPath{TypeName<TView>()}; // the address of the view's template

    void SetView(Object* parent) {
        if (!View) SetView(Instantiate<TView>(PrefabPath, parent));
    }
    void SetView(const Object& original, Object* parent) {
        if (!View) SetView(*original.Copy(parent).template GetInChildren<TView>(true));
    }
    void SetView(TView& view) {
        const bool isFirst = !View;
        View = view;
        if (isFirst) OnViewReady();
    }
    void SetActiveView(bool active) const {
        if (View) View->Owner().SetActive(active);
    }

    // Fills the view; what was bound before is given up.
    void Show(const TModels&... models) {
        Dispose();
        BindData(models...);
    }
    virtual void BindData(const TModels&... models) = 0;
    // Ends what BindData began. Call the base when you override it.
    virtual void Dispose() { subscriptions.Clear(); }

protected:
    virtual void OnViewReady() {} // the first view is there; others may follow, so cells are wired in BindData

    Subscriptions subscriptions; // until the next binding
};

} // namespace Kit
