#pragma once
// Saved profile: player level, heroes, and the backpack of each hero.

#include "Engine/Async/Observable.h"
#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/UserData/Collectibles.h"
#include "Kit/Auth/AuthService.h"

namespace Game {

// A string that is left out of saves while it is empty.
struct OptionalText : std::string {
    using std::string::string;
    using std::string::operator=;
    OptionalText(std::string text) : std::string(std::move(text)) {}
};

} // namespace Game

namespace Engine::Detail {
template<> struct Describer<Game::OptionalText> {
    static void Describe(TypeInfo& info) {
        info.Shape = Shape::Maybe;
        info.ElementType = &TypeOf<std::string>;
        info.Target = [](const void* at) -> void* {
            auto* text = static_cast<std::string*>(static_cast<Game::OptionalText*>(const_cast<void*>(at)));
            return text->empty() ? nullptr : text;
        };
        info.Emplace = [](void* at) -> void* {
            return static_cast<std::string*>(static_cast<Game::OptionalText*>(at));
        };
        info.Reset = [](void* at) { static_cast<Game::OptionalText*>(at)->clear(); };
    }
};
} // namespace Engine::Detail

namespace Game {

// ---- Backpack. Cells are numbered row by row.

struct BackPackCellData {
    int Index = 0, Row = 0, Column = 0;
    bool IsUnlocked = false;
    REFLECT(BackPackCellData, Index, Row, Column, IsUnlocked)
};
struct OverLaySlots {
    std::vector<BackPackCellData> GetList; // name in saves
    REFLECT(OverLaySlots, GetList)
};

// Position of an item.
struct BackpackItemData {
    std::string Id, BlueprintId; // item id, and its row in the tables
    ItemRotation CurrentRotation = ItemRotation::Up;
    int StarterSlotIndex = 0;                                        // cell of its lower left corner
    std::optional<OverLaySlots> OverLayItemSlots, OverLayBonusSlots; // covered cells, and bonus cells
    REFLECT(BackpackItemData, Id, BlueprintId, CurrentRotation, StarterSlotIndex, OverLayItemSlots, OverLayBonusSlots)
};
struct Preset {
    OptionalText Name;
    OrderedMap<std::string, BackpackItemData> Items; // by item id
    REFLECT(Preset, Name, Items)
};
struct Backpack {
    std::vector<Preset> AllPresets;
    std::vector<int> CurrentBackpackSize, FinalBackpackSize; // unlocked cells, and all that can be unlocked
    int CurrentSelectedPreset = 0;
    int CurrentLevel = 1;
    REFLECT(Backpack, AllPresets, CurrentBackpackSize, FinalBackpackSize, CurrentSelectedPreset, CurrentLevel)

    Vector2 BackpackMaxSize; // columns and rows, from MiscParam

    bool IsSlotReadyToUnlock(int slot) const;
};

// ---- Heroes

struct Character {
    std::string Id;
    int CurrentLevel = 0; // 0: known, but locked
    int CurrentExp = 0;
    std::vector<BonusStatRecord> Modifiers;
    std::vector<AbilityIdToLevel> Abilities;
    Observable<int> CurrentPower;
    Observable<float> CurrentDamage, CurrentHealth; // for display
    Game::Backpack Backpack;
    REFLECT(Character, Id, CurrentLevel, CurrentExp, Modifiers, Abilities, CurrentPower, CurrentDamage, CurrentHealth,
            Backpack)

    Character() = default;
    Character(std::string id, int level) : Id(std::move(id)), CurrentLevel(level) {}

    // Computed at run time
    const CharacterRecord* StaticData = nullptr;
    Entity CharacterEntity;
    OrderedMap<Name, Game::StatBonuses> StatBonuses;
    StatDictionary CurrentStats;

    void Upgrade() { ++CurrentLevel; }
    bool IsUnlocked() const { return CurrentLevel > 0; }
    const CharacterLevelRecord* CurrentLevelRecord() const {
        return StaticData ? StaticData->GetLevelRecordOrNull(CurrentLevel) : nullptr;
    }
};

// ---- Profile

struct PlayerLevel {
    Observable<int> CurrentLevel = 1;
    int PreviousLevel = 0; // before the last level-up
    float CurrentExp = 0, NextLevelExp = 0;
    REFLECT(PlayerLevel, CurrentLevel, PreviousLevel, CurrentExp, NextLevelExp)
};

struct AccountData {
    AuthProvider BindType = AuthProvider::Anonymous;
    bool IsBind = false;
    OptionalText ProviderId;
    REFLECT(AccountData, BindType, IsBind, ProviderId)

    void Reset() { IsBind = false, ProviderId.clear(); }
};

struct UserProfile {
    Observable<std::string> UserId, UserName = "Hero";
    OptionalText Avatar;
    Game::PlayerLevel PlayerLevel;
    int ItemDropStepCount = 0; // deaths since an item was last lost
    bool IsAfkEnabled = false; // auto-play
    OrderedMap<AuthProvider, Game::AccountData> AccountData;
    OptionalText SelectedCharacterId;
    OrderedMap<std::string, std::shared_ptr<Character>> CharactersData; // by hero id
    std::vector<BonusStatRecord> Modifiers;                             // all active bonuses
    bool IsReachedTown = false;
    Observable<int> CurrentPower;
    OrderedMap<std::string, OrderedSet<std::string>> AppliedFeaturesByProgress;
    OrderedSet<std::string> CompletedProgressIds, UnlockedFeatures;
    // Limits: a base from progress, plus granted extras
    int MaxBaseHeroLevel = 0, MaxAdditionalHeroLevel = 0, MaxBaseItemLevel = 0, MaxAdditionalItemLevel = 0;
    int MaxAdditionalInventorySlot = 0, MaxAdditionalBackpackSlot = 0;
    std::vector<std::string> JoinedCommunities;
    REFLECT(UserProfile, UserId, UserName, Avatar, PlayerLevel, ItemDropStepCount, IsAfkEnabled, AccountData,
            SelectedCharacterId, CharactersData, Modifiers, IsReachedTown, CurrentPower, AppliedFeaturesByProgress,
            CompletedProgressIds, UnlockedFeatures, MaxBaseHeroLevel, MaxAdditionalHeroLevel, MaxBaseItemLevel,
            MaxAdditionalItemLevel, MaxAdditionalInventorySlot, MaxAdditionalBackpackSlot, JoinedCommunities)
};

// Levels and bonuses of the synergies.
struct UserSynergy {
    OrderedMap<std::string, SynergyLevel> CurrentSynergyLevels;
    std::vector<BonusStatRecord> CurrentBonusStats;
    REFLECT(UserSynergy, CurrentSynergyLevels, CurrentBonusStats)
};

} // namespace Game
