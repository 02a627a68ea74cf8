#pragma once
// Whole players, so that somebody can begin in the middle of the game: after the first hour, on the second, fourth or
// seventh day. Each is a row of the table "UserProfilePreset".
//
//     ruk.LoadUserProfile 4
//
// The present save is given up for it. What a row does not say is as a new player has it.

#include "Engine/Async/Task.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Debug {

struct UnlockRegionRecord {
    std::string UnlockRegionId;
    std::vector<std::string> UnlockZoneIds;
    REFLECT(UnlockRegionRecord, UnlockRegionId, UnlockZoneIds)
};
struct UserProfileItemRecord {
    std::string ItemId;
    Rarity ItemRarity = Rarity::None;
    int ItemLevel = 0, ItemStarLevel = 0; // the second: the level at which it was found, which makes its stars
    REFLECT(UserProfileItemRecord, ItemId, ItemRarity, ItemLevel, ItemStarLevel)
};
struct UserProfileResourceRecord {
    std::string ResourceId;
    int ResourceValue = 0;
    REFLECT(UserProfileResourceRecord, ResourceId, ResourceValue)
};
struct UserProfilePresetRecord {
    int Id = 0;
    int CurrentTutorialStep = 0; // tutorials with smaller ids are over
    std::string MainQuest;       // "quest:task", where he stands; empty: at the beginning
    int AccountLevel = 0;        // of the player
    std::string HeroId;
    int HeroLevel = 0;
    std::vector<int> BackpackSize; // cells that are open
    int InventorySlot = 0;         // more than a new player has
    std::vector<UnlockRegionRecord> UnlockRegions;
    std::vector<UserProfileItemRecord> Items;
    std::vector<UserProfileResourceRecord> Resources;
    REFLECT(UserProfilePresetRecord, Id, CurrentTutorialStep, MainQuest, AccountLevel, HeroId, HeroLevel, BackpackSize,
            InventorySlot, UnlockRegions, Items, Resources)
};
BLUEPRINT(UserProfilePresetBlueprint, "UserProfilePreset", int, UserProfilePresetRecord)

struct UserProfilePresetService {
    // The game starts anew with him. False when there is no such preset, or when a step has failed; the log says why.
    static Task<bool> ApplyPreset(int presetId);

    // ---- Single steps, for commands
    static void SetupTutorial(int currentTutorialStep);
    static void UnlockZoneAndTeleportPoint(std::string regionId, const std::vector<std::string>& zoneIds);
    // Everything before that task is done, and its rewards are the player's.
    static Task<> SkipToMainQuestTask(std::string targetQuestId, std::string targetTaskId);
};

} // namespace Debug
