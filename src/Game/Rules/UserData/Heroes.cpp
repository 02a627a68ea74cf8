// The heroes: how the player comes by them, what their levels cost and bring.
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

// What heroes were called in the first versions.
constexpr std::pair<std::string_view, std::string_view> retiredIds[] = {{"warrior", "Arthur"},
                                                                        {"warrior_2", "Ironclad"},
                                                                        {"warrior_3", "Malphas"},
                                                                        {"warrior_4", "Luna"},
                                                                        {"warrior_5", "Oni"}};

const std::string_view* NewIdOf(std::string_view id) {
    auto found = std::ranges::find(retiredIds, id, [](auto& pair) { return pair.first; });
    return found == std::end(retiredIds) ? nullptr : &found->second;
}

} // namespace

// ---- When the game starts

void UserDataManager::RenameRetiredHeroes() {
    for (auto& [id, hero] : OrderedMap(Data->CharactersData)) {
        const std::string_view* newId = NewIdOf(id);
        if (!newId) continue;
        Data->CharactersData.erase(id);
        hero->Id = std::string(*newId);
        Data->CharactersData.emplace(hero->Id, hero);
    }
    if (auto* newId = NewIdOf(Data->SelectedCharacterId)) Data->SelectedCharacterId = std::string(*newId);
}

// The first hero that costs nothing is the player's from the start.
void UserDataManager::SetUpHeroes() {
    bool isOneGiven = false;
    for (auto& [id, record] : characters) {
        if (Character* hero = GetCharacter(id)) {
            hero->StaticData = &record;
            RefreshHeroAscendModifiers(*hero);
            LoadBackpackData(id);
        } else if (!isOneGiven && record.IsUnlockedFirstLevel && !record.Levels.empty()) {
            isOneGiven = true;
            UnlockCharacter(id, true).Forget();
        }
    }
    // A hero whom the tables have lost, or who was never there, can't be played.
    auto canPlay = [](const Character* hero) { return hero && hero->StaticData; };
    if (!canPlay(GetSelectedCharacter())) Data->SelectedCharacterId = params.DefaultCharacter;
    if (canPlay(GetSelectedCharacter())) return;
    auto any = std::ranges::find_if(Data->CharactersData, [&](auto& entry) { return canPlay(entry.second.get()); });
    if (any != Data->CharactersData.end()) Data->SelectedCharacterId = any->first;
}

// ---- Owning and choosing

Character* UserDataManager::GetCharacter(const std::string& characterId) const {
    auto found = Data->CharactersData.find(characterId);
    return found == Data->CharactersData.end() ? nullptr : found->second.get();
}

bool UserDataManager::SelectCharacter(const std::string& characterId) {
    if (!IsCharacterUnlocked(characterId)) return false;
    CleanSelectedCharacterBonuses();
    Data->SelectedCharacterId = characterId;
    return true;
}

std::shared_ptr<Character> UserDataManager::CreateCharacter(const std::string& characterId, int level) const {
    auto hero = std::make_shared<Character>(characterId, level);
    hero->StaticData = &GetCharacterRecord(characterId);
    return hero;
}

Task<> UserDataManager::UnlockCharacter(std::string characterId, bool isForce) {
    if (IsCharacterUnlocked(characterId)) co_return;
    if (!isForce) {
        auto price = GetRequirements(characterId, 1);
        if (!requirements.ValidateRequirements(price)) co_return;
        co_await PayOnRequirement(price, StaticValue::Location::UnlockHero);
    }
    auto hero = CreateCharacter(characterId, 1);
    RefreshHeroAscendModifiers(*hero);
    Data->CharactersData.emplace(characterId, hero);
    InitNewBackpack(characterId);
}

const CharacterRecord& UserDataManager::GetCharacterRecord(const std::string& characterId) const {
    return characters.GetDataById(characterId);
}

const CharacterLevelModifierRecord& UserDataManager::GetCharacterLevelModifierRecord(const std::string& characterId,
                                                                                     int level) const {
    return characterLevels.GetDataById(GetCharacterRecord(characterId).LevelModType).GetLevelModRecord(level);
}

// ---- What levels cost

std::vector<RequirementsRecord> UserDataManager::GetRequirements(const std::string& characterId, int level) const {
    std::vector<RequirementsRecord> records = GetCharacterLevelModifierRecord(characterId, level).Requirements;
    for (RequirementsRecord& record : records) {
        if (record.RequirementType != StaticValue::PaymentPayoutType::HeroShard) continue;
        record.RequirementId = GetCharacterRecord(characterId).UpgradeShardId;
        record.RequirementType = PaymentTypes::Currency;
    }
    return records;
}

std::optional<std::vector<RequirementsRecord>> UserDataManager::GetTotalRequirements(const std::string& characterId,
                                                                                     int targetLevel) const {
    const Character* hero = GetCharacter(characterId);
    if (!hero || targetLevel <= 0) return {};
    if (characterLevels.IsReachMaxLevel(GetCharacterRecord(characterId).LevelModType, targetLevel - 1)) return {};
    std::vector<RequirementsRecord> total;
    for (int level = hero->CurrentLevel + 1; level <= targetLevel; ++level) {
        for (const RequirementsRecord& record : GetRequirements(characterId, level)) {
            auto same = std::ranges::find_if(total, [&](const RequirementsRecord& known) {
                return known.RequirementId == record.RequirementId && known.RequirementType == record.RequirementType;
            });
            same == total.end() ? total.push_back(record) : void(same->RequirementValue += record.RequirementValue);
        }
    }
    return total;
}

