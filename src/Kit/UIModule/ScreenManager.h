#pragma once
// Screen manager: opens, stacks and closes all screens and popups.
//
//     screens.OpenScreen<BagPresenter>().Forget();
//     auto notice = co_await screens.OpenScreen<NotificationPopupPresenter>(model);   // goes on when it is open
//     co_await screens.CloseCurrentScreen();
//     screens.CloseAllScreen<MainScreenPresenter>();                                  // but that one
//
// A screen hides all screens and popups beneath it; they return with fresh data when it closes. A popup leaves them
// visible, or hides them as soon as its blurred backdrop has taken a picture of them. Presenters and views are created on
// first use and kept until their scene is unloaded.
//
// - The latest request wins. A screen that is opened while it closes stays; one that is closed while it opens goes.
// - When the front screen closes, fails or is destroyed, the next one in the stack that is not closing itself returns.
// - Within the stack, only screens that are closing have the status Closed.

#include "Engine/Async/Observable.h"
#include "Kit/UIModule/ScreenPresenter.h"
#include "Kit/UIModule/ScreenSignals.h"

namespace Kit {

class RootUICanvas;

class ScreenManager : public IDisposable {
public:
    using AnyScreen = std::shared_ptr<IScreenPresenter>;

    explicit ScreenManager(Container& services);
    ScreenManager(const ScreenManager&) = delete;
    void Dispose() override {
        lifetime.Cancel();
        CleanUpAllScreen();
    }

    // The screen's presenter, which may have no view yet.
    template<std::derived_from<IScreenPresenter> P> std::shared_ptr<P> GetScreenInfo() {
        return std::static_pointer_cast<P>(GetScreenInfo(ScreenClassOf<P>()));
    }
    // The presenter with a view, which may not be open yet.
    template<std::derived_from<IScreenPresenter> P> std::shared_ptr<P> GetScreen() {
        return std::static_pointer_cast<P>(GetScreen(ScreenClassOf<P>()));
    }
    template<std::derived_from<IScreenPresenter> P> Task<std::shared_ptr<P>> OpenScreen() {
        auto screen = GetScreen<P>();
        co_await Open(screen);
        co_return screen;
    }
    // The model may be of a derived class. A shared pointer is shared, not copied; null keeps the last model.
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

    // For a class that is known only at run time: ScreenClass::Find("ShopPresenter").
    AnyScreen GetScreenInfo(const ScreenClass& type);
    AnyScreen GetScreen(const ScreenClass& type, std::string_view address = {});
    Task<AnyScreen> OpenScreen(const ScreenClass& type);
    Task<AnyScreen> OpenScreen(const ScreenClass& type, AnyScreenModel model, std::string_view address = {});

    // The phone's Back button and the Escape key: presses the screen's back button, or closes a popup that a tap
    // outside closes.
    void GoBack();
    Task<> CloseCurrentScreen();
    template<class... Except> void CloseAllScreen() { CloseAll({&ScreenClassOf<Except>()...}).Forget(); }
    Task<> CloseAllScreenAsync() { return CloseAll({}); }
    void CleanUpAllScreen(); // releases all screens of the current scene

    // The front screen; null when none is open.
    Observable<AnyScreen> CurrentActiveScreen;
    const std::vector<AnyScreen>& ActiveScreens() const { return activeScreens; } // the one in front last

    // Roots of the current scene's screens, set by its BaseSceneInstaller.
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
    std::vector<AnyScreen> OpenedBelow(const IScreenPresenter& screen) const; // the nearest one last
    bool IsInFront(const IScreenPresenter& screen) const;
    bool IsUncovered(const IScreenPresenter& screen) const;

    void OnShowScreen(IScreenPresenter& screen);
    void Cover(IScreenPresenter& shown); // hides or overlaps the screens beneath
    void OnCloseScreen(IScreenPresenter& screen);
    void OnDestroyScreen(IScreenPresenter& screen);
    void OnPopupBlurBgShowed(IScreenPresenter& popup);
    void OnGone(bool wasInFront); // a screen has left the stack
    void ShowUncovered();         // hidden screens that nothing above covers any more

    Container& services; // of the project
    SignalBus& signals;
    std::vector<AnyScreen> activeScreens;
    std::vector<AnyScreen> presenters; // of the current scene
    Subscriptions subscriptions;
    CancelSource lifetime;
};

} // namespace Kit
