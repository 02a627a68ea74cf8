#pragma once
// The ways into running events on the main screen, one below the other: how long each still lasts. More than a few fold
// away.

#include "Engine/UI/LayoutGroup.h"
#include "Game/Screens/ClaimReward/AssetCells.h"

namespace Game {

class EventPassManager;
class NoticeBadgeManager;

struct NewbieEventButtonModel {
    const EventPassManager* Passes = nullptr; // that the event is one of
    std::string EventId, EventName, IconPath;
    std::string NoticeId; // of its red mark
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
    // Between its buttons one taps what stands in the world behind it. It is as long as they are, and never scrolls.
    bool IsTouchable() const override { return false; }
};

class NewbieEventCollapsibleView final : public TViewMono {
public:
    int collapsedVisibleCount = 1;
    Ref<Button> toggleButton;
    Ref<Image> toggleArrowIcon;
    Ref<Text> eventCountText;
    Ref<NewbieEventButtonAdapter> adapter;
    Ref<RectTransform> adapterRect; // as long as the buttons that are shown
    bool resizeAdapterToFit = false;
    float itemSize = 120, itemSpacing = 10;
    REFLECT(NewbieEventCollapsibleView, collapsedVisibleCount, toggleButton, toggleArrowIcon, eventCountText, adapter,
            adapterRect, resizeAdapterToFit, itemSize, itemSpacing)

    void Awake() override;
    void InitEvents(std::vector<NewbieEventButtonModel> events); // hidden without any
    void ToggleState();

private:
    void RefreshAdapter();

    std::vector<NewbieEventButtonModel> activeEventModels;
    bool isExpanded = false;
};

} // namespace Game
