// Payment, payout and requirement services for items.
#include "Engine/Data/JsonObjects.h"
#include "Game/Data/Blueprints/Modes.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Services/NewId.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/OneCallServices.h"
#include "Game/Rules/UserData/StarUpgrade.h"
#include "Game/Rules/UserData/UserData.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace {

bool IsWhole(float value) { return value == std::trunc(value); }

using Items = std::vector<std::shared_ptr<Item>>;

// Pays with the first items of a list. Returns the missing amount.
float PayWithItems(InventoryManager& inventory, const Items& items, float value, const char* location) {
    // For a value of 5 and 3 items, all 3 are removed and 2 is returned. Nothing is given back
    // when the list falls short, so VerifyCost has to be asked first. A negative value takes
    // nothing.
    int wanted = std::max(0, ToInt(value)), paid = std::min(wanted, static_cast<int>(items.size()));
    for (int i = 0; i < paid; ++i) inventory.RemoveItemFromStorage(items[i]->Id, location);
    return static_cast<float>(wanted - paid);
}

// Pays with unused items of one blueprint, the oldest first.
class InventoryPaymentService : public IPaymentService {
public:
    InventoryPaymentService(InventoryManager& inventory, const UserDataManager& user)
        : inventory(inventory), user(user) {}
    std::string_view PaymentType() const override { return PaymentTypes::Item; }
    bool VerifyCost(const std::string& blueprintId, float value) const override {
        // A fraction is ignored: a cost of 2.9 needs 2 items.
        return static_cast<float>(FreeItems(blueprintId).size()) >= std::trunc(value);
    }
    // The items are picked anew at the time of payment, not remembered from VerifyCost. The id is
    // taken by value, because a coroutine can outlive the caller's string.
    Task<float> MakePayment(std::string blueprintId, float value) override {
        co_return PayWithItems(inventory, FreeItems(blueprintId), value, "unknown");
    }

private:
    // Items with the same time keep their order, thanks to the stable sort. ChangeItemEquipState
    // renews AddTime, so an item equipped or taken off lately moves towards the end.
    Items FreeItems(const std::string& blueprintId) const {
        Items items = user.GetSpareItems();
        std::erase_if(items, [&](const auto& item) { return item->BlueprintId != blueprintId; });
        std::ranges::stable_sort(items, {}, &Item::AddTime);
        return items;
    }
    InventoryManager& inventory;
    const UserDataManager& user;
};

// Pays for a star upgrade. The cost id isn't an item kind but a text that StarUpgradeCost parses,
// and the parsed cost itself picks the items to spend.
class ItemStarUpgradeMaterialPaymentService : public IPaymentService {
public:
    ItemStarUpgradeMaterialPaymentService(InventoryManager& inventory, const UserDataManager& user)
        : inventory(inventory), user(user) {}
    std::string_view PaymentType() const override { return StarUpgradeCost::Type; }
    bool VerifyCost(const std::string& costId, float value) const override {
        // A cost of 0 or less is met even with an id that can't be parsed. A fraction such as 2.5
        // is refused however many materials there are, whereas InventoryPaymentService would cut
        // it to 2.
        return value <= 0 || (IsWhole(value) && static_cast<float>(Materials(costId).size()) >= value);
    }
    Task<float> MakePayment(std::string costId, float value) override {
        co_return PayWithItems(inventory, Materials(costId), value, StaticValue::Location::UpgradeItemStar);
    }

private:
    Items Materials(const std::string& costId) const {
        const auto cost = StarUpgradeCost::TryParseCostAssetId(costId);
        // An id that can't be parsed gives no materials, so a positive cost fails the check and a
        // payment reports the full amount as missing.
        return cost ? cost->PayableMaterials(inventory, user) : Items();
    }
    InventoryManager& inventory;
    const UserDataManager& user;
};

// ---- Payouts

// Rounded up: a fraction of an item counts as one.
int ItemCount(const Asset& asset) { return ToInt(std::ceil(asset.Amount)); }

// Turns an asset into new items, each with its own id and rolled stats. An ItemAsset brings its
// rarity and initial level along; for a plain asset the drop service rolls the rarity.
class InventoryPayoutService : public IPayoutService {
public:
    InventoryPayoutService(InventoryManager& inventory, const UserDataManager& user, DropTableService& drops)
        : inventory(inventory), user(user), drops(drops) {}
    std::string_view AssetType() const override { return StaticValue::AssetDefaultType::Item; }
    // Granted items ignore the storage limit; only drops on the ground wait for space.
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string location) override {
        const std::string& id = asset->AssetId;
        const auto* described = dynamic_cast<const ItemAsset*>(asset.get());
        const int playerLevel = user.PlayerLevelValue();
        const int initialLevel = user.ResolveRewardInitialLevel(described ? described->InitialLevel : 0);
        for (int i = 0; i < ItemCount(*asset); ++i) {
            // The roll sits inside the loop, so 2.5 plain items become 3 that can differ in
            // rarity.
            const Rarity rarity = described ? described->Rarity : drops.RollRarity(playerLevel, playerLevel, 0);
            // A repeated id would throw, so each item gets a fresh one. The first true lifts the
            // storage limit, the second rolls modifiers. The item starts at level 1, while
            // initialLevel picks the row its base stats are scaled by.
            inventory.AddItemToStorage(NewItemId(id), id, 1, initialLevel, rarity, location, true, true);
        }
        co_return;
    }

private:
    InventoryManager& inventory;
    const UserDataManager& user;
    DropTableService& drops;
};

