#pragma once
// Ids of currencies and asset types, spelled as in tables and saves.

namespace Game::StaticValue {

inline constexpr char Any[] = "any";

// Currencies of the wallet
namespace CurrencyType {
inline constexpr char Gold[] = "gold", Gem[] = "gem", UpgradeMaterial[] = "item_upgrade_mat",
                      ShardType[] = "shard_type", BpPoint[] = "bp_point", ElitePassExp[] = "elite_pass_exp",
                      PremiumChestKey[] = "premium_chest_key";
} // namespace CurrencyType

// Asset types
namespace AssetDefaultType {
inline constexpr char Miner[] = "Miner", Exp[] = "Exp", Worker[] = "Worker", Currency[] = "Currency",
                      Ticket[] = "Ticket", Item[] = "Item", Ability[] = "Ability", Pool[] = "Pool",
                      LockedResource[] = "LockedResource", Rarity[] = "Rarity", Modifier[] = "Modifier",
                      Stat[] = "Stat", None[] = "None", Misc[] = "Misc", Heal[] = "Heal", Gacha[] = "Gacha",
                      Time[] = "Time", ItemSpecificAsset[] = "ItemSpecificAsset";
} // namespace AssetDefaultType

} // namespace Game::StaticValue
