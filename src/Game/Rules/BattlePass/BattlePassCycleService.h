#pragma once
// Seasons follow one another. Each is a row of the table "BattlePassMileStone" and has an end; the one that ends next is
// the one that runs.
//
// When a season is over, the player gets what he has earned in it and not taken, his points and its quests go, and the
// next one begins.
// What must hold: nothing is paid twice and nothing is lost, wherever the game ends meanwhile; a closed season never
// opens again, whatever the clock says.
// How: what is earned is marked as taken and written down as owed in the same moment; it is granted one by one from that
// list. Every save holds all of it as it stands at one moment, together with the player's things, so that a change goes on
// from any of them.

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/Passes.h"
#include "Game/Rules/BattlePass/Signals.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Kit {
class IHandleLocalDataServices;
}
namespace Foundation {
class TransactionManager;
class WalletManager;
} // namespace Foundation

namespace Game {

class BattlePassManager;
class BattlePassMileStoneManager;
class BattlePassProvider;
class IRewardService;
class QuestManager;

enum class BattlePassRolloverPhase { // what is done of a change; None: there is none
    None,
    PendingQuestRewards,
    QuestRewardsPaid,
    MilestoneRewardsPaid,
    ResetCompleted,
    ActivationCompleted
};
REFLECT_ENUM(BattlePassRolloverPhase, None, PendingQuestRewards, QuestRewardsPaid, MilestoneRewardsPaid, ResetCompleted,
             ActivationCompleted)

struct BattlePassRewardSummaryData {
    std::string AssetId, AssetType;
    float Amount = 0;
    REFLECT(BattlePassRewardSummaryData, AssetId, AssetType, Amount)
};
struct BattlePassCycleData {
    std::string ActiveCycleId;                 // while it changes still the old one
    OrderedSet<std::string> FinalizedCycleIds; // all that were closed
    BattlePassRolloverPhase RolloverPhase = BattlePassRolloverPhase::None;
    std::vector<std::shared_ptr<Asset>> Owed;                      // earned, and not granted yet
    std::vector<BattlePassRewardSummaryData> PendingRewardSummary; // granted, and not shown yet
    REFLECT(BattlePassCycleData, ActiveCycleId, FinalizedCycleIds, RolloverPhase, Owed, PendingRewardSummary)
};

namespace BattlePassCycleCalculator {
using Closed = OrderedSet<std::string>;
// The season that should run now; null when there is none.
const BattlePassMileStoneRecord* SelectTargetCycle(const BattlePassMileStoneBlueprint& seasons, const Closed& closed,
                                                   DateTime utcNow);
// A season that the table has lost is over, too.
bool NeedsRollover(const std::string& activeCycleId, const Closed& closed, const BattlePassMileStoneRecord* active,
                   DateTime utcNow);
bool CanClaimMilestone(const BattlePassMileStoneProgress& progress, int points, bool ownsPremium, bool isClaimed);
} // namespace BattlePassCycleCalculator

class BattlePassCycleService final : public BaseDataManager<BattlePassCycleData> {
public:
    BattlePassCycleService(SignalBus& signals, const BattlePassMileStoneBlueprint& seasons,
                           BattlePassMileStoneManager& milestones, BattlePassManager& held, QuestManager& quests,
                           BattlePassProvider& provider, WalletManager& wallet, TransactionManager& transactions,
                           IHandleLocalDataServices* saves, IRewardService* rewards, const IGameTimeProvider& clock)
        : signals(signals), seasons(seasons), milestones(milestones), held(held), quests(quests), provider(provider),
          wallet(wallet), transactions(transactions), saves(saves), rewards(rewards), clock(clock) {}
    void OnDataInitialized() override;
    void Dispose() override { lifetime.Cancel(); }

    const std::string& CurrentCycleId() const { return Data->ActiveCycleId; } // empty when there is none
    std::optional<DateTime> CurrentEndTimeUtc() const;
    bool HasActiveCycle() const { return !CurrentCycleId().empty(); }
    bool IsActive() const;
    bool IsRolloverInProgress() const { return Data && Data->RolloverPhase != BattlePassRolloverPhase::None; }
    bool CanInteract() const { return Data && IsActive() && !IsRolloverInProgress(); } // the player may do something

private:
    DateTime UtcNow() const { return clock.UtcNow().ToUtc(); }
    Task<> Watch();
    Task<> EvaluateCycleAsync(DateTime now);
    void InitializeActiveCycle(DateTime now);
    const BattlePassMileStoneRecord* FindLegacyActiveCycle(DateTime now, const BattlePassMileStoneRecord* target) const;
    bool HasBattlePassActivity() const;
    Task<> ResumeRolloverAsync(DateTime now);
    void CollectQuestRewards();
    void CollectMilestoneRewards();
    Task<> GrantOwed(std::string location);
    void ResetOutgoingCycle(DateTime now);
    void ActivatePendingCycle(DateTime now);
    void ShowSummary();

    SignalBus& signals;
    const BattlePassMileStoneBlueprint& seasons;
    BattlePassMileStoneManager& milestones;
    BattlePassManager& held;
    QuestManager& quests;
    BattlePassProvider& provider;
    WalletManager& wallet;
    TransactionManager& transactions;
    IHandleLocalDataServices* saves;
    IRewardService* rewards;
    const IGameTimeProvider& clock;
    CancelSource lifetime;
};

void InstallBattlePass(Container& project);

} // namespace Game
