/*
 * Decides which milestones of a season the player has reached and may claim, and records claims
 * and purchased passes by season id. Points live in the wallet, not here, so they belong to
 * whichever season is active. Player actions pass through the cycle service's CanInteract and are
 * refused or postponed during a rollover, while the lookups by id work at any time, since the
 * rollover itself uses them. Claiming only marks a milestone and returns its assets; granting them
 * is up to the caller.
 */
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/BattlePass/BattlePassCycleService.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

SAVED_RECORD(BattlePassMileStoneData)

using StaticValue::CurrencyType::BpPoint;

// ---- Active season

const std::string& BattlePassMileStoneManager::CurrentBpId() const { return cycle->CurrentCycleId(); }

const BattlePassMileStoneRecord* BattlePassMileStoneManager::CurrentSeason() const {
    // CurrentBpId still names the old season during a rollover, so the id alone doesn't show that
    // claims are allowed.
    return cycle->CanInteract() ? seasons.TryGetValue(CurrentBpId()) : nullptr;
}

int BattlePassMileStoneManager::Points() const {
    const Currency* points = wallet.Get(BpPoint);
    return points ? points->Get() : 0;
}

std::pair<const BattlePassMileStoneProgress*, const BattlePassMileStoneProgress*>
BattlePassMileStoneManager::GetCurrentAndNextProgress(int nextLevel) const {
    const BattlePassMileStoneRecord* season = seasons.TryGetValue(CurrentBpId());
    if (!season || season->Progresses.empty()) return {};
    const auto& rows = season->Progresses;
    // The rows must be in ascending order of XP. With XP 0, 100 and 250 and 120 points, the row
    // with 250 is the first beyond, so the one with 100 is current. Below the first row's XP, the
    // first row is returned although it isn't reached yet.
    auto beyond = std::ranges::find_if(rows, [points = Points()](const auto& row) { return row.XP > points; });
    const auto& current = beyond == rows.begin() ? rows.front() : *std::prev(beyond);
    const auto level = std::ranges::find(rows, current.Level, &BattlePassMileStoneProgress::Level);
    const size_t next = static_cast<size_t>(level - rows.begin()) + static_cast<size_t>(std::max(nextLevel, 0));
    // The index is limited to the last row: in the example, one step gives the row with 250, and
    // so do five.
    return {&current, &rows[std::min(next, rows.size() - 1)]};
}

bool BattlePassMileStoneManager::CanClaim(const BattlePassMileStoneProgress& progress) const {
    return cycle->CanInteract() &&
           BattlePassCycleCalculator::CanClaimMilestone(progress, Points(), IsUnlockPremium(CurrentBpId()),
                                                        IsClaimAtProgress(CurrentBpId(), progress.Progress));
}

AssetList BattlePassMileStoneManager::ClaimRewardAtProgress(const std::string& cycleId, const std::string& progress) {
    const BattlePassMileStoneRecord* season = CurrentSeason();
    // The caller's id may belong to a season that has ended meanwhile; its claim must not fall on
    // the same milestone of the current season.
    if (!season || season->Id != cycleId) return {};
    const auto row = std::ranges::find(season->Progresses, progress, &BattlePassMileStoneProgress::Progress);
    if (row == season->Progresses.end() || !CanClaim(*row)) return {};
    // Marked before the assets are handed out, so a second call for the same milestone returns an
    // empty list.
    MarkRewardClaimed(cycleId, progress);
    return RewardsOf(*season, *row);
}

bool BattlePassMileStoneManager::IsInSkipAdPeriod() const {
    return Data && cycle->CanInteract() && IsUnlockPremiumPlus(CurrentBpId());
}

// ---- Premium pass

