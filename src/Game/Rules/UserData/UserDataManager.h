#pragma once
// The player: his level, his heroes and their backpacks, and everything that the numbers of the selected hero follow
// from. All of it is one saved record, the UserProfile.
//
//     if (user.PlayerLevelValue() < 5) …
//     user.AddItemToBackpack(itemId, ItemRotation::Up, cell, "W_Sword");     // …and the hero is stronger at once
//
// How numbers come about: `Data->Modifiers` lists every bonus in force. From it follow the bonuses of the hero and of
// each weapon in the backpack (their `StatBonuses`), and from these, the hero's own stats and his equipment, the stats
// that the entities fight with. Whoever changes something at the top has the rest worked out anew.

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Quests.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/UserData/UserProfile.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Kit {
class IAuthService;
}

namespace Game {

class InventoryManager;
class ItemService;
class SynergyManager;
struct UpdatePlayerAbilitySignal;

// Makes what the hero fights with. Bound by the world's weapons; without it, items have no entities.
class IWeaponFactory {
public:
    virtual ~IWeaponFactory() = default;
    // An entity with the item's current stats, which dies with its owner; none for what is no weapon.
    virtual Entity CreateEntity(World& world, const std::shared_ptr<Item>& item, Entity owner) = 0;
};

using PresetItems = OrderedMap<std::string, BackpackItemData>; // by the ids of the items
using BonusList = std::vector<BonusStatRecord>;

class UserDataManager : public BaseDataManager<UserProfile> {
public:
    static constexpr int DefaultRewardInitialLevelCap = 50;

    UserDataManager(SignalBus& signals, const PlayerLevelAchievementBlueprint& playerLevels,
                    const CharacterBlueprint& characters, const CharacterLevelModifierBlueprint& characterLevels,
                    const ItemModifierBlueprint& itemModifiers, const ItemLevelToAttributeBlueprint& itemLevels,
                    const StatBlueprint& stats, const MiscParam& params, InventoryManager& inventory,
                    SynergyManager& synergies, ItemService& itemService, IAuthService& auth);
    void OnDataInitialized() override;

    // ---- The player
    Observable<std::string>& UserId() { return Data->UserId; }
    Observable<std::string>& UserName() { return Data->UserName; }
    OrderedMap<AuthProvider, AccountData>& GetAccountData() { return Data->AccountData; }
    AccountData* TryGetAccountData(AuthProvider provider); // null when he never used it
    void AddNewAccountData(AuthProvider provider, AccountData account);
    bool WriteAccountData(AuthProvider provider, AccountData account);
    void RemoveBindAccount(AuthProvider provider);
    void JoinCommunity(const std::string& communityId);
    bool IsJoinedCommunity(const std::string& communityId) const;
    bool IsReachedTown() const { return Data->IsReachedTown; }

    // ---- His level
    Observable<int>& PlayerLevel() { return Data->PlayerLevel.CurrentLevel; }
    int PlayerLevelValue() const { return Data->PlayerLevel.CurrentLevel; }
    int PlayerPreviousLevel() const { return Data->PlayerLevel.PreviousLevel; }
    void SetPlayerPreviousLevel(int level) { Data->PlayerLevel.PreviousLevel = level; }
    int GetCurrentExp() const;
    float GetCurrentExpPercentValue() const; // from 0 to 1; 1 at the highest level
    float ConvertPercentToExpValue(float percent) const;
    void ReceiveExp(int amount);
    int RewardInitialLevelCap() const;
    int ResolveRewardInitialLevel(int configuredLevel) const; // below 1: the player's level, up to the cap

    // ---- Playing by itself, and dying
    bool IsEnableAfkMode() const { return Data->IsAfkEnabled; }
    void SetEnableAfkMode(bool isEnabled) { Data->IsAfkEnabled = isEnabled; }
    void ToggleAfkMode() { Data->IsAfkEnabled = !Data->IsAfkEnabled; }
    int GetItemDropStepCount() const { return Data->ItemDropStepCount; }
    int IncreaseItemDropStepCount() { return ++Data->ItemDropStepCount; }
    void ResetItemDropStepCount() { Data->ItemDropStepCount = 0; }

