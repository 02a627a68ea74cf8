#pragma once
// Lets all weapons that rest rise and sink together.

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Event.h"

namespace Game {

class WeaponIdleTweenController {
public:
    ~WeaponIdleTweenController() { tweener.Kill(); }
    // The callback hears a share that runs from 0 to 1 and back, until the subscription ends. The first of all gives the
    // seconds that one way takes.
    [[nodiscard]] Subscription Register(std::function<void(float)> callback, float duration);

private:
    Event<float> moved;
    Tween tweener; // exists while anybody rests
};

} // namespace Game
