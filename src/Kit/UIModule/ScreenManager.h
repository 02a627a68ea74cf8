#pragma once
// Every screen and popup of the game is opened, stacked and closed here.
//
//     screens.OpenScreen<BagPresenter>().Forget();
//     auto notice = co_await screens.OpenScreen<NotificationPopupPresenter>(model);   // goes on when it is open
//     co_await screens.CloseCurrentScreen();
//     screens.CloseAllScreen<MainScreenPresenter>();                                  // but that one
//
// A screen hides the one beneath it, which comes back with fresh data when the screen closes; a popup leaves it in
// sight until its blurred picture has taken its place. Presenters and views are made when they are first asked for and
// kept until their scene goes.
//
// - The newest wish counts. A screen that is opened while it closes stays; one that is closed while it opens goes.
// - Whoever closes, fails or is destroyed in front, the next one in the stack that is not closing itself comes back.
// - Of the stack only screens that are closing have the status Closed.

#include "Engine/Async/Observable.h"
#include "Kit/UIModule/ScreenPresenter.h"
#include "Kit/UIModule/ScreenSignals.h"

namespace Kit {

class RootUICanvas;

class ScreenManager : public IDisposable {
public:
    using AnyScreen = std::shared_ptr<IScreenPresenter>;

    explicit ScreenManager(SignalBus& signals);
    ScreenManager(const ScreenManager&) = delete;
    void Dispose() override { CleanUpAllScreen(); }

    // Its presenter, which may have no view yet.
    template<std::derived_from<IScreenPresenter> P> std::shared_ptr<P> GetScreenInfo() {
        return std::static_pointer_cast<P>(GetScreenInfo(ScreenClassOf<P>()));
    }
    // The same with a view that is not opened yet.
    template<std::derived_from<IScreenPresenter> P> std::shared_ptr<P> GetScreen() {
        return std::static_pointer_cast<P>(GetScreen(ScreenClassOf<P>()));
    }
    template<std::derived_from<IScreenPresenter> P> Task<std::shared_ptr<P>> OpenScreen() {
        auto screen = GetScreen<P>();
        co_await Open(screen);
        co_return screen;
    }
    // The model may be of a derived class. It is shared when it comes as a shared pointer; a null one is the last one.
    template<std::derived_from<IScreenPresenter> P>
    Task<std::shared_ptr<P>> OpenScreen(std::shared_ptr<typename P::ModelType> model, std::string_view address = {}) {
        auto screen = std::static_pointer_cast<P>(GetScreen(ScreenClassOf<P>(), address));
        if (model) screen->Model = std::move(model);
        co_await Open(screen);
        co_return screen;
    }
    template<std::derived_from<IScreenPresenter> P, class TModel = typename P::ModelType>
    requires std::same_as<TModel, typename P::ModelType> || std::derived_from<TModel, typename P::ModelType>
        Task<std::shared_ptr<P>> OpenScreen(TModel model, std::string_view address = {}) {
        std::shared_ptr<typename P::ModelType> shared = std::make_shared<TModel>(std::move(model));
        return OpenScreen<P>(std::move(shared), address);
    }

    // By a class that is only known while the program runs: ScreenClass::Find("ShopPresenter").
    AnyScreen GetScreenInfo(const ScreenClass& type);
    AnyScreen GetScreen(const ScreenClass& type, std::string_view address = {});
    Task<AnyScreen> OpenScreen(const ScreenClass& type);
    Task<AnyScreen> OpenScreen(const ScreenClass& type, AnyScreenModel model, std::string_view address = {});

    // As the phone's Back and the Escape key do: what a tap beside the popup in front would do.
    void GoBack();
    Task<> CloseCurrentScreen();
    template<class... Except> void CloseAllScreen() { CloseAll({&ScreenClassOf<Except>()...}).Forget(); }
    Task<> CloseAllScreenAsync() { return CloseAll({}); }
    void CleanUpAllScreen(); // forgets all that belong to the present scene

    // The screen in front; none when nothing is open.
    Observable<AnyScreen> CurrentActiveScreen;
    const std::vector<AnyScreen>& ActiveScreens() const { return activeScreens; } // the one in front last

    // Where the scene wants its screens; RootUICanvas.h sets them.
    Ref<Object> CurrentRootScreen, CurrentHiddenRoot, CurrentOverlayRoot;
    Ref<Kit::RootUICanvas> RootUICanvas;

private:
    friend class IScreenPresenter;

    Task<> Open(AnyScreen screen);
    Task<> Return(AnyScreen screen);
    void BindAgain();
    void OnFailure(IScreenPresenter& screen, const std::exception& error);
    Task<> CloseAll(std::vector<const ScreenClass*> except);
    void GiveView(IScreenPresenter& screen);
    Object* RootOf(const IScreenPresenter& screen) const;
    AnyScreen FrontScreen() const;
    AnyScreen OpenedBelow(const IScreenPresenter& screen) const; // the nearest one
    bool IsInFront(const IScreenPresenter& screen) const;

    void OnShowScreen(IScreenPresenter& screen);
    void OnCloseScreen(IScreenPresenter& screen);
    void OnDestroyScreen(IScreenPresenter& screen);
    void OnPopupBlurBgShowed(IScreenPresenter& popup);
    void ComeBack(); // the next one, after the screen in front has gone

    SignalBus& signals;
    std::vector<AnyScreen> activeScreens;
    std::vector<AnyScreen> presenters; // of the present scene
    Subscriptions subscriptions;
};

} // namespace Kit
