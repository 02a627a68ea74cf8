#pragma once
// Shows and hides scenery by the level of the town centre. In a scene:
//
//     growth  Scenery  TownProgressVisualController
//         progressVisuals
//             level1  TownProgressVisual
//                 EnabledVisuals
//                     flag position=1,0,4  SpriteRenderer Sprite=flag
//                 DisabledVisuals
//                     log position=1,0,4  SpriteRenderer Sprite=mossy_log

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Kit/UIModule/UIScreenTransition.h"

namespace Game {

class TownManager;

class TownProgressVisual final : public Component {
public:
    std::vector<Ref<Object>> EnabledVisuals, DisabledVisuals; // once the level is reached
    Ref<TransitionAnimationUnit> TransitionAnimation;         // optional, when the level is reached
    REFLECT(TownProgressVisual, EnabledVisuals, DisabledVisuals, TransitionAnimation)

    void Show(bool isReached);
    Task<> Reach(); // DisabledVisuals are hidden after the animation
};

class TownProgressVisualController final : public Component {
public:
    std::vector<Ref<TownProgressVisual>> progressVisuals; // the first one for level 1
    REFLECT(TownProgressVisualController, progressVisuals)

    void OnConstructed(TownManager& towns, SignalBus& signals);
    void Start() override;
    void OnDestroy() override { subscription = {}; }

private:
    TownManager* towns = nullptr;
    SignalBus* signals = nullptr;
    Subscription subscription;
};

} // namespace Game
