/*
 * Declares the models, views and presenters from which the popup is built. NewbieEventPresenter
 * turns the event's state into lists of plain models and gives them to three adapters, for tabs,
 * quests and milestones. Each adapter pairs its model type with a view and a presenter, whose
 * BindData draws one item. Taps travel the other way, through the function in the model, so the
 * item presenters do not know the popup.
 */
#pragma once
// Newbie event popup: a tab of quests for each day, and milestone rewards for points.
//
//     screens.OpenScreen<NewbieEventPresenter>(NewbieEventModel{"first_week"}).Forget();

#include "Game/Rules/Services/RewardVfxCollectServices.h"
#include "Game/Screens/EventPassScreens/ElitePassPopup.h"

namespace Game {

// Only references and pointers to these are held here, so a declaration is enough; the source file
// includes the definitions.
class NewbieEventManager;
class TooltipControllerView;

struct NewbieEventModel {
    std::string EventId;
    REFLECT(NewbieEventModel, EventId)
};

// ---- Day tabs

struct NewbieEventDayTabModel {
    // Counts from 1; it is both the number in the title and the argument of OnClick.
    int DayIndex = 0;
    bool IsSelected = false, IsLocked = false;
    bool HasRedDot = false; // something is claimable on that day
    // Called without a check on a tap, so each model needs one.
    std::function<void(int day)> OnClick;
};
class NewbieEventDayTabView final : public TViewMono {
public:
    Ref<Button> button;
    Ref<Text> txtTitle;
    // These work in pairs: either selectedImage or unselectedImage is active, and either
    // notUnlockEffect or sprout.
    Ref<Object> selectedImage, unselectedImage, redDot, notUnlockEffect, sprout;
    REFLECT(NewbieEventDayTabView, button, txtTitle, selectedImage, unselectedImage, redDot, notUnlockEffect, sprout)
};
class NewbieEventDayTabPresenter final : public BaseUIItemPresenter<NewbieEventDayTabView, NewbieEventDayTabModel> {
public:
    void BindData(const NewbieEventDayTabModel& model) override;
};
class NewbieEventDayTabAdapter final
    : public BasicListAdapter<NewbieEventDayTabModel, NewbieEventDayTabView, NewbieEventDayTabPresenter> {};

// ---- Quests: a view for each state; each is cloned as often as needed

class NewbieQuestStateView final : public TViewMono {
public:
    // txtProgress may be unset, as may progressFill and btnClaim, for states that have no use for
    // them. The name is written without a check.
    Ref<Text> txtQuestName, txtProgress, txtRewardAmount;
    Ref<Image> progressFill, rewardIcon;
    Ref<Button> btnClaim;
    REFLECT(NewbieQuestStateView, txtQuestName, txtProgress, txtRewardAmount, progressFill, rewardIcon, btnClaim)
};
class NewbieEventDayQuestItemView final : public TViewMono {
public:
    // All three must be set, because binding switches each of them on or off.
    Ref<NewbieQuestStateView> inProgressView, claimableView, rewardedView;
    REFLECT(NewbieEventDayQuestItemView, inProgressView, claimableView, rewardedView)
};
class NewbieEventDayQuestItemPresenter final
    : public BaseUIItemPresenter<NewbieEventDayQuestItemView, EventPassQuestModel> {
public:
    explicit NewbieEventDayQuestItemPresenter(const AssetService& assets) : assets(assets) {}
    // Picks the view for the quest's state, hides the other two and fills only the chosen one.
    void BindData(const EventPassQuestModel& model) override;

private:
    const AssetService& assets;
};
class NewbieEventDayQuestItemAdapter final
    : public BasicListAdapter<EventPassQuestModel, NewbieEventDayQuestItemView, NewbieEventDayQuestItemPresenter> {};

// ---- Milestones

struct NewbieEventMilestoneNodeModel {
    // Must not be null: binding reads its points and rewards at once. The record is not owned
    // here.
    const EventPassQuestRecord* Milestone = nullptr;
    // If both are set, the node is drawn as claimed.
    bool CanClaim = false, IsClaimed = false;
    // Used only while CanClaim is set; other taps lead to the tooltip.
    std::function<void(const std::string& milestoneId)> OnClick;
};
// One of the three looks of a milestone. The shake belongs to the view's enabling and disabling,
// so the presenter starts and stops it just by choosing the active view.
class MilestoneStateView final : public TViewMono {
public:
    Ref<Button> button;
    Ref<Text> pointsText;
    Ref<Object> chestSprite; // shakes while claimable
    // shakeDuration is the time of a single turn, not of the whole shake.
    float shakeAngle = 8, shakeDuration = 0.08f, delayBetweenShakes = 1.2f;
    // One oscillation is two turns, to +shakeAngle and to -shakeAngle.
    int shakeOscillations = 3;
    REFLECT(MilestoneStateView, button, pointsText, chestSprite, shakeAngle, shakeDuration, delayBetweenShakes,
            shakeOscillations)

