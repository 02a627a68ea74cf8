#pragma once
// Inventory: items, tickets, and the collection of all item kinds ever owned.
//
//     inventory.AddItemToStorage(NewItemId("W_Sword"), "W_Sword", 1, 1, Rarity::Common, "dungeon", false, true);
//     subscriptions += signals.Subscribe<InventoryManager::ItemChangeStateSignal>([](auto& change) { … });

#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/UserData/Collectibles.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

class AssetService;
class ItemService;

// Abilities that a source grants to the hero. They replace the source's previous ones: ability → who → level.
struct CollectionTriggerInventoryAbilitySignal {
    std::string Type; // source
    OrderedMap<std::string, OrderedMap<std::string, int>> BonusAbilityIds;
};

class InventoryManager : public BaseDataManager<UserInventory> {
public:
    struct ItemChangeStateSignal {
        static constexpr char Acquire[] = "ACQUIRE", LevelUp[] = "LEVEL_UP", StarUp[] = "STAR_UP",
                              RarityUp[] = "RARITY_UP", Remove[] = "REMOVE";
        std::shared_ptr<Game::Item> Item;
        std::string State;
        std::string Location; // location tag: "dungeon", "upgrade_item_star"
    };
    struct BackpackChangeSignal {
        static constexpr char Add[] = "Added", Remove[] = "Removed";
        std::string ItemId, EquipmentId, Type; // EquipmentId: row in the tables
    };
    using Items = OrderedMap<std::string, std::shared_ptr<Item>>;

    InventoryManager(SignalBus& signals, const AssetService& assets, const WeaponBlueprint& weapons,
                     const EquipmentBlueprint& equipment, const HomeCollectionBlueprint& collections,
                     const ExpeditionMapTicketBlueprint& tickets, const MiscParam& params, ItemService& itemService)
        : signals(signals), assets(assets), weapons(weapons), equipment(equipment), collections(collections),
          tickets(tickets), params(params), itemService(itemService) {}
    void OnDataInitialized() override;

    // ---- Items by id. Adding an existing id is an error; a full storage accepts only forced items.
    void AddItemToStorage(const std::string& itemId, const std::string& blueprintId, int level, int initialLevel,
                          Rarity rarity, const std::string& source, bool force, bool isRollModifier);
    void AddItemToStorage(std::shared_ptr<Item> item, const std::string& source, bool force);
    bool CheckCanAddItem() const;
    bool ValidateCanAddItem(const std::string& itemId, bool force) const;
    void RemoveItemFromStorage(const std::string& itemId, const std::string& location);
    bool TryRemove(const std::string& itemId, const std::string& location);
    void RemoveAll();     // removes all items
    void ClearAllItems(); // also removes tickets and the collection

    bool HaveItem(const std::string& itemId) const;
    bool CheckItemInStorage(const std::string& itemId) const { return HaveItem(itemId); }
    bool HaveItemWithBlueprintId(const std::string& blueprintId) const;
    Items& GetStorageItems() { return Data->Storage; }
    std::shared_ptr<Item> GetSpecificItem(const std::string& itemId) const; // throws if it doesn't exist
    std::vector<std::shared_ptr<Item>> GetItemFromId(const std::string& id, bool isBlueprintId) const;
    std::vector<std::shared_ptr<Item>> GetAllAvailableItems() const; // neither equipped nor being salvaged
    void ChangeItemEquipState(const std::string& itemId, bool isEquipped);
    std::string GenerateDescription(const Item& item) const; // abilities, then the item's description

    // ---- Capacity
    int GetInventorySlotCount() const { return Data->InventorySlotCount; }
    void ExpandInventory(int count) { Data->InventorySlotCount += count; }
    int GetInventoryLevel() const { return Data->InventoryLevel; }
    void UpgradeInventoryLevel() { ++Data->InventoryLevel; }

    // ---- Item kinds
    const ItemRecord* FindItemRecord(const std::string& blueprintId) const; // null: no such row
    const ItemRecord& GetItemRecord(const std::string& blueprintId) const;
    Blueprints::ItemType GetItemType(const std::string& blueprintId) const;
    std::vector<Blueprints::ItemType> GetAllItemTypes() const;
    std::vector<const ItemRecord*> GetAllItemRecords(Blueprints::ItemType type) const;
    int GetTotalItemRecordAmount(Blueprints::ItemType type) const;

    // ---- Collection
    void AddItemToCollection(const std::string& itemId);
    std::vector<const ItemRecord*> GetCollectionItemRecords(Blueprints::ItemType type) const;
    void SetUnlockCollections(bool isUnlocked);
    void CheckCurrentCollectionLevel(bool isAdd); // grants the bonuses of the current level, or removes them

    // ---- Expedition tickets
    void AddExpeditionTicket(const std::shared_ptr<Ticket>& ticket);
    OrderedMap<std::string, std::shared_ptr<Ticket>>& GetExpeditionTickets() { return Data->Tickets; }
    std::shared_ptr<Ticket> GetExpeditionTicket(const std::string& ticketId) const; // null: not owned
    void RemoveExpeditionTicket(const std::string& ticketId);
    int RemoveAllExpeditionTickets();
    std::vector<TicketGroupInfo> GetTicketGroupCounts() const;

private:
    void AttachRecord(Ticket& ticket) const;
    bool AttachRecord(Item& item) const; // and the row's stats; false: it can't be used

    SignalBus& signals;
    const AssetService& assets;
    const WeaponBlueprint& weapons;
    const EquipmentBlueprint& equipment;
    const HomeCollectionBlueprint& collections;
    const ExpeditionMapTicketBlueprint& tickets;
    const MiscParam& params;
    ItemService& itemService;
};

} // namespace Game
