#pragma once
// What the player owns piece by piece: items and tickets. One object is the saved thing, what lies on the ground before
// it is picked up, and what the entity of a weapon carries.

#include "Engine/Base/Clock.h"
#include "Engine/Entities/Entity.h"
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/Modes.h"

namespace Game {

enum class DroppedPayloadType { Unknown, Item, Ticket, Currency, Heal, Misc };
REFLECT_ENUM(DroppedPayloadType, Unknown, Item, Ticket, Currency, Heal, Misc)

// Anything that can lie on the ground.
struct IDropPayload {
    std::string Id;          // of this very piece
    std::string BlueprintId; // of its kind: a row of the tables
    REFLECT(IDropPayload, Id, BlueprintId)

    virtual ~IDropPayload() = default;
    virtual DroppedPayloadType PayloadType() const = 0;
};

// What goes into the inventory when it is picked up.
struct IDroppedCollectible : IDropPayload {
    int CurrentLevel = 1;
    Game::Rarity Rarity = Game::Rarity::None;
    DateTime AddTime; // local
    REFLECT_DERIVED(IDroppedCollectible, IDropPayload, CurrentLevel, Rarity, AddTime)

    virtual int GetInitialLevel() const { return CurrentLevel; }
};

// An ability with its level, and who gives it; empty: the hero's own.
struct AbilityIdToLevel {
    std::string AbilityId;
    int Level = 0;
    std::string SourceId;
    bool operator==(const AbilityIdToLevel&) const = default;
    REFLECT(AbilityIdToLevel, AbilityId, Level, SourceId)
};

// What bonuses add to a stat, and by how much they multiply it.
struct StatBonuses {
    float BonusFlat = 0, BonusPercent = 1;
};

struct Item final : IDroppedCollectible {
    using Kind = SharedObject;

    bool IsEquipped = false, IsSalvaging = false;
    std::string FromSource; // "dungeon", "StartItem"
    int InitialLevel = 1;   // at which it was found; it makes the stars
    std::vector<BonusStatRecord> Modifiers;
    StatDictionary BaseSubStats; // as rolled
    REFLECT_DERIVED(Item, IDroppedCollectible, IsEquipped, IsSalvaging, FromSource, InitialLevel, Modifiers,
                    BaseSubStats)
    COMPUTED(IsBusy())

    // Worked out while the game runs
    const ItemRecord* StaticData = nullptr;
    Entity ItemEntity;
    float CurrentPower = 0;
    StatDictionary CurrentStatsDictionary;
    OrderedMap<Name, Game::StatBonuses> StatBonuses;

    DroppedPayloadType PayloadType() const override { return DroppedPayloadType::Item; }
    int GetInitialLevel() const override { return InitialLevel; }
    bool IsBusy() const { return IsEquipped || IsSalvaging; }
    int GetItemStar() const { return (InitialLevel + 4) / 5; }
    StatDictionary& GetCurrentStatsDict(); // those of its row at first
    void ReApplyStats();                   // back to those of its row
    std::vector<AbilityIdToLevel> GetAllAbilities() const;
    Item Clone() const;             // without its entity
    Item NextLevelItemData() const; // how it would be one level higher
};

struct Ticket final : IDroppedCollectible {
    using Kind = SharedObject;
    REFLECT_DERIVED(Ticket, IDroppedCollectible)

    const ExpeditionMapTicketRecord* StaticData = nullptr;
    Engine::Entity Entity;

    DroppedPayloadType PayloadType() const override { return DroppedPayloadType::Ticket; }
};
// Equal tickets as the player sees them: one picture and a number.
struct TicketGroupInfo {
    std::string BlueprintId;
    int Level = 0;
    Game::Rarity Rarity = Game::Rarity::None;
    int Count = 0;
    const ExpeditionMapTicketRecord* StaticData = nullptr;
};

struct UserInventory {
    std::vector<std::string> Collections; // every kind of item ever owned, in the order of the first time
    bool UnlockCollections = false;
    int InventorySlotCount = 0;
    int InventoryLevel = 1;
    OrderedMap<std::string, std::shared_ptr<Item>> Storage; // by their ids
    OrderedMap<std::string, std::shared_ptr<Ticket>> Tickets;
    OrderedMap<std::string, std::shared_ptr<Item>> UnknownItems; // until a table knows their kinds again
    REFLECT(UserInventory, Collections, UnlockCollections, InventorySlotCount, InventoryLevel, Storage, Tickets,
            UnknownItems)
};

} // namespace Game
