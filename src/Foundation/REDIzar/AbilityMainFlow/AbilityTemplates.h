#pragma once
// Ability prefabs: one for each ability and level, built on first use. Casters get copies;
// triggers and effects are shared prefabs, too.

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"

namespace Foundation {

// Adds the components that a list of converters describes, to any entity: a trigger, a part of an effect, a projectile.
class AbilityActionEntityPrefabFactory : public BaseEntityPrefabFactoryByEcb<ConverterList> {
public:
    // Builds one prefab for each entity of the cell. Triggers of a timeline also get their condition counters.
    std::vector<Entity> CreateAll(CommandBuffer& commands, const std::vector<EntityData>& entities,
                                  bool isTimeline = false);
    template<class Converter>
    std::vector<Entity> CreateAll(CommandBuffer& commands, const std::vector<EntityDataOf<Converter>>& entities) {
        std::vector<EntityData> plain;
        for (const auto& entity : entities) plain.push_back({{entity.components.begin(), entity.components.end()}});
        return CreateAll(commands, plain);
    }

protected:
    void InitComponents(CommandBuffer& commands, Entity entity, const ConverterList& converters) override;
};

class AbilityTimelineEntityPrefabFactory : public BaseEntityPrefabFactoryByEcb<std::string> {
protected:
    void InitComponents(CommandBuffer& commands, Entity entity, const std::string& cell) override;
};

// Builds the prefab of an effect. Its children are copied once for each target.
class AbilityEffectEntityPrefabFactory : public BaseEntityPrefabFactoryByEcb<AbilityEffect> {
protected:
    void InitComponents(CommandBuffer& commands, Entity entity, const AbilityEffect& effect) override;
};

struct AbilityFactoryModel {
    const AbilityRecord& Ability;
    const AbilityLevelRecord& Level;
    bool IsMaxLevel = false;
};
// Builds an ability prefab. When a cell is invalid, it throws an Error with ability,
// level and cell, and builds nothing.
class AbilityEntityPrefabFactory : public BaseEntityPrefabFactory<AbilityFactoryModel> {
protected:
    void InitComponents(World& world, Entity entity, const AbilityFactoryModel& model) override;
};

// Adds condition counters: the entity completes when that many different conditions are met; with 0, at once.
void SetupTriggerCondition(CommandBuffer& commands, Entity entity, int conditions);

// Adds the targets of one type: the caster, or those of the candidates that fit. Without duplicates.
void AddAllAffectedTarget(std::vector<Entity>& affected, const World& world, Entity caster,
                          const Buffer<TargetableElement>& candidates, TargetType type);

} // namespace Foundation
