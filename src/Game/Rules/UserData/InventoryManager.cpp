/*
 * Keeps the player's items, tickets and collection in the saved Data record, and reports items
 * gained, removed or equipped through signals. Storage holds the usable items; UnknownItems holds
 * those whose row is gone or whose stats can't be rebuilt. OnDataInitialized has to run on loaded
 * data first, as it links items and tickets to their rows. A new item passes the capacity check,
 * gets its stats and is stored, and only then do its signals fire and its kind join the
 * collection.
 */
#include "Game/Rules/UserData/InventoryManager.h"

#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/NewId.h"
#include "Game/Rules/UserData/ItemService.h"

namespace Game {

SAVED_RECORD(UserInventory)

void InventoryManager::OnDataInitialized() {
    // A count of 0 is taken as not set yet and gets the default.
    if (Data->InventorySlotCount == 0) Data->InventorySlotCount = params.DefaultInventoryCount;
    // Items set aside earlier get another try, as their rows may be back. The exchange empties
    // UnknownItems, so the next loop can fill it anew.
    for (auto& [id, item] : std::exchange(Data->UnknownItems, {})) Data->Storage.emplace(id, item);
    for (auto& [id, item] : Data->Storage) {
        if (!AttachRecord(*item)) Data->UnknownItems.emplace(id, item);
    }
    // Failed items are erased in a loop of their own, so Storage doesn't change while the loop
    // above walks through it.
    for (auto& [id, item] : Data->UnknownItems) Data->Storage.erase(id);
    for (auto& [id, ticket] : Data->Tickets) AttachRecord(*ticket);
}

// Derives the stats from the row as it is now, so a changed table also changes saved items. Power
// comes last because it adds up the stats. After false, callers keep the item out of Storage.
bool InventoryManager::AttachRecord(Item& item) const {
    item.StaticData = FindItemRecord(item.BlueprintId);
    if (!item.StaticData) {
        Log::Warning("Item {0}: no table has its kind {1} any more", item.Id, item.BlueprintId);
        item.IsEquipped = false;
        return false;
    }
    try {
        item.ReApplyStats();
        itemService.GenerateMainStats(item);
        itemService.ReCalculateSubStat(item);
        itemService.CalculatePower(item);
        return true;
    } catch (const Error& mistake) {
        // The error ends here, so one item with bad data doesn't stop the load of the others.
        Log::Warning("Item {0} cannot be used: {1}", item.Id, mistake.what());
        item.IsEquipped = false;
        return false;
    }
}

// ---- Items

void InventoryManager::AddItemToStorage(const std::string& itemId, const std::string& blueprintId, int level,
                                        int initialLevel, Rarity rarity, const std::string& source, bool force,
                                        bool isRollModifier) {
    // Checked before any stats are rolled, though the overload checks again. A full storage ends
    // the call quietly.
    if (!ValidateCanAddItem(itemId, force)) return;
    auto item = std::make_shared<Item>();
    item->Id = itemId;
    // GenerateStat reads the row, both levels and the rarity, so they have to be set before it.
    item->StaticData = &GetItemRecord(blueprintId);
    item->BlueprintId = blueprintId;
    item->CurrentLevel = level;
    item->InitialLevel = initialLevel;
    item->Rarity = rarity;
    itemService.GenerateStat(*item, isRollModifier);
    AddItemToStorage(std::move(item), source, force);
}

void InventoryManager::AddItemToStorage(std::shared_ptr<Item> item, const std::string& source, bool force) {
    if (!ValidateCanAddItem(item->Id, force)) return;
    Data->DroppedOnce.erase(item->Id);
    // An item that can't be linked is kept aside, without a signal or a place in the collection,
    // until the next OnDataInitialized tries it again.
    if (!item->StaticData && !AttachRecord(*item)) { // loaded from a save
        Data->UnknownItems.emplace(item->Id, item);
        return;
    }
    item->FromSource = source;
    item->AddTime = Clock::Now();
    itemService.CalculatePower(*item);
    // Stored before anything is announced, because AddItemToCollection looks the id up in Storage
    // and listeners may do so too.
    Data->Storage.emplace(item->Id, item);
    if (!source.empty()) signals.Fire(ItemChangeStateSignal{item, ItemChangeStateSignal::Acquire, source});
    AddItemToCollection(item->Id);
    if (!StaticValue::Location::IsLooted(source)) return;
    std::string type = EnumText(TypeOf<Blueprints::ItemType>(), static_cast<int64_t>(GetItemType(item->BlueprintId)));
    std::vector<std::string> names{item->BlueprintId, type};
    signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::CollectItem, names, 1});
    signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::OwnerItem, names, 1});
}

