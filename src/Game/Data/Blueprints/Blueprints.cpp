/*
 * Hands the reader types of the design tables to the injection container, grouped by subject in a
 * single function. The table headers are included here and not in the header of this function, so
 * code that only calls it does not depend on them. A new table needs its include above and its
 * reader in one of the lists.
 */
#include "Game/Data/Blueprints/Blueprints.h"

#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Data/Blueprints/Drops.h"
#include "Game/Data/Blueprints/EventTimeline.h"
#include "Game/Data/Blueprints/Gacha.h"
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Modes.h"
#include "Game/Data/Blueprints/Passes.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Presentation.h"
#include "Game/Data/Blueprints/Progression.h"
#include "Game/Data/Blueprints/Shop.h"
#include "Game/Data/Blueprints/Town.h"
#include "Game/Data/Blueprints/Units.h"
#include "Kit/DataManager/Blueprints.h"

namespace Game {

// Must run before the container builds a class that takes one of these readers. The function keeps
// nothing itself; the bindings live in the container that is passed in.
void BindGameBlueprints(Container& container) {
    // The lists are not limited to tables of this folder: the ability table comes from Foundation.
    BindBlueprints<AbilityBlueprint, MiscParam>(container);
    // Heroes and enemies
    BindBlueprints<CharacterBlueprint, CharacterLevelModifierBlueprint, EnemyBlueprint, EnemyLevelModifierBlueprint,
                   EnemyLevelPowerBlueprint, EnemyTypeBlueprint, CounterTableBlueprint,
                   MonsterModifierAbilityStatBlueprint>(container);
    // Items and the backpack
    BindBlueprints<WeaponBlueprint, EquipmentBlueprint, StatBlueprint, ItemDropBlueprint,
                   ItemCounterTypeToShardBlueprint, ItemModifierBlueprint, RarityToAttributeBlueprint,
                   ItemLevelToAttributeBlueprint, ItemRarityUpgradeBlueprint, ItemStarUpgradeBlueprint,
                   ItemSalvagePayoutBlueprint, ItemTypeToPoolsBlueprint, RerollModifierCostBlueprint,
                   InventoryRuleBlueprint, ExpandInventoryBlueprint, UpgradeBackpackBlueprint, SynergyBlueprint,
                   HomeCollectionBlueprint>(container);
    // The world and the modes
    BindBlueprints<DungeonBlueprint, DungeonRoomBlueprint, RegionBlueprint, POISpawnerBlueprint, WaveSpawnerBlueprint,
                   MapEventPoiBlueprint, DefenderBlueprint, AbilityDefenderBlueprint, ExpeditionContentBlueprint,
                   ExpeditionMapTicketBlueprint, ExpeditionModifierBlueprint, TowerBlueprint, ModeLevelBlueprint,
                   ModeThemeBlueprint>(container);
    // The town, money and rewards
    BindBlueprints<BuildingBlueprint, TownBlueprint, WorkerBlueprint, ResourceGeneratorBlueprint, ResourceBlueprint,
                   ItemDropRateTableBlueprint, LootPoolTablesBlueprint, ExchangePackageBlueprint, ShopLayoutBlueprint>(
        container);
    // Readers are passed as types, so a misspelt name stops the build, while a reader left out of
    // the lists still compiles and is simply not bound here.
    BindBlueprints<GachaBlueprint, InterstitialBlueprint>(container);
    // Quests and passes
    BindBlueprints<MainQuestBlueprint, SideQuestBlueprint, AchievementBlueprint, PlayerLevelAchievementBlueprint,
                   DailyQuestBlueprint, BattlePassQuestBlueprint, QuestConfig, BattlePassMileStoneBlueprint,
                   ElitePassBlueprint, NewbieEventBlueprint>(container);
    // A list may hold a single reader, so a new subject can have its own call.
    BindBlueprints<EventTimelineBlueprint>(container);
    // Screens
    BindBlueprints<PlayerLevelProgressionBlueprint, FeatureBlueprint>(container);
    // These tables serve presentation: currency headers, tooltips, haptics, sounds and links.
    // AssetToDeeplinkBlueprint finds the id of a link for an asset, so it is bound together with
    // DeepLinkBlueprint.
    BindBlueprints<CommunityBlueprint, CurrencyHeaderBlueprint, CommonToolTipBlueprint, HapticPresetBlueprint,
                   SoundLifecycleBlueprint, DeepLinkBlueprint, AssetToDeeplinkBlueprint>(container);
}

} // namespace Game
