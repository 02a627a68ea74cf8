#pragma once
// How a unit's stats are seen. The stat view of a figure hears each change and passes it on to those of its parts that
// follow this stat: a health bar, damage numbers, a flash.

#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"

#include "Engine/Scene/Object.h"

namespace Foundation {

// A part that follows some stats. It stands on the figure's object or below.
class OnStatChangeExecutor : public Component {
public:
    virtual std::span<const Name> StatNames() const = 0;
    virtual void InitStatView(const StatDataElement&) {} // as the unit has it when it appears
    virtual void UpdateStatView(const StatDataElement& stat,
                                float changedValue) = 0; // the current value has changed by that
};

class BaseEntityStatView : public Component, public IEntityViewMono, public IViewMonoListener {
public:
    void BindEntity(World& world, Entity entity) override;
    void RegisterEvent(ListenerCollector& listeners) override;
    void ReInitStatData(); // after somebody has given the unit other stats altogether

    virtual void OnStatChange(const ChangeStatEvent& event);
    virtual void InitStatView(const StatDataElement& stat);
    virtual void UpdateStatView(const StatDataElement& stat, float changedValue);
    REFLECT(BaseEntityStatView)

protected:
    World* world = nullptr;
    Entity entity;

private:
    template<class F> void Tell(Name stat, F&& f);

    DynamicHashMap<Name, float> shown; // current values, as last told
    std::vector<Ref<OnStatChangeExecutor>> executors;
};

} // namespace Foundation
