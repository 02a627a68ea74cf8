#pragma once
// A ring around the hero while he plays by himself: as far as he looks for enemies.
//
//     reach rotation=90,0,0  AfkRangeIndicator  SpriteRenderer Sprite=ring_light Size=2,2

#include "Engine/Inject/SignalBus.h"
#include "Engine/Scene/Object.h"

namespace Game {

class MiscParam;

class AfkRangeIndicator final : public Component {
public:
    float baseSpriteSize = 1; // the scale at which it reaches one metre
    REFLECT(AfkRangeIndicator, baseSpriteSize)

    void OnConstructed(SignalBus& signals, const MiscParam& params);
    void Awake() override;
    void OnDestroy() override { subscription.End(); }

private:
    Subscription subscription;
};

} // namespace Game
