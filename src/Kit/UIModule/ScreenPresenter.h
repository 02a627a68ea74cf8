#pragma once
// What happens on a screen or popup. A whole screen:
//
//     class ShopPresenter : public BaseScreenPresenter<ShopView, ShopModel> {    // BasePopupPresenter for a popup
//     public:
//         explicit ShopPresenter(Wallet& wallet) : wallet(wallet) {}             // services come by themselves
//
//         void OnViewReady() override {                                          // once for each view
//             subscriptions += View->btnClose->OnClick.Subscribe([this] { CloseView(); });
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
// What OnViewReady subscribes lasts as long as presenter and view belong together. All other `subscriptions` end when
// the screen closes, is covered by another one, or binds anew. The view's template has the address "ShopView", after
// its class. A popup may say how it wants to be shown:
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

enum class ScreenStatus { Opened, Closed, Hide, Destroyed }; // Hide: covered, and back when the others have closed

struct ScreenInfo {
    std::string_view Address; // of the view's template
};
struct PopupInfo {
    std::string_view Address;
    bool IsEnableBlur = true; // what lies behind is blurred, and hidden
    bool IsCloseWhenTapOutside = true;
    bool IsOverlay = false; // above all popups that are not
};

// What is known of a presenter's class while the program runs.
struct ScreenClass {
    std::string_view Name; // "ShopPresenter"
    PopupInfo Info;
    bool IsPopup = false;
    const TypeInfo& (*Model)() = nullptr; // the field list of its model; null when there is none
    std::shared_ptr<IScreenPresenter> (*Create)(Container& container) = nullptr;

    // Of those that were registered; null when there is none of that name.
    static const ScreenClass* Find(std::string_view name);
    static void Register(const ScreenClass& screen);
};

// The life of every screen and popup: what the screen manager and others see of it.
class IScreenPresenter : public std::enable_shared_from_this<IScreenPresenter> {
public:
    virtual ~IScreenPresenter() = default;

    const ScreenClass& Class() const { return *type; }
    Kit::ScreenStatus ScreenStatus() const { return status; }
    bool IsOpened() const { return status == ScreenStatus::Opened; }
    bool IsReturning() const { return isReturning; }         // it opens because those above it have closed
    const std::string& ScreenId() const { return screenId; } // "1.MainScene/ShopView", whatever view it was given

    // Binds its data and opens, or only binds when it is open. Done after the opening animation.
    virtual Task<> OpenViewAsync();
    virtual Task<> CloseViewAsync();
    virtual void CloseView() { CloseViewAsync().Forget(); }
    virtual void HideView(); // at once, until the screens that cover it have closed
    void DestroyView();

    // The screen before it closes, instead of coming back later.
    virtual bool IsClosePrevious() const { return false; }

    virtual BaseView* CurrentView() const = 0; // none when it has been destroyed
    RectTransform* CurrentTransform() const { return CurrentView() ? &CurrentView()->Transform() : nullptr; }
    void SetViewParent(Object* parent);
    Object* GetViewParent() const { return CurrentView() ? CurrentView()->Owner().Parent() : nullptr; }
    int ViewSiblingIndex() const { return CurrentView() ? CurrentView()->Owner().SiblingIndex() : 0; }
    void SetViewSiblingIndex(int index) const {
        if (CurrentView()) CurrentView()->Owner().SetSiblingIndex(index);
    }

protected:
    // Hooks of the concrete screen. BindData fills the view, each time it opens.
    virtual Task<> BindData() = 0;
    virtual void Initialize() {}  // once, after it was made
    virtual void OnViewReady() {} // it was given a view, and wires it
    virtual void OnOverlap() {}   // another screen is shown over it
    virtual void Dispose() {}     // ends what BindData began: the screen closes, is covered or goes

    // Ended before each binding, and whenever the screen goes out of sight; those of OnViewReady with its view.
    Subscriptions subscriptions;

    SignalBus& Signals() const { return *signals; } // of its scene
    ScreenManager& Screens() const { return *manager; }

private:
    friend class ScreenManager;
    template<class, class> friend class BaseScreenPresenter;

    virtual BaseView& MakeView(std::string_view address, Object* parent) const = 0;
    virtual bool TakeView(BaseView& view) = 0;                      // false when it is of another class
    virtual bool TakeModel(const AnyScreenModel&) { return false; } // the same
    virtual std::string_view ViewName() const = 0;

    void MissModel() const;
    void SetView(BaseView& view);
    Task<> Show();
    void Release();
    void OnViewDestroyed();
    void Leave();

    const ScreenClass* type = nullptr;
    ScreenManager* manager = nullptr;
    SignalBus* signals = nullptr;
    std::string screenId;
    Kit::ScreenStatus status = ScreenStatus::Closed;
    int turn = 0;         // counts the wishes to open, hide and close: only the newest is carried out
    int departures = 0;   // of these, the wishes to hide and close
    int bindings = 0;     // that have begun
    bool isBound = false; // there was a BindData, and no Dispose yet
    bool isReturning = false;
    bool isBehindPicture = false; // hidden, but its picture lies behind a popup
    Task<> binding;               // one at a time, or every button would be listened to twice
    std::map<std::string, Ref<BaseView>, std::less<>> views; // by address
    Subscription viewDestroyed;
    Subscriptions wiring; // what OnViewReady has subscribed
};

// Lets a presenter show its screen with other views, too: OpenScreen<ShopPresenter>(model, "WinterShopView").
struct ICustomPresenter {
    virtual ~ICustomPresenter() = default;
    std::string CustomAddressPath;
};

template<class TView, class TModel = void> class BaseScreenPresenter;

// A screen that needs nothing from whoever opens it.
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
        // The address of a derived view may be its class.
        if (!ComponentClass::Find(address)) Template::SetClass(address, ClassOf<TView>());
        Object& object = Instantiate(address, parent);
        auto views = object.GetAllInChildren<TView>(true);
        for (TView* view : views) {
            if (view->Class().Name == object.Name) return *view;
        }
        if (!views.empty()) return *views.front();
        TView& view = object.Add<TView>(); // the file has another name, and leaves the class out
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

    std::shared_ptr<TModel> Model; // the last one; a screen that comes back shows it again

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
        const bool fits = mine || !model; // none: the last one stays
        if (mine) Model = std::move(mine);
        return fits;
    }
};

// The same for popups, which leave the screen beneath them in sight.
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
// Compiled by whoever registers the screen, as with components.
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

// These can be opened, by links, tutorials and game modes also by their names.
template<class... P> void RegisterScreens() {
    ((void)sizeof(Detail::DefineScreen<P>), ...);
    (DefineComponent<typename P::ViewType>(), ...);
    (ScreenClass::Register(ScreenClassOf<P>()), ...);
}

} // namespace Kit
