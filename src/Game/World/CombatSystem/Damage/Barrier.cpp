// Barrier of a monster: a dome that blocks all damage from outside.

#include "Engine/Entities/Transform.h"
#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

namespace {

// Cancels hits on a monster while a barrier effect lasts. The mark on the effect leads to
// MonsterBarrierTag on the monster and a clean-up record on the effect; once the mark is gone, the
// record tells which monster to switch off. MonsterBarrierDamageSystem reads the tag before stat
// changes are applied, and lets only hits from inside the barrier radius through.
struct MarkMonsterBarrier {}; // on the effect that raises the barrier
struct MonsterBarrierTag {    // on the monster: the barrier is active
    using Kind = Enableable;
};
struct WaitMonsterBarrierCleanup {
    using Kind = Cleanup;
    // The resolved owner, which can differ from the effect's own target.
    Entity AffectedTarget;
};

// Declared early because the Before below names it.
struct AddMonsterBarrierTagSystem;

// Runs before new barriers are raised, so that one that ends doesn't remove a new one.
struct RemoveMonsterBarrierTagSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>.Before<AddMonsterBarrierTagSystem>();

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        ForEach<Without<MarkMonsterBarrier>>([&](Entity effect, const WaitMonsterBarrierCleanup& raised) {
            // Barriers aren't counted: of two effects on one monster, the first to end switches
            // the tag off.
            commands.Switch<MonsterBarrierTag>(raised.AffectedTarget, false);
            commands.Remove<WaitMonsterBarrierCleanup>(effect);
        });
    }
};

struct AddMonsterBarrierTagSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        // Asking for a missing record makes this happen once per effect.
        ForEach<With<MarkMonsterBarrier>, Without<WaitMonsterBarrierCleanup>>(
            [&](Entity effect, const AffectedTargetComponent& affected) {
                const Entity monster = TargetOwnerProxy::Resolve(world, affected.Value);
                commands.Add(effect, WaitMonsterBarrierCleanup{monster});
                commands.AddSwitched(monster, MonsterBarrierTag{}, true);
            });
    }
};

} // namespace

struct MonsterBarrierDamageSystem final : System {
    // The blocked changes have to be taken out before they reach the stats.
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<BackPackDealDamageSystem>().Before<ApplyInstantStatModifierSystem>();

    void OnUpdate() override {
        ForEach<Changed<ModifierAggregatorData>>([&](Buffer<ModifierAggregatorData>& aggregates,
                                                     const CasterComponent& caster,
                                                     const AffectedTargetComponent& target, DealDamageTag& outcome,
                                                     BackPackDealDamageTag& details) {
            // Misses keep their outcome, and attackers inside the dome do damage as usual.
            if (outcome.IsMiss || !world.IsOn<MonsterBarrierTag>(target.Value) || IsInside(caster.Value, target.Value))
                return;
            outcome.IsCritical = false;
            outcome.OutputDamage = 0;
            details.IsBarrierBlocked = true;
            // A change of -30 to Health goes. One of +10 to Health stays, so healing passes, and
            // so do losses of stats other than Health and Shield.
            aggregates.RemoveIf([](const ModifierAggregatorData& change) {
                return change.Add < 0 &&
                       (change.TargetStat == StatName::Health || change.TargetStat == StatName::Shield);
            });
        });
    }

    // A weapon attacks from its owner's position. Height is ignored.
    bool IsInside(Entity caster, Entity monster) const {
        const WeaponOwner* owner = world.Find<WeaponOwner>(caster);
        const auto* from = world.Find<WorldTransform>(owner ? owner->Value : caster);
        const auto* middle = world.Find<WorldTransform>(monster);
        // With an unknown position the caster counts as outside, and the hit is blocked.
        if (!from || !middle) return false;
        const StatHashMap* stats = world.Find<StatHashMap>(monster);
        const float radius = stats ? stats->Current(StatName::BarrierRadius) : 0;
        const Vector3 apart = from->Position() - middle->Position();
        // The border is inside: at radius 5, offsets of 3 and 4 give 25 <= 25. A negative radius
        // must not be squared into a positive one; like 0, it leaves only the monster's exact
        // position.
        return apart.x * apart.x + apart.z * apart.z <= (radius > 0 ? radius * radius : 0);
    }
};

void RegisterBarrier(SystemList& systems) {
    // RemoveMonsterBarrierTagSystem runs before the adding one through its Order, though it is
    // listed last.
    systems.Add<AddMonsterBarrierTagSystem, MonsterBarrierDamageSystem, RemoveMonsterBarrierTagSystem>();
    CombatWords().Add<MarkWord<MarkMonsterBarrier>>("MarkMonsterBarrier+_");
}

} // namespace Game
