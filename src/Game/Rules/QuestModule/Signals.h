/*
 * Defines the messages between quest code and the rest of the game: deeds that quests may count,
 * status changes of quests and tasks, and requests to rebuild or open views. A deed carries a
 * requirement type, ids and a value, which `TrackingQuestServices` matches against the
 * requirements of running tasks. Status signals carry the quest log itself, so a listener can work
 * on it directly. `DeclareQuestSignals` registers the signal types on the bus.
 */
#pragma once
// Quest signals. Code that does something quests may require fires a `TrackingQuestSignal` and need not know any quest:
//
//     signals.Fire(TrackingQuestSignal{"kill_enemy", {enemyId}, 1});

#include "Engine/Inject/SignalBus.h"

namespace Game {

// Declarations are enough here, since the signals hold these types only through pointers.
struct BaseQuestRecord;
struct QuestLog;
struct TaskLog;

namespace StaticValue {

// Requirement ids of quests
namespace RequirementQuestStaticValue {
// These texts are compared exactly with the requirement types of table rows and are also keys of
// the saved totals. Changing one would detach it from both. The text counts, not the constant's
// name: `OwnerItem` stands for "own_item".
inline constexpr char KillEnemy[] = "kill_enemy", CollectItem[] = "collect_item", SpendCurrency[] = "spend_currency",
                      EarnCurrency[] = "earn_currency", EquipInventoryItem[] = "equip_inventory_item",
                      BuildBuilding[] = "build_building", UpgradeBuilding[] = "upgrade_building",
                      OwnBuilding[] = "own_building", UnlockRegion[] = "unlock_region", UnlockZone[] = "unlock_zone",
                      SaveWorker[] = "save_worker", OwnWorker[] = "own_worker",
                      EquipWorkerOnMining[] = "equip_worker_on_mining", BuildTownCenter[] = "build_town_center",
                      UpgradeTowerCenter[] = "upgrade_town_center", CompleteASideQuest[] = "complete_side_quest",
                      OwnerItem[] = "own_item", CompleteDungeon[] = "complete_dungeon",
                      AssignJobForWorker[] = "assign_job_for_worker",
                      AssignSpecificJobForWorker[] = "assign_specific_job_for_worker", UpgradeItem[] = "upgrade_item",
                      ClaimMiner[] = "claim_miner", StartMiningMiner[] = "start_mining_miner",
                      ProvideAssets[] = "provide_assets", CompleteDialog[] = "complete_dialog",
                      DestroyLock[] = "destroy_lock", ActivePlate[] = "active_plate",
                      LevelUpPlayer[] = "level_up_player", DestroyTotem[] = "destroy_totem",
                      EnterPlace[] = "enter_place", LocateArea[] = "locate_area", FastForward[] = "fast_forward",
                      UpgradeBackPack[] = "upgrade_backpack", UpgradeHero[] = "upgrade_hero",
                      ReRollWeaponModifier[] = "reroll_weapon_modifier", ProduceResource[] = "produce_resource",
                      SalvageItem[] = "salvage_item", UpgradeItemToLevel[] = "upgrade_item_to_level",
                      CompleteEventPoi[] = "complete_event_poi", ClaimItemShard[] = "claim_item_shard";
} // namespace RequirementQuestStaticValue

} // namespace StaticValue

struct TrackingQuestSignal {
    // Must equal the row's type for the deed to count.
    std::string RequirementType;
    std::vector<std::string> RequirementIds; // ids for which the event counts
    // Added to progress, so a negative value takes progress away.
    int RequirementValue = 0;
};
struct QuestChangeStatusSignal {
    // The type is written with its namespace because the field has the same name.
    std::shared_ptr<Game::QuestLog> QuestLog;
};
struct TaskChangeStatusSignal {
    std::shared_ptr<Game::QuestLog> QuestLog;
    // A plain pointer without ownership; tracking passes it on together with `QuestLog`, to which
    // the task belongs.
    Game::TaskLog* TaskLog = nullptr; // null: the quest itself
};
struct RefreshQuestViewSignal {}; // screens rebuild their quest views
struct AddOrRemoveQuestSignal {}; // daily quests or pass quests were added or removed
// An NPC offers a quest.
struct ShowQuestInfoPopupSignal {
    const Game::BaseQuestRecord* BaseQuestRecord = nullptr;
    std::string NpcId, Portrait;
};

inline void DeclareQuestSignals(SignalBus& bus) {
    // Lists the signal types of this header; a new one has to be added here as well.
    bus.Declare<TrackingQuestSignal, QuestChangeStatusSignal, TaskChangeStatusSignal, RefreshQuestViewSignal,
                AddOrRemoveQuestSignal, ShowQuestInfoPopupSignal>();
}

} // namespace Game
