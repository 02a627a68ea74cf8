#include "Kit/UIModule/ScreenManager.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/EventSystem.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/TransitionUnits.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Kit {

ScreenManager::ScreenManager(SignalBus& signals) : signals(signals) {
    subscriptions += signals.Subscribe<StartLoadingNewSceneSignal>([this] { CleanUpAllScreen(); });
    subscriptions += signals.Subscribe<PopupBlurBgShowedSignal>(
        [this](const PopupBlurBgShowedSignal& signal) { OnPopupBlurBgShowed(*signal.ScreenPresenter); });
    subscriptions += EventSystem::Current().BackPressed.Subscribe([this] { GoBack(); });
    subscriptions += StringTables::Changed.Subscribe([this] { BindAgain(); });
}

// ---- Presenters and views

ScreenManager::AnyScreen ScreenManager::GetScreen(const ScreenClass& type, std::string_view address) {
    AnyScreen screen = GetScreenInfo(type);
    auto* custom = address.empty() ? nullptr : dynamic_cast<ICustomPresenter*>(screen.get());
    if (custom) custom->CustomAddressPath = address;
    GiveView(*screen);
    return screen;
}

ScreenManager::AnyScreen ScreenManager::GetScreenInfo(const ScreenClass& type) {
    for (const AnyScreen& known : presenters) {
        if (known->type == &type) return known;
    }
    Container& services = InjectionUtils::GetCurrentContainer();
    AnyScreen screen = type.Create(services);
    screen->type = &type;
    screen->manager = this;
    screen->signals = &services.Signals();
    screen->Initialize();
    return presenters.emplace_back(screen);
}

void ScreenManager::GiveView(IScreenPresenter& screen) {
    auto* custom = dynamic_cast<ICustomPresenter*>(&screen);
    std::string address(custom && !custom->CustomAddressPath.empty() ? custom->CustomAddressPath
                                                                     : screen.type->Info.Address);
    Ref<BaseView>& view = screen.views[address];
    if (!view) {
        try {
            view = screen.MakeView(address, RootOf(screen));
        } catch (...) {
            Assets::Release<Template>(address); // a later attempt may succeed
            throw;
        }
        // A template copied from another screen's still names that screen's view: remove it.
        for (Component* component : std::vector(view->Owner().Components().begin(), view->Owner().Components().end())) {
            if (dynamic_cast<BaseView*>(component) && component != view.Get()) view->Owner().Remove(*component);
        }
        if (screen.type->IsPopup) PopupTransition::AddTo(*view);
        view->SetUp();
    }
    if (screen.CurrentView() != view.Get()) screen.SetView(*view);
}

Object* ScreenManager::RootOf(const IScreenPresenter& screen) const {
    return screen.type->Info.IsOverlay ? CurrentOverlayRoot : CurrentRootScreen;
}

// ---- Opening

Task<ScreenManager::AnyScreen> ScreenManager::OpenScreen(const ScreenClass& type) {
    AnyScreen screen = GetScreen(type);
    co_await Open(screen);
    co_return screen;
}

Task<ScreenManager::AnyScreen> ScreenManager::OpenScreen(const ScreenClass& type, AnyScreenModel model,
                                                         std::string_view address) {
    AnyScreen screen = GetScreen(type, address);
    if (!screen->TakeModel(model)) throw Error("{0} takes no {1}", type.Name, model.Type()->Name);
    co_await Open(screen);
    co_return screen;
}

Task<> ScreenManager::Open(AnyScreen screen) {
    screen->isReturning = false;
    try {
        co_await screen->OpenViewAsync();
    } catch (const std::exception& error) { OnFailure(*screen, error); }
}

// Binds open screens again after a change of language. Covered ones are bound when they return.
void ScreenManager::BindAgain() {
    for (const AnyScreen& screen : std::vector(activeScreens)) {
        if (screen->IsOpened()) Open(screen).Forget();
    }
}

Task<> ScreenManager::Return(AnyScreen screen) {
    screen->isReturning = true;
    try {
        co_await screen->OpenViewAsync();
    } catch (const std::exception& error) { OnFailure(*screen, error); }
}

// A screen whose data could not be bound closes, and the one beneath returns. The last screen stays: old data is better
// than none.
void ScreenManager::OnFailure(IScreenPresenter& screen, const std::exception& error) {
    if (screen.ScreenStatus() == ScreenStatus::Destroyed) return; // its scene was unloaded
    Log::Error("{0} cannot show its data: {1}", screen.type->Name, error.what());
    const bool isAwaited = screen.ScreenStatus() == ScreenStatus::Hide && IsInFront(screen);
    if (!isAwaited && !screen.IsOpened()) {
        const bool isAnyOpen = std::any_of(activeScreens.begin(), activeScreens.end(), [](const AnyScreen& other) {
            return other->ScreenStatus() != ScreenStatus::Hide;
        });
        if (!isAnyOpen) ComeBack();
        return;
    }
    if (activeScreens.size() > 1)
        screen.CloseViewAsync().Forget();
    else
        screen.Show().Forget();
}

