#pragma once
// The designers' vocabulary. A cell of the table "Ability" is a JSON list of converters; each names its class in
// "$type" and adds one component, or a few, to the entity that is being built.
//
//     // {"$type":"REDIzar.Systems.TimelineSystems.Components.TriggerAfterSecond+_, REDIzar","Second":0.3}
//     struct TriggerAfterSecond {
//         float Second = 0;
//         double EndTime = 0;
//         REFLECT(TriggerAfterSecond, Second) // what a cell may set
//     };
//     ConverterNames("REDIzar.Systems.TimelineSystems.Components", "REDIzar")
//         .Add<Sets<TriggerAfterSecond, ITriggerConditionActionConverter>>("TriggerAfterSecond+_")
//         .Add<Adds<RecycleTriggerEntityTag, ITimelineActionComponentConverter>>("RecycleTriggerEntityTag+_");
//
// Only where a cell says something else than what the component holds, a converter is written out:
//
//     struct LifeTimeConverter : IAbilityActionComponentConverter {
//         float Value = 0;
//         void Convert(CommandBuffer& commands, Entity entity) const override {
//             commands.Add(entity, EndTimeComponent{Value});
//         }
//         REFLECT(LifeTimeConverter, Value)
//     };

#include "Engine/Base/Name.h"
#include "Engine/Entities/World.h"

namespace Foundation {

struct IComponentConverter {
    virtual ~IComponentConverter() = default;
    // Records what makes up the component. The entity is a template whose other components may not be there yet.
    virtual void Convert(CommandBuffer& commands, Entity entity) const = 0;
    virtual bool IsTriggerCondition() const { return false; }
};
// Where a converter is meant to stand, for those who read the code. Every cell accepts them all; only lists declared with
// one of these take no others.
struct IAbilityActivateConditionConverter : IComponentConverter {}; // conditions of an ability
struct IAbilityActionComponentConverter : IComponentConverter {};   // entities of an effect
struct ITimelineActionComponentConverter : IComponentConverter {};  // triggers of a timeline
struct IStatModifierComponentConverter : IComponentConverter {};    // modifiers of a stat
struct IFilterTargetConverter : IComponentConverter {};             // options of a find-target step
// A condition that a trigger waits for before it completes.
struct ITriggerConditionActionConverter : ITimelineActionComponentConverter {
    bool IsTriggerCondition() const final { return true; }
};

// Adds a tag, or a component as it is when new.
template<class Component, class Place> struct Adds : Place {
    void Convert(CommandBuffer& commands, Entity entity) const override { commands.Add(entity, Component{}); }
    REFLECT(Adds)
};
// Adds a component as the cell fills it: its field list says which members there are, its defaults are theirs.
template<class Component, class Place> struct Sets : Place, Component {
    void Convert(CommandBuffer& commands, Entity entity) const override { commands.Add(entity, Component(*this)); }
    REFLECT_DERIVED(Sets, Component)
};

using ConverterList = std::vector<std::shared_ptr<IComponentConverter>>;

// One entity of a cell: {"components":[…]}. A list may be kept to converters of one kind.
template<class Converter> struct EntityDataOf {
    std::vector<std::shared_ptr<Converter>> components;
    REFLECT(EntityDataOf, components)
};
using EntityData = EntityDataOf<IComponentConverter>;

namespace EntityConverter {
// An empty cell is an empty list. What cannot be read throws an Error that names the place in the cell.
ConverterList ConvertJsonToComponentsData(std::string_view cell);
std::vector<EntityData> ConvertJsonToEntitiesData(std::string_view cell);
} // namespace EntityConverter

// Registers the converters of one namespace and module under their names in data.
class ConverterNames {
public:
    ConverterNames(std::string_view space, std::string_view module) : space(space), module(module) {}

    template<class Converter> const ConverterNames& Add(std::string_view name) const {
        std::string full = Format("{0}.{1}, {2}", space, name, module);
        Implementations<IComponentConverter>().Add<Converter>(full);
        if constexpr (std::is_base_of_v<IFilterTargetConverter, Converter>)
            Implementations<IFilterTargetConverter>().Add<Converter>(full);
        if constexpr (std::is_base_of_v<IStatModifierComponentConverter, Converter>) {
            Implementations<IStatModifierComponentConverter>().Add<Converter>(full);
        }
        return *this;
    }

private:
    std::string space, module;
};

} // namespace Foundation
