#pragma once
// Player profile: level, heroes, their backpacks, and all bonuses that determine the stats of the selected hero. One
// saved record, the UserProfile.
//
//     if (user.PlayerLevelValue() < 5) …
//     user.AddItemToBackpack(itemId, ItemRotation::Up, cell, "W_Sword");     // also recalculates the stats
//
// How stats are computed: `Data->Modifiers` lists all active bonuses. From them follow the `StatBonuses` of the hero
// and of each weapon, then the stats of their entities. A change of a bonus recalculates everything that depends on it.

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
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

// Creates the entities of weapons. Bound by the world's weapon module; without it, items have no entities.
class IWeaponFactory {
public:
    virtual ~IWeaponFactory() = default;
    // An entity with the item's current stats, destroyed with its owner. None for items other than weapons.
    virtual Entity CreateEntity(World& world, const std::shared_ptr<Item>& item, Entity owner) = 0;
};

using PresetItems = OrderedMap<std::string, BackpackItemData>; // by item id
using BonusList = std::vector<BonusStatRecord>;

class UserDataManager : public BaseDataManager<UserProfile> {
public:
    static constexpr int DefaultRewardInitialLevelCap = 50;

    UserDataManager(SignalBus& signals, const PlayerLevelAchievementBlueprint& playerLevels,
                    const CharacterBlueprint& characters, const CharacterLevelModifierBlueprint& characterLevels,
                    const ItemModifierBlueprint& itemModifiers, const ItemLevelToAttributeBlueprint& itemLevels,
                    const StatBlueprint& stats, const AbilityBlueprint& abilities, const MiscParam& params,
                    InventoryManager& inventory, SynergyManager& synergies, ItemService& itemService,
                    IAuthService& auth);
    void OnDataInitialized() override;

    // ---- Account
    Observable<std::string>& UserId() { return Data->UserId; }
    Observable<std::string>& UserName() { return Data->UserName; }
    OrderedMap<AuthProvider, AccountData>& GetAccountData() { return Data->AccountData; }
    AccountData* TryGetAccountData(AuthProvider provider); // null: never used
    void AddNewAccountData(AuthProvider provider, AccountData account);
    bool WriteAccountData(AuthProvider provider, AccountData account);
    void RemoveBindAccount(AuthProvider provider);
    void JoinCommunity(const std::string& communityId);
    bool IsJoinedCommunity(const std::string& communityId) const;
    bool IsReachedTown() const { return Data->IsReachedTown; }

    // ---- Player level
    Observable<int>& PlayerLevel() { return Data->PlayerLevel.CurrentLevel; }
    int PlayerLevelValue() const { return Data->PlayerLevel.CurrentLevel; }
    int PlayerPreviousLevel() const { return Data->PlayerLevel.PreviousLevel; }
    void SetPlayerPreviousLevel(int level) { Data->PlayerLevel.PreviousLevel = level; }
    int GetCurrentExp() const;
    float GetCurrentExpPercentValue() const; // 0 to 1; 1 at the highest level
    float ConvertPercentToExpValue(float percent) const;
    void ReceiveExp(int amount);
    int RewardInitialLevelCap() const;
    int ResolveRewardInitialLevel(int configuredLevel) const; // below 1: the player's level, up to the cap

    // ---- Auto-play and deaths
    bool IsEnableAfkMode() const { return Data->IsAfkEnabled; }
    void SetEnableAfkMode(bool isEnabled) { Data->IsAfkEnabled = isEnabled; }
    void ToggleAfkMode() { Data->IsAfkEnabled = !Data->IsAfkEnabled; }
    int GetItemDropStepCount() const { return Data->ItemDropStepCount; }
    int IncreaseItemDropStepCount() { return ++Data->ItemDropStepCount; }
    void ResetItemDropStepCount() { Data->ItemDropStepCount = 0; }

    // ---- Heroes. Only owned heroes have data; the others are in the table "Character".
    bool IsCharacterUnlocked(const std::string& characterId) const {
        return Data->CharactersData.contains(characterId);
    }
    int UnlockedCharacterCount() const { return static_cast<int>(Data->CharactersData.size()); }
    Character* GetCharacter(const std::string& characterId) const; // null: not owned
    const std::string& GetSelectedCharacterId() const { return Data->SelectedCharacterId; }
    Character* GetSelectedCharacter() const { return GetCharacter(Data->SelectedCharacterId); }
    bool SelectCharacter(const std::string& characterId);
    std::shared_ptr<Character> CreateCharacter(const std::string& characterId, int level) const; // a preview
    void AddCharacter(const std::string& characterId); // without payment; HeroManager takes it
    const CharacterRecord& GetCharacterRecord(const std::string& characterId) const;
    const CharacterLevelModifierRecord& GetCharacterLevelModifierRecord(const std::string& characterId,
                                                                        int level) const;

