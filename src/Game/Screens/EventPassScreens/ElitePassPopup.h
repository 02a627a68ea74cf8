#pragma once
// Elite pass popup: free and premium rewards per level, quests, and the purchase.
//
//     screens.OpenScreen<ElitePassPresenter>(ElitePassModel{}).Forget();    // the current pass

#include "Game/Data/Blueprints/Passes.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/ClaimReward/AssetCells.h"

namespace Game {

class ElitePassManager;
class ElitePassProvider;
class IRewardService;
class QuestManager;

struct ElitePassModel {
    std::string EventId; // empty: the pass that the player has, or else one that can be bought
    REFLECT(ElitePassModel, EventId)
};

// ---- Level cell

struct ElitePassLevelNodeModel {
    const EventPassQuestRecord* Milestone = nullptr;
    int Level = 0;
    bool CanClaim = false, IsClaimed = false;
    bool NeedsPass = false; // the level is reached, but the pass wasn't bought
    std::function<void(const std::string& levelId)> OnClick;
};
class ElitePassLevelNodeView final : public TViewMono {
public:
    Ref<Text> txtLevel;
    Ref<ListAssetAdapter> rewardAdapter;
    Ref<Button> btnClaim;
    Ref<Object> lockedState, canClaimState, claimedState, needsPassBadge;
    REFLECT(ElitePassLevelNodeView, txtLevel, rewardAdapter, btnClaim, lockedState, canClaimState, claimedState,
            needsPassBadge)
};
class ElitePassLevelNodePresenter final : public BaseUIItemPresenter<ElitePassLevelNodeView, ElitePassLevelNodeModel> {
public:
    void BindData(const ElitePassLevelNodeModel& model) override;
};
class ElitePassLevelNodeAdapter final
    : public BasicListAdapter<ElitePassLevelNodeModel, ElitePassLevelNodeView, ElitePassLevelNodePresenter> {};

// ---- Quest cell

struct EventPassQuestModel { // of an elite pass or a newbie event
    const EventPassQuestRecord* Quest = nullptr;
    int CurrentValue = 0, TargetValue = 0;
    bool IsClaimable = false, IsRewarded = false;
    std::function<void(const std::string& questId)> OnClaim;

    EventPassQuestModel(const QuestManager& quests, const EventPassQuestRecord& quest,
                        std::function<void(const std::string&)> onClaim);
    const std::string& Name() const; // localisation key
    float Fill() const { return TargetValue > 0 ? std::clamp(float(CurrentValue) / float(TargetValue), 0.f, 1.f) : 0; }
};
class ElitePassQuestItemView final : public TViewMono {
public:
    Ref<Text> txtQuestName, txtProgress, txtRewardAmount;
    Ref<Image> imgRewardIcon, progressFill;
    Ref<Button> btnClaim;
    Ref<Object> inProgressState, claimableState, rewardedState;
    REFLECT(ElitePassQuestItemView, txtQuestName, txtProgress, txtRewardAmount, imgRewardIcon, progressFill, btnClaim,
            inProgressState, claimableState, rewardedState)
};
class ElitePassQuestItemPresenter final : public BaseUIItemPresenter<ElitePassQuestItemView, EventPassQuestModel> {
public:
    explicit ElitePassQuestItemPresenter(const AssetService& assets) : assets(assets) {}
    void BindData(const EventPassQuestModel& model) override;

private:
    const AssetService& assets;
};
class ElitePassQuestItemAdapter final
    : public BasicListAdapter<EventPassQuestModel, ElitePassQuestItemView, ElitePassQuestItemPresenter> {};

// ---- Popup

class ElitePassView final : public BaseView {
public:
    Ref<Button> btnBack;
    Ref<Text> txtTitle, txtCountdown, txtLevel, txtExpProgress;
    Ref<Image> expFill;
    Ref<ElitePassLevelNodeAdapter> freeNodeAdapter, levelNodeAdapter; // free rewards, premium rewards
    Ref<ElitePassQuestItemAdapter> questListAdapter;
    Ref<PurchaseButton> btnPurchase;
    Ref<Text> txtOffer;
    Ref<Object> purchaseContainer, purchasedContainer;
    Ref<Object> before, point; // shown instead of the quests until the pass is bought
    REFLECT_DERIVED(ElitePassView, BaseView, btnBack, txtTitle, txtCountdown, txtLevel, txtExpProgress, expFill,
                    freeNodeAdapter, levelNodeAdapter, questListAdapter, btnPurchase, txtOffer, purchaseContainer,
                    purchasedContainer, before, point)
};

class ElitePassPresenter final : public BasePopupPresenter<ElitePassView, ElitePassModel> {
public:
    static constexpr PopupInfo Info{.Address = "ElitePassView", .IsEnableBlur = false};

    ElitePassPresenter(ElitePassManager& passes, QuestManager& quests, ElitePassProvider& provider,
                       IRewardService& rewards)
        : passes(passes), quests(quests), provider(provider), rewards(rewards) {}
    void OnViewReady() override;
    Task<> BindData(const ElitePassModel& model) override;

private:
    std::string ResolveEventId(const ElitePassModel& model) const;
    void RefreshAll();
    void SetupPurchase();
    void ShowTime();
    void SetupTracks();
    void Claim(std::vector<std::string> questIds);
    void ClaimAllReachedLevels(const std::string& levelId);

    ElitePassManager& passes;
    QuestManager& quests;
    ElitePassProvider& provider;
    IRewardService& rewards;
    std::string currentEventId;
    bool syncingTrackScroll = false;
};

// Grants the rewards of all completed quests of the list in one popup. They count as claimed at once, however it
// closes.
void ClaimEventQuests(QuestManager& quests, IRewardService& rewards, const std::vector<std::string>& questIds);

void InstallEventPassScreens(Container& project);

} // namespace Game
