#pragma once
// Converters: turn the JSON cells of the table "Ability" into components. Each names its class in "$type" and adds one
// or a few components to the entity that is built:
//
//     // {"$type":"REDIzar.Systems.TimelineSystems.Components.TriggerAfterSecond+_, REDIzar","Second":0.3}
//     struct TriggerAfterSecond {
//         float Second = 0;
//         double EndTime = 0;
//         REFLECT(TriggerAfterSecond, Second) // JSON keys
//     };
//     ConverterNames("REDIzar.Systems.TimelineSystems.Components", "REDIzar")
//         .Add<Sets<TriggerAfterSecond, ITriggerConditionActionConverter>>("TriggerAfterSecond+_")
//         .Add<Adds<RecycleTriggerEntityTag, ITimelineActionComponentConverter>>("RecycleTriggerEntityTag+_");
//
// Write a converter class only if the JSON differs from the component:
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
    // Records the components. The entity is a template, and its other components may not exist yet.
    virtual void Convert(CommandBuffer& commands, Entity entity) const = 0;
    virtual bool IsTriggerCondition() const { return false; }
};
// Role of a converter. Cells accept all roles; only lists declared with one role reject the others.
struct IAbilityActivateConditionConverter : IComponentConverter {}; // activation conditions of an ability
struct IAbilityActionComponentConverter : IComponentConverter {};   // entities of an effect
struct ITimelineActionComponentConverter : IComponentConverter {};  // triggers of a timeline
struct IStatModifierComponentConverter : IComponentConverter {};    // modifiers of a stat
struct IFilterTargetConverter : IComponentConverter {};             // options of a find-target step
// A condition that a trigger waits for before it completes.
struct ITriggerConditionActionConverter : ITimelineActionComponentConverter {
    bool IsTriggerCondition() const final { return true; }
};

// Adds a tag, or a default-constructed component.
template<class Component, class Place> struct Adds : Place {
    void Convert(CommandBuffer& commands, Entity entity) const override { commands.Add(entity, Component{}); }
    REFLECT(Adds)
};
// Adds a component with the values of the cell. Its field list defines the JSON keys; missing ones keep their defaults.
template<class Component, class Place> struct Sets : Place, Component {
    void Convert(CommandBuffer& commands, Entity entity) const override { commands.Add(entity, Component(*this)); }
    REFLECT_DERIVED(Sets, Component)
};

using ConverterList = std::vector<std::shared_ptr<IComponentConverter>>;

// An entity of a cell: {"components":[…]}. `Converter` may restrict the list to one role.
template<class Converter> struct EntityDataOf {
    std::vector<std::shared_ptr<Converter>> components;
    REFLECT(EntityDataOf, components)
};
using EntityData = EntityDataOf<IComponentConverter>;

namespace EntityConverter {
// Parses a cell; an empty one gives an empty list. Throws an Error with the position when the JSON is invalid.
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
