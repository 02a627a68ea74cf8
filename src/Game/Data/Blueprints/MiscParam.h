/*
 * Holds the game-wide settings as typed members instead of keyed rows. REFLECT gives the base
 * class the names of the members, so a setting travels from the table row of that name into its
 * member and is then read directly. Only the hit colour needs a further step: it is stored as
 * text, and EnemyHitColor converts it on request.
 */
#pragma once
// Global parameters of the game: the table "MiscParam", one row per member. Take it as a constructor parameter.

#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// Passes itself to the base as the template argument, which lets the base work with the members of
// this class at compile time.
class MiscParam : public GenericBlueprintReaderByCol<MiscParam> {
public:
    BLUEPRINT_TABLE(MiscParam, "MiscParam")

    // The backpack and its screen
    Vector2 BackpackMaximumSize;                             // columns and rows
    std::vector<int> FinalBackPackSize, StarterBackPackSize; // cells
    Vector3 StartGridPosition;
    std::string InventoryMapAddress, BonusBlockAddress, BlockOfItemViewAddress, ItemHolderViewControllerAddress;
    Vector2 BagDeltaSize;
    // Numbers need the explicit 0: without it they would be indeterminate until a value is loaded,
    // whereas strings, vectors and maps start empty by themselves. Do the same for new members.
    float GridPositionRatio = 0;
    Vector3 RayCastDirection;
    float DistanceError = 0, MaxValidMoveDistance = 0;
    int DefaultInventoryCount = 0;
    std::vector<std::string> StorageVisibleCategories;

    // Places
    Vector3 DefaultCharacterPosition, TownCharacterPosition;
    std::vector<std::string> DefaultUnlockZone;
    std::string ZoneTownId;
    float SwitchModeAwaitTime = 0;

    // Screens, sounds and links
    std::string FrameAddress, ButtonClickSound, DefaultCurrency;
    OrderedMap<std::string, std::string> CurrencyToPurchaseParticlePrefab;
    std::string DeeplinkPrefix, HapticPresetReceiveDamage, NoQuestText;
    std::vector<std::string> IgnorePayoutIdsInRewardPopup;
    int InterstitialCollapsedVisibleCount = 0;
    // Android identifies an app by its package name and the iOS store by a numeric id, which is
    // kept as text here.
    std::string RatingAndroidPackageName, RatingIosAppId;
    float MailFetchCooldownSeconds = 0;

    // The hero at the start, and auto-play
    std::string ItemIdOnStartGame, DefaultCharacter, MainStoryCharacterId, RegenFullHealthAbility;
    // Being a map, it holds one rarity per key, so the same key can't be listed with two rarities.
    OrderedMap<std::string, Rarity> MainStoryItem;
    float JoyStickWaitToIdleTime = 0, IdleVisionRange = 0, IdleAttackRange = 0;
    std::string IdleFeatureId, ExpeditionFeatureId, GameModeFeatureId;
    // These start from 15, 20 and 20 instead of 0, and stay in force for as long as nothing
    // overwrites them.
    float OutOfCombatMovementSpeed = 15, OutOfCombatMovementAcceleration = 20, OutOfCombatMovementDeceleration = 20;

    // Weapons around the hero
    float ShowWeaponRange = 0, DelayHideWeapon = 0;
    std::string DummyEnemyId;
    float WeaponDistanceGrowth = 0, WeaponDistanceDefault = 0, WeaponExtendCap = 0, WeaponExtendStart = 0;
    float WeaponStartAngle = 0;
    float EnemyInWeaponRangePadding = 2;

    // Enemies
    float EnemyGuardThreshold = 0, DistanceToEnemyNearby = 0;
    // Kept as the text of the table; use EnemyHitColor() to get a colour from it.
    std::string EnemyHitColorHex;
    float EnemyHitFlashDuration = 0;
    int EnemyHitFlashCount = 0;

