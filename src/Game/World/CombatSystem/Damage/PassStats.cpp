// Copies stats once from caster or target to an entity made by an ability (speed, life time).

#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

namespace {

// Serves one-time requests to copy stats between entities. The two request types share the filter
// and the merge rule of StatPass and differ only in where their system finds the source, the
// caster or the affected target. PassStats leaves a request in place until the source has stats,
// then copies and removes it.
enum class PassStatFilterMode { All, IncludeOnly, Exclude };
REFLECT_ENUM(PassStatFilterMode, All, IncludeOnly, Exclude)
enum class PassStatMergePolicy { OverrideTarget, KeepTargetIfExists };
REFLECT_ENUM(PassStatMergePolicy, OverrideTarget, KeepTargetIfExists)

struct StatPass {
    PassStatFilterMode FilterMode = PassStatFilterMode::All;
    PassStatMergePolicy MergePolicy = PassStatMergePolicy::OverrideTarget;
    // Not looked at in the mode All.
    std::vector<Name> StatNames;
    REFLECT(StatPass, FilterMode, MergePolicy, StatNames)

    bool ShouldPassStat(Name name) const {
        // Compares "is listed" with "should be listed". With the list {Speed}, IncludeOnly passes
        // Speed (true == true), and Exclude passes the others (false == false).
        return FilterMode == PassStatFilterMode::All || (std::ranges::find(StatNames, name) != StatNames.end()) ==
                                                            (FilterMode == PassStatFilterMode::IncludeOnly);
    }
    void CopyStats(const StatHashMap& source, StatHashMap& target) const {
        const bool keeps = MergePolicy == PassStatMergePolicy::KeepTargetIfExists;
        // Assigns the whole map, so stats that only the target had disappear. The loop below
        // leaves those in place.
        if (FilterMode == PassStatFilterMode::All && !keeps) {
            target = source;
            return;
        }
        for (const auto& [name, stat] : source.Value) {
            // With KeepTargetIfExists, a stat that the target already has keeps its value, and
            // only missing ones are added.
            if (ShouldPassStat(name) && !(keeps && target.Find(name))) target.Value.Set(name, stat);
        }
    }
};
// A type of its own, so that an entity can carry both requests and each system finds only its own.
struct PassStatFromCaster : StatPass {
    REFLECT_DERIVED(PassStatFromCaster, StatPass)
};
struct PassStatFromAffectedTarget : StatPass {
    REFLECT_DERIVED(PassStatFromAffectedTarget, StatPass)
};

// Waits until the source has stats.
template<class Request> void PassStats(World& world, Entity who, const Request& request, Entity source) {
    const StatHashMap* stats = world.Find<StatHashMap>(source);
    // The request stays on the entity and is tried again in the next update.
    if (!stats) return;
    if (!world.Has<StatHashMap>(who)) world.Add(who, StatHashMap());
    // An entity that is its own source has nothing to copy, but its request still counts as
    // served.
    if (who != source) request.CopyStats(*stats, world.Edit<StatHashMap>(who));
    // Has to be last, because request refers to the component that is removed here.
    world.Remove<Request>(who);
}

} // namespace

struct PassStatFromCasterSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([&](Entity who, const PassStatFromCaster& request, const CasterComponent& caster) {
            PassStats(world, who, request, caster.Value);
        });
    }
};

struct PassStatFromAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([&](Entity who, const PassStatFromAffectedTarget& request, const AffectedTargetComponent& target) {
            PassStats(world, who, request, target.Value);
        });
    }
};

void RegisterPassStats(SystemList& systems) {
    systems.Add<PassStatFromAffectedTargetSystem, PassStatFromCasterSystem>();
    CombatWords()
        .Add<ActionWord<PassStatFromAffectedTarget>>("PassStatFromAffectedTarget+_")
        .Add<ActionWord<PassStatFromCaster>>("PassStatFromCaster+_");
}

} // namespace Game
