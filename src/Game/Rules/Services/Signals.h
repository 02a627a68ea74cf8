#pragma once
// Signals of the whole game. Valid only while they are fired: copy what you keep.

#include "Engine/Inject/SignalBus.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Rules/UserData/Types.h"

namespace Game {

// ---- Hero

struct TransitToIdleModeSignal { // auto-play starts or stops
    bool IsIdle = false;
};
struct EnterTownSignal {
    bool IsEnter = false; // true: enters, false: leaves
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
    int Ascended = 0; // number of ascensions
};

// ---- World

struct UnlockZoneSignal {
    std::string ZoneId, RegionId;
};
struct EnterAreaSignal { // the hero has entered another zone
    std::string AreaId;
};

// ---- Bonuses and items

struct UpdatePlayerStatSignal {
    bool IsAdd = false; // true: adds, false: removes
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
struct CollectItemSignal { // picked up: one of the two is set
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
    std::string MessageId;               // one mail,
    std::vector<std::string> MessageIds; // or several
};

// ---- Declared only while the world or the opening story exists

struct CharacterTriggerWithObjectSignal {
    std::string ObjectName, ObjectTag;
};
// A screen selects the currencies of the header bar.
struct HandleManuallyCurrencyHeaderSignal {
    std::string Location;
    std::vector<std::string> CurrencyNames;
    bool IsReturnToCurrentLocation = false;
};

// MailBoxManager declares the signals of mails.
inline void DeclareGameSignals(SignalBus& bus) {
    bus.Declare<TransitToIdleModeSignal, EnterTownSignal, InitPlayerSignal, InitWeaponStatSignal, ExpGainSignal,
                PlayerLevelUpSignal, UnlockZoneSignal, EnterAreaSignal, UpdatePowerSignal, UpgradeHeroSignal,
                UpdatePlayerStatSignal, UpdatePlayerStatFromItemSignal, UpdatePlayerAbilitySignal, UpdateWeaponSignal,
                CollectItemSignal, HandleManuallyCurrencyHeaderSignal>();
}
inline void DeclareWorldSignals(SignalBus& bus) { bus.Declare<CharacterTriggerWithObjectSignal>(); }

} // namespace Game
