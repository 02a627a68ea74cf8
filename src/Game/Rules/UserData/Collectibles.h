#pragma once
// Items and tickets. The same object is saved, dropped as loot and carried by the entity of a weapon.

#include "Engine/Base/Clock.h"
#include "Engine/Entities/Entity.h"
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/Modes.h"

namespace Game {

enum class DroppedPayloadType { Unknown, Item, Ticket, Currency, Heal, Misc };
REFLECT_ENUM(DroppedPayloadType, Unknown, Item, Ticket, Currency, Heal, Misc)

// Anything that can be dropped.
struct IDropPayload {
    std::string Id;          // unique
    std::string BlueprintId; // row in the tables
    REFLECT(IDropPayload, Id, BlueprintId)

    virtual ~IDropPayload() = default;
    virtual DroppedPayloadType PayloadType() const = 0;
};

// A drop that is added to the inventory when it is picked up.
struct IDroppedCollectible : IDropPayload {
    int CurrentLevel = 1;
    Game::Rarity Rarity = Game::Rarity::None;
    DateTime AddTime; // local
    REFLECT_DERIVED(IDroppedCollectible, IDropPayload, CurrentLevel, Rarity, AddTime)

    virtual int GetInitialLevel() const { return CurrentLevel; }
};

// An ability with its level and source; an empty source is the hero.
struct AbilityIdToLevel {
    std::string AbilityId;
    int Level = 0;
    std::string SourceId;
    bool operator==(const AbilityIdToLevel&) const = default;
    REFLECT(AbilityIdToLevel, AbilityId, Level, SourceId)
};

// Sums and factors that bonuses apply to a stat.
struct StatBonuses {
    float BonusFlat = 0, BonusPercent = 1;
};

struct Item final : IDroppedCollectible {
    using Kind = SharedObject;

    bool IsEquipped = false, IsSalvaging = false;
    std::string FromSource; // "dungeon", "StartItem"
    int InitialLevel = 1;   // when it was obtained; determines the stars
    std::vector<BonusStatRecord> Modifiers;
    StatDictionary BaseSubStats; // as rolled, before level and rarity
    REFLECT_DERIVED(Item, IDroppedCollectible, IsEquipped, IsSalvaging, FromSource, InitialLevel, Modifiers,
                    BaseSubStats)
    COMPUTED(IsBusy())

    // Computed at run time
    const ItemRecord* StaticData = nullptr;
    Entity ItemEntity;
    float CurrentPower = 0;
    StatDictionary CurrentStatsDictionary;
    OrderedMap<Name, Game::StatBonuses> StatBonuses;

    DroppedPayloadType PayloadType() const override { return DroppedPayloadType::Item; }
    int GetInitialLevel() const override { return InitialLevel; }
    bool IsBusy() const { return IsEquipped || IsSalvaging; }
    int GetItemStar() const { return (InitialLevel + 4) / 5; }
    StatDictionary& GetCurrentStatsDict(); // starts with the stats of its table row
    void ReApplyStats();                   // resets to the stats of its table row
    std::vector<AbilityIdToLevel> GetAllAbilities() const;
    Item Clone() const;             // without the entity
    Item NextLevelItemData() const; // preview of the next level
};

struct Ticket final : IDroppedCollectible {
    using Kind = SharedObject;
    REFLECT_DERIVED(Ticket, IDroppedCollectible)

    const ExpeditionMapTicketRecord* StaticData = nullptr;
    Engine::Entity Entity;

    DroppedPayloadType PayloadType() const override { return DroppedPayloadType::Ticket; }
};
// A group of equal tickets, displayed as one with a count.
struct TicketGroupInfo {
    std::string BlueprintId;
    int Level = 0;
    Game::Rarity Rarity = Game::Rarity::None;
    int Count = 0;
    const ExpeditionMapTicketRecord* StaticData = nullptr;
};

struct UserInventory {
    std::vector<std::string> Collections; // every item kind ever owned, in the order of discovery
    bool UnlockCollections = false;
    int InventorySlotCount = 0;
    int InventoryLevel = 1;
    OrderedMap<std::string, std::shared_ptr<Item>> Storage; // by item id
    OrderedMap<std::string, std::shared_ptr<Ticket>> Tickets;
    OrderedMap<std::string, std::shared_ptr<Item>> UnknownItems; // items without a table row, kept for a later table
    // Items on the ground that can't be won again. The player gets them at the next start if he hasn't picked them up.
    OrderedMap<std::string, std::shared_ptr<Item>> DroppedOnce;
    REFLECT(UserInventory, Collections, UnlockCollections, InventorySlotCount, InventoryLevel, Storage, Tickets,
            UnknownItems, DroppedOnce)
};

} // namespace Game
