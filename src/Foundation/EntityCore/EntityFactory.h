#pragma once
// Every entity that the game builds from data comes from a factory, so that all begin alike: placed at the origin, then
// given what their kind needs. A factory builds into the world at once or into a list of commands; both take the same
// words (Add, Switch, …), so one function serves both.

#include "Engine/Entities/Transform.h"

namespace Foundation {

// A new entity that stands at the origin. `Target` is the World or a CommandBuffer.
template<class Target> Entity CreatePlaced(Target& target) { return target.Create(LocalTransform{}, WorldTransform{}); }

struct IEntityFactory {
    virtual ~IEntityFactory() = default;
};

// Builds one kind of entity from its data: a table record, a saved item, a name.
template<class T, class Target = World> class BaseEntityFactory : public IEntityFactory {
public:
    virtual Entity CreateEntity(Target& target, const T& data) {
        Entity entity = CreatePlaced(target);
        InitComponents(target, entity, data);
        return entity;
    }

protected:
    virtual void InitComponents(Target& target, Entity entity, const T& data) = 0;
};

// The same, but what it builds is a template, made to be copied.
template<class T, class Target = World> class BaseEntityPrefabFactory : public BaseEntityFactory<T, Target> {
public:
    Entity CreateEntity(Target& target, const T& data) override {
        Entity entity = BaseEntityFactory<T, Target>::CreateEntity(target, data);
        target.Add(entity, TemplateTag{});
        return entity;
    }
};

template<class T> using BaseEntityFactoryByEcb = BaseEntityFactory<T, CommandBuffer>;
template<class T> using BaseEntityPrefabFactoryByEcb = BaseEntityPrefabFactory<T, CommandBuffer>;

} // namespace Foundation
