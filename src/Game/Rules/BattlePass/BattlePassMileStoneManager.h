#pragma once
// The season's road of gifts: how far the player's points reach, what he has taken, and whether he has bought the pass.
//
//     if (milestones.CanClaim(row)) IRewardService::Claim(…, milestones.ClaimRewardAtProgress(season.Id, row.Progress));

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

struct BattlePassMileStoneProgressData { // one season
    bool IsUnlockPremium = false, IsUnlockPremiumPlus = false;
    std::vector<std::string> ClaimedRewards; // by their Progress
    REFLECT(BattlePassMileStoneProgressData, IsUnlockPremium, IsUnlockPremiumPlus, ClaimedRewards)
    COMPUTED(IsPremium())

    bool IsPremium() const { return IsUnlockPremium || IsUnlockPremiumPlus; }
};
struct BattlePassMileStoneData {
    OrderedMap<std::string, BattlePassMileStoneProgressData> ProgressDatas; // by season
    BattlePassMileStoneProgressData ForNextSeason; // a pass that was paid while the season ended
    REFLECT(BattlePassMileStoneData, ProgressDatas, ForNextSeason)
};

class BattlePassMileStoneManager final : public BaseDataManager<BattlePassMileStoneData>, public ITemporarySkipAd {
public:
    BattlePassMileStoneManager(const BattlePassMileStoneBlueprint& seasons, WalletManager& wallet,
                               TransactionManager& transactions, Lazy<BattlePassCycleService> cycle)
        : seasons(seasons), wallet(wallet), transactions(transactions), cycle(cycle) {}

    // ---- The season that runs
    const std::string& CurrentBpId() const;                 // empty when there is none
    const BattlePassMileStoneRecord* CurrentSeason() const; // null when there is none, or while it changes
    int Points() const;
    // The row that his points have reached, and the one so many rows behind it.
    std::pair<const BattlePassMileStoneProgress*, const BattlePassMileStoneProgress*>
    GetCurrentAndNextProgress(int nextLevel) const;
    bool CanClaim(const BattlePassMileStoneProgress& progress) const;
    // What it gives, for the caller to grant; it counts as taken from now on. Nothing when he cannot have it.
    AssetList ClaimRewardAtProgress(const std::string& cycleId, const std::string& progress);
    bool IsInSkipAdPeriod() const override;

    // ---- The pass. One that was paid for a season that is over counts for the one after it, and is told by false.
    bool UnlockPremium(const std::string& cycleId, bool isPlus);
    // The points that are missing until so many rows further on.
    void InstantUpdateMileStone(int levels, bool isPremium);

    // ---- Any season
    bool HasProgressData(const std::string& cycleId) const { return Data->ProgressDatas.contains(cycleId); }
    void EnsureProgressData(const std::string& cycleId) { Data->ProgressDatas[cycleId]; }
    void ResetProgressData(const std::string& cycleId) { Data->ProgressDatas[cycleId] = {}; }
    bool IsUnlockPremium(const std::string& cycleId) const;
    bool IsUnlockPremiumPlus(const std::string& cycleId) const;
    bool IsClaimAtProgress(const std::string& cycleId, const std::string& progress) const;
    void MarkRewardClaimed(const std::string& cycleId, const std::string& progress);
    static AssetList RewardsOf(const BattlePassMileStoneRecord& season, const BattlePassMileStoneProgress& progress);
    void BeginSeason(); // with the pass that was paid for it

private:
    const BattlePassMileStoneProgressData* Find(const std::string& cycleId) const;

    const BattlePassMileStoneBlueprint& seasons;
    WalletManager& wallet;
    TransactionManager& transactions;
    Lazy<BattlePassCycleService> cycle; // the two need each other
};

} // namespace Game
