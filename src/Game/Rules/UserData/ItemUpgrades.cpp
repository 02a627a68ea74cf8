// `UserDataManager`: item upgrades and power. The caller has checked the price.
#include "Engine/Base/Log.h"
#include "Engine/Entities/Worlds.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

namespace {

namespace Deed = StaticValue::RequirementQuestStaticValue;
using Change = InventoryManager::ItemChangeStateSignal;

// Stars lie five levels apart, starting at level 1: star 1 gives 1, star 2 gives 6, star 3 gives
// 11. A star below 1 gives 0 instead of a negative level.
int MinimumInitialLevelForStar(int star) { return star < 1 ? 0 : 5 * star - 4; }

} // namespace

// The flag alone is not enough: the item must also be in the current preset. The hero is checked
// first, so the preset is not asked for without one.
bool UserDataManager::IsPlaced(const Item& item) const {
    return item.IsEquipped && GetSelectedCharacter() && GetCurrentPreset().contains(item.Id);
}

// Removes the item's bonuses while `change` runs, and applies the new ones afterwards.
template<class F> void UserDataManager::ChangeItem(Item& item, F change) {
    const bool isPlaced = IsPlaced(item);
    // Has to run while the list still holds the values that were added earlier; after `change` the
    // old amounts could no longer be taken out. `isPlaced` is read once, so removing and adding
    // back stay paired.
    if (isPlaced) RemoveFromCurrentBonuses(item.Modifiers);
    change();
    if (!isPlaced) return;
    AddToCurrentBonuses(item.Modifiers);
    UpdateEquippedWeaponStatsInPlace(item);
    UpdateSynergy();                  // some sets count the hero's health
    itemService.CalculatePower(item); // `change` only knew the weapon's old stats
}

void UserDataManager::UpgradeItem(const std::string& itemId) {
    if (!inventory.HaveItem(itemId)) return;
    std::shared_ptr<Item> item = inventory.GetSpecificItem(itemId);
    const int next = item->CurrentLevel + 1;
    // The upgrade table sets the highest level: without a row for the next level the item stays as
    // it is and no signal is fired.
    if (!itemLevels.GetDataById(item->StaticData->UpgradeId).requirementsRecords.contains(next)) return;
    ChangeItem(*item, [&] {
        item->CurrentLevel = next;
        // Integer division raises the modifiers once per ten item levels, before the clamp: 9
        // gives 0, 10 to 19 give 1, 20 gives 2.
        for (BonusStatRecord& bonus : item->Modifiers) bonus.Level = ItemModifierRecord::ClampLevel(next / 10);
        RecalculateItemStats(*item);
    });
    // Runs after `ChangeItem`, so that the hero's stats already contain the new bonuses.
    if (IsPlaced(*item)) CalculateCurrentHeroPower(true);
    signals.Fire(TrackingQuestSignal{Deed::UpgradeItem, {itemId}, 1});
    signals.Fire(TrackingQuestSignal{Deed::UpgradeItemToLevel, {std::to_string(next)}, 1});
    signals.Fire(Change{item, Change::LevelUp, ""});
}

// Raises `InitialLevel` to the star's minimum and never lowers it: star 3 asks for 11, so an item
// at 6 goes to 11 and one at 12 stays.
void UserDataManager::UpgradeItemStar(const std::string& itemId, int targetStar, bool isRecalculateHeroPower,
                                      bool isShowPowerToast) {
    if (!inventory.HaveItem(itemId)) return;
    std::shared_ptr<Item> item = inventory.GetSpecificItem(itemId);
    const int target = MinimumInitialLevelForStar(targetStar);
    if (item->InitialLevel >= target) return;
    ChangeItem(*item, [&] {
        item->InitialLevel = target;
        RecalculateItemStats(*item);
    });
    if (IsPlaced(*item) && isRecalculateHeroPower) CalculateCurrentHeroPower(isShowPowerToast);
    signals.Fire(Change{item, Change::StarUp, StaticValue::Location::UpgradeItemStar});
}

// Relies on the `Rarity` values being ordered from low to high; an equal or lower target changes
// nothing and fires no signal.
void UserDataManager::UpgradeItemRarity(const std::string& itemId, Rarity targetRarity, bool isRecalculateHeroPower,
                                        bool isShowPowerToast) {
    if (!inventory.HaveItem(itemId)) return;
    std::shared_ptr<Item> item = inventory.GetSpecificItem(itemId);
    if (item->Rarity >= targetRarity) return;
    ChangeItem(*item, [&] { itemService.ApplyRarityUpgrade(*item, targetRarity); });
    if (IsPlaced(*item) && isRecalculateHeroPower) CalculateCurrentHeroPower(isShowPowerToast);
    signals.Fire(Change{item, Change::RarityUp, StaticValue::Location::UpgradeItemRarity});
}

