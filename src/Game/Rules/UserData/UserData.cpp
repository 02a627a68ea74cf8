#include "Game/Rules/UserData/UserData.h"

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/NewId.h"
#include "Game/Rules/Services/OneCallServices.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/BlueprintWorkFlowDataManager.h"
#include "Game/Rules/UserData/HeroManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/Rules/UserData/SynergyManager.h"
#include "Game/Rules/UserData/SynergyPayouts.h"
#include "Game/Rules/UserData/TowerProgress.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Game {

SAVED_RECORD(TowerUserData)
SAVED_RECORD(BlueprintWorkFlowData)

namespace {

// ---- Interfaces for payment and payout services

class ItemStorage : public IItemStorage {
public:
    ItemStorage(InventoryManager& inventory, const UserDataManager& user) : inventory(inventory), user(user) {}
    std::vector<StoredItem> GetStoredItems() const override {
        std::vector<StoredItem> items;
        std::unordered_set<const Item*> spare;
        for (const auto& item : user.GetSpareItems()) spare.insert(item.get());
        for (auto& [id, item] : inventory.GetStorageItems()) {
            items.push_back({id, item->BlueprintId, item->GetItemStar(), AssetService::GetPrimarySynergyId(item.get()),
                             item->AddTime, !spare.contains(item.get())});
        }
        return items;
    }
    bool HaveItem(const std::string& itemId) const override { return inventory.HaveItem(itemId); }
    void RemoveItemFromStorage(const std::string& itemId, const std::string& location) override {
        inventory.RemoveItemFromStorage(itemId, location);
    }
    void AddItemToStorage(const NewItem& item) override {
        inventory.AddItemToStorage(item.Id, item.BlueprintId, item.CurrentLevel, item.InitialLevel, item.Rarity,
                                   item.Source, item.ForceAdd, true);
    }
    void SetUnlockCollections(bool isUnlocked) override {
        inventory.SetUnlockCollections(isUnlocked);
        inventory.CheckCurrentCollectionLevel(isUnlocked);
    }

private:
    InventoryManager& inventory;
    const UserDataManager& user;
};

class HeroProgress : public IHeroProgress {
public:
    explicit HeroProgress(UserDataManager& user) : user(user) {}
    int PlayerLevel() const override { return user.PlayerLevelValue(); }
    int ResolveRewardInitialLevel(int configuredLevel) const override {
        return user.ResolveRewardInitialLevel(configuredLevel);
    }
    void ReceiveExp(int amount) override { user.ReceiveExp(amount); }
    void AppendBonusStat(const BonusStatRecord& bonus) override { user.AppendBonusStat({bonus}, true, true, true); }
    void CheckApplyHeroBonuses(const std::string& heroId, const BonusStatRecord& bonus) override {
        user.CheckApplyHeroBonuses(heroId, {bonus});
    }

private:
    UserDataManager& user;
};

} // namespace

void InstallUserData(Container& project) {
    DeclareQuestSignals(project.Signals());
    project.DeclareSignal<CleanupRegionSceneHolderSignal, CollectionTriggerInventoryAbilitySignal,
                          InventoryManager::BackpackChangeSignal, InventoryManager::ItemChangeStateSignal,
                          RefreshNoticeSignal>();
    project.Bind<ItemService>();
    project.Bind<SynergyPayoutManager>();
    // The order matters: the heroes' starting items need an inventory with space.
    project.Bind<InventoryManager>().NonLazy();
    project.Bind<SynergyManager>().NonLazy();
    project.Bind<TowerUserDataService>().NonLazy();
    project.Bind<UserDataManager>().NonLazy();
    project.BindInterfacesAndSelf<HeroManager, IRequirementValidator>();
    project.Bind<UnlockManager>();
    project.BindInterfacesAndSelf<UserCommonManager, IOneTimeDropTracker>().NonLazy();

    project.Bind<BlueprintWorkFlowDataManager>().NonLazy();
    project.Bind<DefenderUserDataService>().NonLazy();
    project.Bind<ModeLevelUserDataService>().NonLazy();
    InstallSynergyPayouts(project);

    project.Bind<IItemStorage>().To<ItemStorage>();
    project.Bind<IHeroProgress>().To<HeroProgress>();
    BindPayout<InventoryManager>(project, StaticValue::AssetDefaultType::Ticket,
                                 [](InventoryManager& inventory, const Asset& maps) {
                                     for (int i = 0; i < ToInt(maps.Amount); ++i) {
                                         auto map = std::make_shared<Ticket>();
                                         map->Id = NewGuid();
                                         map->BlueprintId = maps.AssetId;
                                         inventory.AddExpeditionTicket(map);
                                     }
                                 });
    InstallItemEconomy(project);
    InstallHeroEconomy(project);
}

} // namespace Game
