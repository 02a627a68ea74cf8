#pragma once
// The town grows with its centre: for each level some things come and others go. A scene says what:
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
    Ref<TransitionAnimationUnit> TransitionAnimation;         // how it is reached; or none
    REFLECT(TownProgressVisual, EnabledVisuals, DisabledVisuals, TransitionAnimation)

    void Show(bool isReached);
    Task<> Reach(); // what goes stays until the animation is over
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
