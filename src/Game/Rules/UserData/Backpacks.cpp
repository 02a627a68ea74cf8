// `UserDataManager`: backpacks of the heroes.
#include "Engine/Entities/World.h"
#include "Engine/Entities/Worlds.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/NewId.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/SynergyManager.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

// ---- Creating and loading

void UserDataManager::LoadBackpackData(const std::string& characterId) {
    Backpack& backpack = GetCharacter(characterId)->Backpack;
    // A hero without presets gets the start items. This also ensures that at least one preset
    // exists for the clamp below.
    if (backpack.AllPresets.empty()) InitNewBackpack(characterId);
    // Must come before the repair, which takes the number of cells and the row width from this
    // field.
    backpack.BackpackMaxSize = params.BackpackMaximumSize;
    RepairBackpackPresetItems(characterId, backpack, inventory);
    int lastPreset = static_cast<int>(backpack.AllPresets.size()) - 1;
    // The repair removes items but no presets, so the last index is at least 0. A saved selection
    // of 4 with 3 presets becomes 2.
    backpack.CurrentSelectedPreset = std::clamp(backpack.CurrentSelectedPreset, 0, lastPreset);
}

// Only builds placements and adds nothing to the storage. Each call creates new ids, so two
// results for the same hero don't share items.
PresetItems UserDataManager::GetStartItems(const std::string& characterId) const {
    PresetItems items;
    for (const StartingItem& start : GetCharacterRecord(characterId).StartingItems) {
        ItemOverlay overlay = LayOutItem(inventory.GetItemRecord(start.StartItemId), start.StartItemIndex,
                                         start.StartItemRotation, params.BackpackMaximumSize);
        std::string id = NewGuid().substr(0, 25);
        items[id] = {id, start.StartItemId, start.StartItemRotation, start.StartItemIndex, overlay.Item, overlay.Bonus};
    }
    return items;
}

void UserDataManager::InitNewBackpack(const std::string& characterId) {
    Preset first{"preset0", GetStartItems(characterId)};
    // Walks the starting items in step with the placements to find each level. This relies on
    // PresetItems iterating in the order in which GetStartItems inserted them.
    auto start = GetCharacterRecord(characterId).StartingItems.begin();
    for (auto& [id, placement] : first.Items) {
        const ItemRecord& record = inventory.GetItemRecord(placement.BlueprintId);
        // Forced: a full storage must not cost a hero the first weapon.
        inventory.AddItemToStorage(id, placement.BlueprintId, (start++)->StartItemLevel, PlayerLevelValue(),
                                   record.StartItemRarity, "StartItem", true, true);
        inventory.ChangeItemEquipState(id, true);
        signals.Fire(
            TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::OwnerItem, {placement.BlueprintId}, 1});
    }
    Backpack backpack;
    backpack.BackpackMaxSize = params.BackpackMaximumSize;
    backpack.CurrentBackpackSize = params.StarterBackPackSize;
    backpack.FinalBackpackSize = params.FinalBackPackSize;
    backpack.AllPresets.push_back(std::move(first));
    // The backpack is replaced as a whole, after its items are in the storage and marked as
    // equipped.
    GetCharacter(characterId)->Backpack = std::move(backpack);
}

// ---- Cells and presets

Backpack& UserDataManager::GetBackpack() const {
    // Although the method is const, the reference allows changes, because the backpack belongs to
    // the hero object.
    Character* hero = GetSelectedCharacter();
    if (!hero) throw Error("No hero is selected");
    return hero->Backpack;
}

void UserDataManager::UnlockCurrentBackpackSlot(int slot) {
    // Appends without looking for the slot first, so the caller passes a slot that is still
    // locked.
    GetBackpack().CurrentBackpackSize.push_back(slot);
    UpdateSynergy(); // some sets count free cells
}

void UserDataManager::UnlockAllBackpackSlot() { GetBackpack().CurrentBackpackSize = GetBackpack().FinalBackpackSize; }

PresetItems& UserDataManager::GetPresetItem(int presetIndex) const {
    // An index outside the presets throws. The result is the stored map itself, so edits are kept.
    return GetBackpack().AllPresets.at(presetIndex).Items;
}

PresetItems UserDataManager::GetPresetItem(int presetIndex, const std::string& characterId) const {
    const Character* hero = GetCharacter(characterId);
    // Returns a copy, unlike the overload above. Without a hero object it shows the start items,
    // whatever the preset index.
    return hero ? hero->Backpack.AllPresets.at(presetIndex).Items : GetStartItems(characterId);
}

PresetItems UserDataManager::GetCurrentPreset(const std::string& characterId) const {
    return GetPresetItem(CurrentPreset(), characterId);
}

void UserDataManager::AddNewPreset(const std::string& characterId, const std::string& name) {
    Data->CharactersData.at(characterId)->Backpack.AllPresets.push_back({name, {}});
}

void UserDataManager::ClearPreset(const std::string& characterId, int presetIndex) {
    Data->CharactersData.at(characterId)->Backpack.AllPresets.at(presetIndex).Items.clear();
}

