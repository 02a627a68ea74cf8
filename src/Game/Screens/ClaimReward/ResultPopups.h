#pragma once
// Result popups of game mode runs: rewards, and buttons for the next floor or the way home. Modes open them by
// IRewardService::ShowGameModeResultPopup.
//
// - Only the first tap on a way out counts. A tap outside doesn't close the popup.
// - Tower and mill have a countdown. At its end the next floor begins if its key is free; else the player returns home.
//   The countdown text says which. It waits while another popup covers this one.
// - While the next floor is being paid, the other buttons and the countdown are disabled.

#include "Engine/Animation/SkeletonView.h"
#include "Game/Screens/ClaimReward/RewardDoubler.h"
#include "Game/Screens/ClaimReward/RewardPopups.h"

namespace Game {

class UserDataManager;

class DungeonResultPopupView : public ClaimRewardPopupView {
public:
    Ref<Button> btnClose; // continues the run (dungeon) or returns home (tower, mill)
    REFLECT_DERIVED(DungeonResultPopupView, ClaimRewardPopupView, btnClose)
};
class DungeonResultPopupPresenter final
    : public BaseClaimRewardPopupPresenter<DungeonResultPopupView, DungeonResultPopupModel> {
public:
    static constexpr PopupInfo Info{
        .Address = "DungeonResultPopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};
    using BaseClaimRewardPopupPresenter::BaseClaimRewardPopupPresenter;
};

class TowerResultPopupView final : public DungeonResultPopupView {
public:
    Ref<Text> txtNextFloorCountdown;
    Ref<PurchaseButton> btnDoubleReward, btnNextFloor;
    Ref<SkeletonView> hero;
    REFLECT_DERIVED(TowerResultPopupView, DungeonResultPopupView, txtNextFloorCountdown, btnDoubleReward, btnNextFloor,
                    hero)
};
class TowerResultPopupPresenter : public BaseClaimRewardPopupPresenter<TowerResultPopupView, TowerResultPopupModel> {
public:
    static constexpr PopupInfo Info{
        .Address = "TowerResultPopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};

    TowerResultPopupPresenter(RewardVfxCollectServices& flights, const MiscParam& params,
                              const ExchangePackageBlueprint& packages, TransactionManager& transactions,
                              ShopManager& shop, const UserDataManager& user)
        : BaseClaimRewardPopupPresenter(flights, params), shop(shop), user(user),
          doubler(shop, packages, transactions) {}
    void OnViewReady() override;
    Task<> BindData(const TowerResultPopupModel& model) override;
    void Dispose() override;

protected:
    // Texts and ids that differ between the modes.
    struct Words {
        std::string_view Countdown, Location;
        std::string DoubleRewardPackageId;
    };
    virtual Words ModeWords() const;

private:
    void OnClaimAndExit() override;
    void OfferDouble();
    void BindNextFloorButton();
    std::string_view GetKeyButtonLabelKey(const ShopManager::Package& package) const;
    bool GoesOnByItself() const;
    void GoOn(); // to the next floor; home if that fails
    void RunCountdown();
    void ShowCountdown() const;
    void CompleteNextFloorAction();

    ShopManager& shop;
    const UserDataManager& user;
    RewardDoubler doubler;
    Subscription countdown;
    int countdownRemaining = 0; // seconds
    bool isBuying = false;      // the next floor is being paid
};

class DefenderResultPopupPresenter final : public TowerResultPopupPresenter {
public:
    static constexpr PopupInfo Info{
        .Address = "DefenderResultPopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};
    using TowerResultPopupPresenter::TowerResultPopupPresenter;

private:
    Words ModeWords() const override;
};

// Rewards of a mine.
class MineClaimRewardPopupView final : public ClaimRewardPopupView {
public:
    Ref<PurchaseButton> btnDoubleReward;
    REFLECT_DERIVED(MineClaimRewardPopupView, ClaimRewardPopupView, btnDoubleReward)
};
class MineClaimRewardPopupPresenter final
    : public BaseClaimRewardPopupPresenter<MineClaimRewardPopupView, MineClaimRewardPopupModel> {
public:
    static constexpr PopupInfo Info{
        .Address = "MineClaimRewardPopupView", .IsEnableBlur = false, .IsCelebration = true};

    MineClaimRewardPopupPresenter(RewardVfxCollectServices& flights, const MiscParam& params,
                                  const ExchangePackageBlueprint& packages, ShopManager& shop,
                                  TransactionManager& transactions)
        : BaseClaimRewardPopupPresenter(flights, params), doubler(shop, packages, transactions) {}
    Task<> BindData(const MineClaimRewardPopupModel& model) override;
    void Dispose() override;

private:
    RewardDoubler doubler;
};

void RegisterResultPopups();

} // namespace Game