    // ---- Heroes. Those that he owns are there; of the others only the tables know.
    bool IsCharacterUnlocked(const std::string& characterId) const {
        return Data->CharactersData.contains(characterId);
    }
    int UnlockedCharacterCount() const { return static_cast<int>(Data->CharactersData.size()); }
    Character* GetCharacter(const std::string& characterId) const; // null when he does not own it
    const std::string& GetSelectedCharacterId() const { return Data->SelectedCharacterId; }
    Character* GetSelectedCharacter() const { return GetCharacter(Data->SelectedCharacterId); }
    bool SelectCharacter(const std::string& characterId);
    std::shared_ptr<Character> CreateCharacter(const std::string& characterId, int level) const; // nobody's yet
    void AddCharacter(const std::string& characterId); // for nothing; what a new hero or a level costs: HeroManager
    const CharacterRecord& GetCharacterRecord(const std::string& characterId) const;
    const CharacterLevelModifierRecord& GetCharacterLevelModifierRecord(const std::string& characterId,
                                                                        int level) const;

    // ---- Abilities of a hero that come from nobody else
    void EnsureBaseHeroAbilities(Character& character);
    void EnsureUnlockedPassiveAbilities(Character& character);
    static bool HasSourcelessAbility(const Character& character, const std::string& abilityId, int level);

    // ---- Backpacks: of the selected hero unless told otherwise
    void LoadBackpackData(const std::string& characterId);
    void InitNewBackpack(const std::string& characterId); // with the things that he starts with
    Backpack& GetBackpack() const;
    void UnlockCurrentBackpackSlot(int slot);
    void UnlockAllBackpackSlot();

    std::vector<Preset>& GetAllPresets() const { return GetBackpack().AllPresets; }
    int CurrentPreset() const { return GetBackpack().CurrentSelectedPreset; }
    PresetItems& GetPresetItem(int presetIndex) const;
    PresetItems& GetCurrentPreset() const { return GetPresetItem(CurrentPreset()); }
    PresetItems GetPresetItem(int presetIndex, const std::string& characterId) const; // a preview if not his yet
    PresetItems GetCurrentPreset(const std::string& characterId) const;
    PresetItems GetStartItems(const std::string& characterId) const; // a preview: nothing is stored
    void AddNewPreset(const std::string& characterId, const std::string& name);
    void ClearPreset(const std::string& characterId, int presetIndex);
    void SwitchToPreset(int presetIndex) { GetBackpack().CurrentSelectedPreset = presetIndex; }
    void ChangeItemStateWhenSwitchingPreset(int presetIndex);

    // Placing: ChangeItemEquipState, AddItemToBackpack, OnItemPlace. Taking out: RemoveItemFromBackpack,
    // ChangeItemEquipState.
    void AddItemToPreset(const std::string& itemId, BackpackItemData placement);
    void AddItemToBackpack(const std::string& itemId, BackpackItemData placement);
    void AddItemToBackpack(const std::string& itemId, ItemRotation rotation, int starterSlotIndex,
                           const std::string& blueprintId);
    void OnItemPlace(const std::string& itemId, OverLaySlots itemSlots, OverLaySlots bonusSlots);
    void SetUpItemFromBackpack(const std::string& itemId); // what lies there begins to work
    void RemoveItemFromBackpack(const std::string& itemId);
    void ClearAllBackPack();
    // What may be given away, melted down or used up: it lies in no pack of any hero, and one weapon is always left.
    std::vector<std::shared_ptr<Item>> GetSpareItems() const;
    bool CanRemove(const std::string& itemId) const; // it is one of these

