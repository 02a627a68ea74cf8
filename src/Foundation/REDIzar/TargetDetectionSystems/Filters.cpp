// Target filters: by tag, stat, cast range, team, distance, and damage taken in this frame.

#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"

namespace Foundation {

namespace {
// Narrows the candidates that a find-target step has collected. Converters put filter components
// on the step, and each system here edits the candidate buffer of armed steps in place, so several
// filters on one step combine as "and". Tag and team tests come first and the choice of the
// nearest comes last, since it depends on who is left. FilterDamagedSystem is different: it fills
// the buffer instead of narrowing it.
struct FilterIncludeTagName {
    using Kind = BufferElement;
    Name Value;
};
// Targets with one of these tags are dropped; a target without a TagComponent stays.
struct FilterExcludeTagName {
    using Kind = BufferElement;
    Name Value;
};
// A target must have all of these stats, whatever their values.
struct FilterIncludeStatName {
    using Kind = BufferElement;
    Name Value;
};
// Makes the caster's own kill counter stat one of the required names.
struct FilterKillCounter {};
struct FilterDamagedTag {};
struct FilterTeam {
    // The default matches no case in FilterTeamSystem, so an unset filter drops every target.
    TargetType Value = TargetType::None;
    REFLECT(FilterTeam, Value)
};
// Compares one stat with a limit. The limit itself passes in both directions: Above keeps values
// from it upwards, otherwise values up to it are kept.
struct FilterStatValue {
    Name StatName;
    float Value = 0;
    bool Percent = false, Above = false;
    REFLECT(FilterStatValue, StatName, Value, Percent, Above)
};
struct FilterNearest {
    // Negative amounts count as 0 and leave no targets.
    int Amount = 1;
    bool Strict = false; // true: only when there are more than that
    REFLECT(FilterNearest, Amount, Strict)
};
using Armed = With<FindTargetTagComponent>;
} // namespace

struct FilterIncludeTagNameSystem final : System {
    // The order among the filters marked First doesn't matter, because each judges a target on its
    // own, without regard to the others in the buffer.
    static constexpr auto Order = In<FilterTargetGroup>.First();
    void OnUpdate() override {
        ForEach<Armed>([&](const Buffer<FilterIncludeTagName>& names, Buffer<TargetableElement>& targets) {
            KeepTargets(targets, [&](Entity target) {
                const TagComponent* tag = world.Find<TagComponent>(target);
                // An empty list of names matches nothing, so it removes every target. In the
                // excluding filter below, an empty list removes none.
                return tag &&
                       std::any_of(names.begin(), names.end(), [&](auto& name) { return name.Value == tag->Value; });
            });
        });
    }
};

struct FilterExcludeTagNameSystem final : System {
    static constexpr auto Order = In<FilterTargetGroup>.First();
    void OnUpdate() override {
        ForEach<Armed>([&](const Buffer<FilterExcludeTagName>& names, Buffer<TargetableElement>& targets) {
            KeepTargets(targets, [&](Entity target) {
                const TagComponent* tag = world.Find<TagComponent>(target);
                return !tag ||
                       std::none_of(names.begin(), names.end(), [&](auto& name) { return name.Value == tag->Value; });
            });
        });
    }
};

struct FilterTeamSystem final : System {
    static constexpr auto Order = In<FilterTargetGroup>.First();
    void OnUpdate() override {
        ForEach<Armed>(
            [&](const FilterTeam& filter, const CasterComponent& caster, Buffer<TargetableElement>& targets) {
                const TeamOwnerId* own = world.Find<TeamOwnerId>(caster.Value);
                KeepTargets(targets, [&](Entity target) {
                    const TeamOwnerId* team = world.Find<TeamOwnerId>(target);
                    // Without a team on both sides nothing is kept. This holds for
                    // TargetType::Caster too, although that case doesn't compare teams.
                    if (!team || !own) return false;
                    switch (filter.Value) {
                    case TargetType::Opponent: return team->Value != own->Value;
                    case TargetType::Ally: return team->Value == own->Value;
                    case TargetType::Caster: return target == caster.Value;
                    default: return false;
                    }
                });
            });
    }
};

struct FilterIncludeStatNameSystem final : System {
    static constexpr auto Order = In<FilterTargetGroup>;
    void OnUpdate() override {
        // A caster that counts kills only finds targets with the counter.
        ForEach<With<FilterKillCounter>>([&](const CasterComponent& caster, Buffer<FilterIncludeStatName>& names) {
            const auto* counter = world.Find<UpdateKillCountStatNameComponent>(caster.Value);
            // The name is added only if it is not yet in the list, since this pass runs in every
            // update and the buffer persists. It comes before the filtering pass, so the name
            // already counts in the same update.
            if (counter &&
                std::none_of(names.begin(), names.end(), [&](auto& name) { return name.Value == counter->Value; }))
                names.push_back({counter->Value});
        });
        ForEach<Armed>([&](const Buffer<FilterIncludeStatName>& names, Buffer<TargetableElement>& targets) {
            KeepTargets(targets, [&](Entity target) {
                const StatHashMap* stats = world.Find<StatHashMap>(target);
                // With an empty list, every target that has stats at all passes. This is the case
                // for a kill counter filter whose caster has no counter.
                return stats &&
                       std::all_of(names.begin(), names.end(), [&](auto& name) { return stats->Find(name.Value); });
            });
        });
    }
};

struct FilterStatValueSystem final : System {
    static constexpr auto Order = In<FilterTargetGroup>;
    void OnUpdate() override {
        ForEach<Armed>([&](const FilterStatValue& filter, Buffer<TargetableElement>& targets) {
            KeepTargets(targets, [&](Entity target) {
                const StatHashMap* stats = world.Find<StatHashMap>(target);
                const StatDataElement* stat = stats ? stats->Find(filter.StatName) : nullptr;
                if (!stat) return false;
                // Percent means the share of the stat's own BaseValue, not of another stat such as
                // MaxHealth. A base of 100 with a running bonus of 50 gives 1.5.
                float value = filter.Percent ? stat->CurrentValue() / stat->BaseValue : stat->CurrentValue();
                return filter.Above ? value >= filter.Value : value <= filter.Value;
            });
        });
    }
};

// Finds targets that are inside the cast range, or that have left it. Tracking is kept per
// activated state, in a buffer on the target, so two abilities don't disturb each other. The two
// tests exclude each other: a step with both filters ends up with no targets.
struct FilterCastRangeSystem final : System {
    static constexpr auto Order = In<FilterTargetGroup>;
    void OnUpdate() override {
        ForEach<Armed>([&](const FilterInsideCastRange& filter, const CasterComponent& caster,
                           const ActivatedStateEntityOwner& owner, Buffer<TargetableElement>& targets) {
            Filter(targets, caster.Value, owner.Value, [&](Entity target, bool isInside) {
                // With Track, targets already tracked for this state are dropped, so only
                // newcomers remain. The caster is at distance 0 and would otherwise always be
                // inside.
                return isInside && target != caster.Value && !(filter.Track && IsTracked(target, owner.Value));
            });
        });
        ForEach<Armed, With<FilterOutsideCastRange>>([&](const CasterComponent& caster,
                                                         const ActivatedStateEntityOwner& owner,
                                                         Buffer<TargetableElement>& targets) {
            // Being outside is not enough: only targets tracked for this state count, which means
            // those that have left the range.
            Filter(targets, caster.Value, owner.Value,
                   [&](Entity target, bool isInside) { return !isInside && IsTracked(target, owner.Value); });
        });
    }

