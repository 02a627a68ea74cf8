// Target finders: agents in range, the hero, the totem.

#include "Engine/Navigation/AgentIndex.h"
#include "Game/World/CombatSystem/Activation/Systems.h"
#include "Game/World/POIModule/Components.h"

namespace Game {

namespace {

// Keeps agents within a stat of the caster, or within the ability's cast range.
struct FindAllAgentInsideCasterAttackRange {};
struct FindAllAgentInsideCasterRange {};
struct FindAllAgentInsideCastRange {};
struct FindAllEnemyTag {}; // has no candidates of its own: its options provide them
struct FindCharacterTag {};
// These options replace the candidates of the step.
struct FilterCharacterTag {};
struct FilterColumnTagComponent {};

// A step's list is emptied and rebuilt each time its range is resolved, so targets from an earlier
// run never linger. The tag variants differ only in where the radius comes from: a stat of the
// caster, the cast range of the activated state, or a number stored on the step.
struct FindAgentsInRangeSystem final : System {
    static constexpr auto Order = In<FindTargetGroup>;

    void OnUpdate() override {
        FindByStat<FindAllAgentInsideCasterAttackRange>(StatName::AttackRange);
        FindByStat<FindAllAgentInsideCasterRange>(StatName::Range);
        ForEach<With<FindTargetTagComponent, FindAllAgentInsideCastRange>>([&](const CasterComponent& caster,
                                                                               const ActivatedStateEntityOwner& state,
                                                                               Buffer<TargetableElement>& targets) {
            // The cast range is read from the state entity, while the centre of the search is
            // still the caster.
            const CastRangeComponent* range = world.Find<CastRangeComponent>(state.Value);
            Find(targets, caster.Value, range ? range->MaxValue : Nowhere);
        });
        ForEach<With<FindTargetTagComponent>>(
            [&](const CasterComponent& caster, const FindAllAgentInsideFixedRange& step,
                Buffer<TargetableElement>& targets) { Find(targets, caster.Value, step.Range); });
    }

private:
    // Stands for a missing range. It has to be negative, because 0 is a valid radius that still
    // accepts an agent exactly at the centre.
    static constexpr float Nowhere = -1;

    template<class Step> void FindByStat(Name stat) {
        ForEach<With<FindTargetTagComponent, Step>>(
            [&](const CasterComponent& caster, Buffer<TargetableElement>& targets) {
                const StatDataElement* range = FindStat(world, caster.Value, stat);
                Find(targets, caster.Value, range ? range->CurrentValue() : Nowhere);
            });
    }

    // Clearing comes first, so a caster without a transform or a range ends up with no targets
    // rather than with the old ones.
    void Find(Buffer<TargetableElement>& targets, Entity caster, float range) {
        targets.clear();
        const WorldTransform* center = world.Find<WorldTransform>(caster);
        // Written as a negated comparison so that NaN is rejected along with negative ranges.
        if (!center || !(range >= 0)) return;
        world.GetSingle<AgentIndex>().Visit(center->Position(), range, AllLayers, [&](const AgentIndex::Entry& agent) {
            // The border belongs to the range: with a range of 5, an agent 3 and 4 units away
            // along two axes gives 25 <= 25 and is kept. The caster is not excluded here.
            if (DistanceSquared(agent.Position, center->Position()) <= range * range &&
                !world.IsOn<UntargetableTag>(agent.Who))
                targets.push_back({agent.Who});
        });
    }
};

// Ignores range and UntargetableTag.
struct FindTheOneSystem final : System {
    // Has to run after the range search, which clears the list: the other way round, the single
    // target set here for an option would be overwritten.
    static constexpr auto Order = In<FindTargetGroup>.After<FindAgentsInRangeSystem>();

    void OnUpdate() override {
        Find<FindCharacterTag, CharacterTag>();
        Find<FilterCharacterTag, CharacterTag>();
        // If a step carries several of these tags, the last call that finds its entity wins, since
        // each one replaces the whole list.
        Find<FilterColumnTagComponent, ColumnTag>();
    }

private:
    template<class Step, class Tag> void Find() {
        ForEach<With<FindTargetTagComponent, Step>>([&](Buffer<TargetableElement>& targets) {
            // When there is no such entity the list is left untouched, so an option then keeps the
            // candidates that the range search found.
            if (const Entity one = world.OnlyOne<With<Tag>>()) targets.assign({{one}});
        });
    }
};

struct FixedRangeWord : BaseFindTargetAuthoring {
    float Range = 0;
    // Extends the base conversion instead of replacing it, and puts the radius on the same entity,
    // where FindAgentsInRangeSystem reads it.
    void Convert(CommandBuffer& commands, Entity entity) const override {
        BaseFindTargetAuthoring::Convert(commands, entity);
        commands.Add(entity, FindAllAgentInsideFixedRange{Range});
    }
    REFLECT_DERIVED(FixedRangeWord, BaseFindTargetAuthoring, Range)
};
// Adds the option's tag to the step entity itself, which is why FindTheOneSystem can treat options
// and ordinary finders alike.
template<class Tag> struct IncludeWord : IFilterTargetConverter {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, Tag{}, OverrideFindAllTargetTag{});
    }
    REFLECT(IncludeWord)
};

} // namespace

void RegisterFinders(SystemList& systems) {
    systems.Add<FindAgentsInRangeSystem, FindTheOneSystem>();
    CombatWords()
        .Add<IncludeWord<FilterCharacterTag>>("FilterCharacterTag+Option")
        .Add<IncludeWord<FilterColumnTagComponent>>("FilterColumnTagComponent+Option")
        .Add<FinderWord<FindAllAgentInsideCastRange>>("FindAllAgentInsideCastRange+_")
        .Add<FinderWord<FindAllAgentInsideCasterAttackRange>>("FindAllAgentInsideCasterAttackRange+_")
        .Add<FinderWord<FindAllAgentInsideCasterRange>>("FindAllAgentInsideCasterRange+_")
        .Add<FixedRangeWord>("FindAllAgentInsideFixedRange+_")
        .Add<FinderWord<FindAllEnemyTag>>("FindAllEnemyTag+_")
        .Add<FinderWord<FindCharacterTag>>("FindCharacterTag+_");
}

} // namespace Game
