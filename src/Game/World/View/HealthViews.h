#pragma once
// Reactions to health changes: a signal for the hero's health, a hit animation, and layers that show damage.

#include "Engine/Inject/SignalBus.h"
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

    void OnConstructed(SignalBus& signals) { this->signals = &signals; }
    std::span<const Name> StatNames() const override;
    void UpdateStatView(const StatDataElement& health, float) override;

private:
    SignalBus* signals = nullptr;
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

// A layer on the object of a `LayeredItem`, or below it.
struct LayerObjectSetting : Component {
    float statPercentValue = 0; // share of full health from which on it is shown
    REFLECT(LayerObjectSetting, statPercentValue)
};

// Shows one layer by the unit's health: the one with the highest threshold that the health reaches.
//
//     LayeredItem
//         whole    LayerObjectSetting statPercentValue=0.7
//         cracked  LayerObjectSetting
class LayeredItem final : public OnStatChangeExecutor {
public:
    REFLECT(LayeredItem)

    void Awake() override;
    std::span<const Name> StatNames() const override;
    void InitStatView(const StatDataElement& stat) override;
    void UpdateStatView(const StatDataElement& stat, float) override { InitStatView(stat); }

private:
    void ChangeLayerByPercentage(float share);

    std::vector<Ref<LayerObjectSetting>> layers;
    float currentValue = 0, maxValue = 0;
};

} // namespace Game
