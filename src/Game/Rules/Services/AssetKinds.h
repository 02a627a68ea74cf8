#pragma once
// Rewards that carry more than an id and an amount.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// A new item that is to be made.
struct ItemAsset : Asset {
    using Asset::Asset;
    std::string GetGroupableKey() const override {
        return Format("{0}\n{1}\n{2}", Asset::GetGroupableKey(), static_cast<int>(Rarity), InitialLevel);
    }

    Game::Rarity Rarity = Game::Rarity::None;
    int InitialLevel = -1;            // below 1: the player's level
    bool ForceAddToInventory = false; // also when it is full
    REFLECT_DERIVED(ItemAsset, Asset, Rarity, InitialLevel, ForceAddToInventory)
};

// One that comes at a level of its own.
struct ItemLevelAsset final : ItemAsset {
    using ItemAsset::ItemAsset;
    int CurrentLevel = 0; // below 1: the player's level
    REFLECT_DERIVED(ItemLevelAsset, ItemAsset, CurrentLevel)
};
// An asset of that type tells all of the item by its id, which is the JSON text of this.
struct ItemSpecificAsset {
    std::string BlueprintId;
    int CurrentLevel = 0, InitialLevel = 0; // below 1: the player's level
    Game::Rarity Rarity = Game::Rarity::None;
    std::string FromSource;
    REFLECT(ItemSpecificAsset, BlueprintId, CurrentLevel, InitialLevel, Rarity, FromSource)
};

// Draws from a chest, shown as one thing.
struct GachaAsset final : Asset {
    using Asset::Asset;
    std::string GetGroupableKey() const override {
        return Format("{0}\n{1}", Asset::GetGroupableKey(), static_cast<int>(Rarity));
    }

    Game::Rarity Rarity = Game::Rarity::None; // the best that may come
    REFLECT_DERIVED(GachaAsset, Asset, Rarity)
};

// A bonus that a hero gets when he ascends.
struct AscendAsset : Asset {
    using Asset::Asset;
    std::string HeroId;
    REFLECT_DERIVED(AscendAsset, Asset, HeroId)
};

// What a place on the map gives.
struct PoiRewardAsset : Asset {
    using Asset::Asset;
    std::string PoiId;
    REFLECT_DERIVED(PoiRewardAsset, Asset, PoiId)
};

} // namespace Game