bool InventoryManager::CheckCanAddItem() const {
    // With 50 slots, 49 items leave room and 50 don't. Forced items can push the size past the
    // count.
    return static_cast<int>(Data->Storage.size()) < Data->InventorySlotCount;
}

bool InventoryManager::ValidateCanAddItem(const std::string& itemId, bool force) const {
    // Even a forced add throws for a known id.
    if (HaveItem(itemId)) throw Error("Item {0} already exists in storage", itemId);
    return force || CheckCanAddItem();
}

void InventoryManager::RemoveItemFromStorage(const std::string& itemId, const std::string& location) {
    Log::Info("remove item to storage: {0}", itemId);
    auto found = Data->Storage.find(itemId);
    if (found == Data->Storage.end()) return;
    // This copy keeps the item alive after the erase. Listeners run while it is still in Storage
    // and could change the map, so the erase goes by id and not by the iterator.
    std::shared_ptr<Item> item = found->second;
    signals.Fire(ItemChangeStateSignal{item, ItemChangeStateSignal::Remove, location});
    item->AddTime = DateTime();
    Data->Storage.erase(item->Id);
}

bool InventoryManager::TryRemove(const std::string& itemId, const std::string& location) {
    if (!HaveItem(itemId)) return false;
    RemoveItemFromStorage(itemId, location);
    return true;
}

void InventoryManager::RemoveAll() { Data->Storage.clear(); }

void InventoryManager::ClearAllItems() {
    RemoveAll();
    Data->Tickets.clear();
    Data->Collections.clear();
}

bool InventoryManager::HaveItem(const std::string& itemId) const { return Data->Storage.contains(itemId); }

bool InventoryManager::HaveItemWithBlueprintId(const std::string& blueprintId) const {
    return std::ranges::any_of(Data->Storage, [&](auto& entry) { return entry.second->BlueprintId == blueprintId; });
}

std::shared_ptr<Item> InventoryManager::GetSpecificItem(const std::string& itemId) const {
    auto found = Data->Storage.find(itemId);
    if (found == Data->Storage.end()) throw Error("Item {0} is not in the storage", itemId);
    return found->second;
}

std::vector<std::shared_ptr<Item>> InventoryManager::GetItemFromId(const std::string& id, bool isBlueprintId) const {
    std::vector<std::shared_ptr<Item>> items;
    for (auto& [itemId, item] : Data->Storage) {
        if ((isBlueprintId ? item->BlueprintId : itemId) == id) items.push_back(item);
    }
    return items;
}

std::vector<std::shared_ptr<Item>> InventoryManager::GetAllAvailableItems() const {
    std::vector<std::shared_ptr<Item>> items;
    for (auto& [id, item] : Data->Storage) {
        if (!item->IsBusy()) items.push_back(item);
    }
    return items;
}

void InventoryManager::ChangeItemEquipState(const std::string& itemId, bool isEquipped) {
    std::shared_ptr<Item> item = GetSpecificItem(itemId);
    // Renewed even if the state stays the same. InventoryPaymentService spends the oldest items
    // first, so this moves the item back in its queue.
    item->AddTime = Clock::Now();
    if (item->IsEquipped == isEquipped) return;
    item->IsEquipped = isEquipped;
    signals.Fire(BackpackChangeSignal{itemId, item->BlueprintId,
                                      isEquipped ? BackpackChangeSignal::Add : BackpackChangeSignal::Remove});
}

std::string InventoryManager::GenerateDescription(const Item& item) const {
    return assets.GetItemAbilityDescription(item.BlueprintId, 1) + GetItemRecord(item.BlueprintId).Description;
}

// ---- Item kinds

const ItemRecord* InventoryManager::FindItemRecord(const std::string& blueprintId) const {
    if (const ItemRecord* weapon = weapons.TryGetValue(blueprintId)) return weapon;
    return equipment.TryGetValue(blueprintId);
}

const ItemRecord& InventoryManager::GetItemRecord(const std::string& blueprintId) const {
    return assets.GetItemRecord(blueprintId);
}

Blueprints::ItemType InventoryManager::GetItemType(const std::string& blueprintId) const {
    const ItemRecord* record = FindItemRecord(blueprintId);
    // An unknown kind is reported as a weapon, so a caller that must tell them apart needs
    // FindItemRecord.
    return record ? record->ItemType : Blueprints::ItemType::Weapon;
}

std::vector<Blueprints::ItemType> InventoryManager::GetAllItemTypes() const {
    std::vector<Blueprints::ItemType> types;
    for (const ItemRecord* item : assets.GetAllItemRecords()) {
        if (std::ranges::find(types, item->ItemType) == types.end()) types.push_back(item->ItemType);
    }
    return types;
}

