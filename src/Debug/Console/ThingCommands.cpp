/*
 * Gives the console its commands for items, resources and player experience. Items are either made
 * by the inventory from a blueprint id or put together by hand when chosen modifiers are wanted.
 * Commands for owned items find them through OwnItems, by item id or by blueprint id. Several
 * handlers end with CheatItemSignal, fired once after the whole batch and not per item.
 */
#include "Debug/Console/CheatToolServices.h"
#include "Debug/Console/Commands.h"
#include "Engine/Base/Random.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Debug {

namespace {

constexpr auto Source = "CheatTool";

void AddItems(const std::string& blueprintId, int amount, int level) {
    auto& inventory = Get<InventoryManager>();
    const int playerLevel = Get<UserDataManager>().PlayerLevelValue();
    int added = 0;
    // Stops at the amount or when the inventory is full, whichever comes first: with 3 free places
    // and 10 wanted, 3 are added and the warning says "3 of 10". An amount of 0 or less adds
    // nothing and gives no warning.
    for (; added < amount && inventory.CheckCanAddItem(); ++added) {
        // Rolled anew for each item, so one batch can hold mixed rarities.
        const Rarity rarity = Get<DropTableService>().RollRarity(playerLevel, playerLevel, 0);
        inventory.AddItemToStorage(Kit::NewGuid(), blueprintId, level, playerLevel, rarity, Source, false, true);
    }
    if (added < amount) Log::Warning("[CheatTool] The inventory is full: {0} of {1} added.", added, amount);
    Fire<CheatItemSignal>();
}

void AddAllItems(int baseLevel, bool isRollModifier, bool isRandomRarity, Rarity fixedRarity) {
    auto& inventory = Get<InventoryManager>();
    const auto records = Get<AssetService>().GetAllItemRecords();
    // Space is asked for up front, because the loop below does not check for a full inventory.
    inventory.ExpandInventory(static_cast<int>(records.size()));
    // With a single entry the pick below always gives the fixed rarity; the random option replaces
    // the list with four to choose from.
    std::vector<Rarity> rarities{fixedRarity};
    if (isRandomRarity) rarities = {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary};
    // -1 stands for the player's own level.
    if (baseLevel == -1) baseLevel = Get<UserDataManager>().PlayerLevelValue();
    for (const ItemRecord* record : records)
        inventory.AddItemToStorage(Kit::NewGuid(), record->Id, 1, baseLevel, Random::Shared().Pick(rarities), Source,
                                   false, isRollModifier);
}

void AddSpecialItem(const std::string& blueprintId, int level, const std::vector<std::string>& modifierIds) {
    auto& inventory = Get<InventoryManager>();
    if (!inventory.CheckCanAddItem()) return Log::Warning("[CheatTool] The inventory is full.");
    auto item = std::make_shared<Item>();
    item->Id = Kit::NewGuid();
    item->StaticData = &Get<AssetService>().GetItemRecord(blueprintId);
    item->BlueprintId = blueprintId;
    item->CurrentLevel = level;
    item->Rarity = Rarity::Common;
    item->InitialLevel = Get<UserDataManager>().PlayerLevelValue();
    // Works on the item itself, so the record, levels and rarity are filled in first.
    Get<ItemService>().GenerateCommonStat(*item);
    for (const std::string& id : modifierIds) {
        const ItemModifierRecord& row = Get<ItemModifierBlueprint>().GetDataById(id);
        using Blueprints::TargetType;
        // These two kinds take their target from the modifier row. Self uses the new item's id,
        // which is why the id is set before this loop; other kinds leave the target unset.
        const bool isNamed = row.TargetType == TargetType::WeaponGroup || row.TargetType == TargetType::WeaponId;
        BonusStatRecord modifier;
        modifier.Id = id;
        modifier.PoolLevel = 1;
        modifier.TargetType = row.TargetType;
        if (isNamed) modifier.TargetId = row.TargetId;
        if (row.TargetType == TargetType::Self) modifier.TargetId = item->Id;
        item->Modifiers.push_back(modifier);
    }
    inventory.AddItemToStorage(item, Source, false);
}

// Never returns an empty list: finding nothing throws, so callers can loop without a check. A
// blueprint id may match several items.
std::vector<std::shared_ptr<Item>> OwnItems(const std::string& id, bool isBlueprintId) {
    auto items = Get<InventoryManager>().GetItemFromId(id, isBlueprintId);
    if (items.empty()) throw Error("The player has no item \"{0}\"", id);
    return items;
}

void RemoveItems(const std::string& id, bool isBlueprintId) {
    // Loops over a list of its own, so removing items from the inventory does not disturb the
    // loop.
    for (const auto& item : OwnItems(id, isBlueprintId)) {
        Get<UserDataManager>().RemoveItemFromBackpack(item->Id); // first, so that its effects on the hero end
        Get<InventoryManager>().RemoveItemFromStorage(item->Id, Source);
    }
    Fire<CheatItemSignal>();
}

} // namespace