void ScreenManager::OnShowScreen(IScreenPresenter& screen) {
    AnyScreen shown = screen.shared_from_this();
    const bool comesBack = IsInFront(screen); // then it covers no other screen
    std::erase(activeScreens, shown);
    activeScreens.push_back(shown);
    AnyScreen previous = comesBack ? nullptr : OpenedBelow(screen);
    shown->SetViewParent(RootOf(*shown));
    shown->SetViewSiblingIndex(INT32_MAX);
    if (previous) {
        if (shown->IsClosePrevious()) {
            previous->CloseViewAsync().Forget();
        } else {
            previous->OnOverlap();
            if (!shown->type->IsPopup) previous->HideView();
        }
    }
    if (IsInFront(*shown)) CurrentActiveScreen = shown;
}

void ScreenManager::OnPopupBlurBgShowed(IScreenPresenter& popup) {
    AnyScreen behind = OpenedBelow(popup);
    if (!behind) return;
    behind->HideView();
    behind->isBehindPicture = true;
}

ScreenManager::AnyScreen ScreenManager::OpenedBelow(const IScreenPresenter& screen) const {
    AnyScreen below;
    for (const AnyScreen& active : activeScreens) {
        if (active.get() == &screen) return below;
        if (active->IsOpened()) below = active;
    }
    return nullptr;
}

bool ScreenManager::IsInFront(const IScreenPresenter& screen) const {
    return !activeScreens.empty() && activeScreens.back().get() == &screen;
}

// The screen on top, overlays considered.
ScreenManager::AnyScreen ScreenManager::FrontScreen() const {
    AnyScreen front;
    for (const AnyScreen& screen : activeScreens) {
        const bool isCovered = front && front->type->Info.IsOverlay && !screen->type->Info.IsOverlay;
        if (screen->IsOpened() && !isCovered) front = screen;
    }
    return front;
}

// ---- Closing

namespace {
// The back or close button of a screen. If several are shown, the last one: that of a panel over the screen.
Button* BackArrow(const BaseView& view) {
    static constexpr std::string_view names[] = {"btnBack", "btnCancel", "btnClose", "closeBtn", "closeButton"};
    auto isArrow = [](std::string name) {
        if (!name.empty()) name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
        return std::ranges::find(names, name) != std::end(names);
    };
    Button* arrow = nullptr;
    for (Button* button : view.Owner().GetAllInChildren<Button>()) {
        if (isArrow(button->Owner().Name) && button->CanInteract()) arrow = button;
    }
    return arrow;
}
} // namespace

void ScreenManager::GoBack() {
    AnyScreen front = FrontScreen();
    if (!front || !front->CurrentView()) return;
    if (!front->type->IsPopup) {
        if (Button* arrow = BackArrow(*front->CurrentView())) arrow->Press();
    } else if (front->type->Info.IsCloseWhenTapOutside) {
        front->CloseView();
    }
}

void ScreenManager::OnCloseScreen(IScreenPresenter& screen) {
    AnyScreen closed = screen.shared_from_this();
    const bool wasInFront = IsInFront(screen);
    std::erase(activeScreens, closed);
    closed->SetViewParent(CurrentHiddenRoot);
    if (wasInFront) ComeBack();
}

void ScreenManager::OnDestroyScreen(IScreenPresenter& screen) {
    AnyScreen gone = screen.shared_from_this();
    const bool wasInFront = IsInFront(screen);
    std::erase(presenters, gone);
    std::erase(activeScreens, gone);
    if (wasInFront) ComeBack();
}

void ScreenManager::ComeBack() {
    if (activeScreens.empty()) {
        CurrentActiveScreen = nullptr;
        return;
    }
    AnyScreen next = activeScreens.back();
    switch (next->ScreenStatus()) {
    case ScreenStatus::Opened:
        OnShowScreen(*next);
        if (next->type->IsPopup) signals.Fire(PopupShowedSignal{next.get()});
        break;
    case ScreenStatus::Hide: Return(next).Forget(); break;
    default: break; // it is closing, and calls ComeBack itself when it has
    }
}

Task<> ScreenManager::CloseCurrentScreen() {
    if (activeScreens.empty()) return {};
    AnyScreen screen = activeScreens.back();
    return screen->CloseViewAsync();
}

Task<> ScreenManager::CloseAll(std::vector<const ScreenClass*> except) {
    std::vector<Task<>> closing;
    for (const AnyScreen& screen : std::vector(activeScreens)) {
        if (std::find(except.begin(), except.end(), screen->type) == except.end())
            closing.push_back(screen->CloseViewAsync());
    }
    return WhenAll(std::move(closing));
}

void ScreenManager::CleanUpAllScreen() {
    activeScreens.clear();
    for (const AnyScreen& screen : std::exchange(presenters, {})) {
        screen->Leave();
        screen->signals = &signals; // the tasks of a screen may outlive the scene
    }
    CurrentActiveScreen = nullptr;
}

} // namespace Kit
