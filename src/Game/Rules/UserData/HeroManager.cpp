/*
 * Prices hero levels from the level tables, checks that the player can pay, awaits the payment and
 * then changes the hero held by `UserDataManager`. Unlocking and upgrading take the same path:
 * price, validation, payment, change. An upgrade then splits: the selected hero gets exact stats,
 * ascension payouts and a new synergy pass, while another owned hero gets estimated display
 * numbers. The cost and level queries change nothing, and `CurrentValue` and `Describe` let other
 * rules demand a hero level.
 */
#include "Game/Rules/UserData/HeroManager.h"

#include "Engine/Entities/Worlds.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Services/SpawnVfx.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

// The id is taken by value because the coroutine still needs it after the payment has suspended
// it. Owning the hero already or failing the price check ends the task with nothing paid.
Task<> HeroManager::UnlockCharacter(std::string characterId) {
    if (user.IsCharacterUnlocked(characterId)) co_return;
    // Unlocking is priced as reaching level 1, the level at which `AddCharacter` creates the hero.
    auto price = GetRequirements(characterId, 1);
    if (!requirements.ValidateRequirements(price)) co_return;
    co_await PayOnRequirement(price, StaticValue::Location::UnlockHero);
    user.AddCharacter(characterId);
}

// ---- Costs

std::vector<RequirementsRecord> HeroManager::GetRequirements(const std::string& characterId, int level) const {
    // Works on a copy, so the replacement below doesn't reach the level table.
    std::vector<RequirementsRecord> records = user.GetCharacterLevelModifierRecord(characterId, level).Requirements;
    for (RequirementsRecord& record : records) {
        // The table can say just "shards of this hero", since heroes may share a level table. Such
        // a record becomes an ordinary currency record with the hero's own shard id; its amount
        // stays.
        if (record.RequirementType != StaticValue::PaymentPayoutType::HeroShard) continue;
        record.RequirementId = user.GetCharacterRecord(characterId).UpgradeShardId;
        record.RequirementType = PaymentTypes::Currency;
    }
    return records;
}

// Prices the levels after the current one up to the target. From level 2 to 4 it sums the costs of
// levels 3 and 4. A target already reached gives an empty list, which differs from none.
std::optional<std::vector<RequirementsRecord>> HeroManager::GetTotalRequirements(const std::string& characterId,
                                                                                 int targetLevel) const {
    const Character* hero = user.GetCharacter(characterId);
    if (!hero || targetLevel <= 0) return {};
    // If the level before the target is already the maximum, the target doesn't exist. With a
    // maximum of 10, target 11 checks 10 and gives none.
    if (characterLevels.IsReachMaxLevel(user.GetCharacterRecord(characterId).LevelModType, targetLevel - 1)) return {};
    std::vector<RequirementsRecord> total;
    for (int level = hero->CurrentLevel + 1; level <= targetLevel; ++level) {
        for (const RequirementsRecord& record : GetRequirements(characterId, level)) {
            // Shards are already currency here, so they merge with other records of the same id
            // and type. Costs of 100 and 150 of one currency become one record of 250.
            auto same = std::ranges::find_if(total, [&](const RequirementsRecord& known) {
                return known.RequirementId == record.RequirementId && known.RequirementType == record.RequirementType;
            });
            same == total.end() ? total.push_back(record) : void(same->RequirementValue += record.RequirementValue);
        }
    }
    return total;
}

bool HeroManager::CanUpgradeCharacterToLevel(const std::string& characterId, int targetLevel) const {
    auto total = GetTotalRequirements(characterId, targetLevel);
    return total && requirements.ValidateRequirements(*total);
}

// False for a hero that isn't owned, so callers that need the hero must check for it separately.
bool HeroManager::IsReachedMaxLevel(const std::string& characterId) const {
    const Character* hero = user.GetCharacter(characterId);
    return hero &&
           characterLevels.IsReachMaxLevel(user.GetCharacterRecord(characterId).LevelModType, hero->CurrentLevel);
}

Task<> HeroManager::PayOnRequirement(std::vector<RequirementsRecord> records, std::string location) {
    return PayServices::PayOnRequirement(std::move(records), transactions, std::move(location));
}

// `RequirementId` is a hero id here. A hero that isn't owned counts as level 0, below the level 1
// of a new hero.
int HeroManager::CurrentValue(const RequirementsRecord& record) const {
    const Character* hero = user.GetCharacter(record.RequirementId);
    return hero ? hero->CurrentLevel : 0;
}

