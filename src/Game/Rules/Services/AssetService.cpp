/*
 * Looks up what the game shows about an asset: icon, name, description, rarity, and the possible
 * contents of payouts. The asset type chooses the table, and the id chooses the row. Some lookups
 * fall back to the id or a default image, while those through `GetDataById` have no fallback here
 * and need a known id. Item models and payout lists are built anew on each call, but item records
 * are handed out as references or pointers into the tables. `GetPossiblePayoutAssets` expands
 * pools and gachas, the latter through `ContentOf`, and merges equal assets.
 */
#include "Game/Rules/Services/AssetService.h"

#include "Engine/Base/Ordered.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/Effects/LoadImageHelper.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {

namespace Kind = StaticValue::AssetDefaultType;
namespace Bonus = StaticValue::PaymentPayoutType;

// "Health" becomes "GameIcons[Health]".
std::string GameIcon(std::string_view name) { return Format("GameIcons[{0}]", name); }

// A plain `Asset` has no field for rarity, so the item is rebuilt as an `ItemAsset`. Its initial
// level stays -1, which stands for the player's level.
std::shared_ptr<ItemAsset> ItemOf(const Asset& asset, Rarity rarity) {
    auto item = std::make_shared<ItemAsset>(asset.AssetId, asset.Amount, asset.AssetType);
    item->Rarity = rarity;
    return item;
}

} // namespace

// ---- All assets

bool AssetService::Exists(const std::string& id, std::string_view type) const {
    // Currencies and miners share one table. The pointer found becomes true, and null becomes
    // false.
    if (type == Kind::Currency || type == Kind::Miner) return resources.TryGetValue(id);
    if (type == Kind::Item) return weapons.TryGetValue(id) || equipment.TryGetValue(id);
    if (type == Kind::Modifier) return modifiers.TryGetValue(id);
    if (type == Kind::Ability) return abilities.TryGetValue(id);
    if (type == Kind::Gacha) return gachas.TryGetValue(id);
    if (type == Kind::Ticket) return tickets.TryGetValue(id);
    // A pool exists if it yields at least one asset. Types without a check here, such as `Exp` and
    // `Worker`, count as existing whatever their id.
    return type != Kind::Pool || !pools.SampleAllMaxValues(id).empty();
}

std::string AssetService::GetIconPath(const std::string& id, std::string_view type) const {
    if (type == Kind::Currency || type == Kind::Miner) return wallet.GetStaticData(id).Icon;
    if (type == Kind::Item) return GetItemRecord(id).Icon;
    if (type == Kind::Modifier) return modifiers.GetDataById(id).Icon;
    if (type == Kind::Ability) return abilities.GetDataById(id).Icon;
    if (type == Kind::Exp) return "exp";
    if (type == Kind::Worker) return "worker";
    // The pointer is null for other types as well as for an unknown gacha. Both go on to the
    // ticket lookup and end with the id itself as the path.
    if (auto* gacha = type == Kind::Gacha ? gachas.TryGetValue(id) : nullptr) return gacha->Icon;
    auto* ticket = type == Kind::Ticket ? tickets.TryGetValue(id) : nullptr;
    return ticket ? ticket->Icon : id;
}

// The result is also the key that `GetLocalizedName` looks up, so it is not yet translated. A type
// without a branch here gives its id.
std::string AssetService::GetName(const std::string& id, std::string_view type) const {
    if (type == Kind::Currency || type == Kind::Miner) return wallet.GetStaticData(id).Name;
    if (type == Kind::Item) return GetItemRecord(id).Name;
    if (type == Kind::Exp) return Texts::ResourceNameExp;
    if (type == Kind::Worker) return Texts::ResourceNameWorker;
    if (auto* gacha = type == Kind::Gacha ? gachas.TryGetValue(id) : nullptr) return gacha->Name;
    auto* ticket = type == Kind::Ticket ? tickets.TryGetValue(id) : nullptr;
    return ticket ? ticket->Name : id;
}

