#pragma once
// Battle pass milestones: points, claimed rewards and the purchased pass of each season.
//
//     const AssetList won = milestones.ClaimRewardAtProgress(season.Id, row.Progress);     // empty: not claimable
//     if (!won.empty()) IRewardService::Claim(rewards, transactions, TransactionResult("battle_pass", won));

#include "Engine/Inject/Arguments.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Passes.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Platform/AdsServices/AdServices.h"

namespace Foundation {
class TransactionManager;
class WalletManager;
} // namespace Foundation

namespace Game {

class BattlePassCycleService;

struct BattlePassMileStoneProgressData { // of one season
    bool IsUnlockPremium = false, IsUnlockPremiumPlus = false;
    std::vector<std::string> ClaimedRewards; // by their Progress
    REFLECT(BattlePassMileStoneProgressData, IsUnlockPremium, IsUnlockPremiumPlus, ClaimedRewards)
    COMPUTED(IsPremium())

    bool IsPremium() const { return IsUnlockPremium || IsUnlockPremiumPlus; }
};
struct BattlePassMileStoneData {
    OrderedMap<std::string, BattlePassMileStoneProgressData> ProgressDatas; // by season
    BattlePassMileStoneProgressData ForNextSeason;                          // a pass that was paid during a rollover
    REFLECT(BattlePassMileStoneData, ProgressDatas, ForNextSeason)
};

class BattlePassMileStoneManager final : public BaseDataManager<BattlePassMileStoneData>, public ITemporarySkipAd {
public:
    BattlePassMileStoneManager(const BattlePassMileStoneBlueprint& seasons, WalletManager& wallet,
                               TransactionManager& transactions, Lazy<BattlePassCycleService> cycle)
        : seasons(seasons), wallet(wallet), transactions(transactions), cycle(cycle) {}

    // ---- Active season
    const std::string& CurrentBpId() const;                 // empty: none
    const BattlePassMileStoneRecord* CurrentSeason() const; // null: none, or a rollover is in progress
    int Points() const;
    // Milestone reached with the current points, and the one `nextLevel` rows later.
    std::pair<const BattlePassMileStoneProgress*, const BattlePassMileStoneProgress*>
    GetCurrentAndNextProgress(int nextLevel) const;
    bool CanClaim(const BattlePassMileStoneProgress& progress) const;
    // Marks the milestone as claimed and returns its rewards, which the caller grants. Empty when it can't be claimed.
    AssetList ClaimRewardAtProgress(const std::string& cycleId, const std::string& progress);
    bool IsInSkipAdPeriod() const override;

    // ---- Premium pass
    // Purchase of the pass. Returns false when the season is over; the pass then counts for the next one.
    bool UnlockPremium(const std::string& cycleId, bool isPlus);
    // Adds the points that are missing to advance by `levels` rows.
    void InstantUpdateMileStone(int levels, bool isPremium);

    // ---- Any season
    bool HasProgressData(const std::string& cycleId) const { return Data->ProgressDatas.contains(cycleId); }
    void EnsureProgressData(const std::string& cycleId) { Data->ProgressDatas[cycleId]; }
    bool IsUnlockPremium(const std::string& cycleId) const;
    bool IsUnlockPremiumPlus(const std::string& cycleId) const;
    bool IsClaimAtProgress(const std::string& cycleId, const std::string& progress) const;
    void MarkRewardClaimed(const std::string& cycleId, const std::string& progress);
    static AssetList RewardsOf(const BattlePassMileStoneRecord& season, const BattlePassMileStoneProgress& progress);
    void BeginSeason(); // applies a pass that was paid during the rollover

private:
    const BattlePassMileStoneProgressData* Find(const std::string& cycleId) const;

    const BattlePassMileStoneBlueprint& seasons;
    WalletManager& wallet;
    TransactionManager& transactions;
    Lazy<BattlePassCycleService> cycle; // lazy: the two depend on each other
};

} // namespace Game
