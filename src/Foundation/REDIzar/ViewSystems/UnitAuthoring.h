#pragma once
// Authoring components for units that a scene contains from the start:
//
//     Guard position=4,0,2  TeamOwner team=Monster  ObjectTag tagName=Enemy
//         + StatData stats=[{"StatName":"Health","BaseValue":100}]
//         + AbilityData abilityInfos=[{"AbilityId":"Shot","Level":1}]
//     Ground  WorldBorder                                      # with children left, right, back, front

#include "Engine/Scene/Object.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"

namespace Foundation {

struct AbilityData : Component {
    struct AbilityInfo {
        std::string AbilityId;
        int Level = 0;
        bool IsAddPrefab = false;
        REFLECT(AbilityInfo, AbilityId, Level, IsAddPrefab)
    };
    std::vector<AbilityInfo> AbilityInfos;
    REFLECT(AbilityData, AbilityInfos)
};
struct ObjectTag : Component {
    std::string TagName;
    REFLECT(ObjectTag, TagName)
};
struct StatData : Component {
    struct StatElement {
        std::string StatName;
        float BaseValue = 0;
        REFLECT(StatElement, StatName, BaseValue)
    };
    std::vector<StatElement> Stats;
    REFLECT(StatData, Stats)
};
struct TeamOwner : Component {
    TeamType Team = TeamType::None;
    REFLECT(TeamOwner, Team)
};
// Limits random destinations of abilities. Four child objects mark the edges; the border is 1 m inside them.
struct WorldBorder : Component {
    Ref<Object> left, right, back, front;
    REFLECT(WorldBorder, left, right, back, front)
};

void RegisterUnitAuthoring();

} // namespace Foundation