bool BattlePassMileStoneManager::UnlockPremium(const std::string& cycleId, bool isPlus) {
    const bool isRunning = CurrentSeason();
    // The running season gets the pass even if `cycleId` names another one, and the result is then
    // false. If none is running, the pass waits in `ForNextSeason` until BeginSeason.
    auto& season = isRunning ? Data->ProgressDatas[CurrentBpId()] : Data->ForNextSeason;
    (isPlus ? season.IsUnlockPremiumPlus : season.IsUnlockPremium) = true;
    // Plus also advances the player at once. A postponed Plus gets these points later, when
    // BeginSeason comes through here.
    if (isRunning && isPlus) InstantUpdateMileStone(CurrentSeason()->MaximumUnlockBpPlus, true);
    return isRunning && cycleId == CurrentBpId();
}

void BattlePassMileStoneManager::BeginSeason() {
    if (!Data->ForNextSeason.IsPremium()) return;
    // Emptied before the passes are applied, since UnlockPremium writes to the same field when no
    // season is running; clearing it afterwards would lose the pass.
    const BattlePassMileStoneProgressData bought = std::exchange(Data->ForNextSeason, {});
    if (bought.IsUnlockPremium) UnlockPremium(CurrentBpId(), false);
    if (bought.IsUnlockPremiumPlus) UnlockPremium(CurrentBpId(), true);
}

void BattlePassMileStoneManager::InstantUpdateMileStone(int levels, bool isPremium) {
    const BattlePassMileStoneProgress* goal = GetCurrentAndNextProgress(levels).second;
    // With 120 points and a goal of 250 XP, 130 points are added. Nothing is added when the goal
    // is already reached or there is no season.
    const int missing = goal ? goal->XP - Points() : 0;
    if (missing < 1) return;
    namespace Location = StaticValue::Location;
    // The payout isn't awaited, so callers can't rely on the new points being there on return.
    transactions
        .ReceivePayout(std::make_shared<Asset>(BpPoint, static_cast<float>(missing), AssetDefaultType::Currency),
                       isPremium ? Location::BattlePassPremium : Location::BattlePass)
        .Forget();
}

// ---- Any season

const BattlePassMileStoneProgressData* BattlePassMileStoneManager::Find(const std::string& cycleId) const {
    // Looks up without creating an entry. HasProgressData treats an existing entry as a sign that
    // the season was played, so a mere query must not add one.
    auto season = Data->ProgressDatas.find(cycleId);
    return season == Data->ProgressDatas.end() ? nullptr : &season->second;
}

bool BattlePassMileStoneManager::IsUnlockPremium(const std::string& cycleId) const {
    const auto* season = Find(cycleId);
    return season && season->IsPremium();
}
bool BattlePassMileStoneManager::IsUnlockPremiumPlus(const std::string& cycleId) const {
    const auto* season = Find(cycleId);
    return season && season->IsUnlockPremiumPlus;
}
bool BattlePassMileStoneManager::IsClaimAtProgress(const std::string& cycleId, const std::string& progress) const {
    const auto* season = Find(cycleId);
    return season && Contains(season->ClaimedRewards, progress);
}
void BattlePassMileStoneManager::MarkRewardClaimed(const std::string& cycleId, const std::string& progress) {
    // Keeps each milestone at most once in the list, and creates the season's entry if it is
    // missing.
    if (!IsClaimAtProgress(cycleId, progress)) Data->ProgressDatas[cycleId].ClaimedRewards.push_back(progress);
}

AssetList BattlePassMileStoneManager::RewardsOf(const BattlePassMileStoneRecord& season,
                                                const BattlePassMileStoneProgress& progress) {
    AssetList assets;
    for (const QuestRewardRecord& reward : progress.RewardRecords) {
        const auto amount = static_cast<float>(reward.QuestRewardValue);
        if (reward.QuestRewardType != AssetDefaultType::Item) {
            assets.push_back(std::make_shared<Asset>(reward.QuestRewardId, amount, reward.QuestRewardType));
            continue;
        }
        auto item = std::make_shared<ItemAsset>(reward.QuestRewardId, amount, reward.QuestRewardType);
        // The rarity comes from the season, not from the reward's own record.
        item->Rarity = season.WeaponRarity;
        item->ForceAddToInventory = true;
        assets.push_back(std::move(item));
    }
    return assets;
}

} // namespace Game