    // ---- Base abilities of a hero
    void EnsureBaseHeroAbilities(Character& character);
    void EnsureUnlockedPassiveAbilities(Character& character);
    static bool HasSourcelessAbility(const Character& character, const std::string& abilityId, int level);

    // ---- Backpacks. By default of the selected hero
    void LoadBackpackData(const std::string& characterId);
    void InitNewBackpack(const std::string& characterId); // with the starting items
    Backpack& GetBackpack() const;
    void UnlockCurrentBackpackSlot(int slot);
    void UnlockAllBackpackSlot();

    std::vector<Preset>& GetAllPresets() const { return GetBackpack().AllPresets; }
    int CurrentPreset() const { return GetBackpack().CurrentSelectedPreset; }
    PresetItems& GetPresetItem(int presetIndex) const;
    PresetItems& GetCurrentPreset() const { return GetPresetItem(CurrentPreset()); }
    PresetItems GetPresetItem(int presetIndex, const std::string& characterId) const; // a preview if not owned
    PresetItems GetCurrentPreset(const std::string& characterId) const;
    PresetItems GetStartItems(const std::string& characterId) const; // a preview; adds nothing to the inventory
    void AddNewPreset(const std::string& characterId, const std::string& name);
    void ClearPreset(const std::string& characterId, int presetIndex);
    void SwitchToPreset(int presetIndex) { GetBackpack().CurrentSelectedPreset = presetIndex; }
    void ChangeItemStateWhenSwitchingPreset(int presetIndex);

    // To place an item: ChangeItemEquipState, AddItemToBackpack, OnItemPlace. To remove it: RemoveItemFromBackpack,
    // ChangeItemEquipState.
    void AddItemToPreset(const std::string& itemId, BackpackItemData placement);
    void AddItemToBackpack(const std::string& itemId, BackpackItemData placement);
    void AddItemToBackpack(const std::string& itemId, ItemRotation rotation, int starterSlotIndex,
                           const std::string& blueprintId);
    void OnItemPlace(const std::string& itemId, OverLaySlots itemSlots, OverLaySlots bonusSlots);
    void SetUpItemFromBackpack(const std::string& itemId); // applies the item's bonuses and abilities
    void RemoveItemFromBackpack(const std::string& itemId);
    void ClearAllBackPack();
    // Items that can be given away, salvaged or used up: not in any hero's preset, and never the last weapon.
    std::vector<std::shared_ptr<Item>> GetSpareItems() const;
    bool CanRemove(const std::string& itemId) const; // whether GetSpareItems contains it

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
    void RemoveFromCurrentBonuses(const BonusList& bonuses); // removes one equal entry for each
    void AppendBonusStat(const BonusList& bonuses, bool isAdd, bool isChangeCurrentBonuses, bool isRecalculateStat);
    void AppendDataStat(StatBonuses& statBonuses, const BonusStatRecord& bonus, bool isAdd) const;

    // ---- Stats of the entities
    Task<> InitializeBonuses(); // call when the selected hero's entity exists
    void RecalculateHeroAndWeaponStat(bool isWeaponOnly = false);
    void ReapplyCurrentBonusState(bool isRecalculateStat);
    void ResetRuntimeStatBonuses();
    std::vector<Entity> GetCurrentEquippedWeapon() const;
    void UpdateEquippedWeaponStatsInPlace(Item& item);
    void RestoreWeapon(); // recreates lost weapon entities
    static bool IsStatApplyToWeapon(Name stat);

    // ---- Item upgrades. The caller has checked the price.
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
    // Stats of the selected hero's entity; none without one. Passive abilities acquired while the world is paused take
    // effect when it runs again, but are already included here.
    std::optional<StatHashMap> GetSelectedHeroStats() const;
    // Recalculates the power some frames later, when newly granted abilities have taken effect.
    Task<> CountPowerOnceAllActs(bool isShowToast = false);
    // Power, damage and health without items, from the tables.
    struct HeroNumbers {
        int Power = 0;
        float Damage = 0, Health = 0;
    };
    HeroNumbers BaseNumbers(const std::string& characterId, int level) const;
    int HeroBasePower(const std::string& characterId); // also sets an owned hero's displayed numbers

private:
    // Effect of a bonus on a stat.
    struct BonusEffect {
        Name Stat;
        float Value = 0;
        bool IsPercent = false, IsForHero = false;
        void Apply(StatBonuses& bonuses, bool isAdd) const;
    };
    std::optional<BonusEffect> EffectOf(const BonusStatRecord& bonus) const;
    void ApplyBonuses(const BonusList& bonuses, bool isAdd);
    std::vector<std::shared_ptr<Item>> PlacedItems() const; // in the selected hero's backpack
    bool IsPlaced(const Item& item) const;                  // is one of these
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
    const AbilityBlueprint& abilities;
    const MiscParam& params;
    InventoryManager& inventory;
    SynergyManager& synergies;
    ItemService& itemService;
    IAuthService& auth;
    bool isUserInitialized = false; // power changes are signalled only from then on
};

} // namespace Game
