#pragma once
// Base classes of entity factories. A factory builds directly in the World or records into a CommandBuffer; both have
// the same methods (Add, Switch, …), so one function serves both.

#include "Engine/Entities/Transform.h"

namespace Foundation {

// Creates an entity with a transform at the origin. `Target` is the World or a CommandBuffer.
template<class Target> Entity CreatePlaced(Target& target) { return target.Create(LocalTransform{}, WorldTransform{}); }

struct IEntityFactory {
    virtual ~IEntityFactory() = default;
};

// Factory: creates one kind of entity from its data, such as a table record, a saved item or a name.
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

// Factory for templates (prefabs), which are copied and take part in no query.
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
