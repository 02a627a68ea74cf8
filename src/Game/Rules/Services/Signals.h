#pragma once
// News for the whole game. Whoever fires one makes it for that moment; nobody keeps it.

#include "Engine/Inject/SignalBus.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Rules/UserData/Types.h"

namespace Game {

// ---- The hero

struct TransitToIdleModeSignal { // the hero begins or stops to play by itself
    bool IsIdle = false;
};
struct EnterTownSignal {
    bool IsEnter = false; // or leave
    int RegionIndex = 0;
    std::string RegionId;
};
struct InitPlayerSignal {};
struct InitWeaponStatSignal {};
struct ExpGainSignal {
    int Amount = 0; // negative: lost
};
struct PlayerLevelUpSignal {
    int LevelBefore = 0, LevelAfter = 0;
};
struct UpdatePowerSignal {
    int Power = 0, Before = 0;
};
struct UpgradeHeroSignal {
    std::string HeroId;
    int Level = 0;
    bool IsAscend = false;
    int Ascended = 0; // how often by now
};

// ---- The world

struct UnlockZoneSignal {
    std::string ZoneId, RegionId;
};
struct EnterAreaSignal { // the hero walks in another zone now
    std::string AreaId;
};

// ---- Bonuses and items

struct UpdatePlayerStatSignal {
    bool IsAdd = false; // or take away
    std::vector<BonusStatRecord> BonusList;
};
struct UpdatePlayerStatFromItemSignal {
    bool IsAdd = false;
    std::string ItemId;
    std::vector<BonusStatRecord> BonusList;
};
struct UpdatePlayerAbilitySignal {
    bool IsAdd = false;
    std::vector<Game::AbilityIdToLevel> AbilityIdToLevel;
};
struct UpdateWeaponSignal {
    std::shared_ptr<Item> item;
    bool isAdd = false;
};
struct CollectItemSignal { // picked up: one of the two
    std::shared_ptr<IDroppedCollectible> Collectible;
    std::shared_ptr<Asset> Currency;
};

// ---- Mail

struct MailInboxUpdatedSignal {};
struct MailClaimedSignal {
    std::string MessageId;
    std::vector<std::shared_ptr<Asset>> GrantedAssets;
};
struct MailDeletedSignal {
    std::string MessageId;               // one,
    std::vector<std::string> MessageIds; // or several
};

// ---- Only while the world or the opening story is there

struct CharacterTriggerWithObjectSignal {
    std::string ObjectName, ObjectTag;
};
// A screen chooses the currencies of the bar above it.
struct HandleManuallyCurrencyHeaderSignal {
    std::string Location;
    std::vector<std::string> CurrencyNames;
    bool IsReturnToCurrentLocation = false;
};

// The mailbox declares its own three.
inline void DeclareGameSignals(SignalBus& bus) {
    bus.Declare<TransitToIdleModeSignal, EnterTownSignal, InitPlayerSignal, InitWeaponStatSignal, ExpGainSignal,
                PlayerLevelUpSignal, UnlockZoneSignal, EnterAreaSignal, UpdatePowerSignal, UpgradeHeroSignal,
                UpdatePlayerStatSignal, UpdatePlayerStatFromItemSignal, UpdatePlayerAbilitySignal, UpdateWeaponSignal,
                CollectItemSignal, HandleManuallyCurrencyHeaderSignal>();
}
inline void DeclareWorldSignals(SignalBus& bus) { bus.Declare<CharacterTriggerWithObjectSignal>(); }

} // namespace Game