std::vector<const ItemRecord*> InventoryManager::GetAllItemRecords(Blueprints::ItemType type) const {
    std::vector<const ItemRecord*> records = assets.GetAllItemRecords();
    std::erase_if(records, [type](const ItemRecord* item) { return item->ItemType != type; });
    return records;
}

int InventoryManager::GetTotalItemRecordAmount(Blueprints::ItemType type) const {
    return static_cast<int>(GetAllItemRecords(type).size());
}

// ---- Collection

void InventoryManager::AddItemToCollection(const std::string& itemId) {
    auto found = Data->Storage.find(itemId);
    if (found == Data->Storage.end()) return;
    // The collection holds kinds: a second item of the same kind changes nothing, and removing an
    // item doesn't take its kind out.
    const std::string& kind = found->second->BlueprintId;
    if (std::ranges::find(Data->Collections, kind) != Data->Collections.end()) return;
    Data->Collections.push_back(kind);
    if (Data->UnlockCollections) CheckCurrentCollectionLevel(true);
}

std::vector<const ItemRecord*> InventoryManager::GetCollectionItemRecords(Blueprints::ItemType type) const {
    std::vector<const ItemRecord*> records;
    for (const std::string& kind : Data->Collections) {
        const ItemRecord* record = FindItemRecord(kind);
        if (record && record->ItemType == type) records.push_back(record);
    }
    return records;
}

void InventoryManager::SetUnlockCollections(bool isUnlocked) {
    Data->UnlockCollections = isUnlocked;
    Log::Info("unlock collection: {0}", isUnlocked);
}

void InventoryManager::CheckCurrentCollectionLevel(bool isAdd) {
    // Sent empty, the signal takes away all that the collection granted, since a grant replaces
    // the previous one of its source.
    CollectionTriggerInventoryAbilitySignal granted{"collection", {}};
    if (isAdd) {
        // The first reached row wins, so the table order matters. If rows asked for 20, 10 and 5
        // kinds in that order, 12 kinds would give the bonuses of the row for 10.
        auto reached = std::ranges::find_if(
            collections, [&](auto& row) { return row.second.OwnerItem <= static_cast<int>(Data->Collections.size()); });
        if (reached == collections.end()) return;
        for (auto& [abilityId, level] : reached->second.BonusIds) {
            std::string who = Format("Collection_level{0}_{1}", reached->second.Level, NewGuid());
            granted.BonusAbilityIds[abilityId][who] = level;
        }
    }
    signals.Fire(granted);
}

// ---- Tickets

void InventoryManager::AttachRecord(Ticket& ticket) const {
    // A ticket without a row stays in the inventory, whereas such an item is set aside.
    if (auto* record = tickets.TryGetValue(ticket.BlueprintId)) ticket.StaticData = record;
}

void InventoryManager::AddExpeditionTicket(const std::shared_ptr<Ticket>& ticket) {
    if (!ticket || ticket->Id.empty()) return;
    // A copy, so the caller's ticket keeps its own time and row. A known id replaces the older
    // ticket.
    auto stored = std::make_shared<Ticket>(*ticket);
    stored->AddTime = Clock::Now();
    AttachRecord(*stored);
    Data->Tickets[stored->Id] = stored;
}

std::shared_ptr<Ticket> InventoryManager::GetExpeditionTicket(const std::string& ticketId) const {
    auto found = Data->Tickets.find(ticketId);
    return found == Data->Tickets.end() ? nullptr : found->second;
}

void InventoryManager::RemoveExpeditionTicket(const std::string& ticketId) { Data->Tickets.erase(ticketId); }

int InventoryManager::RemoveAllExpeditionTickets() {
    int count = static_cast<int>(Data->Tickets.size());
    Data->Tickets.clear();
    return count;
}

std::vector<TicketGroupInfo> InventoryManager::GetTicketGroupCounts() const {
    std::vector<TicketGroupInfo> groups;
    for (auto& [id, ticket] : Data->Tickets) {
        if (ticket->BlueprintId.empty()) continue;
        // Blueprint and level make a group: two tickets of level 3 and one of level 5 give counts
        // of 2 and 1. The rarity is that of the first ticket.
        auto group = std::ranges::find_if(groups, [&](const TicketGroupInfo& known) {
            return known.BlueprintId == ticket->BlueprintId && known.Level == ticket->CurrentLevel;
        });
        if (group == groups.end()) {
            groups.push_back({ticket->BlueprintId, ticket->CurrentLevel, ticket->Rarity, 0,
                              tickets.TryGetValue(ticket->BlueprintId)});
            // push_back can move the elements, so the iterator has to be taken anew.
            group = groups.end() - 1;
        }
        ++group->Count;
    }
    return groups;
}

} // namespace Game