std::string AssetService::GetDescription(const std::string& id, std::string_view type, int currentLevel) const {
    if (type == Kind::Currency || type == Kind::Miner) return wallet.GetStaticData(id).Description;
    if (type == Kind::Item) return GetItemRecord(id).Description;
    // Only abilities use `currentLevel`; other types have one description for all levels.
    if (type == Kind::Ability) return abilities.GetDataById(id).GetLevelRecord(currentLevel).LevelDescription;
    if (type == Kind::Exp) return Texts::ResourceDescExp;
    if (type == Kind::Worker) return Texts::ResourceDescWorker;
    // Returns early, since the end of the method would show the id as text.
    if (type == Kind::Modifier) return "";
    if (auto* gacha = type == Kind::Gacha ? gachas.TryGetValue(id) : nullptr) return gacha->Description;
    auto* ticket = type == Kind::Ticket ? tickets.TryGetValue(id) : nullptr;
    return ticket ? ticket->Description : id;
}

std::string AssetService::GetLocalizedName(const std::string& id, std::string_view type) const {
    const std::string name = GetName(id, type);
    // The name is both key and fallback, so a name without a translation is shown as it stands.
    return LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, name, name);
}

Name AssetService::GetIcon(const std::string& id, std::string_view type) const {
    return LoadImageHelper::LoadLocalSprite(GetIconPath(id, type));
}

// ---- Items

const ItemRecord& AssetService::GetItemRecord(const std::string& id) const {
    // Weapons come first, so an id present in both tables means the weapon. An id in neither goes
    // to `GetDataById`; `Exists` with the item type can tell beforehand.
    if (auto* weapon = weapons.TryGetValue(id)) return *weapon;
    return equipment.GetDataById(id);
}

std::vector<const ItemRecord*> AssetService::GetAllItemRecords() const {
    std::vector<const ItemRecord*> all;
    // The pointers lead into the tables and are valid only as long as the tables keep their
    // records.
    for (const auto& [id, weapon] : weapons) all.push_back(&weapon);
    for (const auto& [id, item] : equipment) all.push_back(&item);
    return all;
}

std::vector<WeaponAbilityRecord> AssetService::GetWeaponAbilityRecords(const std::string& id) const {
    auto* weapon = weapons.TryGetValue(id);
    // Empty for anything but a weapon, so equipment abilities are not found this way.
    return weapon ? weapon->WeaponAbilities : std::vector<WeaponAbilityRecord>();
}

// Joins one text for each ability of an item, in table order; `line` chooses what is shown of the
// ability. Two abilities give "first\nsecond", with no break at the end.
template<class Line> std::string AssetService::AbilityLines(const std::string& itemId, Line line) const {
    std::string text;
    auto add = [&](const std::string& ability) {
        if (!text.empty()) text += '\n';
        text += line(abilities.GetDataById(ability));
    };
    // Weapons and equipment keep their abilities in different fields, but both name rows of the
    // same ability table.
    if (auto* weapon = weapons.TryGetValue(itemId)) {
        for (const WeaponAbilityRecord& ability : weapon->WeaponAbilities) add(ability.WeaponAbilityName);
    } else {
        for (const auto& ability : equipment.GetDataById(itemId).Abilities) add(ability.AbilityName);
    }
    return text;
}

std::string AssetService::GetItemAbilityName(const std::string& id) const {
    return AbilityLines(id, [](const AbilityRecord& ability) { return ability.Name; });
}

std::string AssetService::GetItemAbilityType(const std::string& id) const {
    return AbilityLines(id, [](const AbilityRecord& ability) { return EnumText(ability.Type); });
}

std::string AssetService::GetItemAbilityDescription(const std::string& id, int level) const {
    return AbilityLines(id, [&](const AbilityRecord& ability) {
        // Only weapon abilities are described by level; equipment shows the general text.
        if (!IsItemWeapon(id)) return ability.Description;
        const auto& levels = ability.LevelRecords;
        // The level is used as an index from 0 and kept in range: with three records, level 7
        // shows the last and -1 the first. The empty case must come first, because the upper limit
        // would then be -1, below the lower one.
        return levels.empty() ? ""
                              : levels[std::clamp<int>(level, 0, static_cast<int>(levels.size()) - 1)].LevelDescription;
    });
}