    // Calls the test with the target and whether it is in range. If the range or either position
    // is missing, the target is dropped without asking the test, so a target without a transform
    // is not taken for one that has left.
    template<class Test> void Filter(Buffer<TargetableElement>& targets, Entity caster, Entity state, Test&& test) {
        const CastRangeComponent* range = world.Find<CastRangeComponent>(state);
        const WorldTransform* center = world.Find<WorldTransform>(caster);
        KeepTargets(targets, [&](Entity target) {
            const WorldTransform* place = world.Find<WorldTransform>(target);
            // Squares are compared, so no root is needed: offsets of 3 and 4 give 25, which is
            // still inside if the squared range is 25.
            return range && center && place &&
                   test(target, DistanceSquared(place->Position(), center->Position()) <= range->MaxValueSqr());
        });
    }
    // A target without the buffer is not tracked by any state.
    bool IsTracked(Entity target, Entity state) {
        const Buffer<TrackTargetInCastRange>* tracks = world.Find<TrackTargetInCastRange>(target);
        return tracks && tracks->Contains({state});
    }
};

struct FilterNearestSystem final : System {
    // Has to see only the survivors of the other filters. Earlier, it could spend its few places
    // on targets that are removed afterwards.
    static constexpr auto Order = In<FilterTargetGroup>.Last();
    void OnUpdate() override {
        ForEach<Armed>(
            [&](const FilterNearest& filter, const CasterComponent& caster, Buffer<TargetableElement>& targets) {
                // Removed before counting, as the caster would be its own nearest target.
                KeepTargets(targets, [&](Entity target) { return target != caster.Value; });
                const size_t amount = std::max(filter.Amount, 0);
                // With Amount 3, three candidates clear the list and four leave the nearest three.
                // Candidates without a transform still count here, but are left out below.
                if (filter.Strict && targets.size() <= amount) targets.clear();
                const WorldTransform* center = world.Find<WorldTransform>(caster.Value);
                // Without a position of the caster there are no distances, so nothing is kept.
                if (!center) return targets.clear();
                nearest.clear();
                for (TargetableElement target : targets) {
                    const WorldTransform* place = world.Find<WorldTransform>(target.Value);
                    if (place)
                        nearest.push_back(
                            {DistanceSquared(place->Position(), center->Position()), nearest.size(), target.Value});
                }
                // Fewer candidates than asked for are all kept; the limit also keeps the middle
                // iterator of the sort within the vector.
                const size_t kept = std::min(amount, nearest.size());
                // Tuples compare by distance, then by index. The index is unique, so entities
                // themselves are never compared. Only the first places are sorted, and the buffer
                // is refilled from nearest to farthest.
                std::partial_sort(nearest.begin(), nearest.begin() + kept, nearest.end());
                targets.clear();
                for (size_t i = 0; i < kept; ++i) targets.push_back({std::get<Entity>(nearest[i])});
            });
    }
    // Working memory, cleared for each step, so its capacity is reused.
    std::vector<std::tuple<float, size_t, Entity>> nearest; // at equal distance, the earlier candidate comes first
};

// Source filter: the candidates are the units that are being damaged. Collected after the damage steps, for the next
// frame.
struct FilterDamagedSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;
    void OnUpdate() override {
        damaged.clear();
        // A unit hit by several damage effects is listed once for each of them.
        ForEach<With<DealDamageTag>>([&](const AffectedTargetComponent& target) { damaged.push_back({target.Value}); });
        // If nobody is being damaged, the buffers keep what they hold; they are not emptied.
        if (damaged.empty()) return;
        // Replaces the earlier candidates of the step instead of adding to them.
        ForEach<Armed, With<FilterDamagedTag>>(
            [&](Buffer<TargetableElement>& targets) { targets.assign(damaged.begin(), damaged.end()); });
    }
    std::vector<TargetableElement> damaged;
};

