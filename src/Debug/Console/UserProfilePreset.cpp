/*
 * Replaces the current save with a player built from one table row. ApplyPreset leaves the scene,
 * resets the data managers, lets BuildPlayer fill them, saves, and reloads the game. BuildPlayer
 * goes through tutorial, hero, things, regions, quests, mines and level in turn; the steps pass
 * nothing to each other, but change the managers they fetch with Get. So the reset must be over
 * before the first step, and the save must wait for the last. UnlockZoneAndTeleportPoint serves
 * both the preset's regions and the quest tasks that ask for a zone.
 */
#include "Debug/Console/UserProfilePreset.h"

#include "Debug/Console/Commands.h"
#include "Engine/Async/KeepAwake.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/LineReader.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Foundation/TutorialSystem/TutorialManager.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/Utilities/Extensions.h"

#include <numeric>

namespace Debug {

BLUEPRINT_READER(UserProfilePresetBlueprint)

namespace {

constexpr auto EmptyScene = "Preset"; // a scene without world and screens

// Strips spaces at both ends, but not tabs. " 12 " has its first other character at 1 and its last
// at 2, so 2 + 1 - 1 = 2 characters are taken. Text of spaces alone gives an empty string.
std::string Trimmed(std::string_view text) {
    const size_t begin = text.find_first_not_of(' ');
    return begin == text.npos ? "" : std::string(text.substr(begin, text.find_last_not_of(' ') + 1 - begin));
}

// Ids of lamps in the first region leave out the region: zone 3 has Lamp_3 there, but Lamp_5_3 in
// a region 5 that isn't the first.
std::string LampOf(const std::string& region, const std::string& zone) {
    return region == UserCommonManager::FirstRegion ? "Lamp_" + zone : Format("Lamp_{0}_{1}", region, zone);
}

// ---- Hero and items

void SetupHero(const UserProfilePresetRecord& preset) {
    auto& user = Get<UserDataManager>();
    user.AddCharacter(preset.HeroId);
    user.SelectCharacter(preset.HeroId);
    Character& hero = *user.GetCharacter(preset.HeroId);
    // Raises the level but doesn't lower it: a hero who comes with level 5 keeps it if the preset
    // says 0. Set before the two ability calls, which are handed the hero with this level.
    hero.CurrentLevel = std::max(hero.CurrentLevel, preset.HeroLevel);
    user.EnsureBaseHeroAbilities(hero);
    user.EnsureUnlockedPassiveAbilities(hero);
    Log::Info("[UserProfilePreset] Hero '{0}' at level {1} selected.", hero.Id, hero.CurrentLevel);
    if (preset.BackpackSize.empty()) return;
    hero.Backpack.CurrentBackpackSize = preset.BackpackSize;
    Log::Info("[UserProfilePreset] Backpack size set with {0} slots.", preset.BackpackSize.size());
}

void AddThings(const UserProfilePresetRecord& preset) {
    auto& inventory = Get<InventoryManager>();
    if (preset.InventorySlot > 0) {
        inventory.ExpandInventory(preset.InventorySlot);
        Log::Info("[UserProfilePreset] Inventory slots set to {0}.", preset.InventorySlot);
    }
    for (const UserProfileItemRecord& item : preset.Items) {
        if (item.ItemId.empty()) continue;
        inventory.AddItemToStorage(Kit::NewGuid(), item.ItemId, item.ItemLevel, item.ItemStarLevel, item.ItemRarity,
                                   "CheatTool", true, true);
        Log::Info("[UserProfilePreset] Added item: {0} (Rarity={1}, Level={2}, Star={3})", item.ItemId,
                  EnumText(item.ItemRarity), item.ItemLevel, item.ItemStarLevel);
    }
    for (const UserProfileResourceRecord& resource : preset.Resources) {
        if (resource.ResourceId.empty()) continue;
        Get<WalletManager>().Add(resource.ResourceId, resource.ResourceValue);
        Log::Info("[UserProfilePreset] Added resource: {0} x{1}", resource.ResourceId, resource.ResourceValue);
    }
}

// ---- World

void UnlockRegions(const UserProfilePresetRecord& preset) {
    for (const UnlockRegionRecord& region : preset.UnlockRegions) {
        // A row without a region id still unlocks its zones, since the service takes an empty id
        // for the first region. Only UnlockRegion is skipped.
        if (!region.UnlockRegionId.empty()) {
            Get<UserCommonManager>().UnlockRegion(region.UnlockRegionId, true);
            Log::Info("[UserProfilePreset] Unlocked region: {0}", region.UnlockRegionId);
        }
        UserProfilePresetService::UnlockZoneAndTeleportPoint(region.UnlockRegionId, region.UnlockZoneIds);
    }
}

// Creates the result of a skipped quest task: a building, a lit lamp.
Task<> BuildWhatIsAsked(const TaskLog& task) {
    namespace Deed = StaticValue::RequirementQuestStaticValue;
    auto& towns = Get<TownManager>();
    const auto& places = Get<TownBlueprint>();
    const auto& [townId, town] = *places.begin();
    for (const RequirementProgress& asked : task.Progress) {
        if (asked.RequirementType == Deed::UnlockZone) {
            // Region and zone are parted at the first underscore: "2_5" has it at 1, which gives
            // region 2 and zone 5.
            const size_t line = asked.RequirementId.find('_');
            UserProfilePresetService::UnlockZoneAndTeleportPoint(asked.RequirementId.substr(0, line),
                                                                 {asked.RequirementId.substr(line + 1)});
        }
        if (asked.RequirementType != Deed::BuildTownCenter && asked.RequirementType != Deed::BuildBuilding) continue;
        for (const auto& [id, house] : Get<BuildingBlueprint>()) {
            // Builds each building of the type asked for, unless one is counted already, so two
            // tasks that ask for the same type don't build it twice.
            if (EnumText(house.BuildingType) != asked.RequirementId || towns.GetBuildingCount(id, true) > 0) continue;
            // Finds the lowest plot that isn't restricted for this building: with 0 and 1
            // restricted, it takes 2.
            int plot = 0;
            while (places.IsThisBuildingSlotRestricted(townId, id, plot)) ++plot;
            towns.AddTown(townId, true);
            co_await towns.StartBuildBuilding(townId, plot, id, 1, true, true);
            towns.FinishBuildBuilding(townId, plot);
        }
    }
}

Task<> SkipQuests(std::string mainQuest) {
    const size_t colon = mainQuest.find(':');
    // Wants exactly one colon: "12:3" passes, "12" and "1:2:3" don't. The first test also keeps
    // the second from searching on from npos.
    if (colon == mainQuest.npos || mainQuest.find(':', colon + 1) != mainQuest.npos) {
        Log::Warning("[UserProfilePreset] Invalid MainQuestId format: '{0}'. Expected 'questId:taskId'.", mainQuest);
        co_return;
    }
    const std::string quest = Trimmed(mainQuest.substr(0, colon)), task = Trimmed(mainQuest.substr(colon + 1));
    // A failure here ends only the skipping: it is logged as a warning, and BuildPlayer goes on
    // with mines and level. Cancelled is caught first and passed on, so that a cancelled run stops
    // instead of counting as a failed one.
    std::string failure;
    try {
        co_await UserProfilePresetService::SkipToMainQuestTask(quest, task);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        failure = error.what();
    }
    if (!failure.empty()) Log::Warning("[UserProfilePreset] Error skipping quests: {0}", failure);
}

Task<> BuildPlayer(const UserProfilePresetRecord& preset) {
    UserProfilePresetService::SetupTutorial(preset.CurrentTutorialStep);
    if (!preset.HeroId.empty()) SetupHero(preset);
    AddThings(preset);
    UnlockRegions(preset);
    if (!preset.MainQuest.empty()) co_await SkipQuests(preset.MainQuest);
    for (const auto& [id, mine] : Get<ResourceGeneratorBlueprint>())
        Get<ResourceGeneratorManager>().UnlockResourceGenerator(id);
    // 0, the default of an empty cell, leaves the level alone. Level 10 stores 9 as the previous
    // one.
    if (preset.AccountLevel < 1) co_return;
    Get<UserDataManager>().SetPlayerPreviousLevel(preset.AccountLevel - 1);
    Get<UserDataManager>().PlayerLevel() = preset.AccountLevel;
    Log::Info("[UserProfilePreset] Player level set to {0}.", preset.AccountLevel);
}

} // namespace

Task<bool> UserProfilePresetService::ApplyPreset(int presetId) {
    // Looked up before anything is touched, so an unknown id returns false while the running game
    // goes on.
    const UserProfilePresetRecord* preset = Get<UserProfilePresetBlueprint>().TryGetValue(presetId);
    if (!preset) {
        Log::Error("[UserProfilePreset] Preset ID {0} not found!", presetId);
        co_return false;
    }
    Log::Info("[UserProfilePreset] Applying preset {0}: Level={1}, Hero={2} Lv{3}", presetId, preset->AccountLevel,
              preset->HeroId, preset->HeroLevel);
    // Kept for after the try block, because co_await isn't allowed in a catch handler and the game
    // has to be reloaded after a failure too.
    std::string failure;
    try {
        // Leaves the scene first: its world and screens refer to the old player.
        co_await Get<GameSceneDirector>().LoadSingleSceneAsync(EmptyScene);
        const KeepAwake awake; // the preset is saved as a whole, even if the game is closed now
        auto& saves = Get<IHandleLocalDataServices>();
        // A copy, because its fields are read only after the reload below, when the metadata is
        // asked for anew.
        const ProfileMetadata before = *saves.GetCurrentProfileMetadata();
        co_await Get<MasterDataManager>().ClearAndReloadAllDataManager();
        // Marks the cloud's backup as older than this save. Otherwise it would replace the preset.
        ProfileMetadata& save = *saves.GetCurrentProfileMetadata();
        save.DeviceId = before.DeviceId;
        save.BackupVersion = before.BackupVersion;
        save.LastBackupTimestamp = before.LastBackupTimestamp;
        save.KnownBackup = before.KnownBackup;
        Log::Info("[UserProfilePreset] Data reloaded.");
        co_await BuildPlayer(*preset);
        // Skipped if BuildPlayer throws. Exceptions from the quests don't get this far, as
        // SkipQuests turns them into a warning, so such a preset is still saved.
        saves.SaveNow();
        Log::Info("[UserProfilePreset] ✅ Preset applied and saved. Please RESTART the game for all changes to take "
                  "full effect.");
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        failure = error.what();
    }
    if (!failure.empty()) Log::Error("[UserProfilePreset] Error applying preset: {0}", failure);
    co_await Get<GameSceneDirector>().ReloadGame(); // the empty scene has no way out
    co_return failure.empty();
}

void UserProfilePresetService::SetupTutorial(int currentTutorialStep) {
    if (currentTutorialStep > 1) Get<UserCommonManager>().SetCompleteMainStoryFTUE();
    // Step 3 completes the ids 0, 1 and 2; 0 or a negative step completes none. Both lists below
    // are replaced, not extended, so a smaller step also takes ids out of them.
    std::vector<int> done(static_cast<size_t>(std::max(currentTutorialStep, 0)));
    std::iota(done.begin(), done.end(), 0);
    TutorialLocalData& tutorials = *Get<TutorialManager>().Data;
    tutorials.CompletedTutorialQuestIds = tutorials.CompletedTriggeredTutorialQuestIds = std::move(done);
    Log::Info("[UserProfilePreset] Tutorial step set to {0}.", currentTutorialStep);
}

void UserProfilePresetService::UnlockZoneAndTeleportPoint(std::string regionId,
                                                          const std::vector<std::string>& zoneIds) {
    if (zoneIds.empty()) return;
    auto& common = Get<UserCommonManager>();
    const std::string region = regionId.empty() ? UserCommonManager::FirstRegion : Trimmed(regionId);
    for (const std::string& text : zoneIds) {
        const std::string zone = Trimmed(text);
        common.UnlockZone(zone, region);
        common.TryUnlockPoint(LampOf(region, zone));
        Fire(UnlockZoneSignal{zone, region}); // clears the fog of the zone
        Log::Info("[UserProfilePreset] Unlocked zone: {0} in region {1}", zone, region);
    }
    // Zone 2 of region 1 and zone 1 of region 2 bring the town point along. For region 1 its id is
    // "[Region1] teleport_town_region_1".
    const char* townZone = region == "1" ? "2" : region == "2" ? "1" : ""; // zone that leads to the town
    if (!Kit::Contains(zoneIds, townZone)) return;
    const std::string town = Format("[Region{0}] teleport_town_region_{0}", region);
    common.TryUnlockPoint(town);
    Log::Info("[UserProfilePreset] Unlocked town teleport point: {0}", town);
}

// Walks the main quests in order and completes the tasks on the way, until it meets the target.
// Rewards are collected quest by quest and paid out at the end as one transaction.
Task<> UserProfilePresetService::SkipToMainQuestTask(std::string targetQuestId, std::string targetTaskId) {
    auto& quests = Get<QuestManager>();
    std::vector<const MainQuestRecord*> line;
    for (const auto& [id, record] : Get<MainQuestBlueprint>()) line.push_back(&record);
    // The walk needs the order of QuestIndex, which the blueprint's own order needn't follow;
    // equal indices keep the latter.
    std::ranges::stable_sort(line, {}, &MainQuestRecord::QuestIndex);

    AssetList rewards;
    for (const MainQuestRecord* record : line) {
        const std::string& id = record->Id;
        if (quests.IsQuestDone(id)) continue;
        // Each quest gets its own 5 s for its log to appear. Without the limit, a quest that
        // doesn't show up would hang the skipping; with it, the quest is left out and the next one
        // is tried.
        const double end = Clock::RealTime() + 5;
        auto isThere = [&] { return quests.GetQuest(id) || Clock::RealTime() >= end; };
        co_await Until(isThere);
        const QuestManager::Quest quest = quests.GetQuest(id);
        if (!quest) {
            Log::Warning("[UserProfilePreset] Timeout while waiting for quest log of '{0}' to be ready.", id);
            continue;
        }
        TaskLog* target = nullptr;
        // Tasks behind the target stay as they are, because the loop ends there. If the target
        // quest has no such task, all of its tasks are completed and the walk still ends after it.
        for (TaskLog& task : quest->TaskProgress) {
            if (id == targetQuestId && task.TaskId == targetTaskId) {
                target = &task;
                break;
            }
            if (task.IsCompleted()) continue;
            co_await BuildWhatIsAsked(task);
            quests.UpdateTaskStatus(quest, task, QuestStatus::Completed);
        }
        const AssetList won = quests.ClaimAllRewards(quest);
        rewards.insert(rewards.end(), won.begin(), won.end());
        // The target is set to InProgress only after the rewards of the tasks before it have been
        // claimed.
        if (target) quests.UpdateTaskStatus(quest, *target, QuestStatus::InProgress);
        if (id == targetQuestId) break;
    }
    TransactionResult result("Cheat", rewards);
    co_await Get<TransactionManager>().ReceivePayouts(result);
    Fire<RefreshQuestViewSignal>();
    Log::Info("[UserProfilePreset] Quest progress set to target '{0}:{1}'.", targetQuestId, targetTaskId);
}

} // namespace Debug
