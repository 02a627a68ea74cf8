/*
 * Registers one converter for each authoring component, which turns its scene data into components
 * of the entity.
 */
#include "Foundation/REDIzar/ViewSystems/UnitAuthoring.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/EntityScene.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"

namespace Foundation {

void RegisterUnitAuthoring() {
    AddConverter<AbilityData>([](const AbilityData& abilities, Conversion& to) {
        Buffer<RequestAddOrUpgradeAbility> requests;
        // Abilities are not created here: the entity gets a buffer of requests, one for each
        // entry.
        for (auto& info : abilities.AbilityInfos)
            requests.emplace_back(info.AbilityId, info.Level, Name(), info.IsAddPrefab);
        to.Add(std::move(requests));
    });
    AddConverter<ObjectTag>([](const ObjectTag& tag, Conversion& to) { to.Add(TagComponent{tag.TagName}); });
    AddConverter<StatData>([](const StatData& data, Conversion& to) {
        StatHashMap stats;
        // Only base values come from the scene.
        for (auto& stat : data.Stats) stats.Add(stat.StatName, stat.BaseValue);
        to.Add(std::move(stats));
    });
    AddConverter<TeamOwner>(
        [](const TeamOwner& owner, Conversion& to) { to.Add(TeamOwnerId{static_cast<int>(owner.Team)}); });
    AddConverter<WorldBorder>([](const WorldBorder& border, Conversion& to) {
        if (!border.left || !border.right || !border.back || !border.front) {
            // Without all four markers, the error is logged and the entity gets no border at all.
            return Log::Error("{0} needs the markers left, right, back and front", to.Source.Path());
        }
        // Each edge moves 1 m inwards: markers at x = -10 and 10 give a range from -9 to 9.
        to.Add(WorldBorderComponent{border.left->Position().x + 1, border.right->Position().x - 1,
                                    border.back->Position().z + 1, border.front->Position().z - 1});
    });
}

} // namespace Foundation