// `lockModList` holds positions in the modifier list, not ids. Unlike the upgrades above, a reroll
// fires no `Change` signal.
void UserDataManager::RerollItemModifiers(const std::string& itemId, const std::vector<int>& lockModList,
                                          bool isShowPowerToast) {
    if (!inventory.HaveItem(itemId)) return;
    std::shared_ptr<Item> item = inventory.GetSpecificItem(itemId);
    ChangeItem(*item, [&] { itemService.ModifierRoll(*item, lockModList, false); });
    if (IsPlaced(*item)) CalculateCurrentHeroPower(isShowPowerToast);
}

void UserDataManager::RecalculateItemStats(Item& item) {
    // Power comes last because it depends on the stats that the two calls before it set.
    itemService.GenerateMainStats(item);
    itemService.ReCalculateSubStat(item);
    itemService.CalculatePower(item);
}

// ---- Power

std::optional<StatHashMap> UserDataManager::GetSelectedHeroStats() const {
    const Character* hero = GetSelectedCharacter();
    World* world = DefaultWorld();
    const StatHashMap* current = hero && world ? world->Find<StatHashMap>(hero->CharacterEntity) : nullptr;
    if (!current) return {};
    StatHashMap heroStats = *current;
    OrderedMap<std::string, int> passives; // of several levels of an ability, only the highest acts
    for (const PassiveBonus& passive : hero->StaticData->PassiveBonuses) {
        if (hero->CurrentLevel < passive.PassiveAcquireLevel) continue;
        // A new entry starts at 0, so the order of the rows doesn't matter: levels 1, 3 and 2
        // leave 3.
        int& level = passives[passive.PassiveAbilityName];
        level = std::max(level, passive.PassiveAbilityLevel);
    }
    for (const auto& [id, level] : passives) {
        const AbilityRecord* ability = abilities.TryGetValue(id);
        if (ability) ReplaceModifiers(*world, hero->CharacterEntity, *ability, level, heroStats);
    }
    return heroStats;
}

int UserDataManager::CalculateCurrentHeroPower(bool isShowToast) {
    // Without a selected hero, a world or a stats component nothing is recalculated, and the
    // stored power is returned.
    const std::optional<StatHashMap> heroStats = GetSelectedHeroStats();
    const int before = Data->CurrentPower;
    if (!heroStats) return before;

    float sum = 0;
    // A stat of 200 with an `ImportantValue` of 2 and a multiplier of 0.5 adds 200. Stats without
    // a row in the table add nothing.
    for (auto& [name, stat] : heroStats->Value) {
        if (const StatRecord* worth = stats.TryGetValue(name.ToString()))
            sum += worth->ImportantValue * (worth->BasePowerMultiplier * stat.CurrentValue());
    }
    for (auto& item : PlacedItems()) { // equipment is already part of the hero's stats
        if (item->StaticData && item->StaticData->ItemType == Blueprints::ItemType::Weapon)
            sum += static_cast<float>(itemService.CalculatePower(*item));
    }
    const int power = ToInt(RoundHalfEven(sum));
    if (power != before && isUserInitialized && isShowToast) { signals.Fire(UpdatePowerSignal{power, before}); }
    Data->CurrentPower = power;
    // Not null here: `GetSelectedHeroStats` gives a result only when a hero is selected.
    Character* hero = GetSelectedCharacter();
    hero->CurrentPower = power;
    hero->CurrentDamage = heroStats->Current(StatName::Damage);
    hero->CurrentHealth = heroStats->Current(StatName::MaxHealth);
    return power;
}

UserDataManager::HeroNumbers UserDataManager::BaseNumbers(const std::string& characterId, int level) const {
    const CharacterRecord& record = GetCharacterRecord(characterId);
    const CharacterLevelRecord* first = record.GetLevelRecordOrNull(1);
    if (!first) return {};
    StatDictionary growth = GetCharacterLevelModifierRecord(characterId, level).GetStatDictionary();
    StatDictionary base = first->GetStatDictionary();
    // Growth applies to favorite stats only: a base of 100 and a growth of 1.5 give 150 for a
    // favorite and 100 for another stat.
    auto valueOf = [&](Name name) {
        bool isFavorite =
            std::ranges::any_of(record.FavoriteStats, [&](auto& row) { return name == Name(row.FavoriteStat); });
        return isFavorite ? growth[name] * base[name] : base[name];
    };
    float sum = 0;
    for (auto& [name, value] : base) {
        const StatRecord* worth = stats.TryGetValue(name.ToString());
        if (worth && growth.contains(name)) sum += worth->ImportantValue * (worth->BasePowerMultiplier * valueOf(name));
    }
    return {ToInt(RoundHalfEven(sum)), valueOf(StatName::Damage), valueOf(StatName::MaxHealth)};
}

// Works from the tables alone, without equipment or passives. An existing hero is taken at its own
// level and has its stored numbers replaced; otherwise level 1 is used and nothing is stored.
int UserDataManager::HeroBasePower(const std::string& characterId) {
    Character* hero = GetCharacter(characterId);
    const HeroNumbers numbers = BaseNumbers(characterId, hero ? hero->CurrentLevel : 1);
    if (hero) {
        hero->CurrentPower = numbers.Power;
        hero->CurrentDamage = numbers.Damage;
        hero->CurrentHealth = numbers.Health;
    }
    return numbers.Power;
}

} // namespace Game
