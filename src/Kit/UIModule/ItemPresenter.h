#pragma once
// Base classes of UI items (list cell, tab, reward icon). As with screens, the view names the widgets and the presenter
// fills them (MVP):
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
//             subscriptions += box.OnRead.Subscribe([this] { ShowRead(); });
//         }
//     };
//
//     auto item = container.Create<MailItemPresenter>();
//     item->SetView(&list);                    // a new view below that object; SetView(view) takes one that is there
//     item->Show(mail);                        // as often as there is something new
//
// Lists move presenters from cell to cell: SetView and Show may follow each other in any order. Subscriptions made in
// OnViewReady last until the presenter loses the view, all others until the next binding. The view belongs to its
// parent and outlives the presenter.

#include "Engine/Async/Event.h"
#include "Engine/Base/Subscription.h"
#include "Engine/Scene/Template.h"

namespace Kit {

using TViewMono = Component;

// For items that react to becoming visible and invisible.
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
    // Another presenter takes over the view.
    void LeaveView() {
        if (!std::exchange(hasView, false)) return;
        Dispose();
        wiring.Clear();
    }
    void SetActiveView(bool active) const {
        if (View) View->Owner().SetActive(active);
    }

    // Fills the view; the previous binding ends first.
    void Show(const TModels&... models) {
        Dispose();
        BindData(models...);
    }
    virtual void BindData(const TModels&... models) = 0;
    // Ends what BindData began. Call the base when you override it.
    virtual void Dispose() { subscriptions.Clear(); }

protected:
    virtual void OnViewReady() {} // wires the view's buttons; called for each new view

    Subscriptions subscriptions; // end with the next binding; those of OnViewReady when the view is given up

private:
    Subscriptions wiring;
    bool hasView = false;
};

} // namespace Kit
