#include "Game/World/View/AfkRangeIndicator.h"

#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Services/Signals.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

void AfkRangeIndicator::OnConstructed(SignalBus& signals, const MiscParam& params) {
    Owner().SetLocalScale(Vector3::One() * (params.IdleVisionRange * baseSpriteSize));
    subscription = signals.Subscribe<TransitToIdleModeSignal>(
        [this](const TransitToIdleModeSignal& mode) { Owner().SetActive(mode.IsIdle); });
}

void AfkRangeIndicator::BindEntity(World&, Entity) {
    InjectionUtils::GetCurrentContainer().Inject(*this);
    Owner().SetActive(false);
}

} // namespace Game