    // Loot, and items lost at death
    float EditItemDropRange = 0, PickUpItemDropRange = 0;
    int CoinMultiplier = 0; // value of one coin on the ground
    int RewardInitialLevelCap = 0;
    float MaxEffectiveDropLuck = 0, DropLuckHalfSaturation = 0;
    float MinDeathDropGoldPercent = 0, MaxDeathDropGoldPercent = 0, DeathDropGoldStepPercent = 0;
    float ExpDeathDropPercent = 0, BaseItemDeathDropPercent = 0, StepItemDeathDropPercent = 0;
    std::vector<std::string> AllStatSynergy;

    // Exchange packages behind buttons
    std::string SpeedUpBuildingPackageId, SpeedUpBuildingAdsPackageId, RevivePackageId, SpeedUpSalvagePackageId;
    std::string SpeedUpSalvageAdsPackageId, RerollModifierAdsPackageId, TowerDoubleRewardPackageId;
    std::string DefenderDoubleRewardPackageId, DefenderRerollPackageId, MineDoubleRewardPackageId;

    // Parses the text anew on each call, so the result follows any change of EnemyHitColorHex; a
    // caller that needs it often can keep the returned value. White is the fallback whenever
    // ParseColor yields no colour.
    Color EnemyHitColor() const { return ParseColor(EnemyHitColorHex).value_or(Color::White()); }

    // Keep this list in step with the members: a new setting needs its declaration above and its
    // name here. The names are also those of the table rows, so a rename has to cover all three
    // places, including the differing spellings Backpack and BackPack.
    REFLECT(MiscParam, BackpackMaximumSize, FinalBackPackSize, StarterBackPackSize, StartGridPosition,
            InventoryMapAddress, BonusBlockAddress, BlockOfItemViewAddress, ItemHolderViewControllerAddress,
            BagDeltaSize, GridPositionRatio, RayCastDirection, DistanceError, MaxValidMoveDistance,
            DefaultInventoryCount, StorageVisibleCategories, DefaultCharacterPosition, TownCharacterPosition,
            DefaultUnlockZone, ZoneTownId, SwitchModeAwaitTime, FrameAddress, ButtonClickSound, DefaultCurrency,
            CurrencyToPurchaseParticlePrefab, DeeplinkPrefix, HapticPresetReceiveDamage, NoQuestText,
            IgnorePayoutIdsInRewardPopup, InterstitialCollapsedVisibleCount, RatingAndroidPackageName, RatingIosAppId,
            MailFetchCooldownSeconds, ItemIdOnStartGame, DefaultCharacter, MainStoryCharacterId, RegenFullHealthAbility,
            MainStoryItem, JoyStickWaitToIdleTime, IdleVisionRange, IdleAttackRange, IdleFeatureId, ExpeditionFeatureId,
            GameModeFeatureId, OutOfCombatMovementSpeed, OutOfCombatMovementAcceleration,
            OutOfCombatMovementDeceleration, ShowWeaponRange, DelayHideWeapon, DummyEnemyId, WeaponDistanceGrowth,
            WeaponDistanceDefault, WeaponExtendCap, WeaponExtendStart, WeaponStartAngle, EnemyInWeaponRangePadding,
            EnemyGuardThreshold, DistanceToEnemyNearby, EnemyHitColorHex, EnemyHitFlashDuration, EnemyHitFlashCount,
            EditItemDropRange, PickUpItemDropRange, CoinMultiplier, RewardInitialLevelCap, MaxEffectiveDropLuck,
            DropLuckHalfSaturation, MinDeathDropGoldPercent, MaxDeathDropGoldPercent, DeathDropGoldStepPercent,
            ExpDeathDropPercent, BaseItemDeathDropPercent, StepItemDeathDropPercent, AllStatSynergy,
            SpeedUpBuildingPackageId, SpeedUpBuildingAdsPackageId, RevivePackageId, SpeedUpSalvagePackageId,
            SpeedUpSalvageAdsPackageId, RerollModifierAdsPackageId, TowerDoubleRewardPackageId,
            DefenderDoubleRewardPackageId, DefenderRerollPackageId, MineDoubleRewardPackageId)
};

} // namespace Game