    // ---- Bonuses
    void UpdateSynergy();
    BonusList GetAllCurrentEquipItemBonuses() const;
    void RemoveBonusesFromBackpack();
    void CleanSelectedCharacterBonuses();
    const BonusList& GetHeroBonuses(const std::string& characterId) const;
    void CheckApplyHeroBonuses(const std::string& characterId, const BonusList& bonuses);
    bool IsAscendModifier(const BonusStatRecord& bonus) const;
    void RefreshHeroAscendModifiers(Character& character) const;

    void AddToCurrentBonuses(const BonusList& bonuses);
    void RemoveFromCurrentBonuses(const BonusList& bonuses); // one equal entry for each
    void AppendBonusStat(const BonusList& bonuses, bool isAdd, bool isChangeCurrentBonuses, bool isRecalculateStat);
    void AppendDataStat(StatBonuses& statBonuses, const BonusStatRecord& bonus, bool isAdd) const;

    // ---- Numbers in the world
    Task<> InitializeBonuses(); // once the entity of the selected hero is there
    void RecalculateHeroAndWeaponStat(bool isWeaponOnly = false);
    void ReapplyCurrentBonusState(bool isRecalculateStat);
    void ResetRuntimeStatBonuses();
    std::vector<Entity> GetCurrentEquippedWeapon() const;
    void UpdateEquippedWeaponStatsInPlace(Item& item);
    void RestoreWeapon(); // when their entities were lost
    static bool IsStatApplyToWeapon(Name stat);

    // ---- Better items. Whoever calls these has seen to the price.
    void UpgradeItem(const std::string& itemId);
    void UpgradeItemStar(const std::string& itemId, int targetStar, bool isRecalculateHeroPower, bool isShowPowerToast);
    void UpgradeItemRarity(const std::string& itemId, Rarity targetRarity, bool isRecalculateHeroPower,
                           bool isShowPowerToast);
    void RerollItemModifiers(const std::string& itemId, const std::vector<int>& lockModList, bool isShowPowerToast);
    void RecalculateItemStats(Item& item);

    // ---- Power
    Observable<int>& PlayerPower() { return Data->CurrentPower; }
    Observable<int>& GetCurrentHeroPower() { return Data->CurrentPower; }
    int CalculateCurrentHeroPower(bool isShowToast);
    // What things grant acts only while the game runs, so what was counted over an open pack is not all.
    Task<> CountPowerOnceAllActs();
    int HeroBasePower(const std::string& characterId); // what the tables alone make of him

private:
    // What a bonus does to a stat.
    struct BonusEffect {
        Name Stat;
        float Value = 0;
        bool IsPercent = false, IsForHero = false;
        void Apply(StatBonuses& bonuses, bool isAdd) const;
    };
    std::optional<BonusEffect> EffectOf(const BonusStatRecord& bonus) const;
    void ApplyBonuses(const BonusList& bonuses, bool isAdd);
    std::vector<std::shared_ptr<Item>> PlacedItems() const; // of the selected hero
    void CreateWeapon(const std::shared_ptr<Item>& item);
    template<class F> void ChangeItem(Item& item, F change);

    void RenameRetiredHeroes();
    void SetUpHeroes();
    void ApplyHeroAbilities(const UpdatePlayerAbilitySignal& change);
    std::optional<float> ExpOfNextLevel() const; // none at the highest level

    SignalBus& signals;
    const PlayerLevelAchievementBlueprint& playerLevels;
    const CharacterBlueprint& characters;
    const CharacterLevelModifierBlueprint& characterLevels;
    const ItemModifierBlueprint& itemModifiers;
    const ItemLevelToAttributeBlueprint& itemLevels;
    const StatBlueprint& stats;
    const MiscParam& params;
    InventoryManager& inventory;
    SynergyManager& synergies;
    ItemService& itemService;
    IAuthService& auth;
    bool isUserInitialized = false; // power is told only from then on
};

} // namespace Game