// Grants an item spelled out in full: AssetId holds JSON and not an id. The source is read from it
// too, so the location passed in goes unused.
class SpecificItemPayoutService : public IPayoutService {
public:
    SpecificItemPayoutService(InventoryManager& inventory, const UserDataManager& user)
        : inventory(inventory), user(user) {}
    std::string_view AssetType() const override { return StaticValue::AssetDefaultType::ItemSpecificAsset; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        const auto told = ReadJson<ItemSpecificAsset>(asset->AssetId);
        const std::string& id = told.BlueprintId;
        // A level below 1 stands for the player's level. Likewise, a rarity of None becomes
        // Common, without a roll.
        const int level = told.CurrentLevel < 1 ? user.PlayerLevelValue() : told.CurrentLevel;
        const int initialLevel = user.ResolveRewardInitialLevel(told.InitialLevel);
        const Rarity rarity = told.Rarity == Rarity::None ? Rarity::Common : told.Rarity;
        for (int i = 0; i < ItemCount(*asset); ++i)
            inventory.AddItemToStorage(NewItemId(id), id, level, initialLevel, rarity, told.FromSource, true, true);
        co_return;
    }

private:
    InventoryManager& inventory;
    const UserDataManager& user;
};

// Granted maps have the player's level, as granted items do.
class TicketPayoutService : public IPayoutService {
public:
    TicketPayoutService(InventoryManager& inventory, const UserDataManager& user,
                        const ExpeditionMapTicketBlueprint& maps, const ExpeditionContentBlueprint& contents)
        : inventory(inventory), user(user), maps(maps), contents(contents) {}
    std::string_view AssetType() const override { return StaticValue::AssetDefaultType::Ticket; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        // The level is the player's, clamped by the map's content. If the map or its content has
        // no row, the ticket is granted all the same, with its default level.
        const auto* map = maps.TryGetValue(asset->AssetId);
        const auto* content = map ? contents.TryGetValue(map->ContentId) : nullptr;
        for (int i = 0; i < ToInt(asset->Amount); ++i) {
            auto ticket = std::make_shared<Ticket>();
            // AddExpeditionTicket replaces a ticket of the same id, so each one needs its own.
            ticket->Id = NewGuid();
            ticket->BlueprintId = asset->AssetId;
            if (content) ticket->CurrentLevel = content->ClampLevel(user.PlayerLevelValue());
            inventory.AddExpeditionTicket(ticket);
        }
        co_return;
    }

private:
    InventoryManager& inventory;
    const UserDataManager& user;
    const ExpeditionMapTicketBlueprint& maps;
    const ExpeditionContentBlueprint& contents;
};

// Both calls are needed: the flag lets kinds found later raise the bonuses, and the check grants
// those for what is already collected, or clears them when isUnlocked is false.
void UnlockCollections(InventoryManager& inventory, bool isUnlocked) {
    inventory.SetUnlockCollections(isUnlocked);
    inventory.CheckCurrentCollectionLevel(isUnlocked);
}

// ---- Requirements

class ItemSalvageRequirementValidator : public IRequirementValidator {
public:
    explicit ItemSalvageRequirementValidator(const InventoryManager& inventory) : inventory(inventory) {}
    std::string_view Type() const override { return StaticValue::RequirementType::ItemSalvage; }
    int CurrentValue(const RequirementsRecord& record) const override {
        // RequirementId names one item, not a kind, so the value is 1 or 0.
        return inventory.HaveItem(record.RequirementId);
    }
    // Owning the item is enough; no amount from the record is looked at.
    bool IsMet(const RequirementsRecord& record) const override { return inventory.HaveItem(record.RequirementId); }

private:
    const InventoryManager& inventory;
};

// Counts EligibleMaterials, whereas the payment service for the same type spends PayableMaterials,
// so a changed rule concerns both. An id that can't be parsed counts as 0.
class ItemStarUpgradeMaterialRequirementValidator : public IRequirementValidator {
public:
    ItemStarUpgradeMaterialRequirementValidator(const InventoryManager& inventory, const UserDataManager& user)
        : inventory(inventory), user(user) {}
    std::string_view Type() const override { return StarUpgradeCost::Type; }
    int CurrentValue(const RequirementsRecord& record) const override {
        const auto cost = StarUpgradeCost::TryParseCostAssetId(record.RequirementId);
        return cost ? static_cast<int>(cost->EligibleMaterials(inventory, user).size()) : 0;
    }

private:
    const InventoryManager& inventory;
    const UserDataManager& user;
};

} // namespace

void InstallItemPayouts(Container& container) {
    InjectionUtils::BindAll<IPaymentService, InventoryPaymentService, ItemStarUpgradeMaterialPaymentService>(container);
    InjectionUtils::BindAll<IPayoutService, InventoryPayoutService, SpecificItemPayoutService, TicketPayoutService>(
        container);
    InjectionUtils::BindAll<IRequirementValidator, ItemSalvageRequirementValidator,
                            ItemStarUpgradeMaterialRequirementValidator>(container);
    // As a payment, this type works in reverse: it can be paid at any time, and paying it locks
    // the collection and takes its bonuses away. The payout below grants them.
    BindPayment<InventoryManager>(
        container, StaticValue::PaymentPayoutType::UnlockCollection, [](auto&, auto&, float) { return true; },
        [](auto& inventory, auto&, float) { UnlockCollections(inventory, false); });
    BindPayout<InventoryManager>(
        container, StaticValue::PaymentPayoutType::UnlockCollection,
        [](auto& inventory, auto&) { UnlockCollections(inventory, true); },
        [](auto&) { return PayoutLine{Texts::PayoutUnlockCollection}; });
}

} // namespace Game
