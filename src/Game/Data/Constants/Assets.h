#pragma once
// What can be owned, paid and granted, as tables and saves call it. Odd spellings are those of the data.

namespace Game::StaticValue {

inline constexpr char Any[] = "any";

// Ids of the wallet
namespace CurrencyType {
inline constexpr char Gold[] = "gold", Gem[] = "gem", UpgradeMaterial[] = "item_upgrade_mat",
                      ShardType[] = "shard_type", BpPoint[] = "bp_point", ElitePassExp[] = "elite_pass_exp",
                      PremiumChestKey[] = "premium_chest_key";
} // namespace CurrencyType

// Kinds of things that can be granted
namespace AssetDefaultType {
inline constexpr char Miner[] = "Miner", Exp[] = "Exp", Worker[] = "Worker", Currency[] = "Currency",
                      Ticket[] = "Ticket", Item[] = "Item", Ability[] = "Ability", Pool[] = "Pool",
                      LockedResource[] = "LockedResource", Rarity[] = "Rarity", Modifier[] = "Modifier",
                      Stat[] = "Stat", None[] = "None", Misc[] = "Misc", Heal[] = "Heal", Gacha[] = "Gacha",
                      Time[] = "Time", ItemSpecificAsset[] = "ItemSpecificAsset";
} // namespace AssetDefaultType

} // namespace Game::StaticValue
