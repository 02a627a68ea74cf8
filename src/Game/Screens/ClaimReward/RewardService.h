#pragma once
// Grants what the player has won, and makes a moment of it: a popup with everything in it, from which it flies to its
// places, or a flight from where he has tapped.

#include "Game/Screens/ClaimReward/RewardPopups.h"
#include "Kit/UIModule/DeferredActions.h"

namespace Game {

class RewardService final : public IRewardService {
public:
    RewardService(TransactionManager& transactions, ScreenManager& screens, RewardVfxCollectServices& flights,
                  GameQueueActionContext& queue)
        : transactions(transactions), screens(screens), flights(flights), queue(queue) {}

    Task<> ClaimAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) override;
    Task<> ClaimMineAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) override;
    Task<> ClaimAndPlayVfx(TransactionResult result, Ref<Object> source) override;
    Task<> ClaimAndPlayVfx(TransactionResult result, OrderedMap<std::string, Ref<Object>> sources) override;
    Task<> ShowClaimedRewardPopup(AssetList assets, Done onClose, bool playEffectOnClose,
                                  std::string queueToLocation = {}) override;
    Task<> ShowPreviewPopup(AssetList assets, Done onClose = nullptr) override;
    Task<> ShowConfirmExitDungeonPopup(AssetList assets, Done onExit) override;
    Task<> ShowGameModeResultPopup(const ScreenClass& popup, std::shared_ptr<ClaimRewardPopupModel> model) override;

private:
    using SourceOf = std::function<Ref<Object>(const std::string& assetId)>;
    struct Turn;
    template<class P> Task<> OpenInTurn(typename P::ModelType model);
    Task<AssetList> Claim(TransactionResult result);
    Task<> ClaimAndFly(TransactionResult result, SourceOf sourceOf);
    template<class P> Task<> ClaimAndShow(TransactionResult result, Done onTaken, bool playEffectOnClose);
    template<class P> Task<> ShowOnly(AssetList assets, Done onClose);

    TransactionManager& transactions;
    ScreenManager& screens;
    RewardVfxCollectServices& flights;
    GameQueueActionContext& queue;
    std::map<const ScreenClass*, Task<>> turns; // the end of the last one's
    int queued = 0;                             // none takes the place of another
    CancelSource lifetime;
};

void InstallClaimReward(Container& project);

} // namespace Game
