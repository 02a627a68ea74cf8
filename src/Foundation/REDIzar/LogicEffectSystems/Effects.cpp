// Converters of the effects, and registration of their systems.

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"

namespace Foundation {

namespace {
// For components without values in the JSON: the presence of the cell is all that counts.
template<class Component> using Mark = Adds<Component, IAbilityActionComponentConverter>;

// Sets only the length. NextEndTimeValue stays 0, which means "not set yet", so the time counts
// from the first frame in which the timer runs and not from the conversion.
struct LifeTimeConverter : IAbilityActionComponentConverter {
    float Value = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, EndTimeComponent{Value});
    }
    REFLECT(LifeTimeConverter, Value)
};
// The JSON holds a TeamType, the component its number: None is 0, Character 1, Monster 2.
// Reordering the enum would change the stored team ids.
struct TeamConverter : IAbilityActionComponentConverter {
    TeamType Value = TeamType::None;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, TeamOwnerId{static_cast<int>(Value)});
    }
    REFLECT(TeamConverter, Value)
};
// Needed because the JSON key is "Tag" while the component's field is Value.
struct TagConverter : IAbilityActionComponentConverter {
    Name Tag;
    void Convert(CommandBuffer& commands, Entity entity) const override { commands.Add(entity, TagComponent{Tag}); }
    REFLECT(TagConverter, Tag)
};
// The key is spelled with a small p, unlike the component's field PushBackForce, and must stay so
// to match the data.
struct MoveBackConverter : IAbilityActionComponentConverter {
    float pushBackForce = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, MoveBackComponent{pushBackForce});
    }
    REFLECT(MoveBackConverter, pushBackForce)
};
// Turns the list into a buffer on the effect, one element per entry and in the same order.
// Duplicates are not merged, and an empty list still sets a buffer. An entry with "Level":2 gives
// an element with level 2; without the key the level is 0.
struct AddAbilities : IAbilityActionComponentConverter {
    struct AbilityInfo {
        Name AbilityId;
        int Level = 0;
        REFLECT(AbilityInfo, AbilityId, Level)
    };
    std::vector<AbilityInfo> AbilityInfos;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        auto& abilities = commands.SetBuffer<AddAbilityToAffectedTargetElement>(entity);
        for (const AbilityInfo& info : AbilityInfos) abilities.push_back({info.AbilityId, info.Level});
    }
    REFLECT(AddAbilities, AbilityInfos)
};
// Counterpart of AddAbilities. Abilities are named by id alone, so no level can be given.
struct RemoveAbilities : IAbilityActionComponentConverter {
    std::vector<Name> AbilityIds;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        auto& abilities = commands.SetBuffer<RemoveAbilityFromAffectedTargetElement>(entity);
        for (Name id : AbilityIds) abilities.push_back({id});
    }
    REFLECT(RemoveAbilities, AbilityIds)
};
} // namespace

// These functions are defined in the modules of their systems, RegisterMarks for example in
// Marks.cpp. A changed signature must be changed here too.
void RegisterTimers(SystemList& systems);
void RegisterMarks(SystemList& systems);
void RegisterTargetAbilities(SystemList& systems);
void RegisterMotion(SystemList& systems);

void RegisterLogicEffects(SystemList& systems) {
    RegisterTimers(systems);
    RegisterMarks(systems);
    RegisterTargetAbilities(systems);
    RegisterMotion(systems);
    // SourceTypeComponent has the role of a stat modifier, unlike the others here.
    // ConverterNames::Add therefore registers it a second time for lists that accept only
    // modifiers. The suffixes differ between names ("+_", "+Tag", "Authoring" or none) and are
    // part of the key, so they cannot be unified without changing the data.
    ConverterNames("REDIzar.Systems.LogicEffectSystems.Components", "REDIzar")
        .Add<LifeTimeConverter>("LifeTime+_")
        .Add<Sets<SourceTypeComponent, IStatModifierComponentConverter>>("SourceTypeComponent+_")
        .Add<TeamConverter>("TeamOwnerId+_")
        .Add<TagConverter>("TagComponent+_")
        .Add<Mark<IgnoreKnockBackTag>>("IgnoreKnockBackTagAuthoring")
        .Add<Mark<MarkUntargetable>>("MarkUntargetableTagAuthoring")
        .Add<Mark<UntargetableTag>>("UntargetableTagAuthoring")
        .Add<Mark<AttachDeathTagComponent>>("AttachDeathTagComponent+_")
        .Add<Mark<DestroyTargetTag>>("DestroyTargetTag+Tag")
        .Add<Mark<CancelAndBlockAbilityComponent>>("CancelAndBlockAbilityComponent+_")
        .Add<Mark<RestoreOnBlockEndTag>>("RestoreOnBlockEndTag+_")
        .Add<Mark<IgnoreCancelAndBlockAbilityTag>>("IgnoreCancelAndBlockAbilityTag+_")
        .Add<MoveBackConverter>("MoveBackComponentAuthoring")
        .Add<AddAbilities>("AddAbilities")
        .Add<RemoveAbilities>("RemoveAbilities")
        .Add<Sets<TriggerAbilityComponent, IAbilityActionComponentConverter>>("TriggerAbilityComponent")
        .Add<Sets<RemoveEffectOnAffectedTarget, IAbilityActionComponentConverter>>("RemoveEffectOnAffectedTarget+_");
}

} // namespace Foundation
