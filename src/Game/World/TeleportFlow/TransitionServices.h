#pragma once
// Screen wipe: closes, runs a callback, opens.
//
//     transitions.Animation([&] { MoveHero(); }, [&] { ShowHero(); }, 1.5f);

#include "Engine/Async/Task.h"
#include "Engine/UI/RectTransform.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

class WayfarWorldController;

class TransitionView final : public Component {
public:
    Ref<RectTransform> obj1, obj2; // upper and lower half
    REFLECT(TransitionView, obj1, obj2)
};

// One instance per play scene.
class TransitionServices {
public:
    TransitionServices(ScreenManager& screens, WayfarWorldController& worlds) : screens(screens), worlds(worlds) {}

    // Pauses the world until `delay` seconds after the wipe has begun to open.
    void Animation(std::function<void()> onMoveInSuccess, std::function<void()> onMoveOutSuccess, float delay);
    Task<> MoveIn(float seconds);
    Task<> MoveOut(std::function<void()> onEndMoveOutAnimation = {});
    bool IsCovering() const { return isIn; }
    // The old place is still seen between the halves: nothing may be moved yet.
    bool IsClosing() const { return isClosing && IsRunning(); }
    // True until the world is resumed.
    bool IsRunning() const { return view && view->Owner().IsActive(); }

private:
    Task<> Run(std::function<void()> onMoveInSuccess, std::function<void()> onMoveOutSuccess, float delay);
    void Slide(float from, float to, float seconds);

    ScreenManager& screens;
    WayfarWorldController& worlds;
    Ref<TransitionView> view;
    Subscription lock; // blocks all input
    bool isIn = false, isClosing = false;
};

} // namespace Game
