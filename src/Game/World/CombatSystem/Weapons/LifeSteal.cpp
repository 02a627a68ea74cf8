// Life steal: a share of a weapon's damage heals its owner.

#include "Game/World/CombatSystem/Weapons/Systems.h"
#include "Game/World/CommonSystems/Hits.h"

namespace Game {

namespace {

struct WeaponLifeStealSystem final : System {
    // Runs after the damage is final, and before stats change.
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<DealDamageSystem, BackPackDealDamageSystem, MonsterBarrierDamageSystem>().Before<ApplyInstantStatModifierSystem, ClampHeathStatSystem>();

    void OnUpdate() override {
        ForEach<With<AffectedTargetComponent>, Without<DurationEffect, InfiniteEffect>>(
            [&](Entity blow, const DealDamageTag& damage, const CasterComponent& weapon) {
                const WeaponOwner* owner = world.Find<WeaponOwner>(weapon.Value);
                const StatHashMap* stats = world.Find<StatHashMap>(weapon.Value);
                if (!owner || !stats || !world.Has<StatHashMap>(owner->Value) || !(damage.OutputDamage > 0)) return;
                HealByBlow(world, blow, owner->Value, stats->Current(StatName::LifeSteal) * damage.OutputDamage);
            });
    }
};

} // namespace

void RegisterWeaponLifeSteal(SystemList& systems) { systems.Add<WeaponLifeStealSystem>(); }

} // namespace Game