// ---- Converters

namespace {
// Serves both tag filters: Element selects the buffer that the names go into, and with it the
// system that reads them.
template<class Element> struct Names : IFilterTargetConverter {
    std::optional<std::vector<Name>> TagNames; // may be empty, but the key is required
    // Rejects data without the key. Convert dereferences TagNames unchecked and relies on this.
    void OnRead() {
        if (!TagNames) throw Error("a filter by tags has no TagNames");
    }
    void Convert(CommandBuffer& commands, Entity entity) const override {
        auto& names = commands.SetBuffer<Element>(entity);
        for (Name name : *TagNames) names.push_back({name});
    }
    REFLECT(Names, TagNames)
};
struct RequiredStats : IFilterTargetConverter {
    std::optional<std::vector<Name>> StatNames;
    void OnRead() {
        // As with tags, an empty list is accepted but a missing key is not, because Convert
        // dereferences it.
        if (!StatNames) throw Error("a filter by stats has no StatNames");
    }
    void Convert(CommandBuffer& commands, Entity entity) const override {
        auto& names = commands.SetBuffer<FilterIncludeStatName>(entity);
        for (Name name : *StatNames) names.push_back({name});
    }
    REFLECT(RequiredStats, StatNames)
};
struct KillCounter : IFilterTargetConverter {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, FilterKillCounter{});
        // The buffer must exist, or FilterIncludeStatNameSystem would skip the step. It is ensured
        // rather than set because RequiredStats uses the same buffer for its own names.
        commands.EnsureBuffer<FilterIncludeStatName>(entity);
    }
    REFLECT(KillCounter)
};
struct Damaged : IFilterTargetConverter {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // The first tag is what FilterDamagedSystem looks for when it hands over the damaged
        // units.
        commands.Add(entity, FilterDamagedTag{}, OverrideFindAllTargetTag{});
    }
    REFLECT(Damaged)
};
struct FindAllTargetAuthoring : BaseFindTargetAuthoring {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // The base conversion must be called explicitly, as this override replaces it.
        BaseFindTargetAuthoring::Convert(commands, entity);
        commands.Add(entity, FindAllTargetTag{});
    }
    REFLECT_DERIVED(FindAllTargetAuthoring, BaseFindTargetAuthoring)
};
} // namespace

