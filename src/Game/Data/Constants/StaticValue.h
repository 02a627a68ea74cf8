/*
 * Gives compile-time names to the texts, and a few numbers, that tie code to data, with a
 * namespace for each subject. The text does the matching: a constant can be renamed within the
 * code alone, but a changed text must change in the data as well. The texts are char arrays, and
 * == between two of them compares addresses, so one side has to be a std::string or
 * std::string_view. LootedLocations is the one object that is built at start-up; the rest is
 * constexpr.
 */
#pragma once
// Texts that are data: ids and keys by which code, tables, saved records and assets find each other. Odd spellings are
// those of the data. Keys of texts on the screen stand in LocalizeKeys.h.

#include "Engine/Base/Ordered.h"

namespace Game::StaticValue {

// DefaultGameIconPath is a pattern whose {0} is replaced by an icon's name: "gold" would give
// "GameIcons[gold]". The underscores that begin StartItem and end DefaultTeleportString belong to
// the texts, so code that joins them with an id must not add another.
inline constexpr char Any[] = "any", Preset[] = "preset", StartItem[] = "_start_item", PlayerIcon[] = "player_icon",
                      DefaultTeleportString[] = "teleport_town_region_", QuestMarkIcon[] = "questMarkIcon",
                      TickIcon[] = "tickIcon", AwaitIcon[] = "awaitIcon", MiningIcon[] = "miningIcon",
                      DefaultRedNotiIcon[] = "default_noti_icon", Inventory[] = "inventory",
                      Collection[] = "collection", IsChooseImage[] = "IsChooseImage", IsUnlockable[] = "IsUnlockable",
                      StarSprite[] = "StarSprite", ZoneImg[] = "ZoneImg", InventoryTabOn[] = "tab_on",
                      InventoryTabOff[] = "tab_off", DefaultGameIconPath[] = "GameIcons[{0}]",
                      DefaultTable[] = "Default Table", ResecureWorkerId[] = "Poi_resecure_worker",
                      ResecureWorkerAddress[] = "WorkerLock", TelePortPortal[] = "TeleportPortal",
                      InteractiveTeleportal[] = "InteractiveTeleportal", EnemySpawnVfxId[] = "spawnvfx";

// Ids of the wallet
namespace CurrencyType {
// Constant and text can differ, as with UpgradeMaterial and "item_upgrade_mat". Saved records know
// only the text, so changing it would cut existing records off from their currency.
inline constexpr char Gold[] = "gold", Gem[] = "gem", UpgradeMaterial[] = "item_upgrade_mat", Stone[] = "stone",
                      IronOre[] = "iron_ore", GoldOre[] = "gold_ore", DiamondOre[] = "diamond_ore",
                      ShardType[] = "shard_type", StarFragment[] = "star_fragment",
                      EvolutionFragment[] = "evolution_fragment", BpPoint[] = "bp_point",
                      ElitePassExp[] = "elite_pass_exp", EliteTicket[] = "elite_ticket",
                      PremiumChestKey[] = "premium_chest_key";
}

// Mail in the cloud
namespace CloudSave {
// Match these keys whole: "global_mail" is also the beginning of "global_mail_change_log", so a
// search by prefix would find both.
inline constexpr char MailGameDataId[] = "global_mail", MailMetaState[] = "mail_meta_state",
                      MailGlobalKey[] = "mails_all", MailChangelogKey[] = "global_mail_change_log";
}

namespace MailBoxFunction {
inline constexpr char ClaimMail[] = "ClaimAttachment", ClaimAllMails[] = "ClaimAllAttachments",
                      MailBoxModule[] = "ZederadoziDadazi";
}

namespace NoticeId {
inline constexpr char MailBox[] = "mailBox";
}

// Pictures on the world map
namespace WorldMap {
// The texts follow the pictures, not the constants: MinerImage is "undermine", and the capital in
// "Achievement_house" is part of the key.
inline constexpr char IndicatorObject[] = "Indicator", BossImage[] = "boss", MinerImage[] = "undermine",
                      DungeonImage[] = "dungeon_gate", BuildingImage[] = "Achievement_house";
}

namespace UI {
inline constexpr char PointerTrackerView[] = "PointerTrackerView";
}

// Points of the world map
namespace PointType {
// OutDungeon is the lower-case "out" while the others are capitalised; a comparison of strings
// respects that difference.
inline constexpr char Player[] = "Player", Teleport[] = "Teleport", Trackable[] = "Trackable", Miner[] = "Miner",
                      Dungeon[] = "Dungeon", Boss[] = "Boss", Town[] = "Town", OutDungeon[] = "out";
}

// When the rules of the backpack act
namespace InventoryCondition {
inline constexpr char Self[] = "self", Other[] = "other", FilledSlot[] = "filled_slot", CountItem[] = "count_item",
                      MultiPosition[] = "multi_position";
}

// Who judges a requirement
namespace RequirementType {
// ItemSalvage and ItemStarUpgradeMaterial have the same texts in PaymentPayoutType below. Keep
// both places in step when the data renames either.
inline constexpr char CharacterLevel[] = "character_level", BuildingLevel[] = "building_level",
                      ItemSalvage[] = "item_salvage", ItemStarUpgradeMaterial[] = "item_star_upgrade_material",
                      GatherMine[] = "gather_mine", ItemAmount[] = "item_amount";
}

// What buildings, items and heroes pay and give
namespace PaymentPayoutType {
// Compare whole keys here: "ascend_bonus_modifier" contains "bonus_modifier", so a substring test
// would take one for the other.
inline constexpr char GenerateResourcePeriod[] = "generate_resource_period", WorkerCap[] = "worker_cap",
                      ItemSalvagingCap[] = "item_salvaging_cap",
                      GenerateResourceIncreaseOutput[] = "generate_resource_increase_output",
                      GenerateResourceDecreaseInput[] = "generate_resource_decrease_input",
                      UnlockCurrency[] = "unlock_currency", PlayerFlatStat[] = "player_flat_stat",
                      PlayerPercentStat[] = "player_percent_stat", UnlockCollection[] = "unlock_collection",
                      Excavation[] = "excavation", IncreaseScrap[] = "increase_scrap",
                      DecreaseSalvagePeriod[] = "decrease_salvage_period", ItemSalvage[] = "item_salvage",
                      ItemStarUpgradeMaterial[] = "item_star_upgrade_material", HeroShard[] = "hero_shard",
                      AscendBonusModifier[] = "ascend_bonus_modifier", BonusModifier[] = "bonus_modifier";
}

// Kinds of things that can be granted
namespace AssetDefaultType {
// None is the text "None", not an empty string, so a check for emptiness does not recognise it.
// Pool, Modifier and ModifierPool are three separate kinds, as are Item and ItemSpecificAsset.
inline constexpr char Miner[] = "Miner", Exp[] = "Exp", Worker[] = "Worker", Currency[] = "Currency",
                      Ticket[] = "Ticket", Item[] = "Item", Ability[] = "Ability", Pool[] = "Pool",
                      LockedResource[] = "LockedResource", Rarity[] = "Rarity", Modifier[] = "Modifier",
                      ModifierPool[] = "ModifierPool", Stat[] = "Stat", None[] = "None", Misc[] = "Misc",
                      Heal[] = "Heal", Gacha[] = "Gacha", AccountBindingType[] = "AccountBindingType", Time[] = "Time",
                      ItemSpecificAsset[] = "ItemSpecificAsset";
}

// States of the camera, as its rig calls them
namespace CameraController {
// These must equal the rig's state names letter for letter, "SateBuilding" included; respelling it
// only here would break the match.
inline constexpr char StatePlayer[] = "StatePlayer", StateTown[] = "StateTown", StateBuilding[] = "SateBuilding",
                      StateTutorial[] = "StateTutorial", StateCombatBoss[] = "StateCombatBoss",
                      StateShowcaseBoss[] = "StateShowcaseBoss", StateIdle[] = "StateIdle";
inline constexpr float ColliderSize = 10;
} // namespace CameraController

namespace CameraBackGround {
inline constexpr char Dungeon[] = "dungeon_background";
}

namespace EventPoiType {
inline constexpr char NPC[] = "NPC", Misc[] = "Misc";
}

namespace RerollType {
inline constexpr char Normal[] = "Normal", Premium[] = "Premium";
}

// Tables that every drop looks at
namespace DropRateTableId {
// DefaultTableId is unrelated in text to DefaultTable above, which is "Default Table" with a
// space.
inline constexpr char DefaultTableId[] = "BasePlayerLevelDrop", LuckTableId[] = "LuckModifier",
                      LevelGapTableId[] = "LevelGapModifier", ExpeditionTicketTableId[] = "ExpeditionTicketDrop";
}

// What tasks of events may override
namespace OverrideDataType {
// Each text repeats the name of its constant, so rename the two together to keep that pattern.
inline constexpr char InitializeNpc[] = "InitializeNpc", CreateEnemy[] = "CreateEnemy", CreateNpc[] = "CreateNpc",
                      ApplyAbilityToTarget[] = "ApplyAbilityToTarget",
                      InitializeEnemiesWithoutAggro[] = "InitializeEnemiesWithoutAggro",
                      CreateMinerLockContext[] = "CreateMinerLockContext", CreateSpawner[] = "CreateSpawner",
                      SetupNpcStat[] = "SetupNpcStat", KillEnemyCount[] = "KillEnemyCount";
}

namespace ShopGacha {
// Chest types use an underscore, icons and effects a space: "gacha_weapon" goes with "icon weapon"
// and "vfx weapon". An icon's id therefore cannot be made by putting a prefix before the chest
// type.
inline constexpr char DefaultWeaponChestTypeId[] = "gacha_weapon", DefaultEquipmentChestTypeId[] = "gacha_equipment",
                      WeaponChestTypeIconId[] = "icon weapon", EquipmentChestTypeIconId[] = "icon equipment",
                      WeaponVfxTypeIconId[] = "vfx weapon", EquipmentVfxTypeIconId[] = "vfx equipment";
}

namespace ItemCard {
// For stars counted in one run, the seventh is the second star of the second tier: (7 - 1) / 5 = 1
// and (7 - 1) % 5 = 1, both counted from 0.
inline constexpr int MaxStarsPerTier = 5;
}

// Deeds that quests ask for
namespace RequirementQuestStaticValue {
// Some constants read differently from their texts: OwnerItem is "own_item" and CompleteASideQuest
// is "complete_side_quest". Go by the text when matching a quest in the tables. "upgrade_item" and
// "upgrade_item_to_level" are separate deeds, so a prefix test would confuse them.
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
                      DestroyLock[] = "destroy_lock", ProtectMiner[] = "protect_miner", ActivePlate[] = "active_plate",
                      LevelUpPlayer[] = "level_up_player", DestroyTotem[] = "destroy_totem",
                      EnterPlace[] = "enter_place", LocateArea[] = "locate_area", FastForward[] = "fast_forward",
                      UpgradeBackPack[] = "upgrade_backpack", UpgradeHero[] = "upgrade_hero",
                      ReRollWeaponModifier[] = "reroll_weapon_modifier", ProduceResource[] = "produce_resource",
                      SalvageItem[] = "salvage_item", UpgradeItemToLevel[] = "upgrade_item_to_level",
                      CompleteEventPoi[] = "complete_event_poi", ClaimItemShard[] = "claim_item_shard";
}

// What a quest brings about in the world
namespace QuestContextType {
// ProvideAssets, BuildTownCenter and ProtectMiner also exist in RequirementQuestStaticValue, but
// with snake_case texts: "ProvideAssets" here, "provide_assets" there. Qualify the name, since the
// wrong one still compiles and then matches nothing. Singular and plural are distinct too, as in
// AssignWorker and AssignWorkers.
inline constexpr char SpawnEnemies[] = "SpawnEnemies", ProvideAssets[] = "ProvideAssets", SpawnNpc[] = "SpawnNpc",
                      KillEnemies[] = "KillEnemies", ProvideCurrency[] = "ProvideCurrency", Ambush[] = "Ambush",
                      ProvideItem[] = "ProvideItem", CollectResource[] = "CollectResource",
                      BuildMiningHouse[] = "BuildMiningHouse", FinishDungeon[] = "FinishDungeon",
                      AssignWorker[] = "AssignWorker", MarkResource[] = "MarkResource",
                      BuildTownCenter[] = "BuildTownCenter", UpgradeTownCenter[] = "UpgradeTownCenter",
                      KillEnemyType[] = "KillEnemyType", CompleteSideQuest[] = "CompleteSideQuest",
                      OwnItem[] = "OwnItem", BuildThirdBuilding[] = "BuildThirdBuilding",
                      CompleteDungeons[] = "CompleteDungeons", AssignWorkers[] = "AssignWorkers",
                      UpdateItems[] = "UpdateItems", KillBoss[] = "KillBoss", ShowDialog[] = "ShowDialog",
                      RemoveNPC[] = "RemoveNPC", SpawnMinerLock[] = "SpawnMinerLock", ProtectMiner[] = "ProtectMiner";
}

// Where a reward comes from, or a payment goes to
namespace Location {
// The set at the end copies four of these tags into strings, so they must be declared before it,
// and being inline it exists once for the whole program. A lookup compares whole tags: "mine" is
// found, "event_mine" is not.
inline constexpr char BuildingPrefix[] = "building_", EventPrefix[] = "event_", Dungeon[] = "dungeon",
                      Tower[] = "tower", Defender[] = "defender", BattlePass[] = "battlepass",
                      BattlePassPremium[] = "battlepass_premium", Trading[] = "trading", Wayfar[] = "wayfar",
                      Inventory[] = "inventory", UnlockHero[] = "unlock_hero", LevelupHero[] = "promote_hero",
                      HeroDeath[] = "hero_death", RerollItemModifier[] = "reroll_item_modifier",
                      UpgradeItem[] = "upgrade_item", UpgradeItemStar[] = "upgrade_item_star",
                      UpgradeItemRarity[] = "upgrade_item_rarity", ExpandInventory[] = "expand_inventory",
                      UpgradeBackpack[] = "upgrade_backpack", SwapItem[] = "swap_item", POI[] = "poi",
                      UnlockZonePoint[] = "unlock_zone_point", Mine[] = "mine", Community[] = "community",
                      MailBoxClaim[] = "mailbox_claim";
// Rewards from here count as loot.
inline const OrderedSet<std::string> LootedLocations = {Dungeon, Wayfar, POI, Mine};
} // namespace Location

// Sounds, then music
namespace SoundString {
// Paths are complete, with folder and extension. The parentheses in "SFX(OneShot)" are part of the
// folder's name, not a placeholder. Music starts at UIBGM, where the folder changes to "BGM";
// TownBGM points to base_bgm.wav.
inline constexpr char FleshyHitAudio[] = "SFX(OneShot)/combat/hits/fleshy_hit.wav",
                      EtherealHitAudio[] = "SFX(OneShot)/combat/hits/ethereal_hit.wav",
                      ArmoredHitAudio[] = "SFX(OneShot)/combat/hits/armored_hit.wav",
                      LevelUpAudio[] = "SFX(OneShot)/world/character/level_up.wav",
                      ReviveAudio[] = "SFX(OneShot)/world/character/revive.wav",
                      HealAudio[] = "SFX(OneShot)/world/character/heal.wav",
                      WeaponPutAudio[] = "SFX(OneShot)/backpack/weapon_put.wav",
                      EquipmentPutAudio[] = "SFX(OneShot)/backpack/equipment_put.wav",
                      ItemRemoveAudio[] = "SFX(OneShot)/backpack/remove_item.wav",
                      PopupCloseAudio[] = "SFX(OneShot)/common/close_popup.wav",
                      PopupOpenAudio[] = "SFX(OneShot)/common/open_popup.wav",
                      DropItemAudio[] = "SFX(OneShot)/world/drop_item.wav", UIBGM[] = "BGM/ui_bgm.wav",
                      StoryBGM[] = "BGM/story_bgm.wav", Region1BGM[] = "BGM/region1_bgm.wav",
                      PoiBGM[] = "BGM/poi_bgm.wav", FTUEBGM[] = "BGM/ftue_bgm.wav", TownBGM[] = "BGM/base_bgm.wav",
                      BossBGM[] = "BGM/boss_bgm.wav", DungeonBGM[] = "BGM/dungeon_bgm.wav";
}

} // namespace Game::StaticValue
