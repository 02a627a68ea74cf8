/*
 * Turns one level of an ability record into a prefab entity with children.
 * AbilityEntityPrefabFactory records the fixed components, then parses the cells for conditions,
 * timeline and effects; the timeline and effect factories create their parts through
 * AbilityActionEntityPrefabFactory, where converters add the components. They all write to one
 * command buffer, which is played as the last step. Separately, AddAllAffectedTarget selects
 * targets by comparing teams.
 */
#include "Foundation/REDIzar/AbilityMainFlow/AbilityTemplates.h"

#include "Foundation/EntityCore/Hierarchy.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"

namespace Foundation {

// With 0 conditions the completed tag starts on and no counters are added. With 2 it starts off,
// and the entity gets a required amount of 2 and an empty set for the conditions met so far.
void SetupTriggerCondition(CommandBuffer& commands, Entity entity, int conditions) {
    commands.AddSwitched(entity, CompletedAllTriggerConditionTag{}, conditions < 1);
    if (conditions < 1) return;
    commands.Add(entity, TriggerConditionAmount{conditions}, CompletedTriggerHashSet{},
                 InTriggerConditionResolveProcessTag{});
}

// ---- Triggers and effects

void AbilityActionEntityPrefabFactory::InitComponents(CommandBuffer& commands, Entity entity,
                                                      const ConverterList& converters) {
    for (const auto& converter : converters) converter->Convert(commands, entity);
}

// The result keeps the order of the data. Timelines depend on it:
// SetupAbilityTimelineTriggerOrderSystem numbers the triggers by position, and
// TriggerByAnotherTrigger refers to those numbers.
std::vector<Entity> AbilityActionEntityPrefabFactory::CreateAll(CommandBuffer& commands,
                                                                const std::vector<EntityData>& entities,
                                                                bool isTimeline) {
    std::vector<Entity> made;
    for (const EntityData& data : entities) {
        Entity entity = made.emplace_back(CreateEntity(commands, data.components));
        if (!isTimeline) continue;
        // Only converters that report themselves as trigger conditions count: a trigger with one
        // condition and two other components needs 1.
        auto conditions = std::count_if(data.components.begin(), data.components.end(),
                                        [](auto& c) { return c->IsTriggerCondition(); });
        SetupTriggerCondition(commands, entity, static_cast<int>(conditions));
    }
    return made;
}

void AbilityTimelineEntityPrefabFactory::InitComponents(CommandBuffer& commands, Entity entity,
                                                        const std::string& cell) {
    commands.Add(entity, EntityName{"TimelineEntityPrefab"});
    auto triggers =
        AbilityActionEntityPrefabFactory().CreateAll(commands, EntityConverter::ConvertJsonToEntitiesData(cell), true);
    AddChildren(commands, entity, triggers);
}

void AbilityEffectEntityPrefabFactory::InitComponents(CommandBuffer& commands, Entity entity,
                                                      const AbilityEffect& effect) {
    commands.Add(
        entity, EntityName{effect.EffectId + "Prefab"}, AbilityEffectId{0, effect.EffectId},
        AbilityProbability{effect.EffectProbability, effect.IsEffectProbabilityBaseOnCasterStat, effect.StatName});
    auto& targets = commands.SetBuffer<AffectedTargetTypeElement>(entity);
    for (TargetType target : effect.AffectedTarget) targets.push_back({target});
    auto parts = AbilityActionEntityPrefabFactory().CreateAll(
        commands, EntityConverter::ConvertJsonToEntitiesData(effect.EffectData));
    AddChildren(commands, entity, parts);
}

// ---- Abilities

namespace {

// Parses one JSON cell. Errors name the cell.
template<class F> void WithCell(const AbilityFactoryModel& model, std::string_view column, F&& read) {
    // The error leaves InitComponents before Play is reached. Only exceptions derived from
    // std::exception get the ability, level and column added to their message.
    try {
        read();
    } catch (const std::exception& error) {
        throw Error("Ability {0}, level {1}, {2}: {3}", model.Ability.Id, model.Level.LevelIndex, column, error.what());
    }
}

// The result keeps 0 <= min <= max. A negative maximum becomes 0, and a minimum above the maximum
// is lowered to it: (3, 8) stays, (-2, 8) becomes (0, 8), (9, 8) becomes (8, 8), and (1, -1)
// becomes (0, 0).
CastRangeComponent CastRange(const AbilityLevelRecord& level) {
    float max = level.MaxCastRange >= 0 ? level.MaxCastRange : 0;
    float min = level.MinCastRange <= max ? std::max(level.MinCastRange, 0.0f) : max;
    return {min, max};
}

void AddActivateConditions(CommandBuffer& commands, Entity ability, std::string_view cell) {
    ConverterList converters = EntityConverter::ConvertJsonToComponentsData(cell);
    // Without conditions the ability gets neither AutoActiveTag nor counters, so
    // AutoRequestActiveAbilitySystem passes it over.
    if (converters.empty()) return;
    commands.Add(ability, AutoActiveTag{});
    int conditions = 0;
    for (const auto& converter : converters) {
        converter->Convert(commands, ability);
        // `RecycleTriggerEntityTag` is not a condition, so it doesn't count.
        if (!dynamic_cast<const Adds<RecycleTriggerEntityTag, ITimelineActionComponentConverter>*>(converter.get()))
            ++conditions;
    }
    // Two conditions plus RecycleTriggerEntityTag give 2. A cell with that tag alone gives 0, so
    // the ability counts as completed from the start.
    SetupTriggerCondition(commands, ability, conditions);
}

} // namespace

void AbilityEntityPrefabFactory::InitComponents(World& world, Entity ability, const AbilityFactoryModel& model) {
    const AbilityLevelRecord& level = model.Level;
    CommandBuffer commands(world); // destroyed unplayed when a cell is invalid, so no partial ability is built

    commands.Add(ability, EntityName{Format("{0}_Lv{1}", model.Ability.Id, level.LevelIndex)},
                 AbilityId{model.Ability.Id}, AbilityLevel{level.LevelIndex}, Duration{}, CastRange(level),
                 Cooldown{level.Cooldown});
    // The activation tags are added switched off; systems such as ActivateAbilitySystem later
    // switch them instead of adding them.
    commands.AddSwitched(ability, RequestActivate{}, false);
    commands.AddSwitched(ability, GrantedActivation{}, false);
    commands.AddSwitched(ability, ActivatedTag{}, false);
    commands.AddSwitched(ability, AbilityActivatedOnceTag{}, false);
    commands.AddSwitched(ability, RequestCancel{}, false);
    if (model.IsMaxLevel) commands.Add(ability, MaxLevelTag{});
    // Every type other than Active is treated as passive.
    if (model.Ability.Type == AbilityType::Active) {
        commands.Add(ability, ActiveAbilityTag{});
    } else {
        commands.Add(ability, PassiveAbilityTag{});
    }
    if (level.IsIgnoreCleanAndBlock) commands.Add(ability, IgnoreCancelAndBlockAbilityTag{});
    auto& costs = commands.SetBuffer<AbilityCost>(ability);
    for (const auto& [stat, amount] : level.Cost) costs.push_back({stat, amount});

    WithCell(model, "AbilityActivateCondition",
             [&] { AddActivateConditions(commands, ability, level.AbilityActivateCondition); });
    WithCell(model, "AbilityTimeline", [&] {
        Entity timeline = AbilityTimelineEntityPrefabFactory().CreateEntity(commands, level.AbilityTimeline);
        commands.Add(timeline, Parent{ability});
        // SetupAbilityTimelineTriggerOrderSystem starts from this component and reads the triggers
        // from the timeline's children.
        commands.Add(ability, AbilityTimelinePrefabComponent{timeline});
    });
    auto& effects = commands.SetBuffer<AbilityEffectElement>(ability);
    for (const AbilityEffect& effect : level.AbilityEffectPool) {
        // The effect id is part of the column name, so that one bad effect among several can be
        // found.
        WithCell(model, Format("EffectData of {0}", effect.EffectId), [&] {
            Entity prefab = AbilityEffectEntityPrefabFactory().CreateEntity(commands, effect);
            commands.Add(prefab, Parent{ability});
            effects.push_back({prefab});
        });
    }
    // The ability is the first member of its own group, and activations are appended behind it.
    // That is why cleanup starts at index 1, and why a group of size 1 means that no activation is
    // left.
    commands.SetBuffer<LinkedEntity>(ability).push_back({ability});
    commands.Play();
}

// ---- Target types

void AddAllAffectedTarget(std::vector<Entity>& affected, const World& world, Entity caster,
                          const Buffer<TargetableElement>& candidates, TargetType type) {
    auto add = [&](Entity entity) {
        if (std::find(affected.begin(), affected.end(), entity) == affected.end()) affected.push_back(entity);
    };
    if (type == TargetType::Caster) add(caster);
    // Types other than Caster, Opponent and Ally add nothing.
    if (type != TargetType::Opponent && type != TargetType::Ally) return;
    const TeamOwnerId* own = world.Find<TeamOwnerId>(caster);
    for (TargetableElement candidate : candidates) {
        const TeamOwnerId* team = world.Find<TeamOwnerId>(candidate.Value);
        // When either side has no team, the candidate fits neither type. The caster is skipped as
        // well, so Ally means the other members of its team.
        if (!team || !own || candidate.Value == caster) continue;
        // For a caster in team 1 and a candidate in team 2, the teams differ: with Opponent this
        // compares false to false and adds the candidate, with Ally false to true and leaves it
        // out.
        if ((team->Value == own->Value) == (type == TargetType::Ally)) add(candidate.Value);
    }
}

} // namespace Foundation
