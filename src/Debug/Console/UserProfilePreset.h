#pragma once
// Prepared player profiles, to start in the middle of the game (after the first hour; day 2, 4 or 7). Each is a row of
// the table "UserProfilePreset".
//
//     ruk.LoadUserProfile 4
//
// The current save is replaced. Empty cells mean the values of a new player.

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
    int ItemLevel = 0, ItemStarLevel = 0; // the second: level when it was found, which gives the stars
    REFLECT(UserProfileItemRecord, ItemId, ItemRarity, ItemLevel, ItemStarLevel)
};
struct UserProfileResourceRecord {
    std::string ResourceId;
    int ResourceValue = 0;
    REFLECT(UserProfileResourceRecord, ResourceId, ResourceValue)
};
struct UserProfilePresetRecord {
    int Id = 0;
    int CurrentTutorialStep = 0; // tutorials with smaller ids are completed
    std::string MainQuest;       // "quest:task" that is current; empty: the first one
    int AccountLevel = 0;        // of the player
    std::string HeroId;
    int HeroLevel = 0;
    std::vector<int> BackpackSize; // unlocked cells
    int InventorySlot = 0;         // storage slots beyond those of a new player
    std::vector<UnlockRegionRecord> UnlockRegions;
    std::vector<UserProfileItemRecord> Items;
    std::vector<UserProfileResourceRecord> Resources;
    REFLECT(UserProfilePresetRecord, Id, CurrentTutorialStep, MainQuest, AccountLevel, HeroId, HeroLevel, BackpackSize,
            InventorySlot, UnlockRegions, Items, Resources)
};
BLUEPRINT(UserProfilePresetBlueprint, "UserProfilePreset", int, UserProfilePresetRecord)

struct UserProfilePresetService {
    // Restarts the game with the preset. False when there is none, or when a step has failed; the log says why.
    static Task<bool> ApplyPreset(int presetId);

    // ---- Single steps, for console commands
    static void SetupTutorial(int currentTutorialStep);
    static void UnlockZoneAndTeleportPoint(std::string regionId, const std::vector<std::string>& zoneIds);
    // Completes all tasks before this one, and grants their rewards.
    static Task<> SkipToMainQuestTask(std::string targetQuestId, std::string targetTaskId);
};

} // namespace Debug
