/*
 * Runs the elite pass popup and holds the claim and quest row code that it builds on. BindData
 * settles which pass is shown and stores it in currentEventId, which the other methods read, so it
 * has to run before them. After that the popup is always rebuilt as a whole: RefreshAll reads
 * everything anew from the managers, after a claim as well as on the subscribed signals. Taps
 * travel back through callbacks stored in the row models to Claim, which grants the rewards and
 * then refreshes. A timer keeps the countdown and the offer current in between.
 */
#include "Game/Screens/EventPassScreens/ElitePassPopup.h"

#include "Engine/Async/Timers.h"
#include "Game/Rules/EventPasses/EventPassProvider.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Screens/EventPassScreens/NewbieEventButtons.h"
#include "Game/Screens/EventPassScreens/NewbieEventPopup.h"

namespace Game {

// Gathers the rewards quest by quest, in the order of the ids, and shows them together. Ids for
// which GetQuest finds nothing are skipped, and if nothing was won, no popup opens.
void ClaimEventQuests(QuestManager& quests, IRewardService& rewards, const std::vector<std::string>& questIds) {
    AssetList won;
    for (const std::string& id : questIds) {
        const QuestManager::Quest quest = quests.GetQuest(id);
        if (!quest) continue;
        AssetList assets = quests.ClaimAllRewards(quest);
        won.insert(won.end(), assets.begin(), assets.end());
    }
    if (!won.empty())
        rewards.ClaimAndShowPopup(TransactionResult(EventLocation("Event"), std::move(won)), nullptr, true).Forget();
}

// ---- Level cell

void ElitePassLevelNodePresenter::BindData(const ElitePassLevelNodeModel& model) {
    View->txtLevel->Value = std::to_string(model.Level);
    // IsClaimed wins over CanClaim, so exactly one of the three states is active: a level with
    // both flags set shows only claimedState.
    View->lockedState->SetActive(!model.IsClaimed && !model.CanClaim);
    View->canClaimState->SetActive(!model.IsClaimed && model.CanClaim);
    View->claimedState->SetActive(model.IsClaimed);
    View->needsPassBadge->SetActive(model.NeedsPass);
    AssetList gifts;
    for (const QuestRewardRecord& reward : model.Milestone->QuestRewardRecords)
        gifts.push_back(
            std::make_shared<Asset>(reward.QuestRewardId, float(reward.QuestRewardValue), reward.QuestRewardType));
    View->rewardAdapter->InitItemAdapter(std::move(gifts));
    View->btnClaim->Interactable = model.CanClaim;
    // The handler copies the model, since the reference is only sure to be valid during this call.
    // Milestone inside the copy is still a plain pointer, so the records must outlive the cell.
    subscriptions += View->btnClaim->OnClick.Subscribe([model] { model.OnClick(model.Milestone->Id); });
}

// ---- Quest cell

EventPassQuestModel::EventPassQuestModel(const QuestManager& quests, const EventPassQuestRecord& quest,
                                         std::function<void(const std::string&)> onClaim)
    : Quest(&quest), OnClaim(std::move(onClaim)) {
    // Asked by id, independent of the log, so a quest can be marked as rewarded even if GetQuest
    // returns nothing for it.
    IsRewarded = quests.IsQuestRewarded(quest.Id);
    // Only the first task counts as progress. Without a log or without tasks the row keeps its
    // defaults: 0/0, an empty bar and not claimable.
    if (const auto log = quests.GetQuest(quest.Id); log && !log->TaskProgress.empty()) {
        const TaskLog::Share share = log->TaskProgress.front().ShownShare();
        CurrentValue = share.Current;
        TargetValue = share.Target;
        IsClaimable = log->QuestStatus == QuestStatus::Completed;
    }
}

// The description of the first task serves as the quest's name. The empty string is static because
// a reference to a local one would dangle.
const std::string& EventPassQuestModel::Name() const {
    static const std::string nothing;
    return Quest->TaskRecords.empty() ? nothing : Quest->TaskRecords.front().Description;
}

void ElitePassQuestItemPresenter::BindData(const EventPassQuestModel& model) {
    Localize(View->txtQuestName, DefaultTable, model.Name());
    View->txtProgress->Value = Format("{0}/{1}", model.CurrentValue, model.TargetValue);
    // With 3 of 5 done, the text reads 3/5 and the bar is filled to 0.6. Fill returns 0 for a
    // target of 0 rather than dividing by it.
    View->progressFill->FillAmount = model.Fill();
    const auto& rewards = model.Quest->QuestRewardRecords;
    View->txtRewardAmount->Value = rewards.empty() ? "" : std::to_string(rewards.front().QuestRewardValue);
    // The cell has room for the first reward only; without one there is no record to look up an
    // icon for.
    if (!rewards.empty())
        View->imgRewardIcon->Sprite = assets.GetIcon(rewards.front().QuestRewardId, rewards.front().QuestRewardType);
    View->inProgressState->SetActive(!model.IsClaimable && !model.IsRewarded);
    View->claimableState->SetActive(model.IsClaimable);
    View->rewardedState->SetActive(model.IsRewarded);
    subscriptions += View->btnClaim->OnClick.Subscribe([model] { model.OnClaim(model.Quest->Id); });
}

// ---- Popup

void ElitePassPresenter::OnViewReady() {
    // Scrolls both rows together.
    auto link = [this](Ref<ElitePassLevelNodeAdapter> from, Ref<ElitePassLevelNodeAdapter> to) {
        // The rows are linked both ways, so moving one may make the other report a scroll in turn;
        // the flag stops that echo. The target is checked as well because SetupTracks fills the
        // free row before the premium one.
        subscriptions += from->OnScrolled.Subscribe([this, from, to](Vector2) {
            if (syncingTrackScroll || !to->IsInitialized()) return;
            syncingTrackScroll = true;
            to->SetNormalizedScroll(from->NormalizedScroll());
            syncingTrackScroll = false;
        });
    };
    link(View->freeNodeAdapter, View->levelNodeAdapter);
    link(View->levelNodeAdapter, View->freeNodeAdapter);
}

// An explicit id wins, then the pass the player has bought, then the first displayable one in the
// order of the blueprint. The result is empty if none of these exists.
std::string ElitePassPresenter::ResolveEventId(const ElitePassModel& model) const {
    if (!model.EventId.empty()) return model.EventId;
    if (std::string own = passes.GetActivePurchasedEventId(); !own.empty()) return own;
    for (const auto& [id, event] : passes.Blueprint) {
        if (passes.IsEventDisplayable(id)) return id;
    }
    return "";
}

Task<> ElitePassPresenter::BindData(const ElitePassModel& model) {
    provider.RefreshQuests(); // the previous pass may have ended
    currentEventId = ResolveEventId(model);
    const EventPassRecord* event = passes.GetRecord(currentEventId);
    // Closes before the timer and the signals are set up. The rest relies on this check:
    // SetupPurchase uses the record without testing it again.
    if (!event) {
        CloseView();
        return {};
    }
    Localize(View->txtTitle, DefaultTable, event->Name);
    RefreshAll();
    // Calls only ShowTime, as RefreshAll would rebuild every list on each tick.
    subscriptions += Timer::EveryFromNow(
        1, [this] { ShowTime(); }, TimerClock::Real);
    subscriptions += Signals().Subscribe<RefreshElitePassSignal>([this] { RefreshAll(); });
    subscriptions += Signals().Subscribe<AddOrRemoveQuestSignal>([this] { RefreshAll(); }); // a new level
    subscriptions += Signals().Subscribe<RefreshQuestViewSignal>([this] { RefreshAll(); });
    return {};
}

void ElitePassPresenter::RefreshAll() {
    SetupPurchase();
    const int perLevel = passes.GetExpPerLevel(currentEventId);
    const int progress = passes.GetExpProgressInCurrentLevel(currentEventId);
    View->txtLevel->Value = std::to_string(passes.GetCurrentLevel(currentEventId));
    View->txtExpProgress->Value = Format("{0}/{1}", progress, perLevel);
    // The casts prevent an integer division, which would give 0 for any unfinished level: 30 of
    // 100 points fill the bar to 0.3.
    View->expFill->FillAmount = static_cast<float>(progress) / static_cast<float>(perLevel);
    SetupTracks();

    // The sort below ranks claimable rows 0, open ones 1 and rewarded ones 2. Being stable, it
    // keeps the chapter order within a rank: rewarded A, open B, claimable C and open D become C,
    // B, D, A.
    std::vector<EventPassQuestModel> rows;
    for (int chapter : passes.GetAvailableChapters(currentEventId)) {
        for (const auto* quest : passes.GetQuestsForChapter(currentEventId, chapter))
            rows.emplace_back(quests, *quest, [this](const std::string& id) { Claim({id}); });
    }
    // Claimable quests first, claimed ones last.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row.IsClaimable ? 0 : row.IsRewarded ? 2 : 1; });
    View->questListAdapter->InitItemAdapter(std::move(rows));
}

void ElitePassPresenter::SetupPurchase() {
    const bool isBought = passes.IsPurchased(currentEventId);
    View->purchasedContainer->SetActive(isBought);
    View->purchaseContainer->SetActive(!isBought);
    View->before->SetActive(!isBought);
    View->point->SetActive(!isBought);
    View->questListAdapter->Owner().SetActive(isBought);
    // A bought pass needs no order. ShowTime is skipped here too, so its countdown is left to the
    // timer.
    if (isBought) return;
    PurchaseOrder order;
    order.OpenRewardPopup = false;
    // Captures the two services and a copy of the id instead of this, so the purchase can complete
    // after the popup has closed. Purchase comes before RefreshQuests, so that the refresh already
    // finds the pass bought.
    order.OnComplete = [&passes = passes, &provider = provider, eventId = currentEventId](const TransactionResult&) {
        passes.Purchase(eventId);
        provider.RefreshQuests(); // also refreshes this popup
    };
    View->btnPurchase->BindData(passes.GetRecord(currentEventId)->PackageId, std::move(order));
    ShowTime();
}

// The pass ends with its window, which is the same for all players.
void ElitePassPresenter::ShowTime() {
    // The same text serves the countdown and the offer line. Off sale, the button is hidden and
    // the offer switches to its other wording.
    const std::string left = passes.GetCountdownText(currentEventId);
    View->txtCountdown->Value = left;
    const bool isOnSale = passes.IsOnSale(currentEventId);
    View->btnPurchase->Owner().SetActive(isOnSale);
    Localize(View->txtOffer, DefaultTable, isOnSale ? "elite_words" : "elite_next", left);
}

// Splits the milestones into a free and a premium track. They are sorted by required points first,
// because the level numbers follow from the order in which nodes are added.
void ElitePassPresenter::SetupTracks() {
    std::vector<const EventPassQuestRecord*> milestones = passes.GetMilestones(currentEventId);
    std::ranges::stable_sort(milestones, {}, [](const auto* row) { return EventPassManager::GetRequiredPoints(*row); });
    std::vector<ElitePassLevelNodeModel> free, paid;
    for (const EventPassQuestRecord* milestone : milestones) {
        auto& track = milestone->IsPremium ? paid : free;
        // Levels are counted per track: milestones in the order free, premium, free become free
        // level 1, premium level 1 and free level 2.
        ElitePassLevelNodeModel node{milestone, static_cast<int>(track.size()) + 1};
        const auto quest = quests.GetQuest(milestone->Id);
        const bool isReached = quest && quest->QuestStatus == QuestStatus::Completed;
        node.IsClaimed = quests.CheckQuestDone(milestone->Id);
        node.CanClaim = isReached && passes.CanTake(currentEventId, *milestone);
        // Depends on the purchase alone, so until then every premium node has the badge, whether
        // its level is reached or not.
        node.NeedsPass = milestone->IsPremium && !passes.IsPurchased(currentEventId);
        node.OnClick = [this](const std::string& id) { ClaimAllReachedLevels(id); };
        track.push_back(std::move(node));
    }
    View->freeNodeAdapter->InitItemAdapter(std::move(free));
    View->levelNodeAdapter->InitItemAdapter(std::move(paid));
}

// Claims all reached levels; the tapped one comes first in the popup.
void ElitePassPresenter::ClaimAllReachedLevels(const std::string& levelId) {
    std::vector<std::string> ids{levelId};
    for (const EventPassQuestRecord* milestone : passes.GetMilestones(currentEventId)) {
        const auto quest = quests.GetQuest(milestone->Id);
        // The same condition as for CanClaim in SetupTracks. The two must change together, or a
        // tap would claim other levels than those shown as claimable.
        if (quest && quest->QuestStatus == QuestStatus::Completed && passes.CanTake(currentEventId, *milestone))
            ids.push_back(milestone->Id);
    }
    Claim(std::move(ids));
}

// The grant has to come first: RefreshAll reads the claimed state back from the managers, and in
// the reverse order a claimed row could stay claimable on screen.
void ElitePassPresenter::Claim(std::vector<std::string> questIds) {
    ClaimEventQuests(quests, rewards, questIds);
    RefreshAll();
    Signals().Fire<RefreshNoticeSignal>();
}

// Covers the newbie event popup too, so one call registers both.
void InstallEventPassScreens(Container&) {
    RegisterComponents<ElitePassLevelNodeAdapter, ElitePassLevelNodeView, ElitePassQuestItemAdapter,
                       ElitePassQuestItemView, ElitePassView, NewbieEventButtonAdapter, NewbieEventButtonView,
                       NewbieEventCollapsibleView, NewbieEventDayQuestItemAdapter, NewbieEventDayQuestItemView,
                       NewbieEventDayTabAdapter, NewbieEventDayTabView, NewbieEventMilestoneBarView,
                       NewbieEventMilestoneNodeAdapter, NewbieEventMilestoneNodeView, NewbieEventView,
                       NewbieQuestStateView, MilestoneStateView>();
    RegisterScreens<ElitePassPresenter, NewbieEventPresenter>();
}

} // namespace Game