Commands ThingCommands() {
    return {
        {"AddItemToInventory", "blueprintId:Weapon,Equipment amount levelEachItem", AddItems},
        {"AddAllItemToInventory", "baseLevel=-1 isRollModifier=false isRandomRarity=false fixedRarity=Common",
         AddAllItems},
        {"AddSpecialItemToInventory", "blueprintId:Weapon,Equipment level modifierIds:ItemModifier", AddSpecialItem},
        {"SetLevelToSpecificItemIdAtBackPackOrInventory", "id isBlueprintId level",
         [](const std::string& id, bool isBlueprintId, int level) {
             // The list holds shared pointers, so the level is changed on the very items the
             // inventory handed out.
             for (const auto& item : OwnItems(id, isBlueprintId)) item->CurrentLevel = level;
             Fire<CheatItemSignal>();
         }},
        {"RemoveItemIdFromBackPackOrInventory", "itemId isBlueprintId", RemoveItems},
        {"RemoveAllItems", "",
         [] {
             // The backpack goes before the storage, the same order as in RemoveItems.
             Get<UserDataManager>().ClearAllBackPack();
             Get<InventoryManager>().RemoveAll();
             Fire<CheatItemSignal>();
         }},
        {"UnlockAllBackpackSlot", "", [] { Get<UserDataManager>().UnlockAllBackpackSlot(); }},
        {"ResourceAdd", "resourceId:Resource value=1000",
         [](const std::string& id, int value) { Get<WalletManager>().Add(id, value); }},
        {"ResourceAddAll", "value=1000",
         [](int value) {
             for (const auto& [id, row] : Get<ResourceBlueprint>()) Get<WalletManager>().Add(id, value);
         }},
        {"ResourceDeleteAll", "",
         [] {
             // Pays each balance in full, so 250 of a resource leads to a payment of 250.
             for (const auto& [id, balance] : Get<WalletManager>().GetAllBalances())
                 Get<WalletManager>().Pay(id, balance->Get());
         }},
        {"ShowClaimReward", "",
         [] {
             AssetList gold{std::make_shared<Asset>("gold", 100.f, "Currency")};
             // Forget lets the command end without waiting for the popup.
             Get<IRewardService>().ClaimAndShowPopup({"Cheat", gold}, nullptr, true).Forget();
         }},
        {"AddExpPlayer", "value", [](int value) { Get<UserDataManager>().ReceiveExp(value); }},
        {"PlayerLevelUp", "",
         [] {
             auto& user = Get<UserDataManager>();
             // What is left to fill the whole level, rounded up so that a fraction cannot leave it
             // just short: a need of 199.5 with 150 owned gives 200 - 150 = 50.
             const int missing = ToInt(std::ceil(user.ConvertPercentToExpValue(1))) - user.GetCurrentExp();
             if (missing > 0) user.ReceiveExp(missing); // otherwise it is the last level
         }},
    };
}

} // namespace Debug
