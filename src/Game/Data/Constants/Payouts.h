/*
 * Gives the service keys compile-time names, so a mistyped constant stops the build, whereas a
 * mistyped text would simply match nothing. Requirements have one namespace, payments and payouts
 * share the other.
 */
#pragma once
// Keys of the requirement, payment and payout services, as tables name them.

namespace Game::StaticValue {

// Requirement services
namespace RequirementType {
// "item_salvage" and "item_star_upgrade_material" also occur among the payment keys, so the text
// alone does not tell which kind of service is meant.
inline constexpr char CharacterLevel[] = "character_level", BuildingLevel[] = "building_level",
                      ItemSalvage[] = "item_salvage", ItemStarUpgradeMaterial[] = "item_star_upgrade_material",
                      GatherMine[] = "gather_mine", ItemAmount[] = "item_amount";
} // namespace RequirementType

// Payment and payout services
namespace PaymentPayoutType {
// GetNextHeroShardRequire compares a requirement's type with HeroShard from this group, so that
// text must equal the one in the level modifier table.
inline constexpr char WorkerCap[] = "worker_cap", ItemSalvagingCap[] = "item_salvaging_cap",
                      GenerateResourceIncreaseOutput[] = "generate_resource_increase_output",
                      GenerateResourceDecreaseInput[] = "generate_resource_decrease_input",
                      UnlockCurrency[] = "unlock_currency", PlayerFlatStat[] = "player_flat_stat",
                      PlayerPercentStat[] = "player_percent_stat", UnlockCollection[] = "unlock_collection",
                      IncreaseScrap[] = "increase_scrap", DecreaseSalvagePeriod[] = "decrease_salvage_period",
                      ItemSalvage[] = "item_salvage", ItemStarUpgradeMaterial[] = "item_star_upgrade_material",
                      HeroShard[] = "hero_shard", AscendBonusModifier[] = "ascend_bonus_modifier",
                      BonusModifier[] = "bonus_modifier";
} // namespace PaymentPayoutType

} // namespace Game::StaticValue
