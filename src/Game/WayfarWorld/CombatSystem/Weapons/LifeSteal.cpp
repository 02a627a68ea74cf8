// A share of what a weapon hurts heals its owner.

#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/WayfarWorld/CombatSystem/Weapons/Systems.h"

namespace Game {

// Declared only by name, which is enough to place the system after them in Order.
struct BackPackDealDamageSystem;
struct MonsterBarrierDamageSystem;

namespace {

struct WeaponLifeStealSystem final : System {
    // Once it is certain what the blow has done, and before this frame's changes of health are made.
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<DealDamageSystem, BackPackDealDamageSystem, MonsterBarrierDamageSystem>().Before<ApplyInstantStatModifierSystem, ClampHeathStatSystem>();

    void OnUpdate() override {
        // Effects with a duration or without end are left out.
        ForEach<With<AffectedTargetComponent>, Without<DurationEffect, InfiniteEffect>>(
            [&](Entity blow, const DealDamageTag& damage, const CasterComponent& weapon) {
                const WeaponOwner* owner = world.Find<WeaponOwner>(weapon.Value);
                const StatHashMap* stats = world.Find<StatHashMap>(weapon.Value);
                // Written as a negated comparison so that NaN is turned away along with zero and
                // negative damage.
                if (!owner || !stats || !world.Has<StatHashMap>(owner->Value) || !(damage.OutputDamage > 0)) return;
                const float share = stats->Current(StatName::LifeSteal) * damage.OutputDamage;
                // Halves go to the even number: a share of 0.25 gives 2 for 10 damage (2.5) and 4
                // for 14 (3.5). For 2 damage 0.5 becomes 0, and the next line drops it.
                const auto heal = static_cast<float>(RoundHalfEven(share));
                if (!std::isfinite(heal) || heal < 1) return;
                // The heal is an instant effect of its own, aimed at the owner and not at the
                // weapon, that adds to Health.
                const Entity healing =
                    world.Create(HealingTag{}, AffectedTargetComponent{owner->Value}, InstantEffect{},
                                 Buffer<ModifierAggregatorData>{{.TargetStat = StatName::Health, .Add = heal}});
                // The list must exist before it is edited. A new one begins with the blow itself,
                // then the healing is appended; a list already there is just extended.
                if (!world.Has<LinkedEntity>(blow)) world.Add(blow, Buffer<LinkedEntity>{{blow}});
                world.Edit<LinkedEntity>(blow).push_back({healing});
            });
    }
};

} // namespace

void RegisterWeaponLifeSteal(SystemList& systems) { systems.Add<WeaponLifeStealSystem>(); }

} // namespace Game
