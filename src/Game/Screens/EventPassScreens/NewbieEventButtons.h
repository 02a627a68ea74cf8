#pragma once
// Buttons of active events on the main screen, with the remaining time. `collapsedVisibleCount` are visible, the others
// unfold.

#include "Engine/UI/LayoutGroup.h"
#include "Game/Screens/ClaimReward/AssetCells.h"

namespace Game {

class EventPassManager;
class NoticeBadgeManager;

struct NewbieEventButtonModel {
    const EventPassManager* Passes = nullptr; // the manager that owns the event
    std::string EventId, EventName, IconPath;
    std::string NoticeId; // id of its notice badge
    std::function<void(const std::string& eventId)> OnClick;
};
class NewbieEventButtonView final : public TViewMono {
public:
    Ref<Button> button;
    Ref<Text> txtEventName, txtCountdown;
    Ref<Image> eventIcon;
    Ref<Object> news;
    REFLECT(NewbieEventButtonView, button, txtEventName, txtCountdown, eventIcon, news)
};
class NewbieEventButtonPresenter final : public BaseUIItemPresenter<NewbieEventButtonView, NewbieEventButtonModel> {
public:
    explicit NewbieEventButtonPresenter(NoticeBadgeManager& badges) : badges(badges) {}
    void BindData(const NewbieEventButtonModel& model) override;

private:
    NoticeBadgeManager& badges;
};
class NewbieEventButtonAdapter final
    : public BasicListAdapter<NewbieEventButtonModel, NewbieEventButtonView, NewbieEventButtonPresenter> {
    // Touches between the buttons go through to the world. The list is as long as its buttons and never scrolls.
    bool IsTouchable() const override { return false; }
};

class NewbieEventCollapsibleView final : public TViewMono {
public:
    int collapsedVisibleCount = 1;
    Ref<Button> toggleButton;
    Ref<Image> toggleArrowIcon;
    Ref<Text> eventCountText;
    Ref<NewbieEventButtonAdapter> adapter;
    Ref<RectTransform> adapterRect; // resized to the visible buttons
    bool resizeAdapterToFit = false;
    float itemSize = 120, itemSpacing = 10;
    REFLECT(NewbieEventCollapsibleView, collapsedVisibleCount, toggleButton, toggleArrowIcon, eventCountText, adapter,
            adapterRect, resizeAdapterToFit, itemSize, itemSpacing)

    void Awake() override;
    void InitEvents(std::vector<NewbieEventButtonModel> events); // hides the list when `events` is empty
    void ToggleState();

private:
    void RefreshAdapter();

    std::vector<NewbieEventButtonModel> activeEventModels;
    bool isExpanded = false;
};

} // namespace Game