std::shared_ptr<Item> AssetService::GetItemModel(const Asset& asset, int level, int currentLevel) const {
    if (asset.AssetType != Kind::Item) return nullptr;
    // An item asset that carries no rarity becomes a Common item.
    return GetItemModel(asset.AssetId, GetAssetRarity(asset), level, currentLevel);
}

std::shared_ptr<Item> AssetService::GetItemModel(const std::string& blueprintId, Rarity rarity, int initialLevel,
                                                 int currentLevel) const {
    auto item = std::make_shared<Item>();
    // Points to the table's record without copying it, so the table must outlive the item.
    item->StaticData = &GetItemRecord(blueprintId);
    item->Rarity = rarity;
    item->BlueprintId = blueprintId;
    // A new id on each call, so two models of the same blueprint are different items.
    item->Id = NewGuid();
    // Levels are stored as given; values below 1 are not replaced by the player's level here.
    item->CurrentLevel = currentLevel;
    item->InitialLevel = initialLevel;
    return item;
}

std::string AssetService::GetPrimarySynergyId(const ItemRecord* record) {
    if (!record) return {};
    // Skips empty entries: the traits "" and "fire" give "fire". A null record or one without a
    // named trait gives an empty string.
    auto trait = std::ranges::find_if(record->Traits, [](const std::string& one) { return !one.empty(); });
    return trait == record->Traits.end() ? std::string() : *trait;
}

// ---- Rarity

Rarity AssetService::GetAssetRarity(const Asset& asset) {
    // Must come before the type check, which would answer `None` for a gacha. The result is the
    // highest rarity that can be drawn.
    if (auto* draws = dynamic_cast<const GachaAsset*>(&asset)) return draws->Rarity;
    if (asset.AssetType != Kind::Item) return Rarity::None;
    auto* item = dynamic_cast<const ItemAsset*>(&asset);
    // An item held in a plain `Asset` has no rarity of its own and counts as Common.
    return item ? item->Rarity : Rarity::Common;
}

Color AssetService::GetAssetRarityColor(Rarity rarity) const {
    auto* record = rarities.TryGetValue(rarity);
    return ExtensionServices::ConvertStringToColor(record ? record->HexColorCode : "");
}

Name AssetService::GetAssetRarityBg(Rarity rarity) const {
    auto* record = rarities.TryGetValue(rarity);
    // A rarity without a row gets the background of common items.
    return LoadImageHelper::LoadLocalSprite(record ? record->AssetItemBgPath : "img - bg common asset item");
}

Name AssetService::GetGachaItemRarityBg(const Asset& asset) const {
    // For a gacha, this is the card of its best possible rarity.
    auto* record = rarities.TryGetValue(GetAssetRarity(asset));
    return LoadImageHelper::LoadLocalSprite(record ? record->GachaAssetItemBgPath : "card_normal");
}

// ---- The town, prices

Name AssetService::GetResourceIcon(const std::string& id) const {
    // The locked resource is its own icon name and skips the table.
    return id == Kind::LockedResource ? id : resources.GetDataById(id).Icon;
}

Name AssetService::GetBuildingIcon(const std::string& id, int level) const {
    return buildings.GetDataById(id).GetLevelRecord(level).IconPath;
}

Name AssetService::GetBuildingIconByType(ResourceBuildingType type) const {
    // Level 1 represents the whole building type.
    return GetBuildingIcon(buildings.GetBuildingIdByType(type), 1);
}

Name AssetService::GetBuildingRequirementIcon(const std::string& id, std::string_view type, float amount) const {
    if (type == Kind::Currency || type == StaticValue::RequirementType::GatherMine)
        return wallet.GetStaticData(id).Icon;
    // For this requirement the amount is a building level, so 3.0 shows the building as it looks
    // at level 3. Fractions are cut off.
    if (type == StaticValue::RequirementType::BuildingLevel) return GetBuildingIcon(id, static_cast<int>(amount));
    return id;
}

Name AssetService::GetBuildingBonusIcon(std::string_view id, std::string_view type) {
    // Bonuses other than player stats have one icon for each type; player stats are told apart by
    // their id.
    if (type != Bonus::PlayerPercentStat && type != Bonus::PlayerFlatStat) return GameIcon(type);
    if (id == "MaxHealth") return GameIcon("Health");
    // Two stat ids share the attack icon.
    if (id == "Damage" || id == "AttackDamage") return GameIcon("Attack");
    return GameIcon(id);
}

