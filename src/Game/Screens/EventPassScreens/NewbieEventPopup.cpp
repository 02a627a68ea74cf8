/*
 * Fills the newbie event popup and reacts to its taps. BindData looks up the event, picks a day
 * and calls Refresh, which rebuilds the milestone bar, the day tabs and the quest rows from the
 * managers' current state. The item presenters at the top then draw one model each and pass taps
 * back through the callbacks stored in it. A tap on a day ends in SelectDay and a claim in
 * ClaimAll; both return to Refresh, as do two quest signals, so the lists are not patched in
 * place.
 */
#include "Game/Screens/EventPassScreens/NewbieEventPopup.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Timers.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/EventPasses/NewbieEventManager.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/TooltipControllerView.h"

namespace Game {

// ---- Day tabs

void NewbieEventDayTabPresenter::BindData(const NewbieEventDayTabModel& model) {
    // Locked days are drawn as well, but their button takes no taps, so SelectDay is reached only
    // from days that are open.
    Localize(View->txtTitle, DefaultTable, Texts::NewbieEventDayFormat, model.DayIndex);
    View->selectedImage->SetActive(model.IsSelected);
    View->unselectedImage->SetActive(!model.IsSelected);
    View->redDot->SetActive(model.HasRedDot);
    View->notUnlockEffect->SetActive(model.IsLocked);
    View->sprout->SetActive(!model.IsLocked);
    View->button->Interactable = !model.IsLocked;
    // The model is captured by value because the handler runs long after the `model` reference has
    // gone.
    subscriptions += View->button->OnClick.Subscribe([model] { model.OnClick(model.DayIndex); });
}

// ---- Quests

void NewbieEventDayQuestItemPresenter::BindData(const EventPassQuestModel& model) {
    // Rewarded is tested before claimable, so a quest with both flags set shows as rewarded.
    NewbieQuestStateView& state = model.IsRewarded    ? *View->rewardedView
                                  : model.IsClaimable ? *View->claimableView
                                                      : *View->inProgressView;
    // Exactly one of the three state views stays active; the other two are switched off because
    // the row may have shown another state before.
    for (const auto& view : {View->inProgressView, View->claimableView, View->rewardedView})
        view->Owner().SetActive(view.Get() == &state);
    Localize(state.txtQuestName, DefaultTable, model.Name());
    // Progress text, progress bar and claim button are optional in a state view and are filled
    // only where they exist. The quest name is expected in all three.
    if (state.txtProgress) state.txtProgress->Value = Format("{0}/{1}", model.CurrentValue, model.TargetValue);
    if (state.progressFill) state.progressFill->FillAmount = model.Fill();
    // Only the first reward is shown, even if the quest has several.
    if (const auto& rewards = model.Quest->QuestRewardRecords; !rewards.empty()) {
        state.rewardIcon->Sprite = assets.GetIcon(rewards.front().QuestRewardId, rewards.front().QuestRewardType);
        state.txtRewardAmount->Value = std::to_string(rewards.front().QuestRewardValue);
    }
    if (state.btnClaim) subscriptions += state.btnClaim->OnClick.Subscribe([model] { model.OnClaim(model.Quest->Id); });
}

// ---- Milestones

void MilestoneStateView::OnEnable() {
    // A state view without a chest has nothing to shake. With the default values one round is 3 x
    // 2 turns of 0.08 plus a last turn back to 0, so 0.56, followed by a pause of 1.2.
    if (!chestSprite) return;
    Sequence shake = Sequence::Create();
    auto turn = [&](float angle, Ease ease) {
        shake.Append(Tween::Rotate(*chestSprite, {0, 0, angle}, shakeDuration).SetEase(ease));
    };
    for (int i = 0; i < shakeOscillations; ++i) {
        turn(shakeAngle, Ease::InOutSine);
        turn(-shakeAngle, Ease::InOutSine);
    }
    turn(0, Ease::OutSine);
    shake.AppendInterval(delayBetweenShakes).SetLoops(-1).SetUnscaled();
    // OnDisable finds the endless sequence by this target, so both must name the same object.
    shake.SetTarget(&*chestSprite);
}
void MilestoneStateView::OnDisable() {
    if (!chestSprite) return;
    Tweens::Kill(&*chestSprite);
    // The shake can be stopped in the middle of a turn, so the chest is set upright again for the
    // next time it is shown.
    chestSprite->SetLocalRotation({});
}

void NewbieEventMilestoneNodePresenter::BindData(const NewbieEventMilestoneNodeModel& model) {
    // Claimed wins over claimable, and a milestone that is neither counts as unreached.
    MilestoneStateView& state = model.IsClaimed  ? *View->claimedView
                                : model.CanClaim ? *View->canClaimView
                                                 : *View->unreachedView;
    for (const auto& view : {View->unreachedView, View->canClaimView, View->claimedView})
        view->Owner().SetActive(view.Get() == &state);
    state.pointsText->Value = std::to_string(EventPassManager::GetRequiredPoints(*model.Milestone));
    SetupFeatureReward(model);
    // A state view may come without a button; it then takes no taps.
    if (!state.button) return;
    subscriptions += state.button->OnClick.Subscribe([this, model] {
        // Only a claimable milestone claims. In the other states a tap lists the rewards in a
        // tooltip, provided there is a tooltip controller and at least one reward.
        if (model.CanClaim) return model.OnClick(model.Milestone->Id);
        std::vector<TooltipRewardIconData> gifts;
        for (const QuestRewardRecord& reward : model.Milestone->QuestRewardRecords)
            gifts.push_back({assets.GetIcon(reward.QuestRewardId, reward.QuestRewardType),
                             std::to_string(reward.QuestRewardValue)});
        if (tooltips && !gifts.empty()) tooltips->ShowToolTipMultiIcon(gifts, View->unreachedView->Owner());
    });
}

void NewbieEventMilestoneNodePresenter::SetupFeatureReward(const NewbieEventMilestoneNodeModel& model) {
    // The preview needs both the flag and at least one reward, so the width below is computed for
    // one gift or more.
    const bool isShown = model.Milestone->ShowFeatureReward && !model.Milestone->QuestRewardRecords.empty();
    View->featureRewardContainer->Owner().SetActive(isShown);
    View->claimedFeatureRewardCheckmark->SetActive(model.IsClaimed);
    if (!isShown) return;
    AssetList gifts;
    for (const QuestRewardRecord& reward : model.Milestone->QuestRewardRecords)
        gifts.push_back(
            std::make_shared<Asset>(reward.QuestRewardId, float(reward.QuestRewardValue), reward.QuestRewardType));
    ListAssetAdapter& list = *View->featureRewardAdapter;
    // Each gift is counted with one spacing, and the surplus one is taken off. With padding 5 at
    // both ends, size 80, spacing 10 and 3 gifts this is 5 + 5 - 10 + 90 * 3 = 270, and a
    // background padding of 30 makes the container 300 wide.
    const float width = list.Padding.x + list.Padding.z - list.Spacing +
                        (list.ItemSize + list.Spacing) * static_cast<float>(gifts.size());
    View->featureRewardContainer->SetSize({width + View->bgPadding, View->featureRewardHeight});
    list.InitItemAdapter(std::move(gifts));
}

// ---- Popup

Task<> NewbieEventPresenter::BindData(const NewbieEventModel& model) {
    currentEventId = model.EventId;
    // An unknown event closes the popup before anything is subscribed.
    const EventPassRecord* event = events.GetRecord(currentEventId);
    if (!event) {
        CloseView();
        return {};
    }
    Localize(View->txtTitle, DefaultTable, event->Name);
    // Days count from 1, so a current chapter of 0 still selects the first day. When the popup is
    // returned to, the day chosen earlier is kept.
    if (!IsReturning()) selectedDay = std::max(events.GetCurrentChapter(currentEventId), 1);
    Refresh();
    // The text is asked for anew at each tick, so no remaining time is stored here.
    auto showTime = [this] { View->txtCountdown->Value = events.GetCountdownText(currentEventId); };
    subscriptions += Timer::EveryFromNow(1, showTime, TimerClock::Real);
    subscriptions += Signals().Subscribe<AddOrRemoveQuestSignal>([this] { Refresh(); }); // a new day has begun
    subscriptions += Signals().Subscribe<RefreshQuestViewSignal>([this] { Refresh(); });
    subscriptions +=
        flights.RegisterAssetFlyingTarget(AssetDefaultType::Currency, events.ResolvePointResourceId(currentEventId),
                                          *View->milestoneBarView->progressBar);
    return {};
}

bool NewbieEventPresenter::IsDone(const EventPassQuestRecord& quest) const {
    const auto log = quests.GetQuest(quest.Id);
    // A quest without a log entry is not done.
    return log && log->QuestStatus == QuestStatus::Completed;
}

void NewbieEventPresenter::Refresh() {
    // Tested on each refresh, so an event that ends while the popup is open closes it at the next
    // signal or tap that refreshes.
    if (events.HasEnded(currentEventId)) return CloseView(); // its quests are archived
    SetupMilestoneBar();
    const std::vector<int> open = events.GetAvailableChapters(currentEventId);
    std::vector<NewbieEventDayTabModel> days;
    // Every day up to the last gets a tab. Days missing from `open` are locked, and their quests
    // are not examined for the red dot.
    for (int day = 1; day <= events.GetMaxChapterIndex(currentEventId); ++day) {
        const bool isOpen = std::ranges::find(open, day) != open.end();
        const bool hasGift = isOpen && std::ranges::any_of(events.GetQuestsForChapter(currentEventId, day),
                                                           [this](const auto* quest) { return IsDone(*quest); });
        days.push_back({day, day == selectedDay, !isOpen, hasGift, [this](int chosen) { SelectDay(chosen); }});
    }
    View->dayTabAdapter->InitItemAdapter(std::move(days));

    const auto today = events.GetQuestsForChapter(currentEventId, selectedDay);
    std::vector<EventPassQuestModel> rows;
    // Each row keeps its own copy of the day's list, so one claim passes on all quests of that day
    // and not just the tapped one.
    for (const auto* quest : today)
        rows.emplace_back(quests, *quest, [this, today](const std::string& id) { ClaimAll(id, today); });
    View->questListAdapter->InitItemAdapter(std::move(rows));
}

void NewbieEventPresenter::SetupMilestoneBar() {
    const auto milestones = events.GetMilestones(currentEventId);
    int last = 0;
    std::vector<NewbieEventMilestoneNodeModel> gifts;
    for (const auto* milestone : milestones) {
        // The bar ends at the highest requirement, whatever the order of the milestones. With
        // milestones at 20, 50 and 100, 35 points fill 0.35 of it and 120 points are clamped to 1.
        last = std::max(last, EventPassManager::GetRequiredPoints(*milestone));
        gifts.push_back({milestone, IsDone(*milestone), quests.CheckQuestDone(milestone->Id),
                         [this, milestones](const std::string& id) { ClaimAll(id, milestones); }});
    }
    // Without a positive requirement the fill is left as it is, which avoids a division by zero.
    if (last > 0)
        View->milestoneBarView->progressFill->FillAmount = std::clamp(
            static_cast<float>(events.GetAccumulatedPoints(currentEventId)) / static_cast<float>(last), 0.f, 1.f);
    View->milestoneBarView->milestoneAdapter->InitItemAdapter(std::move(gifts));
}

void NewbieEventPresenter::SelectDay(int day) {
    // exchange stores the new day and returns the old one, so a tap on the selected day rebuilds
    // nothing.
    if (std::exchange(selectedDay, day) != day) Refresh();
}

void NewbieEventPresenter::ClaimAll(const std::string& first, const std::vector<const EventPassQuestRecord*>& others) {
    // The tapped quest goes first, then the whole list without any filter by state. The ids are
    // copied because Refresh replaces the rows whose callbacks hold the arguments.
    std::vector<std::string> ids{first};
    for (const auto* quest : others) ids.push_back(quest->Id);
    ClaimEventQuests(quests, rewards, ids);
    Refresh();
    // Sent last, when the claim has been made and the popup redrawn.
    Signals().Fire<RefreshNoticeSignal>();
}

} // namespace Game
