#pragma once
// Shared tween: idle weapons bob in sync.

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Event.h"

namespace Game {

class WeaponIdleTweenController {
public:
    ~WeaponIdleTweenController() { tweener.Kill(); }
    // Calls back with a value that runs from 0 to 1 and back, until the subscription ends. `duration`: seconds of one
    // way; the first subscriber's value counts.
    [[nodiscard]] Subscription Register(std::function<void(float)> callback, float duration);

private:
    Event<float> moved;
    Tween tweener; // runs while anything is subscribed
};

} // namespace Game
