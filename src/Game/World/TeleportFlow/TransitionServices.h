#pragma once
// Two flaps close over the screen, something changes behind them, and they open again.
//
//     transitions.Animation([&] { MoveHero(); }, [&] { ShowHero(); }, 1.5f);

#include "Engine/Async/Task.h"
#include "Engine/UI/RectTransform.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

class WayfarWorldController;

class TransitionView final : public Component {
public:
    Ref<RectTransform> obj1, obj2; // the upper and the lower flap, where they rest
    REFLECT(TransitionView, obj1, obj2)
};

// Of one scene.
class TransitionServices {
public:
    TransitionServices(ScreenManager& screens, WayfarWorldController& worlds) : screens(screens), worlds(worlds) {}

    // The world stands still meanwhile, and for `delay` seconds after the flaps have begun to open.
    void Animation(std::function<void()> onMoveInSuccess, std::function<void()> onMoveOutSuccess, float delay);
    Task<> MoveIn(float seconds);
    Task<> MoveOut(std::function<void()> onEndMoveOutAnimation = {});
    bool IsCovering() const { return isIn; }
    // Until the world goes on.
    bool IsRunning() const { return view && view->Owner().IsActive(); }

private:
    Task<> Run(std::function<void()> onMoveInSuccess, std::function<void()> onMoveOutSuccess, float delay);
    void Slide(float from, float to, float seconds);

    ScreenManager& screens;
    WayfarWorldController& worlds;
    Ref<TransitionView> view;
    Subscription lock; // no touch reaches anything
    bool isIn = false;
};

} // namespace Game
