#pragma once
// What a run has brought, and the ways on from there. Modes open theirs by IRewardService::ShowGameModeResultPopup.
//
// - Whichever way out comes first counts. A tap beside the popup is none.
// - Tower and mill go on by themselves: when the countdown ends, the next floor begins if its key is a gift, or else the
//   player goes home. The countdown says which.
// - While that floor is being paid, nothing else can be pressed and the countdown rests: nobody pays for a floor that he
//   does not get.

#include "Game/Screens/ClaimReward/RewardDoubler.h"
#include "Game/Screens/ClaimReward/RewardPopups.h"

namespace Game {

class DungeonResultPopupView : public ClaimRewardPopupView {
public:
    Ref<Button> btnClose; // goes on, or home
    REFLECT_DERIVED(DungeonResultPopupView, ClaimRewardPopupView, btnClose)
};
class DungeonResultPopupPresenter final
    : public BaseClaimRewardPopupPresenter<DungeonResultPopupView, DungeonResultPopupModel> {
public:
    static constexpr PopupInfo Info{
        .Address = "DungeonResultPopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};
    using BaseClaimRewardPopupPresenter::BaseClaimRewardPopupPresenter;
    void OnViewReady() override;
};

class TowerResultPopupView final : public DungeonResultPopupView {
public:
    Ref<Text> txtNextFloorCountdown;
    Ref<PurchaseButton> btnDoubleReward, btnNextFloor;
    REFLECT_DERIVED(TowerResultPopupView, DungeonResultPopupView, txtNextFloorCountdown, btnDoubleReward, btnNextFloor)
};
class TowerResultPopupPresenter : public BaseClaimRewardPopupPresenter<TowerResultPopupView, TowerResultPopupModel> {
public:
    static constexpr PopupInfo Info{
        .Address = "TowerResultPopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};

    TowerResultPopupPresenter(RewardVfxCollectServices& flights, const MiscParam& params,
                              const ExchangePackageBlueprint& packages, TransactionManager& transactions,
                              ShopManager& shop)
        : BaseClaimRewardPopupPresenter(flights, params), shop(shop), doubler(shop, packages, transactions) {}
    void OnViewReady() override;
    Task<> BindData(const TowerResultPopupModel& model) override;
    void Dispose() override;

protected:
    // What differs from mode to mode.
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
    void GoOn(); // to the next floor, or, if that fails, home
    void RunCountdown();
    void ShowCountdown() const;
    void CompleteNextFloorAction();

    ShopManager& shop;
    RewardDoubler doubler;
    Subscription countdown;
    int countdownRemaining = 0; // seconds
    bool isBuying = false;      // the next floor
};

class DefenderResultPopupPresenter final : public TowerResultPopupPresenter {
public:
    static constexpr PopupInfo Info{
        .Address = "DefenderResultPopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};
    using TowerResultPopupPresenter::TowerResultPopupPresenter;

private:
    Words ModeWords() const override;
};

// What a mine has yielded.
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
