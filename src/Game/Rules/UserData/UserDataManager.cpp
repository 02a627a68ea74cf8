// `UserDataManager`: account, player level and unlocks.
#include "Game/Rules/UserData/UserDataManager.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/Worlds.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/Signals.h"
#include "Kit/Auth/AuthService.h"

namespace Game {

SAVED_RECORD(UserProfile)

UserDataManager::UserDataManager(SignalBus& signals, const PlayerLevelAchievementBlueprint& playerLevels,
                                 const CharacterBlueprint& characters,
                                 const CharacterLevelModifierBlueprint& characterLevels,
                                 const ItemModifierBlueprint& itemModifiers,
                                 const ItemLevelToAttributeBlueprint& itemLevels, const StatBlueprint& stats,
                                 const AbilityBlueprint& abilities, const MiscParam& params,
                                 InventoryManager& inventory, SynergyManager& synergies, ItemService& itemService,
                                 IAuthService& auth)
    : signals(signals), playerLevels(playerLevels), characters(characters), characterLevels(characterLevels),
      itemModifiers(itemModifiers), itemLevels(itemLevels), stats(stats), abilities(abilities), params(params),
      inventory(inventory), synergies(synergies), itemService(itemService), auth(auth) {}

// Runs once the profile is loaded. The heroes are put in order before a default one is chosen, and
// the default only fills an empty choice, so a saved selection is kept.
void UserDataManager::OnDataInitialized() {
    isUserInitialized = false;
    RenameRetiredHeroes();
    SetUpHeroes();
    if (Data->SelectedCharacterId.empty()) Data->SelectedCharacterId = params.DefaultCharacter;

    subscriptions += signals.Subscribe<UpdatePlayerAbilitySignal>(
        [this](const UpdatePlayerAbilitySignal& change) { ApplyHeroAbilities(change); });
    subscriptions += signals.Subscribe<AuthStateChangedSignal>([this](const AuthStateChangedSignal& change) {
        // Other states leave UserId alone, so the last known player id remains after signing out.
        if (change.SessionInfo.State == AuthState::Authenticated) Data->UserId = change.SessionInfo.PlayerId;
    });
    // The subscription above only hears of later changes; this covers a player who had signed in
    // before it was made.
    if (auth.IsSignedIn()) Data->UserId = auth.PlayerId();
    subscriptions += signals.Subscribe<EnterTownSignal>([this](const EnterTownSignal& town) {
        // Only ever set to true here: leaving the town doesn't take it back.
        if (town.IsEnter) Data->IsReachedTown = true;
    });
}

// ---- Accounts and communities

AccountData* UserDataManager::TryGetAccountData(AuthProvider provider) {
    // The pointer leads into the profile, so writing through it changes the saved account. Null if
    // the provider has no entry.
    auto found = Data->AccountData.find(provider);
    return found == Data->AccountData.end() ? nullptr : &found->second;
}

// Throws instead of replacing an account; WriteAccountData is the one that overwrites.
void UserDataManager::AddNewAccountData(AuthProvider provider, AccountData account) {
    if (!Data->AccountData.emplace(provider, std::move(account)).second)
        throw Error("The player has an account of the provider {0} already", provider);
}

bool UserDataManager::WriteAccountData(AuthProvider provider, AccountData account) {
    Data->AccountData[provider] = std::move(account);
    return true;
}

// Resets the account but keeps its entry, so TryGetAccountData still returns a pointer and
// AddNewAccountData still throws for this provider. The entry has to exist.
void UserDataManager::RemoveBindAccount(AuthProvider provider) { Data->AccountData.at(provider).Reset(); }

void UserDataManager::JoinCommunity(const std::string& communityId) {
    if (!IsJoinedCommunity(communityId)) Data->JoinedCommunities.push_back(communityId);
}

bool UserDataManager::IsJoinedCommunity(const std::string& communityId) const {
    return std::ranges::find(Data->JoinedCommunities, communityId) != Data->JoinedCommunities.end();
}

// ---- Player level. The first requirement of a level's first task is the experience for the next level.

std::optional<float> UserDataManager::ExpOfNextLevel() const {
    auto row = std::ranges::find_if(
        playerLevels, [level = PlayerLevelValue()](auto& row) { return row.second.LevelPlayer == level; });
    // An empty result means that there is no further level to reach.
    if (row == playerLevels.end() || row->second.TaskRecords.empty()) return {};
    auto& requirements = row->second.TaskRecords.front().Requirements;
    // Values below 1 count as no next level. A zero would let ReceiveExp raise levels at no cost
    // and make GetCurrentExpPercentValue divide by zero.
    if (requirements.empty() || requirements.front().RequirementValue < 1) return {};
    return static_cast<float>(requirements.front().RequirementValue);
}

int UserDataManager::GetCurrentExp() const { return ToInt(std::floor(Data->PlayerLevel.CurrentExp)); }

// A fraction, not a number out of 100: 50 of 200 points gives 0.25. Without a next level it is 1,
// a full bar.
float UserDataManager::GetCurrentExpPercentValue() const {
    auto needed = ExpOfNextLevel();
    return needed ? Data->PlayerLevel.CurrentExp / *needed : 1;
}

// The reverse of GetCurrentExpPercentValue: 0.25 of 200 gives 50. Without a next level it is 0.
float UserDataManager::ConvertPercentToExpValue(float percent) const { return ExpOfNextLevel().value_or(0) * percent; }

// One gain can cross several levels. With 80 points at level 1, a gain of 250 and needs of 100 and
// 200, the 330 points become 230 at level 2 and 30 at level 3. Quests are told of both steps,
// while PlayerLevelUpSignal fires once with 1 and 3. A negative amount stops at zero points and
// doesn't lower the level.
void UserDataManager::ReceiveExp(int amount) {
    Game::PlayerLevel& progress = Data->PlayerLevel;
    const int before = progress.CurrentLevel;
    progress.CurrentExp = std::max(0.f, progress.CurrentExp + static_cast<float>(amount));
    // The need is read again after each step because it depends on the level just reached. At the
    // last level the loop ends and further points pile up.
    for (auto needed = ExpOfNextLevel(); needed && progress.CurrentExp >= *needed; needed = ExpOfNextLevel()) {
        progress.CurrentExp -= *needed;
        // The level before the whole gain, not the one just below: 1 in the example above, even at
        // level 3.
        progress.PreviousLevel = before;
        progress.CurrentLevel = progress.CurrentLevel + 1;
        signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::LevelUpPlayer, {""}, 1});
    }
    if (PlayerLevelValue() > before) signals.Fire(PlayerLevelUpSignal{before, PlayerLevelValue()});
    signals.Fire(ExpGainSignal{amount});
}

int UserDataManager::RewardInitialLevelCap() const {
    // A configured cap below 1 counts as not set.
    return params.RewardInitialLevelCap < 1 ? DefaultRewardInitialLevelCap : params.RewardInitialLevelCap;
}

// A configured level below 1 means the player's own level, and the cap applies to both cases. With
// a cap of 10, a configured 0 at player level 14 gives 10, and a configured 5 gives 5.
int UserDataManager::ResolveRewardInitialLevel(int configuredLevel) const {
    return std::min(configuredLevel < 1 ? PlayerLevelValue() : configuredLevel, RewardInitialLevelCap());
}

} // namespace Game
