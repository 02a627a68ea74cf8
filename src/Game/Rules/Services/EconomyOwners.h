#pragma once
// Interfaces through which payment and payout services reach inventory, heroes, town and toasts. Their owners implement
// them and call the Install function below; until then the keys have no service, which is logged.
//
//     container.BindInterfacesAndSelf<TownManager, ITownEconomy>();
//     InstallTownEconomy(container);

#include "Engine/Base/Clock.h"
#include "Engine/Inject/Container.h"
#include "Game/Data/Blueprints/ItemProgress.h"

namespace Game {

// An inventory item as payment services see it.
struct StoredItem {
    std::string Id, BlueprintId;
    int Star = 0;
    std::string PrimaryTrait; // first trait of its table row
    DateTime AddTime;
    bool IsBusy = false; // can't be given away: equipped or being salvaged
};

struct NewItem {
    std::string Id, BlueprintId;
    int CurrentLevel = 1, InitialLevel = 1;
    Game::Rarity Rarity = Game::Rarity::Common;
    std::string Source;
    bool ForceAdd = false; // even if the inventory is full
};

class IItemStorage {
public:
    virtual ~IItemStorage() = default;
    virtual std::vector<StoredItem> GetStoredItems() const = 0;
    virtual bool HaveItem(const std::string& itemId) const = 0;
    virtual void RemoveItemFromStorage(const std::string& itemId, const std::string& location) = 0;
    virtual void AddItemToStorage(const NewItem& item) = 0; // with newly rolled modifiers
    virtual void SetUnlockCollections(bool isUnlocked) = 0; // also recalculates the collection's levels
};

class IHeroProgress {
public:
    virtual ~IHeroProgress() = default;
    virtual int PlayerLevel() const = 0;
    virtual int ResolveRewardInitialLevel(int configuredLevel) const = 0; // below 1: the player's level, up to a limit
    virtual void ReceiveExp(int amount) = 0;
    virtual void AppendBonusStat(const BonusStatRecord& bonus) = 0; // to the selected hero
    virtual void CheckApplyHeroBonuses(const std::string& heroId, const BonusStatRecord& bonus) = 0;
};

// Efficiency of a resource generator or crafter.
struct GeneratorRates {
    float DecreaseInputRate = 0, IncreaseOutputRate = 0;
};

class ITownEconomy {
public:
    virtual ~ITownEconomy() = default;
    virtual std::vector<GeneratorRates*> GetAllResourceGenerator(const std::string& buildingType) = 0;
    virtual void UnlockResourceGenerator(const std::string& generatorId) = 0;
    virtual void ReducePeriod(float amount) = 0;
    virtual void IncreaseScrap(float amount) = 0;
    virtual int GetItemSalvageCap() const = 0;
    virtual void IncreaseItemSalvageCap(int amount) = 0;
    virtual void DequeueItemSalvageQueue(const std::string& itemId) = 0;
    virtual int GetMaxWorkerCount(const std::string& buildingType) const = 0;
    virtual void IncreaseWorkerCap(const std::string& buildingType, int amount) = 0;
    virtual void RemoveWorkerWhenDestroyBuilding(const std::string& buildingType, int count) = 0;
    virtual void AddRandomWorker() = 0;
    virtual void CompleteMinerAndStartCooldown(const std::string& resourceId, int amount,
                                               const std::string& minerId) = 0;
    virtual int GetMaxLevelOfBuilding(const std::string& buildingId) const = 0; // in the current town
};

// Tells the player why a payment failed.
class IPaymentToasts {
public:
    virtual ~IPaymentToasts() = default;
    virtual void TellMissing(const CostRecord& cost) = 0;
    virtual void ShowText(const std::string& key, const std::string& argument) = 0;
};

void InstallItemEconomy(Container& container); // IItemStorage, IHeroProgress
void InstallHeroEconomy(Container& container); // IHeroProgress
void InstallTownEconomy(Container& container); // ITownEconomy, IItemStorage for what is salvaged

} // namespace Game
