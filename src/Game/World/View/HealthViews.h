#pragma once
// What else changes with a unit's health than its bar: the hero's is told to the game, and who stands still to be beaten
// sways under the blows.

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

// Shows each wound, and then the figure stands as before.
class OnHitVisualController final : public OnStatChangeExecutor {
public:
    Ref<VisualController> visualController; // on its own object, unless another is named
    std::string animationName = "Hit";
    REFLECT(OnHitVisualController, visualController, animationName)

    void Awake() override;
    std::span<const Name> StatNames() const override;
    void UpdateStatView(const StatDataElement& health, float changedValue) override;
};

} // namespace Game
