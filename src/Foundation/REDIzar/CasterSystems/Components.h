#pragma once
// Components of casters, the owners of abilities.
// Add, upgrade or remove an ability by a request in the caster's buffer.

#include "Foundation/REDIzar/AbilityMainFlow/Components.h"

namespace Foundation {

// Request for an ability at a level, or for its upgrade to that level.
struct RequestAddOrUpgradeAbility {
    using Kind = BufferElement;

    RequestAddOrUpgradeAbility() = default;
    RequestAddOrUpgradeAbility(Name abilityId, int level, Name sourceId = {}, bool isAddPrefab = false)
        : AbilityId(abilityId), Level(level), IsAddPrefab(isAddPrefab),
          AbilityLevelKey(Format("{0}_{1}", abilityId, level)), SourceId(sourceId) {}

    Name AbilityId;
    int Level = 0;            // counted from 1
    bool IsAddPrefab = false; // for casters that are templates: the ability becomes a template, too
    Name AbilityLevelKey;     // "Burn_2"
    Name SourceId;            // what grants the ability: an item, a weapon, a mode; empty: no particular source
    bool IsWaiting = false;   // waits for the ability's prefab since an earlier frame
};

struct RequestRemoveAbility {
    using Kind = BufferElement;
    Name AbilityId;
    int Level = -1; // -1: any level
    Name SourceId;  // empty: any source
};

// An ability of the caster.
struct AbilityContainerElement {
    using Kind = BufferElement;
    Name AbilityId, SourceId;
    int Level = 0;
    Entity AbilityInstance;
};

// Converter: gives abilities to an entity that an effect creates.
struct RequestAddOrUpgradeAbilities : IAbilityActionComponentConverter {
    struct AbilityInfo {
        Name AbilityId;
        int Level = 0;
        bool IsAddPrefab = true;
        REFLECT(AbilityInfo, AbilityId, Level, IsAddPrefab)
    };
    std::vector<AbilityInfo> AbilityInfos;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        auto& requests = commands.SetBuffer<RequestAddOrUpgradeAbility>(entity);
        for (const AbilityInfo& info : AbilityInfos)
            requests.emplace_back(info.AbilityId, info.Level, Name(), info.IsAddPrefab);
    }
    REFLECT(RequestAddOrUpgradeAbilities, AbilityInfos)
};

void RegisterCasters(SystemList& systems); // also registers its converters

class AddOrUpgradeAbilitySystem;

} // namespace Foundation
