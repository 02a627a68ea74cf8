#pragma once
// Observer of a unit's stats: forwards each change to the executors on its figure that
// follow the stat (health bar, damage numbers, flash).

#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"

#include "Engine/Scene/Object.h"

namespace Foundation {

// Base class of executors. They stand on the figure's object or its children.
class OnStatChangeExecutor : public Component {
public:
    virtual std::span<const Name> StatNames() const = 0;
    virtual void InitStatView(const StatDataElement&) {} // called with the stat's value when the unit appears
    virtual void UpdateStatView(const StatDataElement& stat,
                                float changedValue) = 0; // called after the current value has changed by `changedValue`
};

class BaseEntityStatView : public Component, public IEntityViewMono, public IViewMonoListener {
public:
    void BindEntity(World& world, Entity entity) override;
    void RegisterEvent(ListenerCollector& listeners) override;
    void ReInitStatData(); // call it after all stats of the unit were replaced

    virtual void OnStatChange(const ChangeStatEvent& event);
    virtual void InitStatView(const StatDataElement& stat);
    virtual void UpdateStatView(const StatDataElement& stat, float changedValue);
    REFLECT(BaseEntityStatView)

protected:
    World* world = nullptr;
    Entity entity;

private:
    template<class F> void Tell(Name stat, F&& f);

    DynamicHashMap<Name, float> shown; // current values, as last reported
    std::vector<Ref<OnStatChangeExecutor>> executors;
};

} // namespace Foundation
