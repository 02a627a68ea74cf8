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
//         void OnViewReady() override {                                          // for each view that it gets
//             subscriptions += View->btnClaim->OnClick.Subscribe([this] { box.Claim(id); });
//         }
//         void BindData(const Mail& mail) override {                             // each time there is something new
//             id = mail.Id;
//             View->txtTitle->Value = mail.Title;
//             subscriptions += mail.IsRead.Subscribe([this](bool read) { ShowRead(read); });
//         }
//     };
//
//     auto item = container.Create<MailItemPresenter>();
//     item->SetView(&list);                    // a new view below that object; SetView(view) takes one that is there
//     item->Show(mail);                        // as often as there is something new
//
// Lists move presenters from cell to cell: SetView and Show may follow each other in any order. What OnViewReady
// subscribes lasts as long as the view is the presenter's, all other `subscriptions` until the next binding. The view is
// its parent's and outlives the presenter.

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
        if (hasView && View.Get() == &view) return;
        View = view;
        hasView = true;
        wiring.Clear();
        Subscriptions bound = std::exchange(subscriptions, {});
        OnViewReady();
        wiring = std::exchange(subscriptions, std::move(bound));
    }
    // Somebody else shows something in its view from now on.
    void LeaveView() {
        if (!std::exchange(hasView, false)) return;
        Dispose();
        wiring.Clear();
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
    virtual void OnViewReady() {} // it was given a view, and wires it

    Subscriptions subscriptions; // until the next binding; those of OnViewReady as long as it has the view

private:
    Subscriptions wiring;
    bool hasView = false;
};

} // namespace Kit
