// Target filters: random, by highest or lowest stat, only aimable ones.

#include "Game/World/CombatSystem/Activation/Systems.h"

namespace Game {

namespace {

// Shortens the target lists of entities that carry FindTargetTagComponent. The filters edit the
// target buffer in place: unaimable targets go first, then the random and stat filters drop the
// caster, and Limit decides how many of the rest stay. UnaimableTag links two of the systems:
// MarkUnaimableSystem sets it on the targets of marked effects, and FilterUnaimableSystem reads
// it. A clean-up component on the effect remembers which target to restore.
struct FilterRandomPercentTarget {
    // A fraction: 0.5 keeps half of the targets, rounded up.
    float Percent = 0.5f;
    int MinAmount = 1;
    REFLECT(FilterRandomPercentTarget, Percent, MinAmount)
};
struct FilterRandomTarget {
    int Amount = 1;
    bool Strict = false; // true: only when there are more than that
    REFLECT(FilterRandomTarget, Amount, Strict)
};
// Sorts by a stat and keeps the first ones.
struct FilterTargetBaseOnStat {
    Name SourceStat;
    bool IsHighest = false;
    // The default 0 leaves no targets.
    int Amount = 0;
    bool Strict = false;
    REFLECT(FilterTargetBaseOnStat, SourceStat, IsHighest, Amount, Strict)
};

struct UnaimableTag { // on a target: can't be aimed at
    using Kind = Enableable;
};
struct MarkUnaimable {}; // on an effect: its target can't be aimed at
struct WaitMarkUnaimableCleanup {
    using Kind = Cleanup;
    // The clean-up query reads this copy, so it doesn't need the effect's AffectedTargetComponent.
    Entity AffectedTargetEntity;
};

using Armed = With<FindTargetTagComponent>;

// Called before any counting, so that the caster neither takes a place nor raises a percentage.
void RemoveCaster(Buffer<TargetableElement>& targets, Entity caster) {
    KeepTargets(targets, [&](Entity target) { return target != caster; });
}
// Number of targets to keep.
size_t Limit(const Buffer<TargetableElement>& targets, int amount, bool isStrict) {
    // A negative amount has to become 0 here; converted to size_t, it would be huge.
    const size_t wanted = std::max(amount, 0);
    // With amount 3, 5 targets give 3 in both modes. Exactly 3 targets give 3, or 0 if strict; 2
    // targets give 2, or 0 if strict.
    return isStrict && targets.size() <= wanted ? 0 : std::min(wanted, targets.size());
}

// Runs after the other filters, and draws from the remaining targets.
struct FilterRandomTargetSystem final : System {
    static constexpr auto Order = In<FilterTargetGroup>.Last();

    void OnUpdate() override {
        random = RandomOfFrame(Time());
        ForEach<Armed>([&](const FilterRandomPercentTarget& filter, const CasterComponent& caster,
                           Buffer<TargetableElement>& targets) {
            RemoveCaster(targets, caster.Value);
            // 5 targets at 0.5 give 2.5, rounded up to 3. With no targets MinAmount still asks for
            // 1, but Limit returns 0.
            const float share = std::ceil(filter.Percent * targets.size());
            Draw(targets, Limit(targets, std::max(filter.MinAmount, static_cast<int>(share)), false));
        });
        // Starting the stream again makes these draws independent of how many numbers the first
        // loop used.
        random = RandomOfFrame(Time());
        ForEach<Armed>(
            [&](const FilterRandomTarget& filter, const CasterComponent& caster, Buffer<TargetableElement>& targets) {
                RemoveCaster(targets, caster.Value);
                Draw(targets, Limit(targets, filter.Amount, filter.Strict));
            });
    }

private:
    // Shuffles the whole list from its end, then cuts it. The amount must not exceed the size, or
    // resize would add elements; Limit sees to that.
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
                // Targets without the stat drop out and don't count in Limit. Negated values put
                // the highest first in an ascending sort: 30 and 50 become -30 and -50, so 50
                // leads.
                if (const StatDataElement* stat = FindStat(world, target.Value, filter.SourceStat))
                    ranked.push_back({filter.IsHighest ? -stat->CurrentValue() : stat->CurrentValue(), target});
            }
            // Stable, so that targets with equal values keep their order in the list.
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
        // Finders without AttachAimingComponent may still choose unaimable targets.
        ForEach<Armed, With<AttachAimingComponent>>([&](Buffer<TargetableElement>& targets) {
            KeepTargets(targets, [&](Entity target) { return !world.IsOn<UnaimableTag>(target); });
        });
    }
};

// Tags are not counted: the first effect to end removes them. New ones are added last, so that they stay.
struct MarkUnaimableSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        ForEach<Without<MarkUnaimable>>([&](Entity effect, const WaitMarkUnaimableCleanup& marked) {
            commands.Switch<UnaimableTag>(marked.AffectedTargetEntity, false);
            commands.Remove<WaitMarkUnaimableCleanup>(effect);
        });
        // The record also keeps an effect from tagging its target again at each update.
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
