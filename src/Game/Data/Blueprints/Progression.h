#pragma once
// What the player's levels, and other steps of his way, open to him.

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
    std::vector<ProgressRequirement> Requirements; // all of them
    std::vector<PlayerProgressFeatureRecord> Features;
    REFLECT(PlayerLevelProgressRecord, Id, IsOneTime, Requirements, Features)
};
BLUEPRINT(PlayerLevelProgressionBlueprint, "PlayerLevelProgress", std::string, PlayerLevelProgressRecord)

// How one of them looks to the player.
struct FeatureRecord {
    std::string Id, FeatureName, IconPath, TooltipDes, FlyTargetId;
    REFLECT(FeatureRecord, Id, FeatureName, IconPath, TooltipDes, FlyTargetId)
};
BLUEPRINT(FeatureBlueprint, "Feature", std::string, FeatureRecord)

} // namespace Game
