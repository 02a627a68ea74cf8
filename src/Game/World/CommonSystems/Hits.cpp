/*
 * Turns healing into an instant effect entity that belongs to the blow's linked group.
 */
#include "Game/World/CommonSystems/Hits.h"

namespace Game {

void HealByBlow(World& world, Entity blow, Entity healed, float amount) {
    const double heal = RoundHalfEven(amount);
    // 2.5 rounds to 2; 0.5 rounds to 0 and creates nothing.
    if (!std::isfinite(heal) || heal < 1) return;
    const Entity healing =
        world.Create(HealingTag{}, AffectedTargetComponent{healed}, InstantEffect{},
                     Buffer<ModifierAggregatorData>{{.TargetStat = StatName::Health, .Add = static_cast<float>(heal)}});
    // A new group starts with the blow itself.
    if (!world.Has<LinkedEntity>(blow)) world.Add(blow, Buffer<LinkedEntity>{{blow}});
    world.Edit<LinkedEntity>(blow).push_back({healing});
}

} // namespace Game
