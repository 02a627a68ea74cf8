/*
 * Runs a screen wipe around a change of place. Run pauses the world, closes the two halves, calls
 * the first callback, waits for pictures, opens again and calls the second. The view is created
 * once and reused. Its active state tells whether a transition is running, and isIn whether the
 * halves are closed or closing.
 */
#include "Game/World/TeleportFlow/TransitionServices.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Loop.h"
#include "Engine/Render/RasterQueue.h"
#include "Engine/UI/EventSystem.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/RootUICanvas.h"

namespace Game {

namespace {
constexpr float Away = 2000; // offset of an open half
constexpr double MostSecondsForPictures = 2;
} // namespace

void TransitionServices::Animation(std::function<void()> onMoveInSuccess, std::function<void()> onMoveOutSuccess,
                                   float delay) {
    Run(std::move(onMoveInSuccess), std::move(onMoveOutSuccess), delay).Forget();
}

Task<> TransitionServices::Run(std::function<void()> onMoveInSuccess, std::function<void()> onMoveOutSuccess,
                               float delay) {
    worlds.PauseGame();
    co_await MoveIn(0.5f);
    if (!worlds.IsWorldAlive()) co_return; // the scene is being reloaded, and the callbacks refer to its world
    if (onMoveInSuccess) onMoveInSuccess();
    auto onMoveOut = [this, done = std::move(onMoveOutSuccess)] {
        if (done && worlds.IsWorldAlive()) done();
    };
    co_await MoveOut(onMoveOut);
    co_await Delay(delay, view->Owner().WhileActive());
    // MoveOut cleared isIn, so if it is set again a newer transition uses the view, and hiding it
    // and resuming the world are left to that one.
    if (isIn) co_return; // closed again for another transition
    view->Owner().SetActive(false);
    worlds.ResumeUnlessCovered(); // the player may have opened a screen meanwhile
}

Task<> TransitionServices::MoveIn(float seconds) {
    if (isIn) co_return;
    isIn = true;
    lock = EventSystem::Current().Lock();
    if (!view) view = Instantiate<TransitionView>("TransitionView", &screens.RootUICanvas->Owner());
    view->Owner().SetAsLast();
    view->Owner().SetActive(true);
    Slide(Away, 0, seconds);
    isClosing = true;
    co_await Delay(seconds, view->Owner().WhileActive());
    isClosing = false;
}

Task<> TransitionServices::MoveOut(std::function<void()> onEndMoveOutAnimation) {
    co_await Delay(1, view->Owner().WhileActive());
    // On a busy device the pictures of the new place may still be missing.
    auto isPainted = [latest = Loop::Current().RealTime() + MostSecondsForPictures] {
        return RasterQueue::Shared().IsIdle() || Loop::Current().RealTime() >= latest;
    };
    co_await Until(isPainted, view->Owner().WhileActive());
    Slide(0, Away, 1);
    // Cleared before the callback, so that the callback can close the wipe again.
    isIn = false;
    lock.End();
    if (onEndMoveOutAnimation) onEndMoveOutAnimation();
}

void TransitionServices::Slide(float from, float to, float seconds) {
    // An opening still under way would otherwise move the halves against the new slide.
    Tweens::Kill(view.Get());
    auto show = [view = view](float away) {
        view->obj1->AnchoredPosition.y = away;
        view->obj2->AnchoredPosition.y = -away;
    };
    // Puts the halves in place at once, before the tween's first step.
    show(from);
    Tween::Float(from, to, seconds, show)
        .SetOwner(view)
        .SetTarget(view.Get())
        .SetEase(to > 0 ? Ease::InQuad : Ease::OutQuad);
}

} // namespace Game
