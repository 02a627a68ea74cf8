/*
 * Keeps exactly one season's id stored as active, or none, and moves the player from an ended
 * season to the next. A loop compares the stored season with the one the calendar selects; a
 * difference starts a rollover, whose phase is stored after each step so that a later pass or a
 * restart resumes there. Earned rewards go through the stored `Owed` list, so collecting and
 * granting are separate steps. The order is fixed: quest rewards, milestone rewards, archive and
 * reset, then activation, as each step needs the points or quests that the next one changes.
 */
#include "Game/Rules/BattlePass/BattlePassCycleService.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/BattlePass/BattlePassProvider.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/IRewardService.h"

namespace Game {

SAVED_RECORD(BattlePassCycleData)

using Phase = BattlePassRolloverPhase;
using StaticValue::CurrencyType::BpPoint;

// ---- Selecting the season

const BattlePassMileStoneRecord*
BattlePassCycleCalculator::SelectTargetCycle(const BattlePassMileStoneBlueprint& seasons, DateTime utcNow) {
    const BattlePassMileStoneRecord* first = nullptr;
    auto when = [](const BattlePassMileStoneRecord& season) {
        // The id breaks ties between equal end times, so the choice doesn't depend on the order of
        // the table. On 10 June, with seasons ending on 5 June, 20 June and 20 July, the one
        // ending on 20 June is selected.
        return std::pair<DateTime, std::string_view>(NormalizeUtc(season.EndTime), season.Id);
    };
    for (const auto& [id, season] : seasons) {
        // A season that ends exactly now is already over. IsActive uses the same strict
        // comparison, so the two agree at the boundary.
        if (!id.empty() && NormalizeUtc(season.EndTime) > utcNow && (!first || when(season) < when(*first)))
            first = &season;
    }
    return first;
}

bool BattlePassCycleCalculator::CanClaimMilestone(const BattlePassMileStoneProgress& progress, int points,
                                                  bool ownsPremium, bool isClaimed) {
    // With 250 points, a row with XP 200 can be claimed and one with XP 300 can't. Rows below
    // level 1 are never claimable, and premium rows also need the pass.
    return progress.Level >= 1 && !isClaimed && points >= progress.XP && (ownsPremium || !progress.IsPremium);
}

std::optional<DateTime> BattlePassCycleService::CurrentEndTimeUtc() const {
    const BattlePassMileStoneRecord* season = seasons.TryGetValue(CurrentCycleId());
    // An empty id or a season that is no longer in the table gives no end time, and IsActive is
    // then false.
    return season ? std::optional(NormalizeUtc(season->EndTime)) : std::nullopt;
}

bool BattlePassCycleService::IsActive() const {
    const auto end = CurrentEndTimeUtc();
    return end && UtcNow() < *end;
}

// ---- Once a second

void BattlePassCycleService::OnDataInitialized() {
    lifetime = CancelSource();
    Watch().Forget();
}

Task<> BattlePassCycleService::Watch() {
    const CancelToken token = lifetime.Token();
    co_await NextFrame(token); // first all saved records are initialized
    while (true) {
        double pause = 1;
        // Cancellation leaves the loop for good. Other exceptions are logged and the loop goes on
        // after five seconds instead of one; an interrupted rollover then continues from its
        // stored phase.
        try {
            const DateTime now = UtcNow();
            co_await EvaluateCycleAsync(now);
            // Checked after the evaluation, which may have closed the season or left none active.
            // A pass bought during the rollover is applied here, once the new season accepts it.
            if (CanInteract()) {
                milestones.BeginSeason();
                provider.CheckFillQuestInterval(now);
            }
        } catch (const Cancelled&) { throw; } catch (const std::exception& failure) {
            Log::Error("The season could not be looked after: {0}", failure.what());
            pause = 5;
        }
        co_await DelayReal(pause, token);
    }
}

Task<> BattlePassCycleService::EvaluateCycleAsync(DateTime now) {
    // A rollover in progress skips the selection and is resumed, even if the date would now select
    // the old season again.
    if (!IsRolloverInProgress()) {
        const auto* target = BattlePassCycleCalculator::SelectTargetCycle(seasons, now);
        // This may open a season that has already ended. It then differs from the target below, so
        // its rollover starts in the same pass and pays what was earned in it.
        if (Data->ActiveCycleId.empty()) InitializeActiveCycle(now, target);
        // Without a target the comparison is with an empty id: nothing happens if no season is
        // active, otherwise the active one is closed and none follows.
        if (Data->ActiveCycleId == (target ? target->Id : "")) co_return;
        Data->PendingRewardSummary.clear();
        Data->RolloverPhase = Phase::PendingQuestRewards;
    }
    signals.Fire<BattlePassRolloverStartedSignal>();
    co_await ResumeRolloverAsync(now);
}

void BattlePassCycleService::InitializeActiveCycle(DateTime now, const BattlePassMileStoneRecord* target) {
    const auto* legacy = FindLegacyActiveCycle(now, target);
    if (!legacy && !target) return;
    OpenCycle((legacy ? legacy : target)->Id);
    signals.Fire<AddOrRemoveQuestSignal>();
    signals.Fire<RefreshNoticeSignal>();
}

// For saves from before `ActiveCycleId` existed: the season that the player was in.
const BattlePassMileStoneRecord*
BattlePassCycleService::FindLegacyActiveCycle(DateTime now, const BattlePassMileStoneRecord* target) const {
    // Preference goes to the target if it has progress, then to the ended season with progress
    // that ended last. Without either, leftover quests or points are assigned to the season that
    // ended last, or to the target if none has ended. A player with no trace of a battle pass gets
    // null, and the target is opened as new.
    if (target && milestones.HasProgressData(target->Id)) return target;
    auto latest = [&](bool isWithProgress) {
        const BattlePassMileStoneRecord* found = nullptr;
        for (const auto& [id, season] : seasons) {
            if (NormalizeUtc(season.EndTime) <= now && !Data->FinalizedCycleIds.contains(id) &&
                (!isWithProgress || milestones.HasProgressData(id)) &&
                (!found || NormalizeUtc(season.EndTime) > NormalizeUtc(found->EndTime)))
                found = &season;
        }
        return found;
    };
    if (const auto* played = latest(true)) return played;
    if (!HasBattlePassActivity()) return nullptr;
    const auto* ended = latest(false);
    return ended ? ended : target;
}

bool BattlePassCycleService::HasBattlePassActivity() const {
    return held.HasQuestState() || !quests.GetAllQuestsType(QuestProviderType::BattlePass, true).empty() ||
           milestones.Points() > 0;
}

// ---- Rollover

Task<> BattlePassCycleService::ResumeRolloverAsync(DateTime now) {
    // The phase advances only after its step has finished, so an exception repeats the step
    // instead of skipping it. Every step must therefore tolerate being run again.
    while (IsRolloverInProgress()) {
        switch (Data->RolloverPhase) {
        case Phase::PendingQuestRewards: // first, since their points count for the milestones
            CollectQuestRewards();
            co_await GrantOwed(EventLocation("BattlePass"));
            Data->RolloverPhase = Phase::QuestRewardsPaid;
            break;
        case Phase::QuestRewardsPaid:
            CollectMilestoneRewards();
            co_await GrantOwed(StaticValue::Location::BattlePass);
            Data->RolloverPhase = Phase::MilestoneRewardsPaid;
            break;
        case Phase::MilestoneRewardsPaid:
            ResetOutgoingCycle(now);
            Data->RolloverPhase = Phase::ResetCompleted;
            break;
        case Phase::ResetCompleted:
            ActivatePendingCycle(now);
            Data->RolloverPhase = Phase::ActivationCompleted;
            break;
        default: Data->RolloverPhase = Phase::None;
        }
    }
    // Reached only when the phase is None again, so listeners and the summary see the new season,
    // or none.
    if (saves) saves->SaveInBackground();
    signals.Fire<AddOrRemoveQuestSignal>();
    signals.Fire<RefreshNoticeSignal>();
    signals.Fire<BattlePassRolloverCompletedSignal>();
    ShowSummary();
}

void BattlePassCycleService::CollectQuestRewards() {
    for (const QuestManager::Quest& quest : quests.GetAllQuestsType(QuestProviderType::BattlePass, true)) {
        // Claiming and adding to `Owed` happen without a suspension between them, so a save can't
        // fall between the two.
        AssetList assets = quests.ClaimAllRewards(quest);
        Data->Owed.insert(Data->Owed.end(), assets.begin(), assets.end());
    }
}

void BattlePassCycleService::CollectMilestoneRewards() {
    const std::string& id = Data->ActiveCycleId;
    const BattlePassMileStoneRecord* season = seasons.TryGetValue(id);
    // A season that was removed from the table has no rows to pay, and the rollover goes on
    // without milestone rewards.
    if (!season) return;
    for (const BattlePassMileStoneProgress& row : season->Progresses) {
        if (!BattlePassCycleCalculator::CanClaimMilestone(row, milestones.Points(), milestones.IsUnlockPremium(id),
                                                          milestones.IsClaimAtProgress(id, row.Progress)))
            continue;
        // The mark and the entry in `Owed` belong together, with no suspension between them. If
        // this phase is repeated, marked rows are skipped and their rewards are still in `Owed`.
        milestones.MarkRewardClaimed(id, row.Progress);
        AssetList assets = BattlePassMileStoneManager::RewardsOf(*season, row);
        Data->Owed.insert(Data->Owed.end(), assets.begin(), assets.end());
    }
}

// Assets that can't be granted stay in `Owed` and are retried at the next rollover; they block neither the others nor
// the next season.
Task<> BattlePassCycleService::GrantOwed(std::string location) {
    Data->Owed = transactions.FlattenPayoutAssets(Data->Owed);
    for (size_t next = 0; next < Data->Owed.size();) {
        // Holds its own reference, because the asset is still read after its entry has been
        // erased.
        const std::shared_ptr<Asset> asset = Data->Owed[next];
        try {
            co_await WithCancel(transactions.ReceivePayout(asset, location), lifetime.Token());
            // Erasing moves the following asset to this index, so `next` advances only after a
            // failure. With A, B and C owed and B failing, A and C are granted and B remains.
            Data->Owed.erase(Data->Owed.begin() + static_cast<ptrdiff_t>(next));
            const auto* item = dynamic_cast<const ItemAsset*>(asset.get());
            // Points don't appear in the summary, since ResetOutgoingCycle takes them away again.
            if (asset->AssetId != BpPoint)
                Data->PendingRewardSummary.push_back(
                    {asset->AssetId, asset->AssetType, asset->Amount, item ? item->Rarity : Rarity::None});
        } catch (const Cancelled&) { throw; } catch (const std::exception& failure) {
            Log::Error("{0} of the season could not be granted: {1}", asset->AssetId, failure.what());
            ++next;
        }
    }
}

void BattlePassCycleService::ResetOutgoingCycle(DateTime now) {
    constexpr size_t MaxClosedCycles = 3;
    auto& closed = Data->ClosedCycles;
    // An entry left from an earlier closing of the same season goes first, so that the present
    // points and quests replace it.
    closed.erase(Data->ActiveCycleId);
    closed.emplace(Data->ActiveCycleId, ClosedCycleData{milestones.Points(), *held.Data});
    // Must run before the reset, as must the snapshot above, because both read the state that the
    // reset clears. Seasons beyond the limit lose their snapshot and their quest archive together.
    quests.Archive(Data->ActiveCycleId, quests.GetAllQuestsType(QuestProviderType::BattlePass, true));
    for (; closed.size() > MaxClosedCycles; closed.erase(closed.begin())) quests.DropArchive(closed.begin()->first);
    held.ResetForNewCycle(now);
    // The balance is emptied last; its value is already in the snapshot, from which OpenCycle can
    // give it back.
    if (const int points = milestones.Points(); points > 0) wallet.Pay(BpPoint, points);
}

void BattlePassCycleService::ActivatePendingCycle(DateTime now) {
    Data->FinalizedCycleIds.insert(Data->ActiveCycleId);
    Data->ActiveCycleId.clear();
    // Selects again instead of taking over the earlier target, because a resumed rollover has
    // none. Without a next season the active id stays empty.
    if (const auto* next = BattlePassCycleCalculator::SelectTargetCycle(seasons, now)) OpenCycle(next->Id);
}

// Starts a season, or continues one that was closed.
void BattlePassCycleService::OpenCycle(const std::string& id) {
    Data->ActiveCycleId = id;
    // A reopened season is no longer closed; if its id stayed here, FindLegacyActiveCycle would
    // pass over it.
    Data->FinalizedCycleIds.erase(id);
    milestones.EnsureProgressData(id);
    const auto closed = Data->ClosedCycles.find(id);
    // A season without a snapshot is a new one, and the steps below apply only to one that
    // continues.
    if (closed == Data->ClosedCycles.end()) return;
    quests.Restore(id);
    *held.Data = std::move(closed->second.HeldQuests);
    if (Currency* points = wallet.Get(BpPoint)) points->GiveBack(closed->second.Points);
    // The snapshot is used up here, so its points can't be given back a second time.
    Data->ClosedCycles.erase(closed);
}

void BattlePassCycleService::ShowSummary() {
    AssetList won;
    // Takes the list out of the saved data before the popup, so the same rewards aren't displayed
    // again by a later rollover.
    for (const auto& reward : std::exchange(Data->PendingRewardSummary, {})) {
        if (reward.Rarity == Rarity::None) {
            won.push_back(std::make_shared<Asset>(reward.AssetId, reward.Amount, reward.AssetType));
            continue;
        }
        // The rarity isn't part of a plain Asset, so rewards that have one are rebuilt as items.
        auto item = std::make_shared<ItemAsset>(reward.AssetId, reward.Amount, reward.AssetType);
        item->Rarity = reward.Rarity;
        won.push_back(std::move(item));
    }
    won = transactions.FlattenPayoutAssets(won);
    if (rewards && !won.empty())
        rewards->ShowClaimedRewardPopup(won, nullptr, true, "1.MainScene/MainScreenView").Forget();
}

void InstallBattlePass(Container& project) {
    project.DeclareSignal<BattlePassRolloverStartedSignal, BattlePassRolloverCompletedSignal>();
    project.BindInterfacesAndSelf<BattlePassMileStoneManager, ITemporarySkipAd>().NonLazy();
    project.BindInterfacesAndSelf<BattlePassProvider, BaseQuestProvider>().NonLazy();
    project.Bind<BattlePassCycleService>().NonLazy();
}

} // namespace Game
