/*
 * Keeps one presenter per screen class and a list of active screens, ordered from bottom to top,
 * from which it decides what is visible. Opening finds or creates the presenter and its view, then
 * lets the presenter bind and show itself; OnShowScreen puts it into the list and Cover deals with
 * those beneath. When a screen closes or is destroyed, OnGone and ShowUncovered bring back what it
 * had covered. Hidden screens stay in the list and keep their place. A scene change empties
 * everything, as presenters belong to the scene in which they were made.
 */
#include "Kit/UIModule/ScreenManager.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/EventSystem.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/PopupBackdrop.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/TransitionUnits.h"
#include "Kit/Utilities/InjectionUtils.h"

#include <ranges>

namespace Kit {

ScreenManager::ScreenManager(Container& services) : services(services), signals(services.Signals()) {
    // SceneDirector fires this before it loads, so the presenters leave while their scene still
    // exists.
    subscriptions += signals.Subscribe<StartLoadingNewSceneSignal>([this] { CleanUpAllScreen(); });
    subscriptions += signals.Subscribe<PopupBlurBgShowedSignal>(
        [this](const PopupBlurBgShowedSignal& signal) { OnPopupBlurBgShowed(*signal.ScreenPresenter); });
    subscriptions += EventSystem::Current().BackPressed.Subscribe([this] { GoBack(); });
    subscriptions += StringTables::Changed.Subscribe([this] { BindAgain(); });
}

// ---- Presenters and views

ScreenManager::AnyScreen ScreenManager::GetScreen(const ScreenClass& type, std::string_view address) {
    AnyScreen screen = GetScreenInfo(type);
    // An address counts only for presenters that implement ICustomPresenter. An empty one leaves
    // the path of the last opening in force.
    auto* custom = address.empty() ? nullptr : dynamic_cast<ICustomPresenter*>(screen.get());
    if (custom) custom->CustomAddressPath = address;
    GiveView(*screen);
    return screen;
}

ScreenManager::AnyScreen ScreenManager::GetScreenInfo(const ScreenClass& type) {
    // Opening the same class twice yields the same object until it is destroyed or the scene
    // changes.
    for (const AnyScreen& known : presenters) {
        if (known->type == &type) return known;
    }
    Container& scene = InjectionUtils::GetCurrentContainer();
    AnyScreen screen = type.Create(scene);
    // Type, manager and container are set before Initialize, which may need them. The presenter
    // joins the list only afterwards, so one whose Initialize throws is not kept.
    screen->type = &type;
    screen->manager = this;
    screen->container = &scene;
    screen->Initialize();
    return presenters.emplace_back(screen);
}

void ScreenManager::GiveView(IScreenPresenter& screen) {
    auto* custom = dynamic_cast<ICustomPresenter*>(&screen);
    std::string address(custom && !custom->CustomAddressPath.empty() ? custom->CustomAddressPath
                                                                     : screen.type->Info.Address);
    // One view per address: a presenter that switches between two addresses keeps both views. If
    // making one fails, the entry stays empty and the next opening tries again.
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
            // The loop runs over a copy of the component list, because Remove changes the list.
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
    // Checked before opening, so a model of the wrong type never shows the screen with other data.
    if (!screen->TakeModel(model)) throw Error("{0} takes no {1}", type.Name, model.Type()->Name);
    co_await Open(screen);
    co_return screen;
}

Task<> ScreenManager::Open(AnyScreen screen) {
    if (screen->type->Info.IsCelebration) {
        auto isTurn = [this, screen] {
            // Leaves out the screen itself; otherwise a celebration that BindAgain opens again
            // would wait for its own end.
            auto isOther = [&](const AnyScreen& other) {
                return other != screen && other->IsOpened() && other->type->Info.IsCelebration;
            };
            return std::ranges::none_of(activeScreens, isOther);
        };
        co_await Until(isTurn, lifetime.Token());
        if (screen->ScreenStatus() == ScreenStatus::Destroyed) co_return; // its scene was unloaded meanwhile
    }
    // Lets OnShowScreen move the screen to the top instead of keeping its old place.
    screen->isReturning = false;
    try {
        // A standard exception ends in OnFailure, so the caller of OpenScreen still receives the
        // presenter when binding has failed.
        co_await screen->OpenViewAsync();
    } catch (const std::exception& error) { OnFailure(*screen, error); }
}

// Binds open screens again after a change of language. Covered ones are bound when they return.
void ScreenManager::BindAgain() {
    // Iterates over a copy, since opening and closing change the list.
    for (const AnyScreen& screen : std::vector(activeScreens)) {
        if (screen->IsOpened()) Open(screen).Forget();
    }
}

Task<> ScreenManager::Return(AnyScreen screen) {
    // With departures at 3, the first call stores 3 and a second one stops here. If departures has
    // become 4 meanwhile, a new return may start and store 4; the older call then finds 4 instead
    // of its 3 and leaves the mark alone. -1 means that no return is running.
    if (screen->returnsSince == screen->departures) co_return; // on its way already
    const int mine = screen->returnsSince = screen->departures;
    screen->isReturning = true;
    try {
        co_await screen->OpenViewAsync();
    } catch (const std::exception& error) { OnFailure(*screen, error); }
    if (screen->returnsSince == mine) screen->returnsSince = -1;
}

// A screen whose data could not be bound closes, and the one beneath returns. The last screen and those behind a popup
// stay: old data is better than none.
void ScreenManager::OnFailure(IScreenPresenter& screen, const std::exception& error) {
    if (screen.ScreenStatus() == ScreenStatus::Destroyed) return; // its scene was unloaded
    Log::Error("{0} cannot show its data: {1}", screen.type->Name, error.what());
    // Hidden although nothing covers it: the player would see a gap if this screen did not come
    // back.
    const bool isAwaited = screen.ScreenStatus() == ScreenStatus::Hide && IsUncovered(screen);
    if (!isAwaited && !screen.IsOpened()) {
        // The failed screen isn't visible and need not be. If all the others are hidden too,
        // OnGone brings back what should be seen.
        const bool isAnyOpen = std::any_of(activeScreens.begin(), activeScreens.end(), [](const AnyScreen& other) {
            return other->ScreenStatus() != ScreenStatus::Hide;
        });
        if (!isAnyOpen) OnGone(true);
        return;
    }
    // An open screen, or a hidden one in front, closes if there are others. A hidden one under a
    // popup without a picture is awaited but not in front, so it is shown with its old data.
    if (activeScreens.size() > 1 && (IsInFront(screen) || !isAwaited))
        screen.CloseViewAsync().Forget();
    else
        screen.Show().Forget();
}

void ScreenManager::OnShowScreen(IScreenPresenter& screen) {
    AnyScreen shown = screen.shared_from_this();
    auto place = std::ranges::find(activeScreens, shown);
    // A returning screen, or one already in front, keeps its place; any other goes to the end of
    // the list, even if it was further down before.
    const bool returns = place != activeScreens.end() && (shown->isReturning || IsInFront(screen));
    if (!returns) {
        std::erase(activeScreens, shown);
        activeScreens.push_back(shown);
        place = activeScreens.end() - 1;
    }
    shown->SetViewParent(RootOf(*shown));
    // Moves this screen and then each one above it to the end, which restores the list's order:
    // when B returns in A, B, C, first B and then C go last.
    for (; place != activeScreens.end(); ++place) (*place)->SetViewSiblingIndex(INT32_MAX);
    if (!returns) {
        EventSystem::Current().IgnoreSteering();
        Cover(*shown);
    }
    // A screen that returns beneath a popup does not become the current one.
    if (IsInFront(*shown)) CurrentActiveScreen = shown;
}

void ScreenManager::Cover(IScreenPresenter& shown) {
    // Holds its own shared pointers, so closing one of these screens cannot disturb the loop
    // below.
    const std::vector<AnyScreen> below = OpenedBelow(shown);
    if (below.empty()) return;
    // Only the topmost open screen beneath is closed or told of the overlap.
    if (shown.IsClosePrevious())
        below.back()->CloseViewAsync().Forget();
    else
        below.back()->OnOverlap();
    // The screens behind a popup stay visible until its backdrop has a picture of them;
    // OnPopupBlurBgShowed hides them then. Without blur there is no such signal and they stay.
    if (shown.type->IsPopup) return;
    for (const AnyScreen& screen : below) {
        screen->HideView();
        // Marks that the manager hid it, so ShowUncovered may bring it back even when it is not in
        // front.
        screen->isCovered = true;
    }
}

void ScreenManager::OnPopupBlurBgShowed(IScreenPresenter& popup) {
    for (const AnyScreen& screen : OpenedBelow(popup)) {
        screen->HideView();
        screen->isCovered = screen->isBehindPicture = true;
    }
}

// Returns the open screens from bottom to top. For a screen that is not in the list the result is
// empty, so a late signal from a closed popup hides nothing.
std::vector<ScreenManager::AnyScreen> ScreenManager::OpenedBelow(const IScreenPresenter& screen) const {
    std::vector<AnyScreen> below;
    for (const AnyScreen& active : activeScreens) {
        if (active.get() == &screen) return below;
        if (active->IsOpened()) below.push_back(active);
    }
    return {};
}

// A popup covers the screens beneath it once its backdrop has their picture.
static bool Covers(const IScreenPresenter& screen) {
    return !screen.Class().IsPopup || PopupBackdrop::HasPicture(screen);
}

// Searches from the top down: a screen is uncovered if it is reached before one that covers. The
// screen is compared first, so it never counts as covering itself.
bool ScreenManager::IsUncovered(const IScreenPresenter& screen) const {
    for (const AnyScreen& above : std::views::reverse(activeScreens)) {
        if (above.get() == &screen) return true;
        if (Covers(*above)) return false;
    }
    return false;
}

bool ScreenManager::IsInFront(const IScreenPresenter& screen) const {
    return !activeScreens.empty() && activeScreens.back().get() == &screen;
}

// The screen on top, overlays considered.
ScreenManager::AnyScreen ScreenManager::FrontScreen() const {
    AnyScreen front;
    for (const AnyScreen& screen : activeScreens) {
        // Later screens win, except that an ordinary one never replaces an overlay: overlay, then
        // shop gives the overlay; two overlays give the later one.
        const bool isCovered = front && front->type->Info.IsOverlay && !screen->type->Info.IsOverlay;
        if (screen->IsOpened() && !isCovered) front = screen;
    }
    return front;
}

// ---- Closing

namespace {
// Buttons that Back presses on a screen, and on a popup that a tap outside doesn't close: those that change nothing.
// Results of runs have none, since closing them goes on.
constexpr std::string_view exitsOfScreens[] = {"btnBack",       "btnCancel", "btnClose",
                                               "btnOutDungeon", "closeBtn",  "closeButton"};
constexpr std::string_view exitsOfPopups[] = {"btnCancel", "btnContinue", "btnLater", "btnResume", "exitButton"};

// If several are shown, the last one: that of a panel over the screen.
Button* FindExit(const IScreenPresenter& screen) {
    std::span<const std::string_view> names = exitsOfScreens;
    if (screen.Class().IsPopup) names = exitsOfPopups;
    auto isExit = [&](std::string name) {
        // Only the first letter is lowered, so "BtnBack" matches "btnBack" but "BTNBack" does not.
        if (!name.empty()) name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
        return std::ranges::find(names, name) != names.end();
    };
    Button* exit = nullptr;
    for (Button* button : screen.CurrentView()->Owner().GetAllInChildren<Button>()) {
        if (isExit(button->Owner().Name) && button->CanInteract()) exit = button;
    }
    return exit;
}
} // namespace

void ScreenManager::GoBack() {
    AnyScreen front = FrontScreen();
    // ClosePanel returning true means that the screen has dealt with Back itself or refuses it, as
    // a blocking message box does.
    if (!front || !front->CurrentView() || front->ClosePanel()) return;
    // Such a popup can be closed directly. The others need a visible exit button, whose press runs
    // its own handlers.
    if (front->type->IsPopup && front->type->Info.IsCloseWhenTapOutside)
        front->CloseView();
    else if (Button* exit = FindExit(*front))
        exit->Press();
}

void ScreenManager::OnCloseScreen(IScreenPresenter& screen) {
    AnyScreen closed = screen.shared_from_this();
    // Must be read before the screen leaves the list.
    const bool wasInFront = IsInFront(screen);
    std::erase(activeScreens, closed);
    // The presenter stays known and its view is parked under the hidden root, ready for the next
    // opening.
    closed->SetViewParent(CurrentHiddenRoot);
    EventSystem::Current().IgnoreDoubleTap();
    OnGone(wasInFront);
}

void ScreenManager::OnDestroyScreen(IScreenPresenter& screen) {
    // Keeps the presenter alive to the end of the method, as the lists may hold the last
    // references to it.
    AnyScreen gone = screen.shared_from_this();
    const bool wasInFront = IsInFront(screen);
    std::erase(presenters, gone);
    std::erase(activeScreens, gone);
    OnGone(wasInFront);
}

void ScreenManager::OnGone(bool wasInFront) {
    AnyScreen next = activeScreens.empty() ? nullptr : activeScreens.back();
    if (!next) {
        CurrentActiveScreen = nullptr;
    } else if (wasInFront && next->IsOpened()) {
        // The next screen is already in front by now, so this keeps its place and only renews
        // parent, order and CurrentActiveScreen. A popup is announced again, which lets its
        // backdrop serve it anew.
        OnShowScreen(*next);
        if (next->type->IsPopup) signals.Fire(PopupShowedSignal{next.get()});
    }
    // Also needed when the screen that went was not in front, because it may have covered others
    // from the middle of the list.
    ShowUncovered();
}

// A screen that somebody else has hidden returns only to the front: a building's popup hides the main screen.
void ScreenManager::ShowUncovered() {
    std::vector<AnyScreen> uncovered;
    for (const AnyScreen& screen : std::views::reverse(activeScreens)) {
        if (screen->ScreenStatus() == ScreenStatus::Hide && (screen->isCovered || IsInFront(*screen)))
            uncovered.push_back(screen);
        // Comes after the check above, since the covering screen may itself have to return. In
        // main, shop, popup without picture, the search ends at the shop and the main screen stays
        // hidden.
        if (Covers(*screen)) break;
    }
    // The list was gathered from the top down, so reversing it returns the lowest screen first.
    for (const AnyScreen& screen : std::views::reverse(uncovered)) {
        const BaseView* view = screen->CurrentView();
        if (view && view->Owner().IsAlive()) Return(screen).Forget(); // else the whole scene is being destroyed
    }
}

Task<> ScreenManager::CloseCurrentScreen() {
    if (activeScreens.empty()) return {};
    // Simply the last in the list; unlike FrontScreen, this gives overlays no precedence.
    AnyScreen screen = activeScreens.back();
    return screen->CloseViewAsync();
}

Task<> ScreenManager::CloseAll(std::vector<const ScreenClass*> except) {
    std::vector<Task<>> closing;
    // Works on a copy, as each closing screen removes itself from the list. All start closing at
    // once and the result waits for them together.
    for (const AnyScreen& screen : std::vector(activeScreens)) {
        if (std::find(except.begin(), except.end(), screen->type) == except.end())
            closing.push_back(screen->CloseViewAsync());
    }
    return WhenAll(std::move(closing));
}

void ScreenManager::CleanUpAllScreen() {
    // Emptied first, so that no screen beneath is brought back while the presenters leave.
    activeScreens.clear();
    for (const AnyScreen& screen : std::exchange(presenters, {})) {
        screen->Leave();
        // Replaces the scene's container by the one the manager was created with.
        screen->container = &services; // the tasks of a screen may outlive the scene
    }
    CurrentActiveScreen = nullptr;
}

} // namespace Kit
