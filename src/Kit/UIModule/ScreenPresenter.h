#pragma once
// Base classes of presenters for screens and popups (MVP). A complete screen:
//
//     class ShopPresenter : public BaseScreenPresenter<ShopView, ShopModel> {    // BasePopupPresenter for a popup
//     public:
//         explicit ShopPresenter(Wallet& wallet) : wallet(wallet) {}             // services come by themselves
//
//         void OnViewReady() override {                                          // once for each view
//             subscriptions += View->btnBuy->OnClick.Subscribe([this] { Buy(); });
//         }
//         Task<> BindData(const ShopModel& model) override {                     // each time it opens
//             View->txtTitle->Value = model.Title;
//             subscriptions += wallet.Gold.Subscribe([this](int gold) { ShowGold(gold); });
//             return {};                                                         // or co_await what it needs
//         }
//     };
//
//     screens.OpenScreen<ShopPresenter>(ShopModel{"Swords"}).Forget();           // see ScreenManager.h
//
// Subscriptions made in OnViewReady last as long as presenter and view belong together. All other `subscriptions` end
// when the screen closes, is covered by another one, or binds again. The view's `btnClose` (or `btnBack`, `closeButton`,
// `closeBtn`) closes the screen, unless OnViewReady subscribes something else to it. The view's template has the address
// "ShopView", after its class. A popup can change how it is shown:
//
//     static constexpr PopupInfo Info{.Address = "SmallNotice", .IsEnableBlur = false};

#include "Engine/Async/Task.h"
#include "Engine/Inject/Container.h"
#include "Engine/Scene/Template.h"
#include "Kit/UIModule/BaseView.h"
#include "Kit/UIModule/ScreenModel.h"

namespace Kit {

class IScreenPresenter;
class ScreenManager;

enum class ScreenStatus { Opened, Closed, Hide, Destroyed }; // Hide: covered by others, returns when they close

struct ScreenInfo {
    std::string_view Address; // of the view's template
};
struct PopupInfo {
    std::string_view Address;
    bool IsEnableBlur = true; // blurs and hides what lies behind
    bool IsCloseWhenTapOutside = true;
    bool IsOverlay = false;     // above all popups that are not overlays
    bool IsCelebration = false; // opens only when no other celebration is open: level-up, reward …
};

// Run-time description of a presenter class.
struct ScreenClass {
    std::string_view Name; // "ShopPresenter"
    PopupInfo Info;
    bool IsPopup = false;
    const TypeInfo& (*Model)() = nullptr; // type of its model; null without one
    std::shared_ptr<IScreenPresenter> (*Create)(Container& container) = nullptr;

    // Finds a registered class by name, or null.
    static const ScreenClass* Find(std::string_view name);
    static void Register(const ScreenClass& screen);
};

// Life cycle of every screen and popup, as the screen manager and others see it.
class IScreenPresenter : public std::enable_shared_from_this<IScreenPresenter> {
public:
    virtual ~IScreenPresenter() = default;

    const ScreenClass& Class() const { return *type; }
    Kit::ScreenStatus ScreenStatus() const { return status; }
    bool IsOpened() const { return status == ScreenStatus::Opened; }
    bool IsReturning() const { return isReturning; }         // it opens because the screens above it have closed
    const std::string& ScreenId() const { return screenId; } // "1.MainScene/ShopView", independent of custom views

    // Binds the data and opens; an open screen is only bound again. Done after the opening animation.
    virtual Task<> OpenViewAsync();
    virtual Task<> CloseViewAsync();
    virtual void CloseView() { CloseViewAsync().Forget(); }
    virtual void HideView(); // without animation, until the screens that cover it have closed
    void DestroyView();

    // True: closes the previous screen, which then doesn't return.
    virtual bool IsClosePrevious() const { return false; }

    virtual BaseView* CurrentView() const = 0; // null when it was destroyed
    RectTransform* CurrentTransform() const { return CurrentView() ? &CurrentView()->Transform() : nullptr; }
    void SetViewParent(Object* parent);
    Object* GetViewParent() const { return CurrentView() ? CurrentView()->Owner().Parent() : nullptr; }
    int ViewSiblingIndex() const { return CurrentView() ? CurrentView()->Owner().SiblingIndex() : 0; }
    void SetViewSiblingIndex(int index) const {
        if (CurrentView()) CurrentView()->Owner().SetSiblingIndex(index);
    }

protected:
    // Hooks of the concrete screen. BindData fills the view each time it opens.
    virtual Task<> BindData() = 0;
    virtual void Initialize() {}  // once, after construction
    virtual void OnViewReady() {} // wires the buttons; called for each new view
    virtual void OnOverlap() {}   // another screen is shown over it
    // Back key: closes a panel that is open over the screen, such as a filter. False: none is open.
    virtual bool ClosePanel() { return false; }
    virtual void Dispose() {} // ends what BindData began: the screen closes, is covered or destroyed

    // End before each binding, and whenever the screen becomes invisible; those of OnViewReady end with the view.
    Subscriptions subscriptions;

    SignalBus& Signals() const { return container->Signals(); } // of its scene
    ScreenManager& Screens() const { return *manager; }
    // Creates the presenter of a part of the view.
    template<class P> std::shared_ptr<P> CreatePart() const { return container->Create<P>(); }

private:
    friend class ScreenManager;
    template<class, class> friend class BaseScreenPresenter;