std::string HeroManager::Describe(const RequirementsRecord& record) const {
    return Format("{0} Level {1}", user.GetCharacterRecord(record.RequirementId).Name, record.RequirementValue);
}

// ---- Upgrading

Task<> HeroManager::UpgradeCharacter(std::string characterId, bool isCountingPower) {
    Character* hero = user.GetCharacter(characterId);
    if (!hero || IsReachedMaxLevel(characterId)) co_return;
    // The price is fixed from the level before the payment; the level itself rises after it.
    auto price = GetRequirements(characterId, hero->CurrentLevel + 1);
    if (!requirements.ValidateRequirements(price)) co_return;
    co_await PayOnRequirement(price, StaticValue::Location::LevelupHero);
    signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::UpgradeHero, {characterId}, 1});
    CreateLevelUpVfx();

    hero->Upgrade();
    // Read after `Upgrade`, so `level - 1` below stands for the state before it.
    const int level = hero->CurrentLevel;
    user.EnsureBaseHeroAbilities(*hero);
    user.EnsureUnlockedPassiveAbilities(*hero);
    if (hero != user.GetSelectedCharacter()) { // stats of other heroes are computed when they are selected
        user.RefreshHeroAscendModifiers(*hero);
        // A power of 0 means there are no earlier numbers to carry forward.
        if (hero->CurrentPower.Get() == 0) co_return;
        // The displayed numbers are the last ones and include the pack. Selecting the hero computes them exactly.
        const auto before = user.BaseNumbers(characterId, level - 1), now = user.BaseNumbers(characterId, level);
        // Power moves by the difference of the base numbers, damage and health by their ratio.
        // With base power 100 to 120, a shown 500 becomes 520; with base damage 10 to 12, a shown
        // 50 becomes 60.
        hero->CurrentPower = hero->CurrentPower.Get() + now.Power - before.Power;
        hero->CurrentDamage = hero->CurrentDamage.Get() * now.Damage / before.Damage;
        hero->CurrentHealth = hero->CurrentHealth.Get() * now.Health / before.Health;
        co_return;
    }

    // From here on the hero is the selected one. `RefreshHeroAscendModifiers` isn't called,
    // because the payout below adds the new ascension bonus to the hero, and doing both would add
    // it twice.
    const CharacterRecord& record = user.GetCharacterRecord(characterId);
    StatDictionary now = user.GetCharacterLevelModifierRecord(characterId, level).GetStatDictionary();
    StatDictionary before = user.GetCharacterLevelModifierRecord(characterId, level - 1).GetStatDictionary();
    for (const FavoriteStatRecord& favorite : record.FavoriteStats) {
        auto stat = hero->CurrentStats.find(favorite.FavoriteStat);
        // Scales by the growth of the table value, so 100 to 200 doubles the stat. A previous
        // value of 0 is skipped, as there is no ratio to take.
        if (stat != hero->CurrentStats.end() && before[stat->first] != 0)
            stat->second *= now[stat->first] / before[stat->first];
    }

    AssetList bonuses;
    for (const AscendBonus& bonus : record.AscendBonuses) {
        // Bonuses of earlier levels were handled when those levels were reached.
        if (bonus.AscendLevel != level) continue;
        auto asset = std::make_shared<AscendAsset>(bonus.AscendBonusId, bonus.AscendBonusValue, bonus.AscendBonusType);
        // The ascension payout service looks up the receiving hero by this id.
        asset->HeroId = record.Id;
        bonuses.push_back(asset);
    }
    if (!bonuses.empty())
        co_await transactions.ReceivePayouts(TransactionResult(StaticValue::Location::LevelupHero, bonuses));
    signals.Fire(UpgradeHeroSignal{characterId, level, !bonuses.empty(), record.AscendedCount(level - 1)});
    // This also rebuilds the stats of the entities, which carries the scaled stats and new
    // abilities into the world.
    user.UpdateSynergy(); // some sets count the hero's health
    if (isCountingPower) user.CalculateCurrentHeroPower(true);
}

// Does nothing without a selected hero, a world or a living entity, so upgrades also work outside
// a running world.
void HeroManager::CreateLevelUpVfx() {
    const Character* hero = user.GetSelectedCharacter();
    World* world = DefaultWorld();
    if (hero && world && world->Exists(hero->CharacterEntity))
        CreateVfx(*world, "Fx_LevelUp", hero->CharacterEntity, 1, 2);
}

} // namespace Game
