#pragma once
// What prices and rewards need of the rest of the game. The inventory, the heroes, the town and the screens each
// implement theirs and call its Install function below; until then their keys have no service, and say so.
//
//     container.BindInterfacesAndSelf<TownManager, ITownEconomy>();
//     InstallTownEconomy(container);

#include "Engine/Base/Clock.h"
#include "Engine/Inject/Container.h"
#include "Game/Data/Blueprints/ItemProgress.h"

namespace Game {

// An item of the inventory, as far as prices look at it.
struct StoredItem {
    std::string Id, BlueprintId;
    int Star = 0;
    std::string PrimaryTrait; // the first that its table row names
    DateTime AddTime;
    bool IsBusy = false; // it may not be given away: it lies in a pack, or is being salvaged
};

struct NewItem {
    std::string Id, BlueprintId;
    int CurrentLevel = 1, InitialLevel = 1;
    Game::Rarity Rarity = Game::Rarity::Common;
    std::string Source;
    bool ForceAdd = false; // also when the inventory is full
};

class IItemStorage {
public:
    virtual ~IItemStorage() = default;
    virtual std::vector<StoredItem> GetStoredItems() const = 0;
    virtual bool HaveItem(const std::string& itemId) const = 0;
    virtual void RemoveItemFromStorage(const std::string& itemId, const std::string& location) = 0;
    virtual void AddItemToStorage(const NewItem& item) = 0; // with modifiers rolled anew
    virtual void SetUnlockCollections(bool isUnlocked) = 0; // and counts the collections' levels again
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

// How well a resource generator works; the town's generators have these two.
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

// Tells the player why he could not pay.
class IPaymentToasts {
public:
    virtual ~IPaymentToasts() = default;
    virtual std::string GetLocalizedName(const std::string& assetId, const std::string& assetType) const = 0;
    virtual void ShowText(const std::string& key, const std::vector<std::string>& arguments) = 0;
};

void InstallItemEconomy(Container& container); // IItemStorage, IHeroProgress
void InstallHeroEconomy(Container& container); // IHeroProgress
void InstallTownEconomy(Container& container); // ITownEconomy, IItemStorage for what is salvaged

} // namespace Game
