#pragma once
// Item upgrades: level, star, rarity, and rerolls of modifiers. A star upgrade always succeeds and uses up items of the
// same trait. A rarity upgrade has a chance that added material raises; the material is used up either way.
//
//     auto plan = stars.TryCreateUpgradePlan(*item, chosen);
//     if (plan && plan->CanUpgrade()) co_await stars.UpgradeStar(item->Id, chosen);

#include "Engine/Inject/SignalBus.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/UserData/Collectibles.h"

namespace Game {

class ExchangePackageData;
class InventoryManager;
class ItemCounterTypeToShardBlueprint;
class ItemService;
class MiscParam;
class PayServices;
class ShopManager;
class ToastMessageService;
class UnlockManager;
class UserDataManager;

void FireUpgradeRefreshSignals(SignalBus& signals); // refreshes everything that shows items

// Level upgrades, up to the end of the table and the cap of the player's level.
class ItemLevelUpgradeService {
public:
    ItemLevelUpgradeService(const InventoryManager& inventory, UserDataManager& user, const UnlockManager& unlocks,
                            const ItemService& items, const ItemLevelToAttributeBlueprint& levels, PayServices& pay,
                            ToastMessageService& toasts, SignalBus& signals)
        : inventory(inventory), user(user), unlocks(unlocks), items(items), levels(levels), pay(pay), toasts(toasts),
          signals(signals) {}

    bool HasNextLevel(const Item& item) const { return IsInTable(item) && !IsCapReached(item); }
    std::vector<CostRecord> GetCost(const Item& item) const; // empty when there is no next level
    Task<bool> Upgrade(std::string itemId);                  // false: not upgraded, the player has seen a toast

private:
    bool IsInTable(const Item& item) const;
    bool IsCapReached(const Item& item) const;

    const InventoryManager& inventory;
    UserDataManager& user;
    const UnlockManager& unlocks;
    const ItemService& items;
    const ItemLevelToAttributeBlueprint& levels;
    PayServices& pay;
    ToastMessageService& toasts;
    SignalBus& signals;
};

struct ItemStarUpgradePlan {
    int CurrentStar = 0, TargetStar = 0, TargetInitialLevel = 0;
    const ItemStarUpgradeRecord* UpgradeRecord = nullptr; // null at the highest star
    bool IsTargetAvailable = false, HasEnoughCosts = false;
    std::vector<CostRecord> CostRecords;

    bool CanUpgrade() const { return UpgradeRecord && IsTargetAvailable && HasEnoughCosts; }
};

class ItemStarUpgradeService {
public:
    ItemStarUpgradeService(InventoryManager& inventory, UserDataManager& user, ItemService& items,
                           TransactionManager& transactions, const ItemStarUpgradeBlueprint& upgrades,
                           const ItemCounterTypeToShardBlueprint& shards, SignalBus& signals)
        : inventory(inventory), user(user), items(items), transactions(transactions), upgrades(upgrades),
          shards(shards), signals(signals) {}

    static int GetMinimumInitialLevelForStar(int star) { return star < 1 ? 0 : 5 * star - 4; }
    // Empty for an item without a record. Without chosen materials the oldest ones are taken.
    std::optional<ItemStarUpgradePlan> TryCreateUpgradePlan(const Item& item,
                                                            const std::vector<std::string>& materialIds = {}) const;
    bool HasNextStar(const Item& item) const; // whatever it costs
    std::optional<Item> CreatePreviewAfterUpgrade(const Item& item) const;
    Task<bool> UpgradeStar(std::string itemId, std::vector<std::string> materialIds = {},
                           bool isRefreshAfterUpgrade = true);
    void RefreshAfterUpgrade();

    std::vector<std::shared_ptr<Item>> GetEligibleMaterialItems(const Item& target, int requiredStar) const;
    std::vector<std::string> AutoChooseMaterialItemIds(const Item& target, int requiredStar, int requiredCount) const;
    static bool IsMaterialCost(const CostRecord& cost);

private:
    // Empty when a material doesn't exist.
    std::optional<std::vector<CostRecord>> ResolveCosts(const Item& item, const std::vector<CostRecord>& costs,
                                                        const std::vector<std::string>& materialIds) const;