Name AssetService::GetPackageCostIcon(const CostRecord& cost) const {
    if (cost.PaymentType == PaymentTypes::Currency) return wallet.GetStaticData(cost.CostAssetId).Icon;
    if (cost.PaymentType == PaymentTypes::Item) return GetItemRecord(cost.CostAssetId).Icon;
    if (cost.PaymentType == PaymentTypes::IAP) return "iconIAP";
    if (cost.PaymentType == PaymentTypes::Ads) return "icon_ads";
    // For any other payment type, the cost's asset id itself serves as the icon name.
    return cost.CostAssetId;
}

std::string AssetService::GetItemDescription(const std::string& bonusId, const std::string& bonusType,
                                             float amount) const {
    // A list of one asset goes in, and its description is the first entry. `at` throws if no
    // description comes back.
    return transactions.GeneratePayoutDescription({std::make_shared<Asset>(bonusId, amount, bonusType)}).at(0);
}

// Lists what a gacha can give, or a single chest standing for it.
AssetList AssetService::ContentOf(const GachaRecord& gacha, float draws, bool fullExpand) const {
    OrderedMap<std::string, std::shared_ptr<Asset>> found;
    for (const GachaRarityRecord& row : gacha.RarityRecords) {
        if (row.DropPoolId.empty()) continue;
        for (auto& asset : pools.SampleAllMaxValues(row.DropPoolId)) {
            const bool isItem = asset->AssetType == Kind::Item;
            // The key is taken before the row's rarity is applied, and a new key starts with a
            // null pointer.
            std::shared_ptr<Asset>& shown = found[asset->GetGroupableKey()];
            // Other assets keep their first entry. An item is replaced only by a row of higher
            // rarity: found as Common and later in a higher row, it is shown with the higher one.
            // Amounts are not added up here.
            if (shown && (!isItem || GetAssetRarity(*shown) >= row.Rarity)) continue;
            shown = isItem ? ItemOf(*asset, row.Rarity) : std::move(asset);
        }
    }
    AssetList content;
    for (auto& [key, asset] : found) content.push_back(std::move(asset));
    // A gacha with only one possible asset shows that asset instead of a chest, even without full
    // expansion. With no content at all, the chest is shown.
    if (fullExpand || content.size() == 1) return content;
    auto chest = std::make_shared<GachaAsset>(gacha.GachaId, draws, Kind::Gacha);
    chest->Rarity = gacha.HighestRarity();
    return {chest};
}

AssetList AssetService::GetPossiblePayoutAssets(const PayoutRows& payouts, bool fullExpand) const {
    OrderedMap<std::string, std::shared_ptr<Asset>> merged;
    auto add = [&](std::shared_ptr<Asset> asset) {
        // `emplace` does not replace an entry with the same key, so its amount grows instead: rows
        // of 100 and 50 of one currency become a single asset of 150.
        auto [place, isNew] = merged.emplace(asset->GetGroupableKey(), asset);
        if (!isNew) place->second->Amount += asset->Amount;
    };
    for (const auto& payout : payouts) {
        const auto amount = static_cast<float>(payout->GetAmount());
        if (payout->AssetType == Kind::Pool) {
            for (auto& asset : pools.SampleAllMaxValues(payout->PayoutAssetId, amount)) add(std::move(asset));
        } else if (auto* gacha =
                       payout->AssetType == Kind::Gacha ? gachas.TryGetValue(payout->PayoutAssetId) : nullptr) {
            // Assets from different gachas and pools meet in the same map, so what several rows
            // can give is merged too.
            for (auto& asset : ContentOf(*gacha, amount, fullExpand)) add(std::move(asset));
        } else {
            // Also reached by a gacha id without a table row, which then appears as a plain asset
            // of the gacha type.
            add(std::make_shared<Asset>(payout->PayoutAssetId, amount, payout->AssetType));
        }
    }
    AssetList assets;
    for (auto& [key, asset] : merged) assets.push_back(std::move(asset));
    return assets;
}

} // namespace Game
