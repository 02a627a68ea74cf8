/*
 * Builds a container with the game's real services and tables, which tests use by deriving from
 * Player or by creating one. The steps have a fixed order: the constructor only binds, Load starts
 * the services and reads the data, and EnterWorld gives the selected hero an entity and applies
 * the bonuses. A test can change bindings, saves or records between the constructor and Load. Stat
 * and StatOf read from the world's entities, so they need EnterWorld first, while Place and
 * TakeOut keep the inventory and the backpack in step.
 */
#pragma once
// Fixture: a player with the game's tables and no save, and a world for the hero.

#include "Engine/Async/Loop.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Entities/Worlds.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Blueprints.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserData.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/DataManager/DataManagerInstaller.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/Utilities/ApplicationVersionService.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

// Weapon entities with nothing but stats.
struct PlainWeapons : IWeaponFactory {
    // Copies the item's current stats to a new entity and adds it to the owner's list of linked
    // entities. Ensure creates that list for the first weapon.
    Entity CreateEntity(World& world, const std::shared_ptr<Item>& item, Entity owner) override {
        StatHashMap stats;
        for (auto [name, value] : item->GetCurrentStatsDict()) stats.Add(name, value);
        Entity weapon = world.Create(LocalTransform{}, WorldTransform{}, std::move(stats));
        world.Ensure<LinkedEntity>(owner).push_back({weapon});
        return weapon;
    }
};

struct Player {
    Player() {
        InstallApplicationServices(services);
        InstallDataManager(services);
        // Takes the place of the binding made by the installer. The folder is empty by default,
        // and a test that wants a real one sets the member before Load.
        services.Rebind<LocalSaveConfig>().FromInstance(saves);
        services.DeclareSignal<AuthStateChangedSignal>();
        services.Bind<IAuthService>().FromFactory([] { return MakeEditorAuthService("test"); });
        BindGameBlueprints(services);
        DeclareGameSignals(services.Signals());
        InstallWallet(services);
        InstallTransactions(services);
        services.Bind<AssetService>();
        services.Bind<PayServices>();
        InstallRandomRewards(services);
        InstallUserData(services);
        services.Bind<IWeaponFactory>().To<PlainWeapons>();
    }
    ~Player() {
        // The default world is a global pointer that would outlive this object. It is cleared only
        // if it still points here, so another Player's world is left alone.
        if (DefaultWorld() == &world) SetDefaultWorld(nullptr);
    }

    // Records set before this call count as loaded from a save.
    void Load() {
        services.Start();
        services.Resolve<MasterDataManager>().InitializeAllRegisteredDataManagers().Result();
    }
    void EnterWorld() {
        SetDefaultWorld(&world);
        Character& hero = *user().GetSelectedCharacter();
        // The base stats are those of level 1, whatever level the hero has.
        hero.CurrentStats = hero.StaticData->GetLevelRecordOrNull(1)->GetStatDictionary();
        StatHashMap stats;
        for (auto [name, value] : hero.CurrentStats) stats.Add(name, value);
        // The entity gets a stat map of its own, so effects put on it later don't change
        // CurrentStats. It must exist before the bonuses are initialized.
        hero.CharacterEntity = world.Create(LocalTransform{}, WorldTransform{}, std::move(stats));
        // This work goes on over several frames, so the loop is moved on by hand until it is done;
        // nothing else would drive it here.
        Task<> ready = user().InitializeBonuses();
        while (!ready.IsDone()) loop.Update(0.01f);
        ready.Result();
    }

    UserDataManager& user() { return services.Resolve<UserDataManager>(); }
    InventoryManager& inventory() { return services.Resolve<InventoryManager>(); }
    float Stat(Name name) {
        return world.Get<StatHashMap>(user().GetSelectedCharacter()->CharacterEntity).Current(name);
    }
    float StatOf(const std::string& itemId, Name name) {
        return world.Get<StatHashMap>(inventory().GetSpecificItem(itemId)->ItemEntity).Current(name);
    }
    // Adds a new item and places it in the backpack, as the backpack's screen does.
    std::shared_ptr<Item> Place(const std::string& itemId, const std::string& blueprintId, int cell) {
        // Forced in, so a full storage can't make the next lines fail.
        inventory().AddItemToStorage(itemId, blueprintId, 1, 1, Rarity::Common, "", true, false);
        inventory().ChangeItemEquipState(itemId, true);
        user().AddItemToBackpack(itemId, ItemRotation::Up, cell, blueprintId);
        return inventory().GetSpecificItem(itemId);
    }
    // Undoes the two steps of Place in reverse order. The item stays in storage.
    void TakeOut(const std::string& itemId) {
        user().RemoveItemFromBackpack(itemId);
        inventory().ChangeItemEquipState(itemId, false);
    }

    // Members are destroyed from the bottom up, so the services go before the world and the loop
    // they work with. Keep this order when adding one.
    Loop loop;
    LocalSaveConfig saves{""};
    World world{"Test"};
    Container services;
    CurrentContainer current{services};
};

} // namespace Game
