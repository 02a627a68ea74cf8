// `UserDataManager`: owned heroes and their level bonuses.
#include "Engine/Base/Log.h"
#include "Engine/Entities/Worlds.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Services/SpawnVfx.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

namespace {

// Hero ids of the first versions.
constexpr std::pair<std::string_view, std::string_view> retiredIds[] = {{"warrior", "Arthur"},
                                                                        {"warrior_2", "Ironclad"},
                                                                        {"warrior_3", "Malphas"},
                                                                        {"warrior_4", "Luna"},
                                                                        {"warrior_5", "Oni"}};

// Returns null for an id that isn't retired. Otherwise the pointer leads into the constant table,
// so it stays valid.
const std::string_view* NewIdOf(std::string_view id) {
    auto found = std::ranges::find(retiredIds, id, [](auto& pair) { return pair.first; });
    return found == std::end(retiredIds) ? nullptr : &found->second;
}

} // namespace

// ---- Loading

void UserDataManager::RenameRetiredHeroes() {
    // Loops over a copy, because the body removes and inserts entries. The copy also keeps the
    // hero alive between the two.
    for (auto& [id, hero] : OrderedMap(Data->CharactersData)) {
        const std::string_view* newId = NewIdOf(id);
        if (!newId) continue;
        Data->CharactersData.erase(id);
        // The hero's own id must follow its key: "warrior_2" becomes "Ironclad" in both places.
        hero->Id = std::string(*newId);
        Data->CharactersData.emplace(hero->Id, hero);
    }
    // The selection is stored as an id too and would otherwise point to an entry that is gone.
    if (auto* newId = NewIdOf(Data->SelectedCharacterId)) Data->SelectedCharacterId = std::string(*newId);
}

// The first free hero is unlocked from the start.
void UserDataManager::SetUpHeroes() {
    bool isOneGiven = false;
    for (auto& [id, record] : characters) {
        if (Character* hero = GetCharacter(id)) {
            // Saved heroes need their table row again. It must be set first, since
            // `RefreshHeroAscendModifiers` does nothing without it.
            hero->StaticData = &record;
            RefreshHeroAscendModifiers(*hero);
            LoadBackpackData(id);
        } else if (!isOneGiven && record.IsUnlockedFirstLevel && !record.Levels.empty()) {
            isOneGiven = true;
            AddCharacter(id);
        }
    }
    // Heroes without a table row can't be selected.
    auto canPlay = [](const Character* hero) { return hero && hero->StaticData; };
    // Tries the saved selection, then the default hero, then the first owned hero that has a row.
    // If none has one, the default id stays.
    if (!canPlay(GetSelectedCharacter())) Data->SelectedCharacterId = params.DefaultCharacter;
    if (canPlay(GetSelectedCharacter())) return;
    auto any = std::ranges::find_if(Data->CharactersData, [&](auto& entry) { return canPlay(entry.second.get()); });
    if (any != Data->CharactersData.end()) Data->SelectedCharacterId = any->first;
}

// ---- Unlocking and selecting

Character* UserDataManager::GetCharacter(const std::string& characterId) const {
    auto found = Data->CharactersData.find(characterId);
    return found == Data->CharactersData.end() ? nullptr : found->second.get();
}

// Returns false and changes nothing if the hero isn't owned. The stats of the new hero aren't
// computed here; `InitializeBonuses` does that for the selected hero.
bool UserDataManager::SelectCharacter(const std::string& characterId) {
    if (!IsCharacterUnlocked(characterId)) return false;
    // Must come before the id changes, or the bonuses of the new hero would be looked up and
    // removed instead.
    CleanSelectedCharacterBonuses();
    Data->SelectedCharacterId = characterId;
    return true;
}

// Builds a hero without adding it to the profile; `AddCharacter` does that.
std::shared_ptr<Character> UserDataManager::CreateCharacter(const std::string& characterId, int level) const {
    auto hero = std::make_shared<Character>(characterId, level);
    hero->StaticData = &GetCharacterRecord(characterId);
    return hero;
}

// Does nothing for an owned hero, so a repeated call can't reset its level.
void UserDataManager::AddCharacter(const std::string& characterId) {
    if (IsCharacterUnlocked(characterId)) return;
    auto hero = CreateCharacter(characterId, 1);
    // Gives the bonuses that are already due at level 1.
    RefreshHeroAscendModifiers(*hero);
    Data->CharactersData.emplace(characterId, hero);
    InitNewBackpack(characterId);
}

const CharacterRecord& UserDataManager::GetCharacterRecord(const std::string& characterId) const {
    return characters.GetDataById(characterId);
}

const CharacterLevelModifierRecord& UserDataManager::GetCharacterLevelModifierRecord(const std::string& characterId,
                                                                                     int level) const {
    // Goes through the hero's `LevelModType`, so heroes with the same type share costs and stat
    // values.
    return characterLevels.GetDataById(GetCharacterRecord(characterId).LevelModType).GetLevelModRecord(level);
}

