#pragma once
// Asset types with data of their own: items, gacha draws, ascend bonuses, POI rewards.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// A new item.
struct ItemAsset : Asset {
    using Asset::Asset;
    std::string GetGroupableKey() const override {
        return Format("{0}\n{1}\n{2}", Asset::GetGroupableKey(), static_cast<int>(Rarity), InitialLevel);
    }

    Game::Rarity Rarity = Game::Rarity::None;
    int InitialLevel = -1;            // below 1: the player's level
    bool ForceAddToInventory = false; // even if the inventory is full
    REFLECT_DERIVED(ItemAsset, Asset, Rarity, InitialLevel, ForceAddToInventory)
};

// A new item with a level.
struct ItemLevelAsset final : ItemAsset {
    using ItemAsset::ItemAsset;
    int CurrentLevel = 0; // below 1: the player's level
    REFLECT_DERIVED(ItemLevelAsset, ItemAsset, CurrentLevel)
};
// Its JSON text is the asset id of an "ItemSpecificAsset".
struct ItemSpecificAsset {
    std::string BlueprintId;
    int CurrentLevel = 0, InitialLevel = 0; // below 1: the player's level
    Game::Rarity Rarity = Game::Rarity::None;
    std::string FromSource;
    REFLECT(ItemSpecificAsset, BlueprintId, CurrentLevel, InitialLevel, Rarity, FromSource)
};

// Draws from a gacha, displayed as one asset.
struct GachaAsset final : Asset {
    using Asset::Asset;
    std::string GetGroupableKey() const override {
        return Format("{0}\n{1}", Asset::GetGroupableKey(), static_cast<int>(Rarity));
    }

    Game::Rarity Rarity = Game::Rarity::None; // highest rarity that can be drawn
    REFLECT_DERIVED(GachaAsset, Asset, Rarity)
};

// Bonus of a hero's ascension.
struct AscendAsset : Asset {
    using Asset::Asset;
    std::string HeroId;
    REFLECT_DERIVED(AscendAsset, Asset, HeroId)
};

// Reward of a POI.
struct PoiRewardAsset : Asset {
    using Asset::Asset;
    std::string PoiId;
    REFLECT_DERIVED(PoiRewardAsset, Asset, PoiId)
};

} // namespace Game