    void OnEnable() override;
    void OnDisable() override;
};
class NewbieEventMilestoneNodeView final : public TViewMono {
public:
    Ref<MilestoneStateView> unreachedView, canClaimView, claimedView;
    Ref<ListAssetAdapter> featureRewardAdapter;
    Ref<RectTransform> featureRewardContainer; // preview of the rewards, for featured milestones
    Ref<Object> claimedFeatureRewardCheckmark;
    // bgPadding is added once to the total width, not once for each side.
    float featureRewardHeight = 114, bgPadding = 30;
    REFLECT(NewbieEventMilestoneNodeView, unreachedView, canClaimView, claimedView, featureRewardAdapter,
            featureRewardContainer, claimedFeatureRewardCheckmark, featureRewardHeight, bgPadding)
};
class NewbieEventMilestoneNodePresenter final
    : public BaseUIItemPresenter<NewbieEventMilestoneNodeView, NewbieEventMilestoneNodeModel> {
public:
    NewbieEventMilestoneNodePresenter(const AssetService& assets, TooltipControllerView* tooltips)
        : assets(assets), tooltips(tooltips) {}
    void BindData(const NewbieEventMilestoneNodeModel& model) override;

private:
    // Runs on every binding, also to hide the preview of a node that showed one before.
    void SetupFeatureReward(const NewbieEventMilestoneNodeModel& model);

    const AssetService& assets;
    TooltipControllerView* tooltips; // null outside the play scene
};
class NewbieEventMilestoneNodeAdapter final
    : public BasicListAdapter<NewbieEventMilestoneNodeModel, NewbieEventMilestoneNodeView,
                              NewbieEventMilestoneNodePresenter> {};
class NewbieEventMilestoneBarView final : public TViewMono {
public:
    Ref<NewbieEventMilestoneNodeAdapter> milestoneAdapter;
    // Filled by the share of the highest requirement among the milestones, from 0 to 1.
    Ref<Image> progressFill;
    Ref<ButtonAnimation> progressBar; // target of flying points
    REFLECT(NewbieEventMilestoneBarView, milestoneAdapter, progressFill, progressBar)
};

// ---- Popup

class NewbieEventView final : public BaseView {
public:
    Ref<Button> btnBack;
    Ref<Text> txtTitle, txtCountdown;
    Ref<NewbieEventDayTabAdapter> dayTabAdapter;
    Ref<NewbieEventDayQuestItemAdapter> questListAdapter;
    Ref<NewbieEventMilestoneBarView> milestoneBarView;
    REFLECT_DERIVED(NewbieEventView, BaseView, btnBack, txtTitle, txtCountdown, dayTabAdapter, questListAdapter,
                    milestoneBarView)
};

class NewbieEventPresenter final : public BasePopupPresenter<NewbieEventView, NewbieEventModel> {
public:
    static constexpr PopupInfo Info{.Address = "NewbieEventView", .IsEnableBlur = false};

    NewbieEventPresenter(NewbieEventManager& events, QuestManager& quests, IRewardService& rewards,
                         RewardVfxCollectServices& flights)
        : events(events), quests(quests), rewards(rewards), flights(flights) {}
    // Does all its work before it returns; the task has nothing left to wait for.
    Task<> BindData(const NewbieEventModel& model) override;

private:
    // Rebuilds everything from the managers, or closes the popup when the event has ended.
    void Refresh();
    void SetupMilestoneBar();
    void SelectDay(int day);
    bool IsDone(const EventPassQuestRecord& quest) const; // completed, not yet claimed
    // `others` is the full list the tapped entry belongs to, either the day's quests or the
    // milestones.
    void ClaimAll(const std::string& first, const std::vector<const EventPassQuestRecord*>& others);

    NewbieEventManager& events;
    QuestManager& quests;
    IRewardService& rewards;
    RewardVfxCollectServices& flights;
    // The countdown and the signal handlers read this each time they run, so it is set before they
    // are subscribed.
    std::string currentEventId;
    // Decides which tab is marked and whose quests are listed. It changes only in BindData and
    // SelectDay.
    int selectedDay = 1;
};

} // namespace Game