bool UserDataManager::CanUpgradeCharacterToLevel(const std::string& characterId, int targetLevel) const {
    auto total = GetTotalRequirements(characterId, targetLevel);
    return total && requirements.ValidateRequirements(*total);
}

bool UserDataManager::IsReachedMaxLevel(const std::string& characterId) const {
    const Character* hero = GetCharacter(characterId);
    return hero && characterLevels.IsReachMaxLevel(GetCharacterRecord(characterId).LevelModType, hero->CurrentLevel);
}

Task<> UserDataManager::PayOnRequirement(std::vector<RequirementsRecord> records, std::string location) {
    return PayServices::PayOnRequirement(std::move(records), transactions, std::move(location));
}

int UserDataManager::CurrentValue(const RequirementsRecord& record) const {
    const Character* hero = GetCharacter(record.RequirementId);
    return hero ? hero->CurrentLevel : 0;
}

std::string UserDataManager::Describe(const RequirementsRecord& record) const {
    return Format("{0} Level {1}", GetCharacterRecord(record.RequirementId).Name, record.RequirementValue);
}

// ---- One level more

Task<> UserDataManager::UpgradeCharacter(std::string characterId) {
    Character* hero = GetCharacter(characterId);
    if (!hero || IsReachedMaxLevel(characterId)) co_return;
    auto price = GetRequirements(characterId, hero->CurrentLevel + 1);
    if (!requirements.ValidateRequirements(price)) co_return;
    co_await PayOnRequirement(price, StaticValue::Location::LevelupHero);
    signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::UpgradeHero, {characterId}, 1});
    CreateLevelUpVfx();

    hero->Upgrade();
    const int level = hero->CurrentLevel;
    EnsureBaseHeroAbilities(*hero);
    EnsureUnlockedPassiveAbilities(*hero);
    if (hero != GetSelectedCharacter()) { // his numbers are worked out when he comes into play
        RefreshHeroAscendModifiers(*hero);
        co_return;
    }

    const CharacterRecord& record = GetCharacterRecord(characterId);
    StatDictionary now = GetCharacterLevelModifierRecord(characterId, level).GetStatDictionary();
    StatDictionary before = GetCharacterLevelModifierRecord(characterId, level - 1).GetStatDictionary();
    for (const FavoriteStatRecord& favorite : record.FavoriteStats) {
        auto stat = hero->CurrentStats.find(favorite.FavoriteStat);
        if (stat != hero->CurrentStats.end() && before[stat->first] != 0)
            stat->second *= now[stat->first] / before[stat->first];
    }

    AssetList bonuses;
    for (const AscendBonus& bonus : record.AscendBonuses) {
        if (bonus.AscendLevel != level) continue;
        auto asset = std::make_shared<AscendAsset>(bonus.AscendBonusId, bonus.AscendBonusValue, bonus.AscendBonusType);
        asset->HeroId = record.Id;
        bonuses.push_back(asset);
    }
    if (!bonuses.empty())
        co_await transactions.ReceivePayouts(TransactionResult(StaticValue::Location::LevelupHero, bonuses));
    signals.Fire(UpgradeHeroSignal{characterId, level, !bonuses.empty(), record.AscendedCount(level - 1)});
    RecalculateHeroAndWeaponStat();
    CalculateCurrentHeroPower(true);
}

void UserDataManager::CreateLevelUpVfx() {
    const Character* hero = GetSelectedCharacter();
    World* world = DefaultWorld();
    if (hero && world && world->Exists(hero->CharacterEntity))
        CreateVfx(*world, "Fx_LevelUp", hero->CharacterEntity, 1, 2);
}

// ---- Abilities. Those without a source are the hero's own.

bool UserDataManager::HasSourcelessAbility(const Character& character, const std::string& abilityId, int level) {
    return std::ranges::any_of(character.Abilities, [&](const AbilityIdToLevel& ability) {
        return ability.SourceId.empty() && ability.AbilityId == abilityId && ability.Level == level;
    });
}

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
        if (character.CurrentLevel >= passive.PassiveAcquireLevel &&
            !HasSourcelessAbility(character, passive.PassiveAbilityName, passive.PassiveAbilityLevel))
            character.Abilities.push_back({passive.PassiveAbilityName, passive.PassiveAbilityLevel, ""});
    }
}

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

// ---- Bonuses that come with levels

bool UserDataManager::IsAscendModifier(const BonusStatRecord& bonus) const {
    const ItemModifierRecord* record = itemModifiers.TryGetValue(bonus.Id);
    return record && record->IsAscendBonus;
}

void UserDataManager::RefreshHeroAscendModifiers(Character& character) const {
    if (!character.StaticData) return;
    std::erase_if(character.Modifiers, [this](const BonusStatRecord& bonus) { return IsAscendModifier(bonus); });
    for (const AscendBonus& ascension : character.StaticData->AscendBonuses) {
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
        bonus.Level = ToInt(ascension.AscendBonusValue);
        bonus.PoolLevel = 1;
        bonus.TargetType = record->TargetType;
        bonus.TargetId = record->TargetId;
        character.Modifiers.push_back(bonus);
    }
}

const BonusList& UserDataManager::GetHeroBonuses(const std::string& characterId) const {
    return Data->CharactersData.at(characterId)->Modifiers;
}

void UserDataManager::CheckApplyHeroBonuses(const std::string& characterId, const BonusList& bonuses) {
    Character* hero = GetCharacter(characterId);
    if (!hero) return;
    hero->Modifiers.insert(hero->Modifiers.end(), bonuses.begin(), bonuses.end());
    if (hero == GetSelectedCharacter()) AppendBonusStat(bonuses, true, true, true);
}

} // namespace Game
