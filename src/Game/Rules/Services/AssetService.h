#pragma once
// Display data of assets: icon, name, description, rarity colour, possible contents. An asset is named by its id and
// type: "gold" and "Currency", "W_Sword" and "Item".
//
//     View->icon->Sprite = assets.GetIcon(cost.CostAssetId, cost.PaymentType);      // assets: an AssetService&
//     Localize(View->txtName, DefaultTable, assets.GetName(reward.AssetId, reward.AssetType));
//
// Names and descriptions are localisation keys, icons are asset addresses.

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

    // ---- All assets
    bool Exists(const std::string& id, std::string_view type) const; // true for types without a table
    std::string GetIconPath(const std::string& id, std::string_view type) const;
    std::string GetName(const std::string& id, std::string_view type) const;
    std::string GetDescription(const std::string& id, std::string_view type, int currentLevel = 1) const;
    std::string GetLocalizedName(const std::string& id, std::string_view type) const; // the localised text
    Name GetIcon(const std::string& id, std::string_view type) const;                 // never empty

    // ---- Items
    const ItemRecord& GetItemRecord(const std::string& id) const;
    bool IsItemWeapon(const std::string& id) const { return weapons.ContainsKey(id); }
    std::vector<const ItemRecord*> GetAllItemRecords() const;
    std::vector<WeaponAbilityRecord> GetWeaponAbilityRecords(const std::string& id) const;
    // One line for each ability.
    std::string GetItemAbilityName(const std::string& id) const;
    std::string GetItemAbilityType(const std::string& id) const;
    std::string GetItemAbilityDescription(const std::string& id, int level) const;
    // A new item for previews and drops. Null when the asset is not an item.
    std::shared_ptr<Item> GetItemModel(const Asset& asset, int level, int currentLevel) const;
    std::shared_ptr<Item> GetItemModel(const std::string& blueprintId, Rarity rarity, int initialLevel,
                                       int currentLevel) const;
    static std::string GetPrimarySynergyId(const ItemRecord* record); // its first trait; empty: none
    static std::string GetPrimarySynergyId(const Item* item) {
        return GetPrimarySynergyId(item ? item->StaticData : nullptr);
    }

    // ---- Rarity
    static Rarity GetAssetRarity(const Asset& asset);
    Color GetAssetRarityColor(Rarity rarity) const;
    Color GetAssetRarityColor(const Asset& asset) const { return GetAssetRarityColor(GetAssetRarity(asset)); }
    Name GetAssetRarityBg(Rarity rarity) const; // background of the item card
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

    // All assets that a payout can contain, each once with its total amount. A gacha is one asset, or with `fullExpand`
    // everything that can be drawn from it, in its best rarity.
    AssetList GetPossiblePayoutAssets(const PayoutRows& payouts, bool fullExpand = false) const;

private:
    AssetList ContentOf(const GachaRecord& gacha, float draws, bool fullExpand) const;
    // Abilities of an item, each with its level in the item's table.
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
