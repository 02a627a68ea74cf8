// Who remains of an ability's candidates: some by chance, the strongest or weakest, and nobody who cannot be aimed at.

#include "Game/World/CombatSystem/Activation/Systems.h"

namespace Game {

namespace {

struct FilterRandomPercentTarget {
    float Percent = 0.5f;
    int MinAmount = 1;
    REFLECT(FilterRandomPercentTarget, Percent, MinAmount)
};
struct FilterRandomTarget {
    int Amount = 1;
    bool Strict = false; // only when there are more than that
    REFLECT(FilterRandomTarget, Amount, Strict)
};
// The best by a stat, the best of them first.
struct FilterTargetBaseOnStat {
    Name SourceStat;
    bool IsHighest = false;
    int Amount = 0;
    bool Strict = false;
    REFLECT(FilterTargetBaseOnStat, SourceStat, IsHighest, Amount, Strict)
};

struct UnaimableTag { // on a target
    using Kind = Enableable;
};
struct MarkUnaimable {}; // on an effect: its target cannot be aimed at
struct WaitMarkUnaimableCleanup {
    using Kind = Cleanup;
    Entity AffectedTargetEntity;
};

using Armed = With<FindTargetTagComponent>;

void RemoveCaster(Buffer<TargetableElement>& targets, Entity caster) {
    KeepTargets(targets, [&](Entity target) { return target != caster; });
}
// How many of them are wanted.
size_t Limit(const Buffer<TargetableElement>& targets, int amount, bool isStrict) {
    const size_t wanted = std::max(amount, 0);
    return isStrict && targets.size() <= wanted ? 0 : std::min(wanted, targets.size());
}

// After the other filters: chance decides among those who fit.
struct FilterRandomTargetSystem final : System {
    static constexpr auto Order = In<FilterTargetGroup>.Last();

    void OnUpdate() override {
        random = RandomOfFrame(Time());
        ForEach<Armed>([&](const FilterRandomPercentTarget& filter, const CasterComponent& caster,
                           Buffer<TargetableElement>& targets) {
            RemoveCaster(targets, caster.Value);
            const float share = std::ceil(filter.Percent * targets.size());
            Draw(targets, Limit(targets, std::max(filter.MinAmount, static_cast<int>(share)), false));
        });
        random = RandomOfFrame(Time());
        ForEach<Armed>(
            [&](const FilterRandomTarget& filter, const CasterComponent& caster, Buffer<TargetableElement>& targets) {
                RemoveCaster(targets, caster.Value);
                Draw(targets, Limit(targets, filter.Amount, filter.Strict));
            });
    }

private:
    void Draw(Buffer<TargetableElement>& targets, size_t amount) {
        for (size_t i = targets.size(); i > 1; --i)
            std::swap(targets[i - 1], targets[random.NextInt(static_cast<int>(i))]);
        targets.resize(amount);
    }

    RandomStream random;
};

struct FilterTargetBaseOnStatSystem final : System {
    static constexpr auto Order = In<FilterTargetGroup>.Last();

    void OnUpdate() override {
        ForEach<Armed>([&](const FilterTargetBaseOnStat& filter, const CasterComponent& caster,
                           Buffer<TargetableElement>& targets) {
            RemoveCaster(targets, caster.Value);
            ranked.clear();
            for (TargetableElement target : targets) {
                if (const StatDataElement* stat = FindStat(world, target.Value, filter.SourceStat))
                    ranked.push_back({filter.IsHighest ? -stat->CurrentValue() : stat->CurrentValue(), target});
            }
            std::ranges::stable_sort(ranked, {}, &Ranked::Value);
            targets.clear();
            for (const Ranked& one : ranked) targets.push_back(one.Target);
            targets.resize(Limit(targets, filter.Amount, filter.Strict));
        });
    }

private:
    struct Ranked {
        float Value;
        TargetableElement Target;
    };
    std::vector<Ranked> ranked;
};

struct FilterUnaimableSystem final : System {
    static constexpr auto Order = In<FilterTargetGroup>.First();

    void OnCreate() override { Require<UnaimableTag>(); }
    void OnUpdate() override {
        ForEach<Armed, With<AttachAimingComponent>>([&](Buffer<TargetableElement>& targets) {
            KeepTargets(targets, [&](Entity target) { return !world.IsOn<UnaimableTag>(target); });
        });
    }
};

// Marks are not counted: the first effect to end takes them off. New ones come last, so that they are not wiped.
struct MarkUnaimableSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        ForEach<Without<MarkUnaimable>>([&](Entity effect, const WaitMarkUnaimableCleanup& marked) {
            commands.Switch<UnaimableTag>(marked.AffectedTargetEntity, false);
            commands.Remove<WaitMarkUnaimableCleanup>(effect);
        });
        ForEach<With<MarkUnaimable>, Without<WaitMarkUnaimableCleanup>>(
            [&](Entity effect, const AffectedTargetComponent& target) {
                commands.Add(effect, WaitMarkUnaimableCleanup{target.Value});
                commands.AddSwitched(target.Value, UnaimableTag{}, true);
            });
    }
};

} // namespace

void RegisterTargetFilters(SystemList& systems) {
    systems.Add<FilterRandomTargetSystem, FilterTargetBaseOnStatSystem, FilterUnaimableSystem, MarkUnaimableSystem>();
    CombatWords()
        .Add<Sets<FilterRandomPercentTarget, IFilterTargetConverter>>("FilterRandomPercentTarget+Option")
        .Add<Sets<FilterRandomTarget, IFilterTargetConverter>>("FilterRandomTarget+Option")
        .Add<Sets<FilterTargetBaseOnStat, IFilterTargetConverter>>("FilterTargetBaseOnStat+Option")
        .Add<MarkWord<MarkUnaimable>>("MarkUnaimableTagAuthoring");
}

} // namespace Game
