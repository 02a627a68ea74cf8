/*
 * Shows the running events as a list of buttons that can be folded. InitEvents stores the full
 * list, and RefreshAdapter passes on as much of it as the current state allows, so ToggleState can
 * switch without new data.
 */
#include "Game/Screens/EventPassScreens/NewbieEventButtons.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Timers.h"
#include "Game/Rules/EventPasses/EventPassManager.h"
#include "Game/Rules/Notification/NoticeBadgeManager.h"

namespace Game {

void NewbieEventButtonPresenter::BindData(const NewbieEventButtonModel& model) {
    Localize(View->txtEventName, DefaultTable, model.EventName);
    View->eventIcon->Sprite = model.IconPath;
    subscriptions += View->button->OnClick.Subscribe([model] { model.OnClick(model.EventId); });
    subscriptions += badges.Subscribe(model.NoticeId, [this](bool hasNotice) { View->news->SetActive(hasNotice); });
    // Captures the manager and the id by copy, since the model reference needn't outlive the call.
    auto showTime = [this, passes = model.Passes, id = model.EventId] {
        const std::string left = passes->GetCountdownText(id);
        if (View) View->txtCountdown->Value = left.empty() ? "00:00:00" : left;
        return static_cast<bool>(View); // also at the end: the next window of the elite pass may follow at once
    };
    subscriptions += Timer::EveryFromNow(1, showTime, TimerClock::Real);
}

void NewbieEventCollapsibleView::Awake() {
    toggleButton->OnClick.Add([this] { ToggleState(); });
    adapter->DragEnabled = false;
}

void NewbieEventCollapsibleView::InitEvents(std::vector<NewbieEventButtonModel> events) {
    activeEventModels = std::move(events);
    Owner().SetActive(!activeEventModels.empty());
    if (activeEventModels.empty()) return;
    eventCountText->Value = std::to_string(activeEventModels.size());
    // No toggle if folding would hide nothing.
    toggleButton->Owner().SetActive(collapsedVisibleCount < static_cast<int>(activeEventModels.size()));
    RefreshAdapter();
}

void NewbieEventCollapsibleView::ToggleState() {
    isExpanded = !isExpanded;
    // Ends a turn still in progress, so that two tweens don't work on the arrow at once.
    Tweens::Kill(&toggleArrowIcon->Owner());
    Tween::Rotate(toggleArrowIcon->Owner(), {0, 0, isExpanded ? 180.f : 0.f}, 0.25f).SetEase(Ease::OutCubic);
    RefreshAdapter();
}

void NewbieEventCollapsibleView::RefreshAdapter() {
    std::vector<NewbieEventButtonModel> shown = activeEventModels;
    // Of 5 events with a limit of 3, the first 3 stay. The lower bound of 0 keeps a negative limit
    // from becoming a huge size_t, and min keeps resize from adding blank models.
    if (!isExpanded) shown.resize(std::min(shown.size(), static_cast<size_t>(std::max(collapsedVisibleCount, 0))));
    // The last cell has no gap after it: 3 cells of 100 with a spacing of 10 need 320.
    if (resizeAdapterToFit)
        adapterRect->SetHeight((itemSize + itemSpacing) * static_cast<float>(shown.size()) - itemSpacing);
    adapter->InitItemAdapter(std::move(shown));
}

} // namespace Game
