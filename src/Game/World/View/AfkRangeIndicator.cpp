/*
 * Sizes the ring by the hero's vision range and shows it while idle mode is on, as the signal
 * reports.
 */
#include "Game/World/View/AfkRangeIndicator.h"

#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Services/Signals.h"

namespace Game {

void AfkRangeIndicator::OnConstructed(SignalBus& signals, const MiscParam& params) {
    // A range of 8 with baseSpriteSize 0.5 gives scale 4.
    Owner().SetLocalScale(Vector3::One() * (params.IdleVisionRange * baseSpriteSize));
    subscription = signals.Subscribe<TransitToIdleModeSignal>(
        [this](const TransitToIdleModeSignal& mode) { Owner().SetActive(mode.IsIdle); });
}

void AfkRangeIndicator::BindEntity(World&, Entity) { Owner().SetActive(false); }

} // namespace Game