// Moves the equipped marks from the active preset to another one, then selects it. The order
// matters for shared items: going from A, B to B, C clears A and B, then sets B and C, so B ends
// up equipped.
void UserDataManager::ChangeItemStateWhenSwitchingPreset(int presetIndex) {
    const auto equip = [this](const PresetItems& items, bool isEquipped) {
        for (auto& [id, placement] : items) {
            if (inventory.HaveItem(id)) inventory.ChangeItemEquipState(id, isEquipped);
        }
    };
    // Reads the old preset, so it has to run before SwitchToPreset. The loops walk copies and
    // don't depend on what the calls do to the presets.
    equip(PresetItems(GetCurrentPreset()), false);
    equip(PresetItems(GetPresetItem(presetIndex)), true);
    SwitchToPreset(presetIndex);
}

// ---- Placing and removing

void UserDataManager::AddItemToPreset(const std::string& itemId, BackpackItemData placement) {
    // An existing placement with the same id is replaced. Only the preset changes here: no weapon,
    // bonus or synergy.
    GetCurrentPreset()[itemId] = std::move(placement);
}

void UserDataManager::AddItemToBackpack(const std::string& itemId, BackpackItemData placement) {
    AddItemToPreset(itemId, std::move(placement));
    SetUpItemFromBackpack(itemId);
}

void UserDataManager::AddItemToBackpack(const std::string& itemId, ItemRotation rotation, int starterSlotIndex,
                                        const std::string& blueprintId) {
    // Both overlays start unset. OnItemPlace fills them in; if it never does, the repair at the
    // next load lays the item out from its slot and rotation.
    AddItemToBackpack(itemId, BackpackItemData{itemId, blueprintId, rotation, starterSlotIndex, {}, {}});
}

void UserDataManager::OnItemPlace(const std::string& itemId, OverLaySlots itemSlots, OverLaySlots bonusSlots) {
    // The item must already be in the active preset, otherwise at() throws.
    BackpackItemData& placement = GetCurrentPreset().at(itemId);
    placement.OverLayItemSlots = std::move(itemSlots);
    placement.OverLayBonusSlots = std::move(bonusSlots);
}

// Counterpart of RemoveItemFromBackpack, which takes back the same modifiers. Call it once per
// placed item, or the bonuses no longer balance. The item must be in the storage, as its modifiers
// are read without a check.
void UserDataManager::SetUpItemFromBackpack(const std::string& itemId) {
    std::shared_ptr<Item> item = inventory.GetSpecificItem(itemId);
    CreateWeapon(item);
    AppendBonusStat(item->Modifiers, true, true, false);
    UpdateSynergy();
}

void UserDataManager::RemoveItemFromBackpack(const std::string& itemId) {
    const std::string id = itemId; // a copy, since `itemId` may refer to the erased key
    // Stops if the item isn't in the active preset, so its bonuses aren't taken away twice.
    if (!GetCurrentPreset().erase(id)) return;
    // For an item that has left the storage, only the placement is erased.
    if (!inventory.HaveItem(id)) return;
    std::shared_ptr<Item> item = inventory.GetSpecificItem(id);
    if (World* world = DefaultWorld()) world->Destroy(item->ItemEntity);
    // Clears the handle, so that the item doesn't keep pointing to the destroyed entity.
    item->ItemEntity = {};
    AppendBonusStat(item->Modifiers, false, true, false);
    UpdateSynergy();
}

// Empties the active preset only.
void UserDataManager::ClearAllBackPack() {
    // Ids are gathered first, because removal erases from a map that these loops walk. The list
    // covers all heroes and presets; RemoveItemFromBackpack skips ids that the active preset
    // doesn't hold.
    std::vector<std::string> ids;
    for (auto& [characterId, hero] : Data->CharactersData) {
        for (const Preset& preset : hero->Backpack.AllPresets) {
            for (auto& [id, placement] : preset.Items) ids.push_back(id);
        }
    }
    for (const std::string& id : ids) RemoveItemFromBackpack(id);
}

// Lists the stored items that may be given away: in no preset of any hero, not equipped and not
// being salvaged. If no preset holds a stored weapon, the strongest spare one is left out, so that
// the player keeps a weapon.
std::vector<std::shared_ptr<Item>> UserDataManager::GetSpareItems() const {
    std::unordered_set<std::string_view> packed;
    for (const auto& [characterId, hero] : Data->CharactersData) {
        for (const Preset& preset : hero->Backpack.AllPresets) {
            for (const auto& [id, placement] : preset.Items) packed.insert(id);
        }
    }
    const auto isWeapon = [](const Item& item) {
        return item.StaticData && item.StaticData->ItemType == Blueprints::ItemType::Weapon;
    };
    std::vector<std::shared_ptr<Item>> spare;
    const Item* best = nullptr; // among weapons that are not equipped
    bool isArmed = false;
    for (const auto& [id, item] : inventory.GetStorageItems()) {
        if (packed.contains(id)) {
            isArmed |= isWeapon(*item);
        } else if (!item->IsBusy()) {
            spare.push_back(item);
            // Strictly greater, so the first of equals wins: among spare weapons of power 10, 30
            // and 30, the second is held back.
            if (isWeapon(*item) && (!best || item->CurrentPower > best->CurrentPower)) best = item.get();
        }
    }
    // Without a spare weapon `best` is null, matches no item, and the list stays whole.
    if (!isArmed) std::erase_if(spare, [best](const auto& item) { return item.get() == best; });
    return spare;
}

bool UserDataManager::CanRemove(const std::string& itemId) const {
    // Applies the same rule as the list, so the held-back weapon can't be removed either. The list
    // is rebuilt on each call; for many items, call GetSpareItems once.
    return std::ranges::any_of(GetSpareItems(), [&](const auto& item) { return item->Id == itemId; });
}

} // namespace Game
