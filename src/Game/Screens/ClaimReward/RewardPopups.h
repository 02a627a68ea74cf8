#pragma once
// Popups with a grid of rewards and a claim button. To extend one, derive from `ClaimRewardPopupView` and
// `BaseClaimRewardPopupPresenter`.

#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/Services/RewardVfxCollectServices.h"
#include "Game/Screens/ClaimReward/AssetCells.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

class ClaimRewardAdapter final : public GridAssetAdapter {};
class ClaimRewardPopupView : public BaseView {
public:
    Ref<ClaimRewardAdapter> claimRewardAdapter;
    Ref<Button> btnClaim;
    REFLECT_DERIVED(ClaimRewardPopupView, BaseView, claimRewardAdapter, btnClaim)
};

// Without the asset types that are granted silently (MiscParam).
AssetList ShownRewards(AssetList assets, const MiscParam& params);
// Up to 4 rewards in a row, up to 3 rows; the popup grows with them.
void ShowRewards(ClaimRewardAdapter& grid, AssetList assets);
// Flies each reward from its cell to its counter; rewards that are scrolled out of view start at the grid's middle.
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
    // After a tap outside nothing flies: the counters show the balance at once.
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
    // True after the first tap on a way out; further ones are ignored.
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
    Task<> BindData(const ClaimRewardPopupModel& model) override;
};

// Rewards collected in a dungeon so far.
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

// Question before leaving a dungeon early: shows what the player keeps.
class ConfirmExitDungeonView final : public ClaimRewardPopupView {
public:
    Ref<Button> btnContinue;
    Ref<Text> note;
    REFLECT_DERIVED(ConfirmExitDungeonView, ClaimRewardPopupView, btnContinue, note)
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
    Task<> BindData(const ClaimRewardPopupModel& model) override {
        Localize(View->note, DefaultTable, model.Note.empty() ? "dungeon_exit_note" : model.Note);
        return BaseClaimRewardPopupPresenter::BindData(model);
    }
};

} // namespace Game
