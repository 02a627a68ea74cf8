// Payment, payout and requirement services for items.
#include "Engine/Data/JsonObjects.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Services/NewId.h"
#include "Game/Rules/Services/OneCallServices.h"
#include "Game/Rules/Services/StarUpgrade.h"

namespace Game {

namespace {

// Tells 3 from 2.5, for costs that can't be paid in fractions.
bool IsWhole(float value) { return value == std::trunc(value); }

// Pays with the first items of a list. Returns the missing amount.
float PayWithItems(IItemStorage& storage, const std::vector<std::string>& ids, float value, const char* location) {
    // Pays what it can: a value of 5 with 3 ids removes 3 items and returns 2. A negative value
    // removes nothing and returns 0.
    int wanted = std::max(0, ToInt(value)), paid = std::min(wanted, static_cast<int>(ids.size()));
    for (int i = 0; i < paid; ++i) storage.RemoveItemFromStorage(ids[i], location);
    return static_cast<float>(wanted - paid);
}

// Pays with unused items of one blueprint, the oldest first.
class InventoryPaymentService : public IPaymentService {
public:
    explicit InventoryPaymentService(IItemStorage& storage) : storage(storage) {}
    std::string_view PaymentType() const override { return PaymentTypes::Item; }
    bool VerifyCost(const std::string& blueprintId, float value) const override {
        // A fraction of the cost is dropped: a value of 2.9 is met by 2 free items.
        return static_cast<float>(FreeItems(blueprintId).size()) >= std::trunc(value);
    }
    Task<float> MakePayment(std::string blueprintId, float value) override {
        // The list is built anew, as the inventory may have changed since VerifyCost. A shortage
        // does not stop the payment; the caller learns of it from the returned rest.
        co_return PayWithItems(storage, FreeItems(blueprintId), value, "unknown");
    }

private:
    std::vector<std::string> FreeItems(const std::string& blueprintId) const {
        auto items = storage.GetStoredItems();
        // Items that are equipped or being salvaged are left out here, so verifying and paying
        // both ignore them.
        std::erase_if(items, [&](const StoredItem& item) { return item.IsBusy || item.BlueprintId != blueprintId; });
        // The sort is stable, so items added at the same time keep their storage order and the
        // choice is repeatable.
        std::stable_sort(items.begin(), items.end(), [](auto& a, auto& b) { return a.AddTime < b.AddTime; });
        std::vector<std::string> ids;
        for (const StoredItem& item : items) ids.push_back(item.Id);
        return ids;
    }
    IItemStorage& storage;
};

// Pays for star upgrades with other items. The cost id is not a blueprint id: StarUpgradeCost
// parses it and picks the items that may be used up.
class ItemStarUpgradeMaterialPaymentService : public IPaymentService {
public:
    explicit ItemStarUpgradeMaterialPaymentService(IItemStorage& storage) : storage(storage) {}
    std::string_view PaymentType() const override { return StarUpgradeCost::Type; }
    bool VerifyCost(const std::string& costId, float value) const override {
        // Stricter than the plain item cost: 1.5 is refused however many materials there are. A
        // cost of zero or less is met even if its id can't be parsed.
        return value <= 0 || (IsWhole(value) && static_cast<float>(Materials(costId).size()) >= value);
    }
    Task<float> MakePayment(std::string costId, float value) override {
        co_return PayWithItems(storage, Materials(costId), value, StaticValue::Location::UpgradeItemStar);
    }

private:
    std::vector<std::string> Materials(const std::string& costId) const {
        auto cost = StarUpgradeCost::TryParseCostAssetId(costId);
        // An id that can't be parsed yields no materials, so a positive cost fails the check, and
        // paying it removes nothing.
        return cost ? cost->PayableMaterials(storage) : std::vector<std::string>();
    }
    IItemStorage& storage;
};

// ---- Payouts

// Rounded up: a fraction of an item counts as one.
int ItemCount(const Asset& asset) { return ToInt(std::ceil(asset.Amount)); }

// Creates new inventory items from a blueprint id. An ItemAsset states the initial level and
// rarity; for a plain asset the level follows the player and the rarity is rolled.
class InventoryPayoutService : public IPayoutService {
public:
    InventoryPayoutService(IItemStorage& storage, IHeroProgress& heroes, DropTableService& drops)
        : storage(storage), heroes(heroes), drops(drops) {}
    std::string_view AssetType() const override { return StaticValue::AssetDefaultType::Item; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string location) override {
        auto* described = dynamic_cast<ItemAsset*>(asset.get());
        // Each item is built separately with its own id. Three undescribed items also get three
        // separate rarity rolls, so they may differ. An amount of 2.2 gives 3 items, zero or less
        // gives none.
        for (int i = 0; i < ItemCount(*asset); ++i) {
            NewItem item;
            item.Id = NewItemId(asset->AssetId);
            item.BlueprintId = asset->AssetId;
            // 0 stands for "not configured" and lets the hero side choose the level.
            item.InitialLevel = heroes.ResolveRewardInitialLevel(described ? described->InitialLevel : 0);
            // There is no enemy here, so the player's level is passed for both sides, which makes
            // the level gap zero; luck is 0 too.
            item.Rarity =
                described ? described->Rarity : drops.RollRarity(heroes.PlayerLevel(), heroes.PlayerLevel(), 0);
            item.Source = location;
            item.ForceAdd = true; // granted items ignore the storage limit; only drops on the ground wait for space
            storage.AddItemToStorage(item);
        }
        co_return;
    }

private:
    IItemStorage& storage;
    IHeroProgress& heroes;
    DropTableService& drops;
};

// Grants an item described completely by its asset: AssetId holds JSON, not an id. The source
// comes from that JSON, so the location passed in is ignored.
class SpecificItemPayoutService : public IPayoutService {
public:
    SpecificItemPayoutService(IItemStorage& storage, IHeroProgress& heroes) : storage(storage), heroes(heroes) {}
    std::string_view AssetType() const override { return StaticValue::AssetDefaultType::ItemSpecificAsset; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        auto told = ReadJson<ItemSpecificAsset>(asset->AssetId);
        NewItem item;
        item.BlueprintId = told.BlueprintId;
        // Below 1 means the player's level. The initial level has its own rule in
        // ResolveRewardInitialLevel, which also applies a limit, so the two may differ.
        item.CurrentLevel = told.CurrentLevel < 1 ? heroes.PlayerLevel() : told.CurrentLevel;
        item.InitialLevel = heroes.ResolveRewardInitialLevel(told.InitialLevel);
        // A missing rarity becomes Common; unlike the service above, nothing is rolled.
        item.Rarity = told.Rarity == Rarity::None ? Rarity::Common : told.Rarity;
        item.Source = told.FromSource;
        item.ForceAdd = true;
        // All copies share the description and differ only in their id, which must be new for
        // each.
        for (int i = 0; i < ItemCount(*asset); ++i) {
            item.Id = NewItemId(told.BlueprintId);
            storage.AddItemToStorage(item);
        }
        co_return;
    }

private:
    IItemStorage& storage;
    IHeroProgress& heroes;
};

// ---- Requirements

class ItemSalvageRequirementValidator : public IRequirementValidator {
public:
    explicit ItemSalvageRequirementValidator(IItemStorage& storage) : storage(storage) {}
    std::string_view Type() const override { return StaticValue::RequirementType::ItemSalvage; }
    // RequirementId is the id of one particular stored item, not of a blueprint, so the value is 1
    // or 0.
    int CurrentValue(const RequirementsRecord& record) const override { return storage.HaveItem(record.RequirementId); }
    bool IsMet(const RequirementsRecord& record) const override { return storage.HaveItem(record.RequirementId); }

private:
    IItemStorage& storage;
};

// Reports how many materials the player has for a star upgrade. It counts EligibleMaterials,
// whereas the payment service above takes its items from PayableMaterials, so keep the two apart
// when changing either.
class ItemStarUpgradeMaterialRequirementValidator : public IRequirementValidator {
public:
    explicit ItemStarUpgradeMaterialRequirementValidator(IItemStorage& storage) : storage(storage) {}
    std::string_view Type() const override { return StarUpgradeCost::Type; }
    int CurrentValue(const RequirementsRecord& record) const override {
        auto cost = StarUpgradeCost::TryParseCostAssetId(record.RequirementId);
        // An id that can't be parsed counts as no materials.
        return cost ? static_cast<int>(cost->EligibleMaterials(storage).size()) : 0;
    }

private:
    IItemStorage& storage;
};

} // namespace

// Besides IItemStorage, the services bound here need IHeroProgress and DropTableService to be
// available when they are created.
void InstallItemEconomy(Container& container) {
    InjectionUtils::BindAll<IPaymentService, InventoryPaymentService, ItemStarUpgradeMaterialPaymentService>(container);
    InjectionUtils::BindAll<IPayoutService, InventoryPayoutService, SpecificItemPayoutService>(container);
    InjectionUtils::BindAll<IRequirementValidator, ItemSalvageRequirementValidator,
                            ItemStarUpgradeMaterialRequirementValidator>(container);
    // The collection works as a switch: paying with it locks it, receiving it unlocks it. The
    // amount is ignored, and the check always passes, even if the collection is locked already.
    BindPayment<IItemStorage>(
        container, StaticValue::PaymentPayoutType::UnlockCollection, [](auto&, auto&, float) { return true; },
        [](auto& storage, auto&, float) { storage.SetUnlockCollections(false); });
    BindPayout<IItemStorage>(
        container, StaticValue::PaymentPayoutType::UnlockCollection,
        [](auto& storage, auto&) { storage.SetUnlockCollections(true); },
        [](auto&) { return PayoutLine{Texts::PayoutUnlockCollection}; });
}

} // namespace Game
