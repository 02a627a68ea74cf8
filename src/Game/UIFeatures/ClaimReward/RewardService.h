#pragma once
// Grants what the player has won, and makes a moment of it: a popup with everything in it, from which it flies to its
// places, or a flight from where he has tapped.

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Services/IRewardService.h"
#include "Game/Services/RewardVfxCollectServices.h"
#include "Game/UIFeatures/ClaimReward/AssetCells.h"
#include "Kit/UIModule/DeferredActions.h"

namespace Game {

struct ClaimRewardPopupModel : IScreenModel {
    ClaimRewardPopupModel() = default;
    explicit ClaimRewardPopupModel(AssetList assets, std::function<void()> onClaimComplete = {})
        : Assets(std::move(assets)), OnClaimComplete(std::move(onClaimComplete)) {}

    AssetList Assets;
    std::function<void()> OnClaimComplete; // the player has taken them
    bool PlayVfxOnClose = true;            // and they fly
};

class ClaimRewardAdapter final : public GridAssetAdapter {};
class ClaimRewardPopupView : public BaseView {
public:
    Ref<ClaimRewardAdapter> claimRewardAdapter;
    Ref<Button> btnClaim;
    REFLECT_DERIVED(ClaimRewardPopupView, BaseView, claimRewardAdapter, btnClaim)
};

class ClaimRewardPopupPresenter final : public BasePopupPresenter<ClaimRewardPopupView, ClaimRewardPopupModel> {
public:
    static constexpr PopupInfo Info{"ClaimRewardPopupView", false};
    ClaimRewardPopupPresenter(RewardVfxCollectServices& flights, const MiscParam& params)
        : flights(flights), params(params) {}
    void OnViewReady() override;
    Task<> BindData(const ClaimRewardPopupModel& model) override;
    void Dispose() override;

private:
    void OnClaimAndExit();

    RewardVfxCollectServices& flights;
    const MiscParam& params;
    bool isTaken = false;
};

class RewardService final : public IRewardService {
public:
    RewardService(TransactionManager& transactions, ScreenManager& screens, RewardVfxCollectServices& flights,
                  GameQueueActionContext& queue)
        : transactions(transactions), screens(screens), flights(flights), queue(queue) {}

    Task<> Claim(TransactionResult result);
    Task<> ClaimAndShowPopup(TransactionResult result, std::function<void()> onClaimComplete,
                             bool playVfxOnClose) override;
    Task<> ClaimAndPlayVfx(TransactionResult result, Ref<Object> source) override;
    // What was granted already. With a screen's id it waits until that is in front.
    Task<> ShowClaimedRewardPopup(AssetList assets, std::function<void()> onClose, bool playVfxOnClose,
                                  std::string queueToLocation = {});

private:
    Task<AssetList> Receive(TransactionResult result);

    TransactionManager& transactions;
    ScreenManager& screens;
    RewardVfxCollectServices& flights;
    GameQueueActionContext& queue;
};

void InstallClaimReward(Container& project);

} // namespace Game