    virtual BaseView& MakeView(std::string_view address, Object* parent) const = 0;
    virtual bool TakeView(BaseView& view) = 0;                      // false when the view is of another class
    virtual bool TakeModel(const AnyScreenModel&) { return false; } // false when the model is of another class
    virtual std::string_view ViewName() const = 0;

    void MissModel() const;
    void SetView(BaseView& view);
    Task<> Show();
    void Release();
    void OnViewDestroyed();
    void Leave();

    const ScreenClass* type = nullptr;
    ScreenManager* manager = nullptr;
    Container* container = nullptr; // of its scene
    std::string screenId;
    Kit::ScreenStatus status = ScreenStatus::Closed;
    int turn = 0;          // version counter of open, hide and close requests: only the latest is carried out
    int departures = 0;    // number of hide and close requests
    int returnsSince = -1; // `departures` when the running return to the front began; -1: none
    int bindings = 0;      // number of bindings that have begun
    bool isBound = false;  // BindData was called, and Dispose not yet
    bool isReturning = false;
    bool isCovered = false;                                  // hidden by a screen or popup above it
    bool isBehindPicture = false;                            // hidden, but shown in the picture behind a popup
    Task<> binding;                                          // one at a time, or buttons would be subscribed twice
    std::map<std::string, Ref<BaseView>, std::less<>> views; // by address
    Subscription viewDestroyed;
    Subscriptions wiring; // subscriptions made in OnViewReady
};

// Lets a presenter use other views: OpenScreen<ShopPresenter>(model, "WinterShopView").
struct ICustomPresenter {
    virtual ~ICustomPresenter() = default;
    std::string CustomAddressPath;
};

template<class TView, class TModel = void> class BaseScreenPresenter;

// A screen without a model.
template<class TView> class BaseScreenPresenter<TView, void> : public IScreenPresenter {
public:
    using ViewType = TView;
    using ModelType = void;
    static constexpr ScreenInfo Info{TypeName<TView>()};
    static constexpr bool IsPopup = false;

    Ref<TView> View;
    BaseView* CurrentView() const final { return View.Get(); }

private:
    BaseView& MakeView(std::string_view address, Object* parent) const final {
        // The address of a derived view may be the name of its class.
        if (!ComponentClass::Find(address)) Template::SetClass(address, ClassOf<TView>());
        Object& object = Instantiate(address, parent);
        auto views = object.GetAllInChildren<TView>(true);
        for (TView* view : views) {
            if (view->Class().Name == object.Name) return *view;
        }
        if (!views.empty()) return *views.front();
        TView& view = object.Add<TView>(); // the file has another name, and doesn't name the class
        Template::Bind(object);
        return view;
    }
    bool TakeView(BaseView& view) final {
        auto* mine = dynamic_cast<TView*>(&view);
        if (mine) View = mine;
        return mine;
    }
    std::string_view ViewName() const final { return TypeName<TView>(); }
};

// A screen that is opened with a model.
template<class TView, class TModel> class BaseScreenPresenter : public BaseScreenPresenter<TView> {
public:
    using ModelType = TModel;

    std::shared_ptr<TModel> Model; // the last one; used again when the screen returns

protected:
    virtual Task<> BindData(const TModel& model) = 0;

private:
    Task<> BindData() final {
        if (Model) return BindData(*Model);
        this->MissModel();
        return {};
    }
    bool TakeModel(const AnyScreenModel& model) final {
        auto mine = model.As<TModel>();
        const bool fits = mine || !model; // null keeps the last model
        if (mine) Model = std::move(mine);
        return fits;
    }
};

// Popups leave the screen beneath them visible.
template<class TView, class TModel = void> class BasePopupPresenter : public BaseScreenPresenter<TView, TModel> {
public:
    static constexpr PopupInfo Info{TypeName<TView>()};
    static constexpr bool IsPopup = true;
};

namespace Detail {
template<class P> ScreenClass DescribeScreen() {
    ScreenClass made{TypeName<P>(), {P::Info.Address}, P::IsPopup};
    if constexpr (P::IsPopup && std::is_same_v<decltype(P::Info), const PopupInfo>) made.Info = P::Info;
    if constexpr (Reflected<typename P::ModelType>) made.Model = &TypeOf<typename P::ModelType>;
    made.Create = [](Container& container) -> std::shared_ptr<IScreenPresenter> { return container.Create<P>(); };
    return made;
}
// Compiled where the screen is registered, as with components.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wnon-template-friend"
template<class P> struct ScreenMark { friend const ScreenClass& RegisteredScreen(ScreenMark); };
#pragma GCC diagnostic pop
template<class P> struct DefineScreen {
    [[gnu::used]] friend const ScreenClass& RegisteredScreen(ScreenMark<P>) {
        static const ScreenClass type = DescribeScreen<P>();
        return type;
    }
};
} // namespace Detail

template<std::derived_from<IScreenPresenter> P> const ScreenClass& ScreenClassOf() {
    if constexpr (IsHiddenType<P>()) (void)sizeof(Detail::DefineScreen<P>);
    return RegisteredScreen(Detail::ScreenMark<P>());
}

// Makes screens available, also by name (deep links, tutorials, game modes).
template<class... P> void RegisterScreens() {
    ((void)sizeof(Detail::DefineScreen<P>), ...);
    (DefineComponent<typename P::ViewType>(), ...);
    (ScreenClass::Register(ScreenClassOf<P>()), ...);
}

} // namespace Kit
