#pragma once
// Whoever owns abilities. Everybody grants, raises and withdraws them the same way: by a request in the caster's buffer.

#include "Foundation/REDIzar/AbilityMainFlow/Components.h"

namespace Foundation {

// Asks for an ability at a level, or for its rise to that level.
struct RequestAddOrUpgradeAbility {
    using Kind = BufferElement;

    RequestAddOrUpgradeAbility() = default;
    RequestAddOrUpgradeAbility(Name abilityId, int level, Name sourceId = {}, bool isAddPrefab = false)
        : AbilityId(abilityId), Level(level), IsAddPrefab(isAddPrefab),
          AbilityLevelKey(Format("{0}_{1}", abilityId, level)), SourceId(sourceId) {}

    Name AbilityId;
    int Level = 0;            // counted from 1
    bool IsAddPrefab = false; // for casters that are templates: the ability is one too
    Name AbilityLevelKey;     // "Burn_2"
    Name SourceId;            // who grants it: an item, a weapon, a mode; empty: nobody in particular
    bool IsWaiting = false;   // for the ability's template, since an earlier frame
};

struct RequestRemoveAbility {
    using Kind = BufferElement;
    Name AbilityId;
    int Level = -1; // any
    Name SourceId;  // empty: whoever granted it
};

// One ability that the caster holds.
struct AbilityContainerElement {
    using Kind = BufferElement;
    Name AbilityId, SourceId;
    int Level = 0;
    Entity AbilityInstance;
};

// Gives abilities to the entity that an effect makes.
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

void RegisterCasters(SystemList& systems); // and their converters

class AddOrUpgradeAbilitySystem;

} // namespace Foundation
