#pragma once
// Better items. A new star always succeeds and eats other items of the same trait; a new rarity is a gamble: the more
// material the player adds, the better his chance, and the material is gone either way.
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

void FireUpgradeRefreshSignals(SignalBus& signals); // everything that shows items looks again

// The next level, while its table has one and the hero is far enough for it.
class ItemLevelUpgradeService {
public:
    ItemLevelUpgradeService(const InventoryManager& inventory, UserDataManager& user, const UnlockManager& unlocks,
                            const ItemService& items, const ItemLevelToAttributeBlueprint& levels, PayServices& pay,
                            ToastMessageService& toasts, SignalBus& signals)
        : inventory(inventory), user(user), unlocks(unlocks), items(items), levels(levels), pay(pay), toasts(toasts),
          signals(signals) {}

    bool HasNextLevel(const Item& item) const { return IsInTable(item) && !IsCapReached(item); }
    std::vector<CostRecord> GetCost(const Item& item) const; // none without a next level
    Task<bool> Upgrade(std::string itemId);                  // false when it stays as it is; the player is told why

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
    const ItemStarUpgradeRecord* UpgradeRecord = nullptr; // none at the highest star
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
    // None for what has no record. Without a choice the oldest materials are taken.
    std::optional<ItemStarUpgradePlan> TryCreateUpgradePlan(const Item& item,
                                                            const std::vector<std::string>& materialIds = {}) const;
    bool HasNextStar(const Item& item) const; // one that it could get now, whatever it costs
    std::optional<Item> CreatePreviewAfterUpgrade(const Item& item) const;
    Task<bool> UpgradeStar(std::string itemId, std::vector<std::string> materialIds = {},
                           bool isRefreshAfterUpgrade = true);
    void RefreshAfterUpgrade();

    std::vector<std::shared_ptr<Item>> GetEligibleMaterialItems(const Item& target, int requiredStar) const;
    std::vector<std::string> AutoChooseMaterialItemIds(const Item& target, int requiredStar, int requiredCount) const;
    static bool IsMaterialCost(const CostRecord& cost);

private:
    // None when one of them names what is not there.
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

// What one material adds, in percent.
struct ItemRarityUpgradeCostContribution {
    std::string CostAssetId, PaymentType;
    int SelectedAmount = 0; // of which so many count
    float ChancePerUnit = 0, Chance = 0, MaxChanceFromThisCost = 0;
};
struct ItemRarityUpgradePlan {
    const ItemRarityUpgradeRecord* UpgradeRecord = nullptr;
    Rarity CurrentRarity = Rarity::None, TargetRarity = Rarity::None;
    float TotalChance = 0, MaxTotalChance = 0; // percent
    bool IsTargetAvailable = false, HasEnoughCosts = false;
    bool IsSelectionWithinCaps = true; // more material than that would be wasted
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
    using SelectedAmounts = OrderedMap<std::string, int>; // by material

    ItemRarityUpgradeService(InventoryManager& inventory, UserDataManager& user, TransactionManager& transactions,
                             const ItemRarityUpgradeBlueprint& upgrades, SignalBus& signals)
        : inventory(inventory), user(user), transactions(transactions), upgrades(upgrades), signals(signals) {}

    // How much of a material helps before its own limit, or the room that is left for it, is reached. Very much where
    // there is none.
    static int UsefulAmount(const ItemRarityUpgradeCostRecord& cost,
                            float room = std::numeric_limits<float>::infinity());
    // What the other materials leave of the highest chance, in percent.
    static float RoomForChance(const ItemRarityUpgradeRecord& record, const std::string& costAssetId,
                               const SelectedAmounts& amounts);
    // None for what cannot become any rarer.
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

// New extras for an item. Those at the locked places stay.
class ItemRerollService {
public:
    ItemRerollService(InventoryManager& inventory, UserDataManager& user, ItemService& items, PayServices& pay,
                      ShopManager* shop, const MiscParam& params, SignalBus& signals)
        : inventory(inventory), user(user), items(items), pay(pay), shop(shop), params(params), signals(signals) {}

    std::vector<CostRecord> GetCost(const Item& item, const std::vector<int>& locked) const;
    Task<bool> Reroll(std::string itemId, std::vector<int> locked); // false when it was not paid for
    // A film instead of the price, as often as the shop allows. He gets them when he has seen it to its end.
    bool HasFilm() const { return Film() != nullptr; }
    void RerollByFilm(const std::string& itemId, const std::vector<int>& locked, std::function<void()> whenEnded);

private:
    std::shared_ptr<ExchangePackageData> Film() const;
    void Apply(const std::string& itemId, const std::vector<int>& locked);

    InventoryManager& inventory;
    UserDataManager& user;
    ItemService& items;
    PayServices& pay;
    ShopManager* shop; // a game without one has no films
    const MiscParam& params;
    SignalBus& signals;
};

} // namespace Game