void RegisterFindTargets(SystemList& systems);
void RegisterOnHit(SystemList& systems);
void RegisterAiming(SystemList& systems);

// Entry point for target detection: it also registers the systems of finding, hitting and aiming,
// so callers need only this function.
void RegisterTargetDetection(SystemList& systems) {
    RegisterFindTargets(systems);
    RegisterOnHit(systems);
    RegisterAiming(systems);
    systems.Add<FilterIncludeTagNameSystem, FilterExcludeTagNameSystem, FilterTeamSystem, FilterIncludeStatNameSystem,
                FilterStatValueSystem, FilterCastRangeSystem, FilterNearestSystem, FilterDamagedSystem>();
    // Maps names to converters. The names are plain strings, independent of the C++ types:
    // "FilterDamagedTag+Option" leads to Damaged, for example, so renaming a struct here must not
    // change its string.
    ConverterNames("REDIzar.Systems.TargetDetectionSystems.Components", "REDIzar")
        .Add<FindAllTargetAuthoring>("FindAllTargetAuthoring")
        .Add<Names<FilterIncludeTagName>>("FilterIncludeTagName+Option")
        .Add<Names<FilterExcludeTagName>>("FilterExcludeTagName+Option")
        .Add<RequiredStats>("FilterIncludeStatName+Option")
        .Add<KillCounter>("FilterKillCounter+Option")
        .Add<Damaged>("FilterDamagedTag+Option")
        .Add<Sets<FilterInsideCastRange, IFilterTargetConverter>>("FilterInsideCastRange+Option")
        .Add<Adds<FilterOutsideCastRange, IFilterTargetConverter>>("FilterOutsideCastRange+Option")
        .Add<Sets<FilterTeam, IFilterTargetConverter>>("FilterTeam")
        .Add<Sets<FilterStatValue, IFilterTargetConverter>>("FilterStatValue+Option")
        .Add<Sets<FilterNearest, IFilterTargetConverter>>("FilterNearest+Option");
}

} // namespace Foundation
