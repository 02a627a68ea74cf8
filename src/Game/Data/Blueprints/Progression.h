#pragma once
// Feature unlocks: which player level, power, quest or zone unlocks what.

#include "Game/Data/Blueprints/Basics.h"

namespace Game {

struct ProgressRequirement {
    std::string ProgressId;
    std::string ProgressType;  // "PlayerLevel", "PlayerPower", "Quest" or "UnlockZone"
    std::string ProgressValue; // a number or a JSON object
    bool IsOptional = false;
    REFLECT(ProgressRequirement, ProgressId, ProgressType, ProgressValue, IsOptional)
};
struct PlayerProgressFeatureRecord {
    std::string FeatureId, FeatureType, FeatureValue;
    REFLECT(PlayerProgressFeatureRecord, FeatureId, FeatureType, FeatureValue)
};
struct PlayerLevelProgressRecord {
    std::string Id; // "Level_7"
    bool IsOneTime = false;
    std::vector<ProgressRequirement> Requirements; // all must be met
    std::vector<PlayerProgressFeatureRecord> Features;
    REFLECT(PlayerLevelProgressRecord, Id, IsOneTime, Requirements, Features)
};
BLUEPRINT(PlayerLevelProgressionBlueprint, "PlayerLevelProgress", std::string, PlayerLevelProgressRecord)

// Name, icon and tooltip of a feature.
struct FeatureRecord {
    std::string Id, FeatureName, IconPath, TooltipDes, FlyTargetId;
    REFLECT(FeatureRecord, Id, FeatureName, IconPath, TooltipDes, FlyTargetId)
};
BLUEPRINT(FeatureBlueprint, "Feature", std::string, FeatureRecord)

} // namespace Game
