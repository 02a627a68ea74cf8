#pragma once
// Battle pass seasons (cycles): starts them and closes them (rollover). The season that ends next is active.
//
// At a rollover the player receives every reward that was earned and not claimed; points and quests are archived, and
// the next season starts. Nothing is granted twice or lost wherever the game is closed. A season that was closed only
// because the device's date was wrong continues with its pass, points and quests.
// Rollover in resumable phases: unclaimed rewards are marked as claimed and written to `Owed` in one step, then granted
// one by one. Each save holds phase, `Owed` and inventory of one moment, so the rollover resumes from any save.

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/Passes.h"
#include "Game/Rules/BattlePass/Signals.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/UserData/Progress.h"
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

enum class BattlePassRolloverPhase { // last completed step of a rollover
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
    Game::Rarity Rarity = Game::Rarity::None; // of an item
    REFLECT(BattlePassRewardSummaryData, AssetId, AssetType, Amount, Rarity)
};
struct ClosedCycleData { // what a closed season needs to continue; its quests are in the journal's archive
    int Points = 0;
    BattlePassData HeldQuests;
    REFLECT(ClosedCycleData, Points, HeldQuests)
};
struct BattlePassCycleData {
    std::string ActiveCycleId;                 // during a rollover still the old one
    OrderedSet<std::string> FinalizedCycleIds; // closed seasons
    BattlePassRolloverPhase RolloverPhase = BattlePassRolloverPhase::None;
    std::vector<std::shared_ptr<Asset>> Owed;                      // earned, and not granted yet
    std::vector<BattlePassRewardSummaryData> PendingRewardSummary; // granted, and not displayed yet
    OrderedMap<std::string, ClosedCycleData> ClosedCycles;         // the latest ones
    REFLECT(BattlePassCycleData, ActiveCycleId, FinalizedCycleIds, RolloverPhase, Owed, PendingRewardSummary,
            ClosedCycles)
};

namespace BattlePassCycleCalculator {
// The season that should be active now, or null.
const BattlePassMileStoneRecord* SelectTargetCycle(const BattlePassMileStoneBlueprint& seasons, DateTime utcNow);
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
    bool CanInteract() const { return Data && IsActive() && !IsRolloverInProgress(); } // allows claims and purchases

private:
    DateTime UtcNow() const { return clock.UtcNow().ToUtc(); }
    Task<> Watch();
    Task<> EvaluateCycleAsync(DateTime now);
    void InitializeActiveCycle(DateTime now, const BattlePassMileStoneRecord* target);
    void OpenCycle(const std::string& id);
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
