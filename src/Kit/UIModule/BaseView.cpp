/*
 * Shows and hides a view, with its transition animation or at once. Each change raises a counter;
 * after an animation, Open and Close go on only if it still has the value they noted, so an
 * interrupted call fires no event.
 */
#include "Kit/UIModule/BaseView.h"

namespace Kit {

void BaseView::SetUp() {
    if (std::exchange(isSetUp, true)) return;
    if (!viewRoot) viewRoot = Owner().Require<CanvasGroup>();
    if (!screenTransition) screenTransition = Owner().Require<UIScreenTransition>();
    viewRoot->Alpha = 0;
    viewRoot->BlocksTouches = false;
    AwakeEngineEvent();
}

void BaseView::SetState(bool visible) {
    SetUp();
    ++changes;
    if (!visible) isCovered = false;
    Owner().SetActive(visible);
    viewRoot->Alpha = visible ? 1 : 0;
    viewRoot->BlocksTouches = visible;
}

Task<> BaseView::Open() {
    SetState(true);
    const int mine = changes;
    // The view may be destroyed during the animation, so this ref is tested before a member is
    // read.
    Ref<BaseView> self = this;
    screenTransition->Stop(); // a closing that this opening interrupts
    co_await screenTransition->PlayIntroAnim();
    if (self && changes == mine) ViewDidOpen();
}

Task<> BaseView::Close() {
    SetUp();
    const int mine = ++changes;
    Ref<BaseView> self = this;
    screenTransition->Stop();
    co_await screenTransition->PlayOutroAnim();
    if (!self || changes != mine) co_return;
    // Only now, after the outro, since an inactive view could not show it.
    SetState(false);
    ViewDidClose();
}

void BaseView::OnDestroy() {
    OnDestroyEngineEvent();
    ViewDidDestroy();
}

} // namespace Kit
