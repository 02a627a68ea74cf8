/*
 * Takes a screen from binding its data through showing, hiding and closing to the loss of its
 * view, and keeps the registry that finds screen classes by name. Opening binds first and shows
 * afterwards, and either step may wait while other requests arrive. Two counters settle such
 * races: `departures` tells a binding that a hide or close came meanwhile, `turn` tells a running
 * show or close that a newer step has replaced it. The manager is told of status changes before
 * the matching signals fire.
 */
#include "Kit/UIModule/ScreenPresenter.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/Button.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Kit {

namespace {
std::vector<const ScreenClass*>& RegisteredScreens() {
    // Built on the first call, so classes can register during static initialization in whatever
    // order it runs.
    static std::vector<const ScreenClass*> screens;
    return screens;
}
} // namespace

const ScreenClass* ScreenClass::Find(std::string_view name) {
    for (auto* screen : RegisteredScreens()) {
        if (screen->Name == name) return screen;
    }
    return nullptr;
}

void ScreenClass::Register(const ScreenClass& screen) {
    // The first class of a name wins. Only its address is kept, so the object must outlive the
    // registry's use.
    if (!Find(screen.Name)) RegisteredScreens().push_back(&screen);
}

// Only warns: the binding then counts as done, and the screen opens with a view that was not
// filled.
void IScreenPresenter::MissModel() const { Log::Warning("{0} don't have Model!!!", type->Name); }

// ---- View

// The close or back button among the view's own fields; null when it has none.
static Button* CloseButton(BaseView& view) {
    const ComponentClass& type = view.Class();
    for (std::string_view name : {"btnClose", "btnBack", "closeBtn", "closeButton"}) {
        const FieldInfo* field = type.Fields().FindField(name, true);
        // A field of another type is passed over and the next name tried, so the order of names
        // decides between several buttons.
        if (field && field->Type == &TypeOf<Ref<Button>>)
            return *static_cast<Ref<Button>*>(field->In(type.FieldsOf(view)));
    }
    return nullptr;
}

void IScreenPresenter::SetView(BaseView& view) {
    BaseView* before = CurrentView();
    if (!TakeView(view)) throw Error("{0} cannot show a {1}", type->Name, view.Class().Name);
    // Replacing the view of an open screen: the new one takes the same parent and place among its
    // siblings.
    if (before && IsOpened()) {
        view.Owner().SetParent(before->Owner().Parent());
        view.Owner().SetSiblingIndex(before->Owner().SiblingIndex());
        before->Hide();
        view.Show();
    }
    screenId = Format("{0}/{1}", SceneDirector::CurrentSceneName, ViewName());
    viewDestroyed = view.ViewDidDestroy.Subscribe([this] { OnViewDestroyed(); });
    wiring.Clear();
    // Sets the current binding's subscriptions aside, so that what OnViewReady adds can be told
    // apart and moved to `wiring`.
    Subscriptions bound = std::exchange(subscriptions, {});
    Button* close = CloseButton(view);
    const size_t listeners = close ? close->OnClick.Count() : 0;
    OnViewReady();
    // An unchanged count means OnViewReady left the button alone: 0 before and 1 after keeps the
    // screen's own handler, 0 and 0 adds CloseView.
    if (close && close->OnClick.Count() == listeners)
        subscriptions += close->OnClick.Subscribe([this] { CloseView(); });
    wiring = std::exchange(subscriptions, std::move(bound));
}

void IScreenPresenter::SetViewParent(Object* parent) {
    if (!parent) return Log::Info("Cannot set parent for {0}: parent is null", type->Name);
    if (CurrentView()) CurrentView()->Owner().SetParent(parent);
}

// ---- Life