// ---- Abilities. Those without a source belong to the hero.

bool UserDataManager::HasSourcelessAbility(const Character& character, const std::string& abilityId, int level) {
    return std::ranges::any_of(character.Abilities, [&](const AbilityIdToLevel& ability) {
        return ability.SourceId.empty() && ability.AbilityId == abilityId && ability.Level == level;
    });
}

// Adds what is missing from the first level's abilities. It can run on each load and upgrade
// without making duplicates.
void UserDataManager::EnsureBaseHeroAbilities(Character& character) {
    const CharacterLevelRecord* first = character.StaticData ? character.StaticData->GetLevelRecordOrNull(1) : nullptr;
    if (!first) return;
    for (const Blueprints::AbilityRecord& ability : first->Abilities) {
        if (!HasSourcelessAbility(character, ability.AbilityName, ability.AbilityLevel))
            character.Abilities.push_back({ability.AbilityName, ability.AbilityLevel, ""});
    }
}

void UserDataManager::EnsureUnlockedPassiveAbilities(Character& character) {
    if (!character.StaticData) return;
    for (const PassiveBonus& passive : character.StaticData->PassiveBonuses) {
        // Checks each level reached so far and not just the newest, so a hero at level 7 still
        // gets a passive of level 5 that it lacks.
        if (character.CurrentLevel >= passive.PassiveAcquireLevel &&
            !HasSourcelessAbility(character, passive.PassiveAbilityName, passive.PassiveAbilityLevel))
            character.Abilities.push_back({passive.PassiveAbilityName, passive.PassiveAbilityLevel, ""});
    }
}

// Changes the ability list of the selected hero; the recalculation at the end turns the difference
// into requests on its entity.
void UserDataManager::ApplyHeroAbilities(const UpdatePlayerAbilitySignal& change) {
    std::vector<AbilityIdToLevel>& abilities = GetSelectedCharacter()->Abilities;
    for (const AbilityIdToLevel& ability : change.AbilityIdToLevel) {
        if (change.IsAdd) {
            abilities.push_back(ability);
        } else if (auto found = std::ranges::find(abilities, ability); found != abilities.end()) {
            abilities.erase(found);
        }
    }
    RecalculateHeroAndWeaponStat();
}

// ---- Level bonuses

bool UserDataManager::IsAscendModifier(const BonusStatRecord& bonus) const {
    // A bonus whose row is gone isn't counted as an ascension bonus and stays with the hero.
    const ItemModifierRecord* record = itemModifiers.TryGetValue(bonus.Id);
    return record && record->IsAscendBonus;
}

// Rebuilds the ascension bonuses from the level alone, so it can be repeated without adding them
// twice. The hero's other modifiers are kept.
void UserDataManager::RefreshHeroAscendModifiers(Character& character) const {
    if (!character.StaticData) return;
    std::erase_if(character.Modifiers, [this](const BonusStatRecord& bonus) { return IsAscendModifier(bonus); });
    for (const AscendBonus& ascension : character.StaticData->AscendBonuses) {
        // A hero at level 5 gets the bonuses of levels up to 5. Rewards of other types are no
        // modifiers and aren't rebuilt here.
        if (ascension.AscendLevel > character.CurrentLevel ||
            ascension.AscendBonusType != StaticValue::PaymentPayoutType::AscendBonusModifier)
            continue;
        const ItemModifierRecord* record = itemModifiers.TryGetValue(ascension.AscendBonusId);
        if (!record) {
            Log::Warning("Missing ascend modifier blueprint: {0}", ascension.AscendBonusId);
            continue;
        }
        BonusStatRecord bonus;
        bonus.Id = record->Id;
        // The bonus value is used as the level of the modifier, as in the payout services.
        bonus.Level = ToInt(ascension.AscendBonusValue);
        bonus.PoolLevel = 1;
        bonus.TargetType = record->TargetType;
        bonus.TargetId = record->TargetId;
        character.Modifiers.push_back(bonus);
    }
}

// The hero must be owned: `at` throws for an unknown id. The reference leads into the hero and
// lasts as long as it does.
const BonusList& UserDataManager::GetHeroBonuses(const std::string& characterId) const {
    return Data->CharactersData.at(characterId)->Modifiers;
}

void UserDataManager::CheckApplyHeroBonuses(const std::string& characterId, const BonusList& bonuses) {
    Character* hero = GetCharacter(characterId);
    if (!hero) return;
    // Stored with the hero in either case. For a hero that isn't selected this is enough, because
    // `InitializeBonuses` starts the active list from these modifiers.
    hero->Modifiers.insert(hero->Modifiers.end(), bonuses.begin(), bonuses.end());
    // The active list of the selected hero was filled earlier, so the new bonuses must be added to
    // it as well.
    if (hero == GetSelectedCharacter()) AppendBonusStat(bonuses, true, true, true);
}

} // namespace Game
