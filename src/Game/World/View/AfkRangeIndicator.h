#pragma once
// Ring around the hero during auto-play: the range in which he looks for enemies.
//
//     reach rotation=90,0,0  AfkRangeIndicator  SpriteRenderer Sprite=ring_light Size=2,2

#include "Engine/Inject/SignalBus.h"
#include "Foundation/EntityCore/EntityViews.h"

namespace Game {

class MiscParam;

class AfkRangeIndicator final : public Component, public IEntityViewMono {
public:
    float baseSpriteSize = 1; // scale at a range of 1 m
    REFLECT(AfkRangeIndicator, baseSpriteSize)

    void OnConstructed(SignalBus& signals, const MiscParam& params);
    void BindEntity(World& world, Entity hero) override;
    void OnDestroy() override { subscription.End(); }

private:
    Subscription subscription;
};

} // namespace Game
