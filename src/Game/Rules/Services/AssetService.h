#pragma once
// What the player sees of anything he can own, win or pay with: its picture, its name, the colour of its rarity, and
// all that a reward may turn out to be. An id and a type name a thing: "gold" and "Currency", "W_Sword" and "Item".
//
//     View->icon->Sprite = assets.GetIcon(cost.CostAssetId, cost.PaymentType);      // assets: an AssetService&
//     Localize(View->txtName, DefaultTable, assets.GetName(reward.AssetId, reward.AssetType));
//
// Names and descriptions are keys of the texts, pictures are addresses.

#include "Engine/Base/Math.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Gacha.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/Town.h"
#include "Game/Rules/Services/PoolSampler.h"
#include "Game/Rules/UserData/Types.h"

namespace Game {

class AssetService {
public:
    AssetService(const WalletManager& wallet, const TransactionManager& transactions, const WeaponBlueprint& weapons,
                 const EquipmentBlueprint& equipment, const AbilityBlueprint& abilities,
                 const BuildingBlueprint& buildings, const ResourceBlueprint& resources,
                 const ItemModifierBlueprint& modifiers, const RarityToAttributeBlueprint& rarities, PoolSampler& pools,
                 const ExpeditionMapTicketBlueprint& tickets, const GachaBlueprint& gachas)
        : wallet(wallet), transactions(transactions), weapons(weapons), equipment(equipment), abilities(abilities),
          buildings(buildings), resources(resources), modifiers(modifiers), rarities(rarities), pools(pools),
          tickets(tickets), gachas(gachas) {}

    // ---- Anything
    std::string GetIconPath(const std::string& id, std::string_view type) const;
    std::string GetName(const std::string& id, std::string_view type) const;
    std::string GetDescription(const std::string& id, std::string_view type, int currentLevel = 1) const;
    std::string GetLocalizedName(const std::string& id, std::string_view type) const; // the text itself
    Name GetIcon(const std::string& id, std::string_view type) const;                 // never nothing

    // ---- Items
    const ItemRecord& GetItemRecord(const std::string& id) const;
    bool IsItemWeapon(const std::string& id) const { return weapons.ContainsKey(id); }
    std::vector<const ItemRecord*> GetAllItemRecords() const;
    std::vector<WeaponAbilityRecord> GetWeaponAbilityRecords(const std::string& id) const;
    // A line for each ability.
    std::string GetItemAbilityName(const std::string& id) const;
    std::string GetItemAbilityType(const std::string& id) const;
    std::string GetItemAbilityDescription(const std::string& id, int level) const;
    // An item that nobody owns yet, to be shown or dropped. None when the asset is no item.
    std::shared_ptr<Item> GetItemModel(const Asset& asset, int level, int currentLevel) const;
    std::shared_ptr<Item> GetItemModel(const std::string& blueprintId, Rarity rarity, int initialLevel,
                                       int currentLevel) const;
    static std::string GetPrimarySynergyId(const ItemRecord* record); // its first trait; empty when it has none
    static std::string GetPrimarySynergyId(const Item* item) {
        return GetPrimarySynergyId(item ? item->StaticData : nullptr);
    }

    // ---- Rarity
    static Rarity GetAssetRarity(const Asset& asset);
    Color GetAssetRarityColor(Rarity rarity) const;
    Color GetAssetRarityColor(const Asset& asset) const { return GetAssetRarityColor(GetAssetRarity(asset)); }
    Name GetAssetRarityBg(Rarity rarity) const; // the card behind it
    Name GetAssetRarityBg(const Asset& asset) const { return GetAssetRarityBg(GetAssetRarity(asset)); }
    Name GetGachaItemRarityBg(const Asset& asset) const;

    // ---- The town, prices
    Name GetResourceIcon(const std::string& id) const;
    Name GetBuildingIcon(const std::string& id, int level) const;
    Name GetBuildingIconByType(ResourceBuildingType type) const;
    Name GetBuildingRequirementIcon(const std::string& id, std::string_view type, float amount) const;
    static Name GetBuildingBonusIcon(std::string_view id, std::string_view type);
    Name GetPackageCostIcon(const CostRecord& cost) const;
    std::string GetItemDescription(const std::string& bonusId, const std::string& bonusType, float amount) const;

    // Everything that a reward can give, each thing once with its whole amount. Draws from a chest are one thing, or with
    // `fullExpand` all that may lie in it.
    AssetList GetPossiblePayoutAssets(const PayoutRows& payouts, bool fullExpand = false) const;

private:
    AssetList ContentOf(const GachaRecord& gacha, float draws, bool fullExpand) const;
    // The abilities of an item, each with its level in the item's own table.
    template<class Line> std::string AbilityLines(const std::string& itemId, Line line) const;

    const WalletManager& wallet;
    const TransactionManager& transactions;
    const WeaponBlueprint& weapons;
    const EquipmentBlueprint& equipment;
    const AbilityBlueprint& abilities;
    const BuildingBlueprint& buildings;
    const ResourceBlueprint& resources;
    const ItemModifierBlueprint& modifiers;
    const RarityToAttributeBlueprint& rarities;
    PoolSampler& pools;
    const ExpeditionMapTicketBlueprint& tickets;
    const GachaBlueprint& gachas;
};

} // namespace Game