Task<> IScreenPresenter::OpenViewAsync() {
    auto self = shared_from_this();
    // Noted before the first wait, so that a close during an earlier binding counts too.
    const int before = departures;
    while (!binding.IsDone()) co_await WhenAny(binding);
    if (IsOpened()) {
        // Binding an open screen again ends its subscriptions but doesn't call Dispose.
        subscriptions.Clear();
    } else {
        Release(); // ends the binding of a closing that this opening interrupts
    }
    isBound = true;
    // After the wait, shows whether a later binding has begun, whose subscriptions must not be
    // released here.
    const int mine = ++bindings;
    binding = BindData();
    Task<> bound = binding;
    // The popup that covered this screen has closed, and its picture with it: show the old content while new data
    // loads.
    const bool wasSeen = isReturning && isBehindPicture && !bound.IsDone() && CurrentView();
    if (wasSeen) CurrentView()->Show();
    co_await bound;
    if (departures == before && (!isReturning || manager->IsUncovered(*this))) {
        co_await Show();
    } else if (!IsOpened() && bindings == mine) { // hidden or closed while it was being bound
        if (wasSeen && status == ScreenStatus::Hide && CurrentView()) CurrentView()->Hide();
        Release();
    }
}

Task<> IScreenPresenter::Show() {
    auto self = shared_from_this();
    // A screen that was only bound again ends here, without signals or animation.
    if (IsOpened() || !CurrentView()) co_return;
    status = ScreenStatus::Opened;
    const int mine = ++turn;
    isCovered = false;
    manager->OnShowScreen(*this);
    manager->signals.Fire(ScreenShowSignal{this});
    if (type->IsPopup && turn == mine) manager->signals.Fire(PopupShowedSignal{this});
    // The exchange stands first so that the flag is cleared even when the screen isn't returning.
    const bool isThere = std::exchange(isBehindPicture, false) && isReturning;
    if (turn != mine || !CurrentView()) co_return;
    if (isThere) CurrentView()->screenTransition->SkipNext();
    co_await CurrentView()->Open();
}

Task<> IScreenPresenter::CloseViewAsync() {
    // Counted even when already closed: a first opening still has the status Closed while it
    // binds. If it noted 0 and this makes it 1, it releases its data instead of showing.
    ++departures;
    if (status == ScreenStatus::Closed || status == ScreenStatus::Destroyed) co_return;
    auto self = shared_from_this();
    status = ScreenStatus::Closed;
    const int mine = ++turn;
    try {
        if (CurrentView()) co_await CurrentView()->Close();
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        Log::Error("{0} has not closed well: {1}", type->Name, error.what());
        if (CurrentView() && turn == mine) CurrentView()->Hide();
    }
    if (turn != mine) co_return; // opened again meanwhile
    if (type->IsPopup) manager->signals.Fire(PopupHiddenSignal{this});
    manager->OnCloseScreen(*this);
    manager->signals.Fire(ScreenCloseSignal{this});
    // Handlers may have shown the screen again, and Release would then end its new binding.
    if (turn == mine) Release();
}

void IScreenPresenter::HideView() {
    if (!IsOpened()) return; // a closing screen goes by itself, and must not return
    auto self = shared_from_this();
    status = ScreenStatus::Hide;
    ++turn;
    ++departures;
    if (CurrentView()) CurrentView()->Hide();
    if (type->IsPopup) manager->signals.Fire(PopupHiddenSignal{this});
    Release();
}

void IScreenPresenter::DestroyView() {
    BaseView* view = CurrentView();
    if (!view) return;
    // Runs before the view goes: Leave ends the subscription to ViewDidDestroy, so the signals
    // don't fire a second time.
    OnViewDestroyed();
    view->DestroySelf();
}

void IScreenPresenter::OnViewDestroyed() {
    auto self = shared_from_this();
    // Read before Leave overwrites the status.
    const bool wasOpened = IsOpened();
    Leave();
    if (type->IsPopup && wasOpened) manager->signals.Fire(PopupHiddenSignal{this});
    manager->OnDestroyScreen(*this);
    manager->signals.Fire(ScreenSelfDestroyedSignal{this});
}

void IScreenPresenter::Release() {
    subscriptions.Clear();
    // The flag falls before the call, so repeated releases run Dispose once for each binding.
    if (std::exchange(isBound, false)) Dispose();
}

void IScreenPresenter::Leave() {
    ++turn;
    status = ScreenStatus::Destroyed;
    viewDestroyed.End();
    wiring.Clear();
    Release();
}

} // namespace Kit
