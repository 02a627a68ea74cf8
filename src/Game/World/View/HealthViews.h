#pragma once
// Reactions to health changes: a signal for the hero's health, and a hit animation for figures that have one.

#include "Foundation/REDIzar/ViewSystems/StatView.h"
#include "Game/World/View/VisualController.h"

namespace Game {

struct CharacterHealthChangedSignal {
    float NewHealth = 0;
};

// On the hero's view.
class CharacterView final : public OnStatChangeExecutor {
public:
    REFLECT(CharacterView)

    std::span<const Name> StatNames() const override;
    void UpdateStatView(const StatDataElement& health, float) override;
};

// Plays the hit animation, then returns to idle.
class OnHitVisualController final : public OnStatChangeExecutor {
public:
    Ref<VisualController> visualController; // default: the one on its own object
    std::string animationName = "Hit";
    REFLECT(OnHitVisualController, visualController, animationName)

    void Awake() override;
    std::span<const Name> StatNames() const override;
    void UpdateStatView(const StatDataElement& health, float changedValue) override;
};

} // namespace Game
