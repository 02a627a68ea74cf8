// Progress and keys shown on the cards of the game mode list.

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Modes.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Trials/GameModeList.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/Rules/UserData/TowerProgress.h"

namespace Game {

namespace {

// Base class for modes that are entered with a key.
class BaseGameModeDisplayProvider : public IGameModeItemDisplayProvider {
public:
    BaseGameModeDisplayProvider(const GameModeBlueprint& modes, ShopManager& shop, WalletManager& wallet)
        : modes(modes), shop(shop), wallet(wallet) {}

    // Without a cost asset the list is empty, which hides the currency row of the card. A currency
    // the wallet does not hold is still listed, with amount 0.
    std::vector<std::pair<std::string, int>> GetCurrencies() const override {
        const CostRecord cost = shop.GetPackageCost(PackageId());
        if (cost.CostAssetId.empty()) return {};
        const Currency* owned = wallet.Get(cost.CostAssetId);
        return {{cost.CostAssetId, owned ? owned->Get() : 0}};
    }

    // Finds the shortest wait among the options that are used up: with 3 hours and 1 hour left it
    // returns 1 hour. None is returned when there is no package or no option is waiting, and the
    // card then shows no refresh time.
    std::optional<TimeSpan> GetRefreshIn() const override {
        std::optional<TimeSpan> first;
        const ShopManager::Package key = shop.QueryExchangePackage(PackageId());
        for (size_t i = 0; key && i < key->PurchaseOptions.size(); ++i) {
            PurchaseOptionData& option = key->PurchaseOptions[i];
            // An option that can be bought now needs no countdown, and one with a RefreshLimitTime
            // below 1 is left out as well.
            if (option.IsAvailableToPurchase() || !option.Record || option.Record->RefreshLimitTime < 1) continue;
            // For the first match `value_or` supplies the option's own time, so it is compared
            // with itself and becomes the minimum.
            first = std::min(first.value_or(option.RefreshIn()), option.RefreshIn());
        }
        return first;
    }

    // One available option whose first cost is free is enough. Further costs are not looked at,
    // and the test for empty costs must stay ahead of `front()`.
    bool ShouldShowNotice() const override {
        const ShopManager::Package key = shop.QueryExchangePackage(PackageId());
        return key && std::ranges::any_of(key->PurchaseOptions, [](PurchaseOptionData& option) {
                   return option.Record && option.IsAvailableToPurchase() && !option.Record->Costs.empty() &&
                          option.Record->Costs.front().PaymentType == PaymentTypes::Free;
               });
    }

private:
    // ModeId comes from the derived class, so this cannot be called from the base constructor,
    // where that override is not yet in place. A mode without a row gives an empty id.
    std::string PackageId() const {
        const GameModeRecord* mode = modes.TryGetValue(std::string(ModeId()));
        return mode ? mode->PackageId : std::string();
    }

    const GameModeBlueprint& modes;
    ShopManager& shop;
    WalletManager& wallet;
};

class DefenderModeDisplayProvider final : public BaseGameModeDisplayProvider {
public:
    DefenderModeDisplayProvider(const GameModeBlueprint& modes, ShopManager& shop, WalletManager& wallet,
                                const DefenderBlueprint& defenders, const DefenderUserDataService& progress)
        : BaseGameModeDisplayProvider(modes, shop, wallet), defenders(defenders), progress(progress) {}
    std::string_view ModeId() const override { return "Defender"; }
    // Reports the saved stage of the first row in the table only. An empty table must return
    // early, because `begin()` then points to no row.
    std::optional<Information> GetInformation() const override {
        if (defenders.begin() == defenders.end()) return {};
        return Information{Texts::GameModeInfoDefenderStage, progress.GetSavedStage(defenders.begin()->first)};
    }

private:
    const DefenderBlueprint& defenders;
    const DefenderUserDataService& progress;
};

class TowerModeDisplayProvider final : public BaseGameModeDisplayProvider {
public:
    TowerModeDisplayProvider(const GameModeBlueprint& modes, ShopManager& shop, WalletManager& wallet,
                             const TowerBlueprint& towers, const TowerUserDataService& progress)
        : BaseGameModeDisplayProvider(modes, shop, wallet), towers(towers), progress(progress) {}
    std::string_view ModeId() const override { return "Tower"; }
    // Uses the first tower of the table, and none if the table is empty.
    std::optional<Information> GetInformation() const override {
        if (towers.begin() == towers.end()) return {};
        const auto& [id, tower] = *towers.begin();
        const int highest = static_cast<int>(tower.Floors.size());
        // The floor is capped at the number of floors: with 10 floors, a current floor of 11 is
        // shown as 10.
        return Information{Texts::GameModeInfoTowerFloor, std::min(progress.GetCurrentFloor(id), highest)};
    }

private:
    const TowerBlueprint& towers;
    const TowerUserDataService& progress;
};

// Expeditions are entered with map tickets instead of keys.
class ExpeditionModeDisplayProvider final : public IGameModeItemDisplayProvider {
public:
    explicit ExpeditionModeDisplayProvider(InventoryManager& inventory) : inventory(inventory) {}
    std::string_view ModeId() const override { return "Expedition"; }
    // Counts ticket entries by icon, so different tickets with the same picture share one amount:
    // two with icon A and one with icon B give A 2, B 1. A ticket without StaticData has no icon
    // to show and is not counted.
    std::vector<std::pair<std::string, int>> GetCurrencies() const override {
        OrderedMap<std::string, int> maps; // by icon
        for (const auto& [id, ticket] : inventory.GetExpeditionTickets()) {
            if (ticket->StaticData) ++maps[ticket->StaticData->Icon];
        }
        return {maps.begin(), maps.end()};
    }

private:
    InventoryManager& inventory;
};

} // namespace

// The card finds its provider by ModeId, so the order of these lines does not matter as long as
// the ids differ.
void RegisterModeDisplays(Container& project) {
    project.Bind<IGameModeItemDisplayProvider>().To<DefenderModeDisplayProvider>();
    project.Bind<IGameModeItemDisplayProvider>().To<ExpeditionModeDisplayProvider>();
    project.Bind<IGameModeItemDisplayProvider>().To<TowerModeDisplayProvider>();
}

} // namespace Game
