// Temporary stat modifiers (buffs, debuffs): added when an effect starts, removed when it ends.
//
// A clean-up component keeps the amounts that were really added.
// It outlives the effect, so that exactly these are subtracted again.

#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"

namespace Foundation {

namespace {
struct MarkSetupTempEffect {};
struct ApplyNewTempStatModifierTag {};
struct TempStatModifierCleanupComponent {
    using Kind = Cleanup;
    Entity AffectedTarget;
    std::vector<ModifierAggregatorData, PoolAllocator<ModifierAggregatorData>> Added;
};
} // namespace

// Links a new effect to its target, so that both are destroyed together.
struct SetupTempStatModifierSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        auto link = [&](Entity effect, const AffectedTargetComponent& affected) {
            Entity target = TargetOwnerProxy::Resolve(world, affected.Value);
            commands.Add(effect, MarkSetupTempEffect{});
            commands.Run([=](World& world) {
                if (!world.Exists(target)) return;
                Buffer<LinkedEntity>& group = world.Ensure<LinkedEntity>(target);
                group.RemoveIf([&](LinkedEntity member) { return !world.Exists(member.Value); }); // heroes live long
                if (world.Exists(effect)) group.push_back({effect});
            });
        };
        ForEach<With<DurationEffect, ModifierAggregatorData>, Without<MarkSetupTempEffect>>(
            [&](Entity effect, const AffectedTargetComponent& affected) { link(effect, affected); });
        ForEach<With<InfiniteEffect, ModifierAggregatorData>, Without<MarkSetupTempEffect, DurationEffect>>(
            [&](Entity effect, const AffectedTargetComponent& affected) { link(effect, affected); });
    }
};

struct RemoveTempStatModifierSystem final : System {
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<ApplyInstantStatModifierSystem>().Before<CalculateAddedStatValueSystem>();

    void OnUpdate() override {
        ForEach<Without<ModifierAggregatorData>>([&](Entity effect, const TempStatModifierCleanupComponent& kept) {
            if (StatHashMap* stats = world.TryEdit<StatHashMap>(kept.AffectedTarget)) {
                for (const ModifierAggregatorData& added : kept.Added) {
                    StatDataElement* stat = stats->Find(added.TargetStat);
                    if (!stat) continue;
                    stat->AddBonusRunTimeFlatValue(-added.Add);
                    stat->RemoveBonusRunTimePercentValue(added.Multiply / added.Divide);
                    if (added.Override >= 0) stat->SetOverrideValue(-1);
                }
            }
            world.Remove<TempStatModifierCleanupComponent>(effect);
        });
    }
};

struct CalculateAddedStatValueSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.After<ApplyInstantStatModifierSystem>();

    void OnUpdate() override {
        ForEach<With<MarkSetupTempEffect>, Without<ApplyNewTempStatModifierTag, PeriodEffect>>(
            [&](Entity effect, const Buffer<ModifierAggregatorData>& aggregates,
                const AffectedTargetComponent& affected) {
                TempStatModifierCleanupComponent kept{TargetOwnerProxy::Resolve(world, affected.Value), {}};
                world.Add(effect, ApplyNewTempStatModifierTag{});
                StatHashMap* stats = world.TryEdit<StatHashMap>(kept.AffectedTarget);
                if (!stats) return;
                for (const ModifierAggregatorData& aggregate : aggregates) {
                    StatDataElement* stat = stats->Find(aggregate.TargetStat);
                    float factor = aggregate.Multiply / aggregate.Divide;
                    if (!stat || !std::isfinite(factor)) continue;
                    stat->AddBonusRunTimeFlatValue(aggregate.Add);
                    stat->AddBonusRunTimePercentValue(factor);
                    if (aggregate.Override >= 0) stat->SetOverrideValue(aggregate.Override);
                    kept.Added.push_back(aggregate);
                }
                world.Add(effect, std::move(kept));
            });
    }
};

void RegisterTempModifiers(SystemList& systems) {
    systems.Add<SetupTempStatModifierSystem, RemoveTempStatModifierSystem, CalculateAddedStatValueSystem>();
}

} // namespace Foundation