    InventoryManager& inventory;
    UserDataManager& user;
    ItemService& items;
    TransactionManager& transactions;
    const ItemStarUpgradeBlueprint& upgrades;
    const ItemCounterTypeToShardBlueprint& shards;
    SignalBus& signals;
};

// Chance that one material adds, in percent.
struct ItemRarityUpgradeCostContribution {
    std::string CostAssetId, PaymentType;
    int SelectedAmount = 0; // up to the useful amount
    float ChancePerUnit = 0, Chance = 0, MaxChanceFromThisCost = 0;
};
struct ItemRarityUpgradePlan {
    const ItemRarityUpgradeRecord* UpgradeRecord = nullptr;
    Rarity CurrentRarity = Rarity::None, TargetRarity = Rarity::None;
    float TotalChance = 0, MaxTotalChance = 0; // percent
    bool IsTargetAvailable = false, HasEnoughCosts = false;
    bool IsSelectionWithinCaps = true; // false: some of the material would be wasted
    std::vector<CostRecord> CostRecords;
    std::vector<ItemRarityUpgradeCostContribution> CostContributions;

    bool CanUpgrade() const {
        return UpgradeRecord && IsTargetAvailable && IsSelectionWithinCaps && HasEnoughCosts && !CostRecords.empty() &&
               TotalChance > 0;
    }
};
struct ItemRarityUpgradeResult {
    bool Attempted = false, Success = false;
    Rarity CurrentRarity = Rarity::None, TargetRarity = Rarity::None;
    float SuccessChance = 0, RollValue = 0;
    std::vector<CostRecord> CostRecords;
};

class ItemRarityUpgradeService {
public:
    using SelectedAmounts = OrderedMap<std::string, int>; // by material id

    ItemRarityUpgradeService(InventoryManager& inventory, UserDataManager& user, TransactionManager& transactions,
                             const ItemRarityUpgradeBlueprint& upgrades, SignalBus& signals)
        : inventory(inventory), user(user), transactions(transactions), upgrades(upgrades), signals(signals) {}

    // The amount of a material up to which it raises the chance, given its own limit and the `room` that is left, in
    // percent. INT_MAX without a limit.
    static int UsefulAmount(const ItemRarityUpgradeCostRecord& cost,
                            float room = std::numeric_limits<float>::infinity());
    // Percentage points that the other selected materials leave up to the highest chance.
    static float RoomForChance(const ItemRarityUpgradeRecord& record, const std::string& costAssetId,
                               const SelectedAmounts& amounts);
    // Empty when the item's rarity can't be raised.
    std::optional<ItemRarityUpgradePlan> TryCreateUpgradePlan(const Item& item, const SelectedAmounts& amounts) const;
    Task<ItemRarityUpgradeResult> UpgradeRarity(std::string itemId, SelectedAmounts amounts,
                                                bool isRefreshAfterUpgrade = true);
    void RefreshAfterUpgrade();

private:
    InventoryManager& inventory;
    UserDataManager& user;
    TransactionManager& transactions;
    const ItemRarityUpgradeBlueprint& upgrades;
    SignalBus& signals;
};

// Rerolls the modifiers of an item, except the locked ones.
class ItemRerollService {
public:
    ItemRerollService(InventoryManager& inventory, UserDataManager& user, ItemService& items, PayServices& pay,
                      ShopManager* shop, const MiscParam& params, SignalBus& signals)
        : inventory(inventory), user(user), items(items), pay(pay), shop(shop), params(params), signals(signals) {}

    std::vector<CostRecord> GetCost(const Item& item, const std::vector<int>& locked) const;
    Task<bool> Reroll(std::string itemId, std::vector<int> locked); // false: not paid
    // Reroll for a rewarded advertisement instead of the price, as often as the shop allows.
    bool HasFilm() const { return Film() != nullptr; }
    void RerollByFilm(const std::string& itemId, const std::vector<int>& locked, std::function<void()> whenEnded);

private:
    std::shared_ptr<ExchangePackageData> Film() const;
    void Apply(const std::string& itemId, const std::vector<int>& locked);

    InventoryManager& inventory;
    UserDataManager& user;
    ItemService& items;
    PayServices& pay;
    ShopManager* shop; // null: no rewarded advertisements
    const MiscParam& params;
    SignalBus& signals;
};

} // namespace Game
