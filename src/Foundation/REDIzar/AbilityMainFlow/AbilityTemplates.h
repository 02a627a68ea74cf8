#pragma once
// Abilities as templates. One is built for each ability and level when somebody first asks for it; casters own copies.
// Its triggers and effects are templates too, which all copies share.

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"

namespace Foundation {

// Whatever a list of converters describes: a trigger, an entity of an effect, a projectile.
class AbilityActionEntityPrefabFactory : public BaseEntityPrefabFactoryByEcb<ConverterList> {
public:
    // One template for each entity of the list. Triggers of a timeline also get ready to wait for their conditions.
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

// The root says what the effect is; its children are copied once for each target.
class AbilityEffectEntityPrefabFactory : public BaseEntityPrefabFactoryByEcb<AbilityEffect> {
protected:
    void InitComponents(CommandBuffer& commands, Entity entity, const AbilityEffect& effect) override;
};

struct AbilityFactoryModel {
    const AbilityRecord& Ability;
    const AbilityLevelRecord& Level;
    bool IsMaxLevel = false;
};
// Throws an Error that names the ability, the level and the cell when one cannot be read; nothing is built then.
class AbilityEntityPrefabFactory : public BaseEntityPrefabFactory<AbilityFactoryModel> {
protected:
    void InitComponents(World& world, Entity entity, const AbilityFactoryModel& model) override;
};

// Makes an entity wait until that many different conditions are met; with none it is complete from the start.
void SetupTriggerCondition(CommandBuffer& commands, Entity entity, int conditions);

// Adds whom an effect affects, once each.
void AddAllAffectedTarget(std::vector<Entity>& affected, const World& world, Entity caster,
                          const Buffer<TargetableElement>& candidates, TargetType type);

} // namespace Foundation
