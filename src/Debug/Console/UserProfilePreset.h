#pragma once
// Whole players, so that somebody can begin in the middle of the game: after the first hour, on the second, fourth or
// seventh day. Each is a row of the table "UserProfilePreset".
//
//     ruk.LoadUserProfile 4
//
// The present save is given up for it. What a row does not say is as a new player has it.

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Foundation {
class TransactionManager;
class TutorialManager;
class WalletManager;
} // namespace Foundation
namespace Game {
class GameSceneDirector;
class InventoryManager;
class MainQuestBlueprint;
class QuestManager;
class ResourceGeneratorBlueprint;
class ResourceGeneratorManager;
class UserCommonManager;
class UserDataManager;
} // namespace Game
namespace Kit {
class IHandleLocalDataServices;
class MasterDataManager;
} // namespace Kit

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

class UserProfilePresetService {
public:
    UserProfilePresetService(const UserProfilePresetBlueprint& presets, const MainQuestBlueprint& mainQuests,
                             const ResourceGeneratorBlueprint& mines, MasterDataManager& master,
                             IHandleLocalDataServices& saves, GameSceneDirector& director,
                             TransactionManager& transactions, WalletManager& wallet, UserDataManager& user,
                             UserCommonManager& common, InventoryManager& inventory, QuestManager& quests,
                             ResourceGeneratorManager& generators, TutorialManager& tutorials, SignalBus& signals)
        : presets(presets), mainQuests(mainQuests), mines(mines), master(master), saves(saves), director(director),
          transactions(transactions), wallet(wallet), user(user), common(common), inventory(inventory), quests(quests),
          generators(generators), tutorials(tutorials), signals(signals) {}

    // The game starts anew with him. False when there is no such preset, or when a step has failed; the log says why.
    Task<bool> ApplyPreset(int presetId);

    // ---- Single steps, for commands
    void SetupTutorial(int currentTutorialStep);
    void UnlockZoneAndTeleportPoint(std::string regionId, const std::vector<std::string>& zoneIds);
    // Everything before that task is done, and its rewards are the player's.
    Task<> SkipToMainQuestTask(std::string targetQuestId, std::string targetTaskId);

private:
    Task<> Build(const UserProfilePresetRecord& preset);
    void SetupHero(const UserProfilePresetRecord& preset);
    void AddItems(const UserProfilePresetRecord& preset);
    void UnlockRegionsAndZones(const UserProfilePresetRecord& preset);
    Task<> SkipQuestsToTarget(std::string mainQuest);

    const UserProfilePresetBlueprint& presets;
    const MainQuestBlueprint& mainQuests;
    const ResourceGeneratorBlueprint& mines;
    MasterDataManager& master;
    IHandleLocalDataServices& saves;
    GameSceneDirector& director;
    TransactionManager& transactions;
    WalletManager& wallet;
    UserDataManager& user;
    UserCommonManager& common;
    InventoryManager& inventory;
    QuestManager& quests;
    ResourceGeneratorManager& generators;
    TutorialManager& tutorials;
    SignalBus& signals;
};

} // namespace Debug
