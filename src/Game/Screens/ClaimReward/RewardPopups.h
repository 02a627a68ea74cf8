#pragma once
// Popups with rewards: a grid of them and a button that takes them, upon which they fly to their counters. One that does
// more derives its view from ClaimRewardPopupView and its presenter from BaseClaimRewardPopupPresenter.

#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/Services/RewardVfxCollectServices.h"
#include "Game/Screens/ClaimReward/AssetCells.h"

namespace Game {

class ClaimRewardAdapter final : public GridAssetAdapter {};
class ClaimRewardPopupView : public BaseView {
public:
    Ref<ClaimRewardAdapter> claimRewardAdapter;
    Ref<Button> btnClaim;
    REFLECT_DERIVED(ClaimRewardPopupView, BaseView, claimRewardAdapter, btnClaim)
};

// Some kinds are granted without being shown.
AssetList ShownRewards(AssetList assets, const MiscParam& params);
// What does not fit side by side stands in further rows, and the box grows with them.
void ShowRewards(ClaimRewardAdapter& grid, AssetList assets);
// Each from its own cell; one that was scrolled away from the whole grid.
void FlyFromCells(RewardVfxCollectServices& flights, AssetList assets, ClaimRewardAdapter& grid);

template<class TView, class TModel> class BaseClaimRewardPopupPresenter : public BasePopupPresenter<TView, TModel> {
public:
    BaseClaimRewardPopupPresenter(RewardVfxCollectServices& flights, const MiscParam& params)
        : params(params), flights(flights) {}

    void OnViewReady() override {
        if (this->View->btnClaim)
            this->subscriptions += this->View->btnClaim->OnClick.Subscribe([this] { OnClaimAndExit(); });
    }
    Task<> BindData(const TModel& model) override {
        isTaken = false;
        PrepareModel(model);
        return {};
    }
    // Closed by a tap beside it: nothing flies, and the counters show what there is.
    void Dispose() override {
        if (!isTaken && this->Model && this->Model->PlayVfxOnClose) flights.Release(this->Model->Assets);
    }

protected:
    void PrepareModel(const ClaimRewardPopupModel& model) {
        ShowRewards(*this->View->claimRewardAdapter, ShownRewards(model.Assets, params));
    }
    virtual void OnClaimAndExit() {
        if (isTaken) return;
        const std::shared_ptr<TModel> model = this->Model;
        if (model->PlayVfxOnClose) FlyFromCells(flights, model->Assets, *this->View->claimRewardAdapter);
        Leave();
        if (model->OnClaimComplete) model->OnClaimComplete();
    }
    // Only the first way out counts.
    bool IsLeft() const { return isTaken; }
    void Leave() {
        isTaken = true;
        this->CloseView();
    }

    const MiscParam& params;

private:
    RewardVfxCollectServices& flights;
    bool isTaken = false;
};

class ClaimRewardPopupPresenter final
    : public BaseClaimRewardPopupPresenter<ClaimRewardPopupView, ClaimRewardPopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "ClaimRewardPopupView", .IsEnableBlur = false, .IsCelebration = true};
    using BaseClaimRewardPopupPresenter::BaseClaimRewardPopupPresenter;
};

// What the hero has found in a dungeon so far.
class DungeonPreviewRewardPopupView final : public ClaimRewardPopupView {
public:
    REFLECT_DERIVED(DungeonPreviewRewardPopupView, ClaimRewardPopupView)
};
class PreviewRewardPopupPresenter final
    : public BaseClaimRewardPopupPresenter<DungeonPreviewRewardPopupView, ClaimRewardPopupModel> {
public:
    static constexpr PopupInfo Info{"DungeonPreviewRewardPopupView", false};
    using BaseClaimRewardPopupPresenter::BaseClaimRewardPopupPresenter;
};

// Before the player leaves a dungeon too early: what he takes home.
class ConfirmExitDungeonView final : public ClaimRewardPopupView {
public:
    Ref<Button> btnContinue;
    REFLECT_DERIVED(ConfirmExitDungeonView, ClaimRewardPopupView, btnContinue)
};
class ConfirmExitDungeonPresenter final
    : public BaseClaimRewardPopupPresenter<ConfirmExitDungeonView, ClaimRewardPopupModel> {
public:
    static constexpr PopupInfo Info{
        .Address = "ConfirmExitDungeonView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};
    using BaseClaimRewardPopupPresenter::BaseClaimRewardPopupPresenter;
    void OnViewReady() override {
        BaseClaimRewardPopupPresenter::OnViewReady();
        subscriptions += View->btnContinue->OnClick.Subscribe([this] { CloseView(); });
    }
};

} // namespace Game
